#pragma once

#include <string>

#include "engine/content/AssetReference.h"
#include "engine/types/Enum.h"

namespace engine {
class Sprite;
}

namespace vantor {

// Where a picture comes from: it is at hand, or has an address or a reference. Widgets take it in place of a sprite, so
// that icons load when they are needed:
//
//   icon->SetSprite("icons/parcelVan");
class SpriteSource {
 public:
  ENGINE_NESTED_ENUM(SpriteType, Unknown, Sprite, AddressableSpriteId, AssetReference);
  using Reference = engine::TypedAssetReference<engine::Sprite>;
  static void Describe(engine::TypeBuilder& type);

  SpriteSource() = default;
  SpriteSource(engine::Ptr<engine::Sprite> sprite) : type(SpriteType::Sprite), sprite(std::move(sprite)) {}
  SpriteSource(std::string address) : type(SpriteType::AddressableSpriteId), address(std::move(address)) {}
  SpriteSource(const char* address) : SpriteSource(std::string(address)) {}
  SpriteSource(Reference reference) : type(SpriteType::AssetReference), reference(std::move(reference)) {}

  bool IsValid() const;
  // What to load; empty for a sprite at hand.
  const std::string& Address() const { return type == SpriteType::AssetReference ? reference.AssetGuid() : address; }

  SpriteType type = SpriteType::Unknown;
  engine::Ptr<engine::Sprite> sprite;
  std::string address;
  Reference reference;

 private:
  void DropOthers();
};

}  // namespace vantor
