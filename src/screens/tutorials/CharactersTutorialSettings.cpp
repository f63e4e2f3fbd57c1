/*
 * Describes and loads the characters that speak in tutorials, and finds them by id. Instance
 * fetches the settings asset, whose list is filled through the described fields. The first lookup
 * turns that list into a map from id to character.
 */
#include "screens/tutorials/CharactersTutorialSettings.h"

#include "core/services/ConfigGetter.h"
#include "engine/picture/Sprite.h"
#include "engine/types/Describe.h"

namespace vantor {

void CharacterData::Describe(engine::TypeBuilder& type) {
  type.Class<CharacterData>("Zelkor.Tutorial.CharacterData")
      .Field("_id", &CharacterData::_id)
      .Field("_dialogIcon", &CharacterData::_dialogIcon)
      .Option("Required")
      .Field("_displayedName", &CharacterData::_displayedName);
}

void CharactersTutorialSettings::Describe(engine::TypeBuilder& type) {
  type.Class<CharactersTutorialSettings>("Zelkor.Tutorial.CharactersTutorialSettings")
      .Base<DataAsset>()
      .Field("_charactersData", &CharactersTutorialSettings::_charactersData);
}

engine::Ptr<CharactersTutorialSettings> CharactersTutorialSettings::Instance() {
  return ConfigGetter::GetConfigOrCreateInEditor<CharactersTutorialSettings>("Tutorial", "Characters");
}

// The map points into _charactersData, so that list must not grow, shrink or be replaced once the
// map is built. Of two characters with the same id the first stays, as emplace doesn't overwrite.
const std::map<std::string, const CharacterData*>& CharactersTutorialSettings::CharactersDataMap() {
  if (_charactersDataMap.empty()) {
    for (const CharacterData& character : _charactersData) _charactersDataMap.emplace(character.Id(), &character);
  }
  return _charactersDataMap;
}

}  // namespace vantor
