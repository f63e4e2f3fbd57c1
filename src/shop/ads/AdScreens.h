#pragma once

#include "engine/base/Event.h"
#include "engine/base/Math.h"
#include "engine/base/Task.h"
#include "engine/scene/Component.h"

namespace engine {
class CanvasGroup;
}

namespace vantor {

class AdActionData;
class AdsAnalyticsController;

// Covers the game while it waits for an ad. Short waits don't show it.
class LoadingScreenScript : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  // There is no ad. The game can be touched again.
  void TellNone();
  void OnWake() override;
  void OnStart() override;

 private:
  engine::Task<> Appear();

  engine::Ref<engine::CanvasGroup> canvasGroup;
  float timeBeforeRealDisplay = 0;                 // seconds
  engine::Ref<engine::SceneObject> waiting, none;  // what it shows meanwhile, and when it was in vain
};

// Lies behind an ad that gives a reward. If the ad never tells its end, players find a button here that gives it.
class WaitingForRewardScreenScript : public LoadingScreenScript {
 public:
  static void Describe(engine::TypeBuilder& type);
  engine::Event<void()> OnGetRewardClicked;

  engine::Task<> Init(engine::Ptr<AdsAnalyticsController> adsAnalytics, engine::Ptr<AdActionData> adData);
  void OnGetRewardClick();

  void OnWake() override;
  void OnDisable() override;

 private:
  float timeBeforeGetRewardDisplay = 0;  // seconds
  engine::Ref<engine::SceneObject> getRewardButton;
  engine::Ptr<AdActionData> _adData;
  engine::Ptr<AdsAnalyticsController> _adsAnalytics;
};

// Turns its object, whatever the game's time does.
class UIRotator : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnFrame() override;

 private:
  engine::Vector3 rotationSpeed{0, 0, 180};  // degrees per second
};

}  // namespace vantor
