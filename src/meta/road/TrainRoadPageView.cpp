/*
 * Shows the train road as a list of cards and plays each purchase on it. Activation copies the
 * service's current index into _shownTrainRoadIndex, and the cards take their states from that
 * copy through CalculateState. When the road changes, the page blocks input, scrolls to the bought
 * card, moves the copy on and runs the transitions of two cards together.
 */
#include "meta/road/TrainRoadPageView.h"

#include <algorithm>

#include "core/services/GetService.h"
#include "engine/types/Describe.h"
#include "loadout/road/TrainRoadService.h"
#include "meta/road/TrainRoadWaypointCard.h"
#include "meta/road/TrainRoadWaypointsScroller.h"
#include "ui/buttons/AnalyticsScreenEvents.h"
#include "ui/components/InputBlockerService.h"

namespace vantor {

using enum TrainRoadWaypointState;

namespace {
constexpr float kMiddle = 0.5f;  // of a card, and of the list
}

void TrainRoadPageView::Describe(engine::TypeBuilder& type) {
  type.Class<TrainRoadPageView>("Game.Meta.TrainRoad.UI.TrainRoadPageView")
      .Base<IPage>()
      .Field("_waypointsScroller", &TrainRoadPageView::_waypointsScroller)
      .Option("Required")
      .Operation("OnAddDebugButtonClicked", &TrainRoadPageView::OnAddDebugButtonClicked);
}

// With 3 as the shown index, waypoints 0 to 2 are Unlocked, 3 is Current and those from 4 on are
// Locked.
TrainRoadWaypointState TrainRoadPageView::CalculateState(int index) const {
  if (index == _shownTrainRoadIndex) return Current;
  return index > _shownTrainRoadIndex ? Locked : Unlocked;
}

engine::Task<bool> TrainRoadPageView::Activate() {
  co_await IPage::Activate();
  GetService<EventDispatcherService>()->Raise(AnalyticsPerformanceContextChangeEvent{"TrainRoadPage"});
  // Set before ShowItems, because a card asks CalculateState for its state as soon as it is
  // initialised.
  _shownTrainRoadIndex = _trainRoadService->GetCurrentUpgradeIndex();
  _waypointsScroller->ShowItems(_trainRoadService->GetTotalUpgradeCount());
  _waypointsScroller->GoToItem(_shownTrainRoadIndex, kMiddle, kMiddle, false);
  _defaultEventSubscriptions.Subscribe(this, &TrainRoadPageView::OnTrainRoadChanged);
  co_return true;
}

void TrainRoadPageView::UpdateVisibleItems() {
  for (const ScrollerItem* item : _waypointsScroller->VisibleItems()) {
    // Cards out of sight are left alone: Init gives them their state when they become visible.
    item->instance->Get<TrainRoadWaypointCard>()->UpdateState();
  }
}

void TrainRoadPageView::OnAddDebugButtonClicked() { _trainRoadService->ApplyNextUpgrade(); }

// --- what was bought ---

void TrainRoadPageView::OnTrainRoadChanged(const TrainRoadChanged&) {
  StartRoutine(&TrainRoadPageView::ShowClaimingAnimation).Forget();
}

engine::Task<> TrainRoadPageView::ShowClaimingAnimation() {
  // Lives as long as this coroutine, so input stays blocked through the final update too.
  const TokenHold noInput(_inputBlockerService->Block());
  const engine::Task<> steps = StartRoutine(&TrainRoadPageView::GoOn);
  // Waits for the end of the steps whatever their outcome, so that the cards reach their final
  // states; awaiting the steps again below passes a failure on.
  co_await engine::Settled(steps);
  UpdateVisibleItems();
  co_await steps;
}

engine::Task<> TrainRoadPageView::GoOn() {
  const int next = _trainRoadService->GetCurrentUpgradeIndex();
  if (next != _shownTrainRoadIndex && next != _shownTrainRoadIndex + 1) {  // only the last step of several is shown
    // With 2 shown and 5 in the service, the copy becomes 4, and only the step from 4 to 5 is
    // played. With 0 in the service it stays at 0, and the page merely scrolls there.
    _shownTrainRoadIndex = std::max(next - 1, 0);
    UpdateVisibleItems();
  }
  const int bought = _shownTrainRoadIndex;
  if (bought == next) co_return _waypointsScroller->GoToItem(next, kMiddle, kMiddle, true);
  co_await _waypointsScroller->GoToItemAsync(bought, kMiddle, kMiddle, true);
  // Moved on before the transitions, so that a card coming into view during the scroll is
  // initialised with its new state.
  _shownTrainRoadIndex = next;
  const auto boughtCard = _waypointsScroller->VisibleCard(bought), nextCard = _waypointsScroller->VisibleCard(next);
  // Without both cards in view there is nothing to animate; ShowClaimingAnimation still updates
  // the visible ones.
  if (!boughtCard || !nextCard) co_return;
  APooledScroller::AnimatedScrollParam scroll = _waypointsScroller->DefaultAnimatedScrollParam();
  scroll.useCustomDuration = true;
  // The scroll lasts as long as the longer clip: 0.8 and 1.2 seconds give 1.2.
  scroll.customDuration = std::max(boughtCard->GetTransitionLength(Current, Unlocked),  //
                                   nextCard->GetTransitionLength(Locked, Current));
  const engine::Task<> lightsUp = boughtCard->StartRoutine(&TrainRoadWaypointCard::TransiteToState, Current, Unlocked);
  const engine::Task<> wakes = nextCard->StartRoutine(&TrainRoadWaypointCard::TransiteToState, Locked, Current);
  _waypointsScroller->GoToItem(next, kMiddle, kMiddle, true, scroll);
  co_await engine::WhenAll({lightsUp, wakes});
}

}  // namespace vantor
