/*
 * Describes the loading settings to the type system and fetches their asset through ConfigGetter.
 * Fields that data leaves out keep the defaults of the class.
 */
#include "app/road/GameLoadingConfig.h"

#include "core/services/ConfigGetter.h"
#include "engine/types/Describe.h"
#include "ui/loading/ALoadingScreenView.h"

namespace vantor {

void GameLoadingConfig::Describe(engine::TypeBuilder& type) {
  type.Class<GameLoadingConfig>("Zelkor.GameLoading.GameLoadingConfig")
      .Base<engine::DataAsset>()
      .Field("_loadingScreenViewPrefab", &GameLoadingConfig::_loadingScreenViewPrefab)
      .Field("_persistentSceneName", &GameLoadingConfig::_persistentSceneName)
      .Field("_entrySceneName", &GameLoadingConfig::_entrySceneName);
}

// Keeps nothing itself: each call goes to ConfigGetter, so LoadGame holds on to the result for its
// two scene names.
engine::Ptr<GameLoadingConfig> GameLoadingConfig::Instance() {
  return ConfigGetter::GetConfigOrCreateInEditor<GameLoadingConfig>("ZelkorServices/Core", "GameLoading");
}

}  // namespace vantor
