/*
 * Makes the address classes known to the type registry, adds a check of authored sprite entries,
 * and has texture requests answered from the first loaded scene on.
 */
#include "assets/address/AtlasedSpriteLibrary.h"
#include "assets/address/InstanceReleaser.h"
#include "assets/address/RequesterReleaser.h"
#include "assets/address/SpriteAtlasRequestHandler.h"
#include "engine/content/Content.h"
#include "engine/content/ContentChecks.h"
#include "engine/scene/Scene.h"

namespace vantor {

void RegisterAssetsAddressTypes() {
  engine::TypeRegistry::Current().Add<AtlasedSpriteLibrary, InstanceReleaser, RequesterReleaser>();
  using Tell = engine::ContentChecks::Tell;
  engine::ContentChecks::Current().Add<AtlasedSpriteReferenceEntry>(
      [](const AtlasedSpriteReferenceEntry& entry, const Tell& tell) {
        const std::string& address = entry.spriteAddress;
        // An empty address passes the check; any other must exist in the content, or the entry is
        // reported.
        if (!address.empty() && !engine::Content::Current().Exists(address)) tell("There is no asset " + address + ".");
      });
  engine::SceneWorld::Current().Loaded.Add(
      [](const engine::Ptr<engine::Scene>&) { SpriteAtlasRequestHandler::Initialize(); });
}

}  // namespace vantor
