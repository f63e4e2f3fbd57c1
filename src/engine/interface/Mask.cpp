#include "engine/interface/Mask.h"

#include "engine/scene/Transform.h"
#include "engine/types/Describe.h"

namespace engine {

void RectMask::Describe(TypeBuilder& type) { type.Class<RectMask>().Base<Component>().Single(); }
void RectMask::OnEnable() { Transform().CountStructureChange(); }
void RectMask::OnDisable() { Transform().CountStructureChange(); }

void Mask::Describe(TypeBuilder& type) {
  type.Class<Mask>().Base<Component>().Field("showGraphic", &Mask::_showGraphic).Single();
}
void Mask::OnEnable() { Transform().CountStructureChange(); }
void Mask::OnDisable() { Transform().CountStructureChange(); }

void Mask::SetShowsGraphic(bool shows) {
  if (shows == _showGraphic) return;
  _showGraphic = shows;
  Transform().CountStructureChange();
}

}  // namespace engine
