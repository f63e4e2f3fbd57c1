/*
 * Works out play time on request from two lists: the spans out of focus and the moments of the
 * resets. OnAppFocus opens a span when the focus goes and closes it when it returns. AsyncInit
 * subscribes it and ResetService ends the subscription, so AsyncInit has to run again after a
 * reset. Neither list is emptied, which is why earlier moments can still be asked about.
 */
#include "framework/time/GameTimerService.h"

#include <algorithm>
#include <limits>

#include "engine/base/App.h"
#include "engine/base/Clock.h"
#include "engine/types/Describe.h"

namespace vantor {

namespace {

float Now() { return static_cast<float>(engine::App::Current().Clock().RealTime()); }

}  // namespace

void GameTimerService::Describe(engine::TypeBuilder& type) {
  type.Class<GameTimerService>("Zelkor.GameTimerService").Base<IService>();
}

engine::Task<ServiceInitializationResponse> GameTimerService::AsyncInit() {
  engine::App& app = engine::App::Current();
  _appFocus = app.FocusChanged.Subscribe(this, &GameTimerService::OnAppFocus);
  if (app.HasFocus()) OnAppFocus(true);  // it may have come back since the last reset
  co_return ServiceInitializationResponse::Success;
}

void GameTimerService::ResetService() {
  // Added as the clock goes on, so the list stays sorted, as the binary search in
  // GetCorrespondingTimeAtReset needs.
  _timesAtReset.push_back(Now());
  _appFocus.Dispose();
}

void GameTimerService::OnAppFocus(bool hasFocus) {
  const FOCUS_STATE state = hasFocus ? FOCUS_STATE::ON : FOCUS_STATE::OFF;
  // A repeated state must not open a second span, or the same time would be taken off twice.
  if (std::exchange(_lastFocusState, state) == state) return;
  if (hasFocus) {
    // The first focus after the start has no span to close, and listeners hear nothing of it.
    if (_offFocusTimespans.empty()) return;
    _offFocusTimespans.back().end = Now();
  } else {
    _offFocusTimespans.push_back({Now(), std::numeric_limits<float>::infinity()});
  }
  OnFocusChanged.Raise(hasFocus);
}

float GameTimerService::GetRealtimeSinceReset() const { return Now() - GetCorrespondingTimeAtReset(Now()); }
float GameTimerService::GetPlaytimeSinceReset() const { return GetPlaytimeSinceReset(Now()); }
float GameTimerService::GetPlaytimeSinceStartup() const { return GetPlaytimeSinceStartup(Now()); }
float GameTimerService::GetTimeOffFocusSinceReset() const {
  return GetTimeOffFocusBetween(GetCorrespondingTimeAtReset(Now()), Now());
}
float GameTimerService::GetTimeOffFocusSinceStartup() const { return GetTimeOffFocusBetween(0, Now()); }

float GameTimerService::GetPlaytimeSinceReset(float timeSinceStartup) const {
  const float reset = GetCorrespondingTimeAtReset(timeSinceStartup);
  return timeSinceStartup - reset - GetTimeOffFocusBetween(reset, timeSinceStartup);
}

float GameTimerService::GetPlaytimeSinceStartup(float timeSinceStartup) const {
  return timeSinceStartup - GetTimeOffFocusBetween(0, timeSinceStartup);
}

float GameTimerService::GetCorrespondingTimeAtReset(float timeSinceStartup) const {
  // Finds the first reset after the moment; the one before it counts, even if it is at that very
  // moment.
  const auto next = std::ranges::upper_bound(_timesAtReset, timeSinceStartup);
  return next != _timesAtReset.begin() ? *std::prev(next) : 0;
}

float GameTimerService::GetTimeOffFocusBetween(float timeAtReset, float timeSinceStartup) const {
  float time = 0;
  for (const OffFocusTimespan& span : _offFocusTimespans) {
    // The overlap of span and window. A span outside gives a negative number, which becomes 0; an
    // open one ends at the asked moment.
    time += std::max(0.0f, std::min(timeSinceStartup, span.end) - std::max(timeAtReset, span.start));
  }
  return time;
}

}  // namespace vantor
