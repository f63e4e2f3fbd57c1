#include "world/level/Types.h"

#include "engine/types/Type.h"
#include "world/level/TileView.h"

namespace vantor {

void RegisterWorldLevelTypes() { engine::TypeRegistry::Current().Add<TileView>(); }

}  // namespace vantor
