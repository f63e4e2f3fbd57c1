#pragma once

#include "engine/content/DataAsset.h"

namespace vantor {

class ALoadingScreenView;

// The settings asset "ZelkorServices/Core/GameLoading": what the road from the start to the main scene passes.
class GameLoadingConfig : public engine::DataAsset {
 public:
  static void Describe(engine::TypeBuilder& type);
  // None, after a word to the log, when there is no such asset.
  static engine::Ptr<GameLoadingConfig> Instance();

  const engine::Ref<ALoadingScreenView>& LoadingScreenViewPrefab() const { return _loadingScreenViewPrefab; }
  // The scene that stays when others are switched, and the first that the player sees.
  const std::string& PersistentSceneName() const { return _persistentSceneName; }
  const std::string& EntrySceneName() const { return _entrySceneName; }

 private:
  engine::Ref<ALoadingScreenView> _loadingScreenViewPrefab;
  std::string _persistentSceneName = "1_PersistentScene";
  std::string _entrySceneName = "2_MainScene";
};

}  // namespace vantor
