#pragma once

#include "engine/content/DataAsset.h"

namespace vantor {

class LoadingScreenScript;
class WaitingForRewardScreenScript;

// The settings asset "ZelkorServices/Ads/AdsService": the screens around ads.
class AdsConfig : public engine::DataAsset {
 public:
  static void Describe(engine::TypeBuilder& type);
  // None, after a word to the log, when there is no such asset or a screen is missing.
  static engine::Ptr<AdsConfig> Instance();
  bool IsCorrectlyConfigured() const;

  engine::Ref<WaitingForRewardScreenScript> rewardWaitingScreenPrefab;
  engine::Ref<LoadingScreenScript> loadingScreenPrefab;
};

}  // namespace vantor
