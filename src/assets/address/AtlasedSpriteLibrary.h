#pragma once

#include "engine/content/DataAsset.h"

namespace engine {
class Sprite;
}

namespace vantor {

struct AtlasedSpriteReferenceEntry {
  static void Describe(engine::TypeBuilder& type);
  std::string key;
  std::string spriteAddress;
};

// Addresses of sprites by a key.
class AtlasedSpriteLibrary : public engine::DataAsset {
 public:
  static void Describe(engine::TypeBuilder& type);

  // Of the first entry with this key, or of the sprite that stands in for missing ones.
  const std::string& GetSpriteAddress(std::string_view key) const;
  // As LoadAssetHandler loads for a requester.
  void LoadSprite(std::string_view key, engine::Ref<engine::SceneObject> requester,
                  std::function<void(engine::Ptr<engine::Sprite>)> onLoaded) const;
  engine::Task<engine::Ptr<engine::Sprite>> LoadSpriteAsync(std::string_view key,
                                                            engine::Ref<engine::SceneObject> requester) const;

  AtlasedSpriteReferenceEntry defaultMissingSprite;
  std::vector<AtlasedSpriteReferenceEntry> sprites;
};

}  // namespace vantor
