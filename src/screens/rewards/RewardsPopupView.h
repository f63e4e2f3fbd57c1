#pragma once

#include "progress/rewards/Reward.h"
#include "ui/popups/GameAnimatedPopupView.h"

namespace engine {
class AnimationClip;
class ClipPlayer;
class Label;
}  // namespace engine

namespace vantor {

class AddressableImage;
class ButtonView;
class RewardResourceView;
class RewardView;

// Asks for the popup that shows what the player got; Reward::Show does that.
struct RewardsPopupConfig : AAssetConfig {
  explicit RewardsPopupConfig(vantor::Reward reward) : reward(std::move(reward)) {}
  std::string PrefabAddress() const override { return "RewardsPopupView"; }
  bool IsReusable() const override { return false; }

  const vantor::Reward reward;
};

// One picture of the show: it appears, waits for a tap, and goes. A tap also cuts its coming and going short.
class RewardPopupStep : public engine::Component {
 public:
  using IdleAction = std::function<engine::Task<>(engine::CancellationToken)>;
  static void Describe(engine::TypeBuilder& type);
  void OnWake() override;

  engine::Task<> Show() { return StartRoutine(&RewardPopupStep::RunPhases); }
  // Runs while the step waits, and is cancelled by the tap.
  void InjectCustomIdleStep(IdleAction action) { _customIdleStepAction = std::move(action); }

 private:
  engine::Task<> RunPhases();
  engine::Task<> NextTap() const;

  bool _appearanceAndIdleCanBeSkippedTogether = false;
  engine::Ref<ButtonView> _fullScreenButton;
  engine::Ref<engine::ClipPlayer> _animation;
  engine::Ptr<engine::AnimationClip> _appearanceAnimationClip, _idleAnimationClip, _finishingAnimationClip;
  IdleAction _customIdleStepAction;
};

class RewardPopupStepBoxContent : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void Init(const RewardBox& box);

 private:
  engine::Ref<engine::Label> _name;
  engine::Ref<AddressableImage> _closedBoxImage, _openedBoxImage;
};

class RewardPopupStepResourceContent : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void Init(const ARewardResource& resource);

 private:
  engine::Task<> ShowReplacement();

  engine::Ref<RewardResourceView> _rewardResourceView;
  float _showReplacementDelay = 0;
};

class RewardPopupStepSummaryContent : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnWake() override;
  void Init(const Reward& reward);

 private:
  static engine::Task<> ShowReplacements(engine::Ref<RewardView> view, float delay, engine::CancellationToken token);

  engine::Ref<RewardView> _rewardView;
  engine::Ref<RewardPopupStep> _step;
  float _showReplacementDelay = 0;
};

// Shows a reward: its box, then each thing alone that is worth it, then all together, unless that was the only one.
class RewardsPopupView : public GameAnimatedPopupView<RewardsPopupConfig> {
 public:
  static void Describe(engine::TypeBuilder& type);
  bool HasTapToClose() const override { return false; }

 protected:
  engine::Task<bool> Activate() override;
  void OnShowEnded() override { StartRoutine(&RewardsPopupView::ShowSequence).Forget(); }

 private:
  engine::Task<> ShowSequence();
  engine::Task<> ShowSteps();

  engine::Ref<RewardPopupStep> _boxStep, _resourceStep, _summaryStep;
  engine::Ref<RewardPopupStepBoxContent> _boxStepContent;
  engine::Ref<RewardPopupStepResourceContent> _resourceStepContent;
  engine::Ref<RewardPopupStepSummaryContent> _summaryStepContent;
};

}  // namespace vantor
