/*
 * Registers the mask as a component type and counts a structure change whenever it's enabled or
 * disabled.
 */
#include "engine/interface/Mask.h"

#include "engine/scene/Transform.h"
#include "engine/types/Describe.h"

namespace engine {

void RectMask::Describe(TypeBuilder& type) { type.Class<RectMask>().Base<Component>().Single(); }
void RectMask::OnEnable() { Transform().CountStructureChange(); }
void RectMask::OnDisable() { Transform().CountStructureChange(); }

}  // namespace engine
