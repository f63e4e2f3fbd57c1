/*
 * Adds up frame times, CPU samples and memory samples for one named context and turns them into
 * analytics parameters. The Register methods touch nothing but counters, sums and maxima; averages
 * and shares are worked out when Parameters is called, which lets MergeContext join two contexts
 * by plain addition. Frames, CPU samples and memory samples have a counter apiece, and that
 * counter is the divisor for their sums. ShouldContextBeTracked is also the gate of a merge.
 */
#include "analytics/performance/PerformanceContext.h"

#include "analytics/performance/CPUUsage.h"
#include "analytics/performance/SystemPerformance.h"
#include "engine/types/Describe.h"
#include "framework/analytics/AnalyticsContext.h"

namespace vantor {

void PerformanceContext::Describe(engine::TypeBuilder& type) {
  using Context = PerformanceContext;
  // The strings name the stored data, not the C++ members, so a renamed member must keep its
  // string or older data no longer finds its place. A new counter needs a line here as well as in
  // MergeContext and Parameters.
  type.Class<Context>("Zelkor.GamePerformanceTracker.Context")
      .Field("_name", &Context::_name)
      .Field("_elapsedTime", &Context::_elapsedTime)
      .Field("_totalFrameCount", &Context::_totalFrameCount)
      .Field("_verySlowFrameCount", &Context::_verySlowFrameCount)
      .Field("_slowFrameCount", &Context::_slowFrameCount)
      .Field("_regularFrameCount", &Context::_regularFrameCount)
      .Field("_fastFrameCount", &Context::_fastFrameCount)
      .Field("_coreNumber", &Context::_coreNumber)
      .Field("_cpuUsage", &Context::_cpuUsage)
      .Field("_lowCpuCount", &Context::_lowCpuCount)
      .Field("_mediumCpuCount", &Context::_mediumCpuCount)
      .Field("_highCpuCount", &Context::_highCpuCount)
      .Field("_maxCpuUsage", &Context::_maxCpuUsage)
      .Field("_maxRamUsage", &Context::_maxRamUsage)
      .Field("_ramUsage", &Context::_ramUsage)
      .Field("_totalDeviceRam", &Context::_totalDeviceRam)
      .Field("_cpuGatherCount", &Context::_cpuGatherCount)
      .Field("_ramGatherCount", &Context::_ramGatherCount);
}

// Core count and memory are read once, here. A context built without a name keeps 0 for both until
// something fills in its fields.
PerformanceContext::PerformanceContext(std::string name)
    : _name(std::move(name)),
      _coreNumber(SystemPerformance::CoreNumber()),
      _totalDeviceRam(SystemPerformance::TotalRam()) {}

// It takes at least 11 frames, one CPU sample and an average above 1 frame per second; memory
// samples are not asked for. 11 frames in 12 seconds give about 0.92 and are turned down.
bool PerformanceContext::ShouldContextBeTracked() const {
  return _totalFrameCount > 10 && AverageFps() > 1 && _cpuGatherCount > 0;
}

void PerformanceContext::RegisterFrame(float seconds) {
  const float fps = 1 / seconds;
  // The limits lie half a frame below 60 and 30, so slight jitter doesn't lower the class: 0.0167
  // s is 59.9 fps and still fast, 0.034 s is 29.4 and slow, 0.07 s is 14.3 and very slow. The
  // reference picks exactly one counter, so the four classes add up to _totalFrameCount.
  int& count = fps >= 59.5f   ? _fastFrameCount
               : fps >= 29.5f ? _regularFrameCount
               : fps >= 15    ? _slowFrameCount
                              : _verySlowFrameCount;
  ++count;
  ++_totalFrameCount;
  _elapsedTime += seconds;
}

void PerformanceContext::RegisterCpu(const CPUUsage& usage) {
  // The range's numeric value is the index, so the order here must be that of the enum, and a
  // further range needs a further entry.
  int* const counts[] = {&_lowCpuCount, &_mediumCpuCount, &_highCpuCount};
  ++*counts[static_cast<int>(usage.UsageRange())];
  ++_cpuGatherCount;
  // Samples of 20 and 40 leave a sum of 60, a count of 2 and a maximum of 40; Parameters makes the
  // average of 30 from them.
  _cpuUsage += usage.Percent();
  _maxCpuUsage = std::max(_maxCpuUsage, usage.Percent());
}

void PerformanceContext::RegisterRam(float megabytes) {
  ++_ramGatherCount;
  _ramUsage += megabytes;
  _maxRamUsage = std::max(_maxRamUsage, megabytes);
}

// A context with too little data is skipped whole, its maxima included; this one is not checked.
// Name, core count and device memory stay as they are here. Since sums are merged and not
// averages, 100 frames in 2 s and 300 in 10 s become 400 in 12 s, or 33.3 fps, and not 40, the
// mean of 50 and 30.
void PerformanceContext::MergeContext(const PerformanceContext& other) {
  if (!other.ShouldContextBeTracked()) return;
  // The list holds pointers to int members, so the float sums are added by hand below. A class
  // counter left out here would make the merged shares add up to less than 1.
  for (const auto count : {&PerformanceContext::_totalFrameCount, &PerformanceContext::_verySlowFrameCount,
                           &PerformanceContext::_slowFrameCount, &PerformanceContext::_regularFrameCount,
                           &PerformanceContext::_fastFrameCount, &PerformanceContext::_lowCpuCount,
                           &PerformanceContext::_mediumCpuCount, &PerformanceContext::_highCpuCount,
                           &PerformanceContext::_cpuGatherCount, &PerformanceContext::_ramGatherCount}) {
    this->*count += other.*count;
  }
  _elapsedTime += other._elapsedTime;
  _cpuUsage += other._cpuUsage;
  _ramUsage += other._ramUsage;
  _maxCpuUsage = std::max(_maxCpuUsage, other._maxCpuUsage);
  _maxRamUsage = std::max(_maxRamUsage, other._maxRamUsage);
}

AnalyticsContext PerformanceContext::Parameters() const {
  // Casts before dividing, as two ints would give 0 for nearly every share. Without samples the
  // result is 0. The counts become fractions, not percents: 30 slow frames of 120 give 0.25. The
  // CPU and memory sums become averages in the unit of their samples.
  const auto share = [](auto part, int of) { return of > 0 ? static_cast<float>(part) / static_cast<float>(of) : 0; };
  return {{"context", _name},
          {"avg_fps", AverageFps()},
          {"frame_count", _totalFrameCount},
          {"very_slow_frame_rate", share(_verySlowFrameCount, _totalFrameCount)},
          {"slow_frame_rate", share(_slowFrameCount, _totalFrameCount)},
          {"regular_frame_rate", share(_regularFrameCount, _totalFrameCount)},
          {"fast_frame_rate", share(_fastFrameCount, _totalFrameCount)},
          {"avg_cpu_percent", share(_cpuUsage, _cpuGatherCount)},
          {"low_cpu_percent", share(_lowCpuCount, _cpuGatherCount)},
          {"medium_cpu_percent", share(_mediumCpuCount, _cpuGatherCount)},
          {"high_cpu_percent", share(_highCpuCount, _cpuGatherCount)},
          {"max_cpu_usage", _maxCpuUsage},
          {"max_ram_usage", _maxRamUsage},
          {"avg_ram", share(_ramUsage, _ramGatherCount)},
          {"total_device_ram", _totalDeviceRam},
          {"core_number", _coreNumber},
          {"elapsed_time", _elapsedTime}};
}

}  // namespace vantor
