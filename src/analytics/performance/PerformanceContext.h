#pragma once

#include <string>

#include "engine/base/Shared.h"

namespace engine {
class TypeBuilder;
}

namespace vantor {

class AnalyticsContext;
class CPUUsage;

// How the game ran in one surrounding, such as a screen. It is stored by the names of its fields.
class PerformanceContext : public engine::Shared {
 public:
  static void Describe(engine::TypeBuilder& type);
  PerformanceContext() = default;
  explicit PerformanceContext(std::string name);

  const std::string& Name() const { return _name; }
  // Whether there is enough to say something.
  bool ShouldContextBeTracked() const;
  AnalyticsContext Parameters() const;

  void RegisterFrame(float seconds);
  void RegisterCpu(const CPUUsage& usage);
  void RegisterRam(float megabytes);
  void MergeContext(const PerformanceContext& other);

 private:
  float AverageFps() const { return _elapsedTime > 0 ? static_cast<float>(_totalFrameCount) / _elapsedTime : 0; }

  std::string _name;
  float _elapsedTime = 0;
  int _totalFrameCount = 0, _verySlowFrameCount = 0, _slowFrameCount = 0, _regularFrameCount = 0, _fastFrameCount = 0;
  int _coreNumber = 0;
  float _cpuUsage = 0;  // the sum of the samples; so it is with the memory
  int _lowCpuCount = 0, _mediumCpuCount = 0, _highCpuCount = 0;
  float _maxCpuUsage = 0, _maxRamUsage = 0, _ramUsage = 0, _totalDeviceRam = 0;
  int _cpuGatherCount = 0, _ramGatherCount = 0;
};

}  // namespace vantor
