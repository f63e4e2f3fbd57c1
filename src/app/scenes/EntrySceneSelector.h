#pragma once

#include "app/road/PersistentSceneLogic.h"
#include "engine/content/DataAsset.h"

namespace vantor {

// Where players come in: the first time, and later.
class EntrySceneSelectorSceneConfigSO : public engine::DataAsset {
 public:
  static void Describe(engine::TypeBuilder& type);
  const std::string& EntryScene() const noexcept { return _entryScene; }
  const std::string& FirstTimeEntryScene() const noexcept { return _firstTimeEntryScene; }

 private:
  std::string _entryScene, _firstTimeEntryScene;
};

// Stands in the main scene, and puts in its place the scene that the player sees first.
class EntrySceneSelectorSceneLogic : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  engine::Task<> LoadEntryScene();

 private:
  engine::Ptr<EntrySceneSelectorSceneConfigSO> _config;
};

// The loading road of this game, which ends in that scene.
class VantorPersistentSceneLogic : public PersistentSceneLogic {
 public:
  static void Describe(engine::TypeBuilder& type);

 protected:
  engine::Task<> AfterServicesLoaded() override;
  engine::Task<> AfterSceneLoaded() override;
};

}  // namespace vantor
