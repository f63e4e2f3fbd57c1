#pragma once

#include "core/services/ServicesManager.h"
#include "engine/base/Math.h"
#include "engine/scene/Component.h"

namespace engine {
class Graphic;
class Label;
}  // namespace engine

namespace vantor {

class FakeAdsProvider;
class GameTimerService;
enum class AD_TYPE;

// The card that stands for an ad. The reward is earned when all its lamps are out.
class FakeAdsDisplayer : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void Init(AD_TYPE type);
  void CloseAd();
  void FailAd();  // for developers
  void OnFrame() override;

 private:
  bool IsFullScreen() const;

  engine::Ref<engine::SceneObject> closeButton;  // of an interstitial it comes when the time is over
  engine::Ref<engine::Label> displayText, counter;
  engine::Ref<engine::SceneObject> stayWords, endWords;  // until the reward is earned, and from then on
  std::vector<engine::Ref<engine::Graphic>> lamps;
  engine::Color lampOut;

  CachedService<GameTimerService> _gameTimer;
  CachedService<FakeAdsProvider> _provider;
  AD_TYPE _adType{};
  float _startTime = 0;  // play time
  int _timeLeft = 0;
};

}  // namespace vantor
