/*
 * Shows the time left until a timestamp, renewed once a second by a routine, and raises an event
 * at the end. Initialize and OnEnable both go through StartTimer, which stops the old routine
 * first, so there is one countdown at a time even when SetActive enables the component in between.
 * FuncTimerView asks a function for the next end each time one has passed.
 */
#include "ui/buttons/TimerView.h"

#include "backend/clock/OnlineDateService.h"
#include "engine/base/Format.h"
#include "engine/interface/Label.h"
#include "engine/types/Describe.h"
#include "framework/time/TimeServiceHelper.h"

namespace vantor {

using namespace engine;

void TimerView::Describe(TypeBuilder& type) {
  type.Class<TimerView>("Zelkor.UI.Components.TimerView")
      .Base<Component>()
      .Field("timerText", &TimerView::timerText)
      .Option("Required")
      .Field("_endTimestampMs", &TimerView::_endTimestampMs)
      .Field("_textTemplate", &TimerView::_textTemplate);
}

void TimerView::Initialize(int64_t endTimestampMs, std::optional<std::string> textTemplate) {
  _endTimestampMs = endTimestampMs;
  if (textTemplate) _textTemplate = std::move(*textTemplate);
  Owner().SetActive(endTimestampMs > 0);
  StartTimer();
}

void TimerView::StartTimer() {
  StopAllRoutines();
  if (_endTimestampMs > 0) StartRoutine(&TimerView::Tick).Forget();
}

Task<> TimerView::Tick() {
  while (true) {
    const auto& clock = _onlineDateService.TryCache();
    // Without a clock the value is -1, which hides the text, and the loop tries again a second
    // later.
    const int64_t remaining = clock ? _endTimestampMs - clock->TimestampMillisecondsUtc() : -1;
    timerText->Owner().SetActive(remaining >= 0);
    const std::string time = FormatTime(remaining / 1000);
    timerText->SetText(_textTemplate.empty() ? time : Format(_textTemplate, time));
    co_await RealSeconds(1);
    // This tests the value from before the pause. With 1500 ms left the text shows 1s, then 0s at
    // about 500, then hides at about -500, and the event follows one second after that.
    if (clock && remaining < 1) co_return TriggerTimerEnded();
  }
}

void FuncTimerView::Describe(TypeBuilder& type) {
  type.Class<FuncTimerView>("Zelkor.UI.Components.FuncTimerView").Base<TimerView>();
}

void FuncTimerView::Initialize(std::function<int64_t()> getEndTimestampMs) {
  _getEndTimestampMs = std::move(getEndTimestampMs);
  TimerView::Initialize(_getEndTimestampMs());
}

void FuncTimerView::TriggerTimerEnded() {
  TimerView::TriggerTimerEnded();
  // Listeners hear of the old end before the next is asked for; an answer of 0 hides the timer and
  // ends the chain. There may be no function if a saved timestamp started the countdown.
  if (_getEndTimestampMs) TimerView::Initialize(_getEndTimestampMs());
}

}  // namespace vantor
