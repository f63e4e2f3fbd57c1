#include "assets/address/AtlasedSpriteLibrary.h"

#include <algorithm>

#include "assets/address/LoadAssetHandler.h"
#include "engine/picture/Sprite.h"
#include "engine/types/Describe.h"

namespace vantor {

void AtlasedSpriteReferenceEntry::Describe(engine::TypeBuilder& type) {
  type.Class<AtlasedSpriteReferenceEntry>("Zelkor.AssetAddressEssentials.AtlasedSpriteReferenceEntry")
      .Field("key", &AtlasedSpriteReferenceEntry::key)
      .Field("spriteAddress", &AtlasedSpriteReferenceEntry::spriteAddress);
}

void AtlasedSpriteLibrary::Describe(engine::TypeBuilder& type) {
  type.Class<AtlasedSpriteLibrary>("Zelkor.AssetAddressEssentials.AtlasedSpriteLibrary")
      .Base<engine::DataAsset>()
      .Field("defaultMissingSprite", &AtlasedSpriteLibrary::defaultMissingSprite)
      .Field("sprites", &AtlasedSpriteLibrary::sprites);
}

const std::string& AtlasedSpriteLibrary::GetSpriteAddress(std::string_view key) const {
  const auto entry = std::find_if(sprites.begin(), sprites.end(), [&](const auto& each) { return each.key == key; });
  // Both choices are const entries of this library, so nothing is copied and the reference points
  // into it; it holds only as long as that entry is neither changed nor moved.
  return (entry != sprites.end() ? *entry : defaultMissingSprite).spriteAddress;
}

void AtlasedSpriteLibrary::LoadSprite(std::string_view key, engine::Ref<engine::SceneObject> requester,
                                      std::function<void(engine::Ptr<engine::Sprite>)> onLoaded) const {
  LoadAssetHandler::LoadAsset<engine::Sprite>(GetSpriteAddress(key), std::move(requester), std::move(onLoaded));
}

engine::Task<engine::Ptr<engine::Sprite>> AtlasedSpriteLibrary::LoadSpriteAsync(
    std::string_view key, engine::Ref<engine::SceneObject> requester) const {
  return LoadAssetHandler::LoadAssetAsync<engine::Sprite>(GetSpriteAddress(key), std::move(requester));
}

}  // namespace vantor
