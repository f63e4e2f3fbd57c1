/*
 * Runs the popup that shows a reward as a row of steps. Once the popup is shown, ShowSequence runs
 * ShowSteps, which switches on one step at a time, fills its content and waits for the step's
 * Show. Each Show goes through appearance, idle and finishing, moved on by taps on the full-screen
 * button. Replacements run beside this: the resource content starts its own after a delay, while
 * the summary content hands its sequence to the step as an idle action, which the tap cancels.
 */
#include "screens/rewards/RewardsPopupView.h"

#include "core/async/AsyncHelper.h"
#include "core/log/ZelLog.h"
#include "engine/base/Waits.h"
#include "engine/interface/Label.h"
#include "engine/motion/ClipPlayer.h"
#include "engine/types/Describe.h"
#include "screens/rewards/RewardView.h"
#include "ui/components/ButtonView.h"
#include "ui/images/AddressableImage.h"

namespace vantor {

// --- a step ---

void RewardPopupStep::Describe(engine::TypeBuilder& type) {
  type.Class<RewardPopupStep>()
      .Base<Component>()
      .Field("_appearanceAndIdleCanBeSkippedTogether", &RewardPopupStep::_appearanceAndIdleCanBeSkippedTogether)
      .Field("_fullScreenButton", &RewardPopupStep::_fullScreenButton)
      .Field("_animation", &RewardPopupStep::_animation)
      .Field("_appearanceAnimationClip", &RewardPopupStep::_appearanceAnimationClip)
      .Option("Required")
      .Field("_idleAnimationClip", &RewardPopupStep::_idleAnimationClip)
      .Option("Required")
      .Field("_finishingAnimationClip", &RewardPopupStep::_finishingAnimationClip)
      .Option("Required");
}

void RewardPopupStep::OnWake() {
  if (!_animation) _animation = Get<engine::ClipPlayer>();
  // RunPhases plays the clips by these names, so both places must agree.
  _animation->AddClip(_appearanceAnimationClip, "Appearance");
  _animation->AddClip(_idleAnimationClip, "Idle");
  _animation->AddClip(_finishingAnimationClip, "Finishing");
}

engine::Task<> RewardPopupStep::NextTap() const {
  return _fullScreenButton ? WaitAction(_fullScreenButton->OnClick) : engine::Task<>::From();
}

engine::Task<> RewardPopupStep::RunPhases() {
  // Listening starts before the clip does, so that a tap during the appearance is caught. The same
  // task may be used again for the idle phase below.
  engine::Task<> tap = NextTap();
  const engine::Task<> appearance = _animation->PlayAsync("Appearance");
  _animation->Sample();  // it is seen already in this frame
  co_await engine::WhenAny(appearance, tap);

  _animation->Play("Idle");
  // A tap that cut the appearance short has finished its task, and waiting for that again would
  // end the idle phase at once. So a new tap is asked for, unless one tap may end both phases.
  if (!_appearanceAndIdleCanBeSkippedTogether) tap = NextTap();
  const engine::CancellationTokenSource idle;
  // Runs beside the wait and isn't awaited, so a long action doesn't hold up the tap.
  if (_customIdleStepAction) _customIdleStepAction(idle.Token()).Forget();
  co_await tap;
  idle.Cancel();

  // Needs a tap of its own, since the last one has been used up; the clip's end or that tap
  // finishes the step, whichever is first.
  co_await engine::WhenAny(_animation->PlayAsync("Finishing"), NextTap());
}

// --- what steps show ---

void RewardPopupStepBoxContent::Describe(engine::TypeBuilder& type) {
  type.Class<RewardPopupStepBoxContent>()
      .Base<Component>()
      .Field("_name", &RewardPopupStepBoxContent::_name)
      .Field("_closedBoxImage", &RewardPopupStepBoxContent::_closedBoxImage)
      .Option("Required")
      .Field("_openedBoxImage", &RewardPopupStepBoxContent::_openedBoxImage)
      .Option("Required");
}

void RewardPopupStepBoxContent::Init(const RewardBox& box) {
  if (_name) _name->SetText(box.name);
  _closedBoxImage->SetSprite(box.closedBoxSprite);
  _openedBoxImage->SetSprite(box.openedBoxSprite);
}

void RewardPopupStepResourceContent::Describe(engine::TypeBuilder& type) {
  type.Class<RewardPopupStepResourceContent>()
      .Base<Component>()
      .Field("_rewardResourceView", &RewardPopupStepResourceContent::_rewardResourceView)
      .Option("Required")
      .Field("_showReplacementDelay", &RewardPopupStepResourceContent::_showReplacementDelay);
}

void RewardPopupStepResourceContent::Init(const ARewardResource& resource) {
  _rewardResourceView->SetRewardResource(resource);
  // Asked after the view has its data, because HasReplacement looks there.
  if (_rewardResourceView->HasReplacement()) StartRoutine(&RewardPopupStepResourceContent::ShowReplacement).Forget();
}

engine::Task<> RewardPopupStepResourceContent::ShowReplacement() {
  co_await engine::RealSeconds(_showReplacementDelay);
  // Runs as a routine of the view itself. Its token belongs to no source here, so the tap that
  // ends the idle phase doesn't cancel it, unlike in the summary.
  co_await _rewardResourceView->StartRoutine(&RewardResourceView::ShowReplacement, engine::CancellationToken());
}

void RewardPopupStepSummaryContent::Describe(engine::TypeBuilder& type) {
  type.Class<RewardPopupStepSummaryContent>()
      .Base<Component>()
      .Field("_rewardView", &RewardPopupStepSummaryContent::_rewardView)
      .Option("Required")
      .Field("_step", &RewardPopupStepSummaryContent::_step)
      .Option("Required")
      .Field("_showReplacementDelay", &RewardPopupStepSummaryContent::_showReplacementDelay);
}

void RewardPopupStepSummaryContent::OnWake() {
  // Captures the view and the delay instead of this object, as the step keeps the action and may
  // call it later. It must be injected before the step reaches its idle phase.
  _step->InjectCustomIdleStep([view = _rewardView, delay = _showReplacementDelay](engine::CancellationToken token) {
    return ShowReplacements(view, delay, std::move(token));
  });
}

engine::Task<> RewardPopupStepSummaryContent::ShowReplacements(engine::Ref<RewardView> view, float delay,
                                                               engine::CancellationToken token) {
  co_await engine::Delay(delay, token);
  // The view may be gone after the delay. The sequence checks the token before each thing, so a
  // tap leaves the remaining ones as they are.
  if (view) co_await view->ShowReplacementSequence(token);
}

void RewardPopupStepSummaryContent::Init(const Reward& reward) { _rewardView->SetReward(reward); }

// --- the popup ---

void RewardsPopupView::Describe(engine::TypeBuilder& type) {
  type.Class<RewardsPopupView>()
      .Base<IPopup>()
      .Field("_boxStep", &RewardsPopupView::_boxStep)
      .Option("Required")
      .Field("_boxStepContent", &RewardsPopupView::_boxStepContent)
      .Option("Required")
      .Field("_resourceStep", &RewardsPopupView::_resourceStep)
      .Option("Required")
      .Field("_resourceStepContent", &RewardsPopupView::_resourceStepContent)
      .Option("Required")
      .Field("_summaryStep", &RewardsPopupView::_summaryStep)
      .Option("Required")
      .Field("_summaryStepContent", &RewardsPopupView::_summaryStepContent)
      .Option("Required");
}

engine::Task<bool> RewardsPopupView::Activate() {
  // All steps are off before the popup is activated, so that none is seen ahead of its turn.
  for (const auto& step : {_boxStep, _resourceStep, _summaryStep}) step->Owner().SetActive(false);
  return GameAnimatedPopupView::Activate();
}

// The player has his reward already: whatever fails, the popup goes.
engine::Task<> RewardsPopupView::ShowSequence() {
  try {
    // Awaited inside the try, so that an exception from any step arrives here and Close is still
    // reached.
    co_await StartRoutine(&RewardsPopupView::ShowSteps);
  } catch (...) {
    ZelLog::Exception(std::current_exception(), this);
  }
  Close();
}

engine::Task<> RewardsPopupView::ShowSteps() {
  // A copy that lives as long as this coroutine, so the steps don't lean on the config during
  // their waits.
  const Reward reward = config->reward;
  if (reward.HasBox()) {
    _boxStep->Owner().SetActive(true);
    _boxStepContent->Init(reward.Box());
    co_await _boxStep->Show();
    _boxStep->Owner().SetActive(false);
  }
  // alone counts the things that get a step of their own, all counts those that aren't hidden.
  int alone = 0, all = 0;
  for (const auto& resource : reward.GetSortedResources()) {
    const RewardVisualData data = resource->GetVisualData();
    if (!data.hidden) ++all;
    if (!data.showAsSeparateStep) continue;
    ++alone;
    // One step object serves all things in turn, so it is switched off after each and filled anew
    // for the next.
    _resourceStep->Owner().SetActive(true);
    _resourceStepContent->Init(*resource);
    co_await _resourceStep->Show();
    _resourceStep->Owner().SetActive(false);
  }
  // One shown thing with its own step makes 1 and 1, and the summary would only repeat it. With a
  // second thing that has no step it is 1 and 2, and the summary comes. It also comes when nothing
  // was shown alone, since alone is then 0.
  if (alone == 1 && all == 1) co_return;
  _summaryStep->Owner().SetActive(true);
  _summaryStepContent->Init(reward);
  // This step isn't switched off afterwards, as ShowSequence closes the popup next.
  co_await _summaryStep->Show();
}

}  // namespace vantor
