#pragma once

#include "core/services/ServiceWrapper.h"

namespace vantor {

// How one start-up went. Times are seconds of real time since the application's start; -1 means not yet.
struct ServicesTimelineInfo {
  static void Describe(engine::TypeBuilder& type);

  std::vector<ServiceInitStats> entries;  // in the order in which the services ended
  float startTime = -1, endTime = -1;

  float Duration() const { return startTime < 0 || endTime < 0 ? 0 : endTime - startTime; }
};

class ServicesInitializerStats {
 public:
  int RetryCount() const { return _retryCount; }
  const ServicesTimelineInfo& Timeline() const { return _timeline; }  // of the last start-up
  float StartTime() const { return _timeline.startTime; }
  float EndTime() const { return _timeline.endTime; }
  float Duration() const { return _timeline.Duration(); }
  float DurationNow() const;
  bool IsTimelineRunning() const { return _timeline.startTime >= 0 && _timeline.endTime < 0; }

  engine::Event<void(float)> OnTimelineStart;  // with the start time
  engine::Event<void(const ServicesTimelineInfo&)> OnTimelineCompleted;
  engine::Event<void()> OnTimelineReset;

  // --- for the start-up ---
  void StartTimeline();
  void Add(const ServiceInitStats& service);
  void CompleteTimeline();
  void Reset();

 private:
  int _retryCount = 0;
  ServicesTimelineInfo _timeline;
};

}  // namespace vantor
