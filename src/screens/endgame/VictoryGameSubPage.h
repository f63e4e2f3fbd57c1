/*
 * Declares the sub page for a won stage, whose ad button is wired in OnWake and whose titles are
 * chosen in Show.
 */
#pragma once

#include "core/services/ServicesManager.h"
#include "screens/endgame/AEndGameSubPage.h"
#include "ui/buttons/RewardedAds.h"

namespace engine {
class FeedbackPlayer;
}

namespace vantor {

class ARewardedButtonAny;
class StageSequenceView;

// The mail has arrived. An ad doubles the reward, once.
class VictoryGameSubPage : public AEndGameSubPage {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnWake() override;
  void Show() override;

 private:
  void OnAdClicked();
  void OnAdEnded(AD_STATUS status);

  engine::Ref<ARewardedButtonAny> _adDoubleRewardButton;
  engine::Ref<engine::FeedbackPlayer> _adDoubleRewardFeedback;
  engine::Ref<StageSequenceView> _stageButtonHolder;
  // Either may be missing. Show turns one on and the other off.
  engine::Ref<engine::SceneObject> _stageCompletedTitle, _chapterCompletedTitle;
  // Cleared by Show, set by the first successful ad after it.
  bool _rewardDoubled = false;
};

}  // namespace vantor
