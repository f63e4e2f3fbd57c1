/*
 * Fills one card of the train road with its number, reward and price, shows its state and handles
 * its buy button. Init takes the data for an index from the game's config, then asks the page for
 * the state. SetState jumps to a state, while TransiteToState plays the way there with the clip
 * and the progress bar side by side. A click only asks the service to buy; the page then starts
 * the transitions when it hears that the road has changed.
 */
#include "meta/road/TrainRoadWaypointCard.h"

#include <algorithm>

#include "configuration/game/GameConfigDTO.h"
#include "configuration/game/GameConfigService.h"
#include "core/log/ZelLog.h"
#include "core/motion/AnimationHelper.h"
#include "core/services/GetService.h"
#include "engine/base/Format.h"
#include "engine/base/Waits.h"
#include "engine/interface/Label.h"
#include "engine/motion/AnimationClip.h"
#include "engine/motion/ClipPlayer.h"
#include "engine/motion/Tween.h"
#include "engine/types/Describe.h"
#include "loadout/equipment/EquipmentService.h"
#include "loadout/road/TrainRoadService.h"
#include "meta/road/TrainRoadPageView.h"
#include "progress/rewards/CurrencyService.h"
#include "progress/rewards/RewardService.h"
#include "screens/rewards/CurrencyPlate.h"
#include "screens/rewards/CurrencyPriceView.h"
#include "screens/rewards/RewardResourceView.h"
#include "screens/tutorials/TutorialTag.h"
#include "ui/buttons/GameButton.h"

