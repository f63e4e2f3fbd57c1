#pragma once

#include "engine/scene/Component.h"
#include "progress/rewards/Reward.h"

namespace engine {
class CanvasGroup;
}

namespace vantor {

class GameButton;
class RewardView;
class UIService;

// What the end-game page shows for one of the ways in which a run ends.
class AEndGameSubPage : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  void Init(engine::Ref<UIService> uiService, Reward reward);
  virtual void Show();
  virtual void Hide();
  virtual bool IsFollowed() const { return false; }  // by another end of the same run

  void OnWake() override { SetVisible(false); }

 protected:
  // By default the player goes home.
  virtual void OnHomeButtonClicked();
  void SetReward(Reward reward);

  engine::Ref<UIService> _uiService;
  Reward _reward;

 private:
  engine::Task<> IgnoreTapsOfTheFight();
  void SetVisible(bool visible);
  void UpdateRewardVisual();

  engine::Ref<engine::CanvasGroup> _canvasGroup;
  engine::Ref<GameButton> _homeButton;
  engine::Ref<RewardView> _rewardView;
  engine::Subscription _home;
};

}  // namespace vantor
