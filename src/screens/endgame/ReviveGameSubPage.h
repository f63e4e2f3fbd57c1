#pragma once

#include "screens/endgame/AEndGameSubPage.h"
#include "ui/buttons/RewardedAds.h"

namespace engine {
class FeedbackPlayer;
class Label;
}  // namespace engine

namespace vantor {

class ARewardedButtonAny;

// For analytics: the run goes on after its end.
struct AnalyticsReviveEvent {};

// Offers another train for an ad, for some seconds. Who doesn't want it is defeated.
class ReviveGameSubPage : public AEndGameSubPage {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnWake() override;
  void Show() override;
  void Hide() override;
  bool IsFollowed() const override { return _isDeclined; }

 protected:
  void OnHomeButtonClicked() override;

 private:
  engine::Task<> RunCountdown();
  engine::Task<> WaitASecond();
  void StopCountdown();
  void OnAdClicked();
  void OnAdEnded(AD_STATUS status);
  void ShowDefeatPage();

  engine::Ref<ARewardedButtonAny> _adRespawnButton;
  engine::Ref<engine::Label> _countdownText;
  engine::Ref<engine::FeedbackPlayer> _countdownFeedback;
  std::string _countdownTextFormat;
  engine::Task<> _countdown;
  bool _isDeclined = false;
};

}  // namespace vantor
