#include "framework/startup/ServicesInitializerStats.h"

#include "engine/base/App.h"
#include "engine/base/Clock.h"
#include "engine/types/Describe.h"

namespace vantor {

namespace {

float RealTime() { return static_cast<float>(engine::App::Current().Clock().RealTime()); }

}  // namespace

void ServicesTimelineInfo::Describe(engine::TypeBuilder& type) {
  type.Class<ServicesTimelineInfo>("Zelkor.ServicesManagerNS.ServicesTimelineInfo")
      .Field("entries", &ServicesTimelineInfo::entries)
      .Field("startTime", &ServicesTimelineInfo::startTime)
      .Field("endTime", &ServicesTimelineInfo::endTime);
}

float ServicesInitializerStats::DurationNow() const { return StartTime() < 0 ? 0 : RealTime() - StartTime(); }

void ServicesInitializerStats::StartTimeline() {
  if (IsTimelineRunning()) return;
  _timeline = {};
  _timeline.startTime = RealTime();
  OnTimelineStart.Raise(_timeline.startTime);
}

// Services that have kept their success from an earlier start-up are no part of this one.
void ServicesInitializerStats::Add(const ServiceInitStats& service) {
  const bool hasEnded = service.status == ServiceStatus::SUCCESS || service.status == ServiceStatus::FAILURE;
  if (hasEnded && service.startTime >= StartTime()) _timeline.entries.push_back(service);
}

void ServicesInitializerStats::CompleteTimeline() {
  _timeline.endTime = RealTime();
  OnTimelineCompleted.Raise(_timeline);
}

void ServicesInitializerStats::Reset() {
  _timeline = {};
  ++_retryCount;
  OnTimelineReset.Raise();
}

}  // namespace vantor
