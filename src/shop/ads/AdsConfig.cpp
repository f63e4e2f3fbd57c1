/*
 * Finds the settings asset that holds the two screens around ads and checks that both are set;
 * AsyncInit of AdsService takes it through Instance and fails the start without it.
 */
#include "shop/ads/AdsConfig.h"

#include "core/log/ZelLog.h"
#include "core/services/ConfigGetter.h"
#include "engine/types/Describe.h"
#include "shop/ads/AdScreens.h"

namespace vantor {

void AdsConfig::Describe(engine::TypeBuilder& type) {
  type.Class<AdsConfig>("Zelkor.Ads.AdsConfig")
      .Base<engine::DataAsset>()
      .Field("rewardWaitingScreenPrefab", &AdsConfig::rewardWaitingScreenPrefab)
      .Option("Required")
      .Field("loadingScreenPrefab", &AdsConfig::loadingScreenPrefab)
      .Option("Required");
}

engine::Ptr<AdsConfig> AdsConfig::Instance() {
  auto config = ConfigGetter::GetConfigOrCreateInEditor<AdsConfig>("ZelkorServices/Ads", "AdsService");
  // A missing asset goes back as null without a message from here; the error below is for an asset
  // that was found with a prefab missing.
  if (!config || (config->loadingScreenPrefab && config->rewardWaitingScreenPrefab)) return config;
  ZelLog::Error("Missing prefabs for Loading Screen or Reward Waiting Screen on the AdsConfig");
  return {};
}

bool AdsConfig::IsCorrectlyConfigured() const {
  // With both prefabs missing just the loading screen is logged.
  if (!loadingScreenPrefab) {
    ZelLog::Error("ADS CONFIG : NO PREFAB HAS BEEN FOUND FOR THE LOADING SCREEN");
  } else if (!rewardWaitingScreenPrefab) {
    ZelLog::Error("ADS CONFIG : NO PREFAB HAS BEEN FOUND FOR THE REWARD WAITING SCREEN");
  }
  return loadingScreenPrefab && rewardWaitingScreenPrefab;
}

}  // namespace vantor
