#include "assets/address/Types.h"

#include "assets/address/AtlasedSpriteLibrary.h"
#include "assets/address/InstanceReleaser.h"
#include "assets/address/RequesterReleaser.h"
#include "assets/address/SpriteAtlasRequestHandler.h"
#include "engine/scene/Scene.h"

namespace vantor {

void RegisterAddressTypes() {
  engine::TypeRegistry::Current().Add<AtlasedSpriteLibrary, InstanceReleaser, RequesterReleaser>();
  engine::SceneWorld::Current().Loaded.Add(
      [](const engine::Ptr<engine::Scene>&) { SpriteAtlasRequestHandler::Initialize(); });
}

}  // namespace vantor
