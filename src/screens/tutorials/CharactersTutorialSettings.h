#pragma once

#include <map>

#include "engine/content/DataAsset.h"

namespace engine {
class Sprite;
}

namespace vantor {

// Somebody who speaks in tutorials.
class CharacterData {
 public:
  static void Describe(engine::TypeBuilder& type);
  const std::string& Id() const noexcept { return _id; }
  const engine::Ptr<engine::Sprite>& DialogIcon() const noexcept { return _dialogIcon; }
  const std::string& DisplayedName() const noexcept { return _displayedName; }

 private:
  std::string _id;
  engine::Ptr<engine::Sprite> _dialogIcon;
  std::string _displayedName;
};

// All of them: the settings asset "Tutorial/Characters".
class CharactersTutorialSettings : public engine::DataAsset {
 public:
  static void Describe(engine::TypeBuilder& type);
  static engine::Ptr<CharactersTutorialSettings> Instance();
  const std::map<std::string, const CharacterData*>& CharactersDataMap();

 private:
  std::vector<CharacterData> _charactersData;
  std::map<std::string, const CharacterData*> _charactersDataMap;  // by id, from the first use on
};

}  // namespace vantor
