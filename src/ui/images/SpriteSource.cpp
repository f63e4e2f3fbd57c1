/*
 * Describes how a picture source is read from data and tells whether it can be used. The type
 * decides which of the other fields counts, and after each read the rest are emptied.
 */
#include "ui/images/SpriteSource.h"

#include "engine/picture/Sprite.h"
#include "engine/types/Describe.h"

namespace vantor {

void SpriteSource::Describe(engine::TypeBuilder& type) {
  type.Class<SpriteSource>("Game.Core.Components.SpriteSourceSerializable")
      .Field("_type", &SpriteSource::type)
      .Field("_sprite", &SpriteSource::sprite)
      .Field("_address", &SpriteSource::address)
      .Field("_reference", &SpriteSource::reference)
      .AfterRead(&SpriteSource::DropOthers);
}

bool SpriteSource::IsValid() const {
  // An unknown type is never valid, even when an address is set.
  return type == SpriteType::Sprite ? sprite.IsAlive() : type != SpriteType::Unknown && !Address().empty();
}

// Data may hold leftovers of another type.
void SpriteSource::DropOthers() {
  if (type != SpriteType::Sprite) sprite = nullptr;
  if (type != SpriteType::AddressableSpriteId) address.clear();
  if (type != SpriteType::AssetReference) reference = {};
}

}  // namespace vantor
