#pragma once

#include <algorithm>
#include <optional>
#include <string>

#include "engine/base/Cancellation.h"
#include "engine/scene/Component.h"
#include "framework/time/ADateService.h"

namespace vantor {

// A countdown in whole seconds of a clock's UTC time, from its start time on for its duration. Without a duration it is
// in progress for ever.
class ATimer : public engine::Shared {
 public:
  explicit ATimer(engine::Ref<ADateService> dateService, float updateDeltaTime = 1)
      : ATimer(std::move(dateService), 0, 0, updateDeltaTime) {}
  ATimer(engine::Ref<ADateService> dateService, int64_t startTime, int64_t duration, float updateDeltaTime = 1);
  ~ATimer() override;

  int64_t StartTime() const { return _startTime; }  // seconds since 1970
  int64_t Duration() const { return _duration; }
  int64_t EndTime() const { return _startTime + _duration; }
  int64_t TimeLeft() const { return EndTime() - Now(); }  // negative after the end
  float ProgressionRatio() const { return 1 - static_cast<float>(TimeLeft()) / static_cast<float>(_duration); }
  bool HasBeenStarted() const { return _run.has_value(); }
  bool IsInfinite() const { return _duration < 1; }
  // At its start time it still waits, and at its end it is still in progress.
  bool IsWaitingToStart() const { return !IsInfinite() && Now() <= _startTime; }
  bool IsInProgress() const { return Now() > _startTime && !IsFinished(); }
  bool IsFinished() const { return !IsInfinite() && EndTime() < Now(); }

  void SetTimer() { _startTime = Now(); }
  void SetTimer(int64_t startTimestamp) { _startTime = startTimestamp; }
  void SetTimer(int64_t startTimestamp, int64_t duration) { _startTime = startTimestamp, _duration = duration; }
  void SetTimer(engine::UtcTime date) { SetTimer(ADateService::GetTimestampSecondsForDateUtc(date)); }
  void SetTimer(engine::UtcTime date, int64_t duration) { SetTimer(date), _duration = duration; }
  // The end comes so much earlier, but not before now.
  void RemoveTime(int64_t seconds) { _startTime -= std::min(TimeLeft(), seconds); }

  // Raises the events from now on. One that is finished only starts when it is forced to, and ends at once.
  void Start(bool forceIfFinished = false);
  void Stop();
  // From the next start on it runs as a routine of the component, and ends with that.
  void UseCoroutineForUpdate(engine::Component* runner) { _coroutineRunner = runner; }

  engine::Event<void()> StartedEvent;  // it is in progress
  engine::Event<void()> UpdatedEvent;  // after each interval
  engine::Event<void()> FinishedEvent;

  std::string ToString() const;

 private:
  int64_t Now() const { return _dateService->TimestampSecondsUtc(); }
  engine::Task<> Update(engine::CancellationToken run);

  engine::Ref<ADateService> _dateService;
  int64_t _startTime, _duration;
  float _updateDeltaTime;
  engine::Ref<engine::Component> _coroutineRunner;
  std::optional<engine::CancellationTokenSource> _run;
};

}  // namespace vantor