namespace vantor {

using State = TrainRoadWaypointState;

namespace {

// Relies on the order of the enum: Locked gives 0, Current 0.5 and Unlocked 1. A new state in
// between would shift these values.
float StateToProgressBar(State state) { return static_cast<float>(state) / 2; }

struct Timing {
  float delay, length;  // parts of the whole transition
  engine::Ease ease;
};
// The way through the bought card lights up first, and then that to the next one.
Timing TimingOf(State from, State to) {
  // If both clips last 2 seconds, the bought card's bar goes from 0.5 to 1 in the first second,
  // and the next card's bar from 0 to 0.5 in the second one.
  if (from == State::Current && to == State::Unlocked) return {0, 0.5f, engine::Ease::InExpo};
  if (from == State::Locked && to == State::Current) return {0.5f, 0.5f, engine::Ease::OutExpo};
  // Other changes fill the bar over the whole duration, without a delay.
  return {0, 1, engine::Ease::InOutQuad};
}

}  // namespace

void TrainRoadWaypointCard::Describe(engine::TypeBuilder& type) {
  type.Class<TrainRoadWaypointCard>("Game.Meta.TrainRoad.UI.TrainRoadWaypointCard")
      .Base<Component>()
      .Field("_animation", &TrainRoadWaypointCard::_animation)
      .Option("Required")
      .Field("_button", &TrainRoadWaypointCard::_button)
      .Option("Required")
      .Field("_tutorialTag", &TrainRoadWaypointCard::_tutorialTag)
      .Option("Required")
      .Field("_priceText", &TrainRoadWaypointCard::_priceText)
      .Option("Required")
      .Field("_progressBar", &TrainRoadWaypointCard::_progressBar)
      .Option("Required")
      .Field("_number", &TrainRoadWaypointCard::_number)
      .Option("Required")
      .Field("_notEnoughColor", &TrainRoadWaypointCard::_notEnoughColor)
      .Field("_train", &TrainRoadWaypointCard::_train)
      .Option("Required")
      .Field("_locked", &TrainRoadWaypointCard::_locked)
      .Option("Required")
      .Field("_current", &TrainRoadWaypointCard::_current)
      .Option("Required")
      .Field("_unlocked", &TrainRoadWaypointCard::_unlocked)
      .Option("Required")
      .Field("_lockedToCurrent", &TrainRoadWaypointCard::_lockedToCurrent)
      .Option("Required")
      .Field("_currentToUnlocked", &TrainRoadWaypointCard::_currentToUnlocked)
      .Option("Required")
      .Field("_simpleRewardView", &TrainRoadWaypointCard::_simpleRewardView)
      .Option("Required")
      .Field("_complexRewardView", &TrainRoadWaypointCard::_complexRewardView)
      .Option("Required");
}

// Paired with OnDisable, so that a disabled card hears neither clicks nor currency changes.
void TrainRoadWaypointCard::OnEnable() {
  _button->OnClick.Add(this, &TrainRoadWaypointCard::OnButtonClicked);
  _eventSubscriptions.Subscribe(this, &TrainRoadWaypointCard::OnCurrencyChanged);
}

void TrainRoadWaypointCard::OnDisable() {
  // The button may already be gone when the card is disabled.
  if (_button) _button->OnClick.Remove(this, &TrainRoadWaypointCard::OnButtonClicked);
  _eventSubscriptions.Clear();
}

// Runs whenever the scroller makes the card visible, so a reused card may get a different index.
// The page, index and price have to be set before UpdateState, which reads all three.
void TrainRoadWaypointCard::Init(engine::Ref<TrainRoadPageView> page, int index) {
  _pageView = std::move(page);
  _index = index;
  const TrainRoadConfigDTO& config =
      GetService<GameConfigService>()->GameConfig().economy.trainRoad.at(static_cast<size_t>(index));
  // Players count from 1, while the tutorial tag below keeps the index from 0: the first card
  // shows "1" and has the tag "train_road_upgrade_button_0".
  _number->SetText(std::to_string(index + 1));
  InitReward(config);
  InitPrice(config);
  UpdateState();
  _tutorialTag->SetTag("train_road_upgrade_button_" + std::to_string(index));
}

void TrainRoadWaypointCard::InitReward(const TrainRoadConfigDTO& config) {
  // An id without a reward gives an empty Reward. When there is no main resource, both reward
  // views are hidden and neither is filled.
  const Reward reward = GetService<RewardService>()->GetReward(config.rewardId).value_or(Reward());
  const engine::Ptr<ARewardResource> main = reward.GetMainResource();
  // Currencies and train road resources go to the simple view, other groups to the complex one.
  const bool isSimple =
      main && (main->Key().group == RewardGroup::Currency || main->Key().group == RewardGroup::TrainRoadResource);
  _simpleRewardView->Owner().SetActive(main && isSimple);
  _complexRewardView->Owner().SetActive(main && !isSimple);
  if (main) (isSimple ? _simpleRewardView : _complexRewardView)->SetRewardResource(*main);
}

void TrainRoadWaypointCard::InitPrice(const TrainRoadConfigDTO& config) {
  _price = CurrencyPrice(CurrencyKeys::trainParts, config.cost);
  _priceText->SetPrice(_price);
  UpdateButtonPrice();
}

// Affordability is asked anew on each call, so this has to run again whenever the balance or the
// card's state changes.
void TrainRoadWaypointCard::UpdateButtonPrice() {
  CurrencyPriceHelper::SetPrice(_button, _price, {}, _notEnoughColor);
  CurrencyPriceHelper::ShowAffordable(_button, GetService<CurrencyService>()->IsEnough(_price));
}

// What was bought doesn't turn grey for lack of the parts that it has just cost.
void TrainRoadWaypointCard::OnCurrencyChanged(const CurrencyChanged&) {
  // Right after a purchase the page still shows the bought card as Current, so a lack of parts is
  // passed over in that state. TransiteToState refreshes the button once its animation is over.
  if (GetService<CurrencyService>()->IsEnough(_price) || _pageView->CalculateState(_index) != State::Current) {
    UpdateButtonPrice();
  }
}

// --- states ---

void TrainRoadWaypointCard::SetState(State state) {
  // Puts the state's clip on the player and applies a frame of it at once, without playing it.
  SampleFrame(SetClip(_animation, StateToClip(state)));
  // Indexes start at 0, so with 10 upgrades the last card has index 9.
  const bool isLast = _index + 1 == _trainRoadService->GetTotalUpgradeCount();
  if (isLast && state == State::Unlocked) _train->SetActive(true);  // it has arrived
  SetProgressBar(StateToProgressBar(state));
  UpdateButtonPrice();
}

void TrainRoadWaypointCard::UpdateState() { SetState(_pageView->CalculateState(_index)); }

const engine::Ptr<engine::AnimationClip>& TrainRoadWaypointCard::StateToClip(State state) const {
  switch (state) {
    case State::Locked:
      return _locked;
    case State::Current:
      return _current;
    case State::Unlocked:
      return _unlocked;
  }
  // Reached only by a value outside the enum, such as one cast from a number.
  throw engine::ArgumentOutOfRangeError("state", "A waypoint has no such state");
}

// Only the two neighbouring steps forward have clips of their own. Any other pair falls back to
// the clip of the target state, so Locked to Unlocked gives _unlocked.
const engine::Ptr<engine::AnimationClip>& TrainRoadWaypointCard::TransitionToClip(State from, State to) const {
  if (from == State::Locked && to == State::Current) return _lockedToCurrent;
  if (from == State::Current && to == State::Unlocked) return _currentToUnlocked;
  return StateToClip(to);
}

// Uses the same choice of clip as TransiteToState, so the page can match its scroll to what will
// be played.
float TrainRoadWaypointCard::GetTransitionLength(State from, State to) const {
  return TransitionToClip(from, to)->Length();
}

// The bar gets the clip's length as its duration, so both cover the same time. The button is
// refreshed only after both have ended, since OnCurrencyChanged may have skipped it in the
// meantime.
engine::Task<> TrainRoadWaypointCard::TransiteToState(State from, State to) {
  const engine::Task<> bar =
      StartRoutine(&TrainRoadWaypointCard::TransiteProgressBar, from, to, GetTransitionLength(from, to));
  const engine::Task<> clip = PlayAsync(SetClip(_animation, TransitionToClip(from, to)));
  co_await engine::WhenAll({bar, clip});
  UpdateButtonPrice();
}

engine::Task<> TrainRoadWaypointCard::TransiteProgressBar(State from, State to, float duration) {
  const Timing timing = TimingOf(from, to);
  // For Locked to Current with a duration of 2 seconds, the tween waits 1 second and then goes
  // from 0 to 0.5 within 1 second. Delay and length together never exceed the duration, so the bar
  // doesn't outlast the clip.
  const engine::Tween fills =
      engine::TweenBetween(*this, StateToProgressBar(from), StateToProgressBar(to), duration * timing.length,
                           [this](float value) { SetProgressBar(value); })
          .SetDelay(duration * timing.delay)
          .SetEase(timing.ease)
          .SetUnscaled();
  co_await fills.Ended();
}

// Moves only the upper edge: the top anchor goes to the given part of the parent's height, and a
// zero offset keeps the edge exactly there. The horizontal values are passed back unchanged.
void TrainRoadWaypointCard::SetProgressBar(float value) {
  _progressBar->SetAnchors(_progressBar->AnchorMin(), {_progressBar->AnchorMax().x, value});
  _progressBar->SetOffsetMax({_progressBar->OffsetMax().x, 0});
}

// --- buying ---

void TrainRoadWaypointCard::OnButtonClicked() {
  // Asked before the index is compared, so a card that is too expensive reports the lack of parts
  // even when it isn't the current one.
  if (!GetService<CurrencyService>()->IsEnough(_price)) return ShowLack();
  // Taken from the service and not from the page, whose shown index can lag behind while a
  // purchase is being animated.
  const int current = _trainRoadService->GetCurrentUpgradeIndex();
  if (_index != current) {
    ZEL_LOG(WARNING,
            engine::Format("Button clicked for waypoint index {0}, but it is not the current upgrade index {1}", _index,
                           current));
    return _button->PlayWiggleFeedback();
  }
  _trainRoadService->BuyCurrentUpgrade();
  // Requested after the purchase, so that the recalculation can take the new upgrade into account.
  GetService<EquipmentService>()->RequestImpactRecalculation();
}

void TrainRoadWaypointCard::ShowLack() {
  _button->PlayWiggleFeedback();
  // Besides the wiggle, an event names the missing currency, so that listeners elsewhere can
  // respond to it.
  GetService<EventDispatcherService>()->Raise(CurrencyLacked{CurrencyKeys::trainParts});
}

}  // namespace vantor
