#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

namespace vantor {

// How fast the frames of a scene came, or those of all scenes.
class PerformanceStats {
 public:
  static constexpr int kGroups = 6;  // of frame rates: 0 - 10 up to 50 - 60+
  struct Group {
    float timeFraction;  // not a number before the first frame
    float minFps, maxFps;
    std::string name;
  };

  explicit PerformanceStats(std::string scene) : _scene(std::move(scene)) {}
  void AddFrame(float seconds);
  void Clear() { *this = PerformanceStats(std::move(_scene)); }

  const std::string& Scene() const { return _scene; }
  // 0 without frames.
  float MinFps() const { return _framesCount > 0 ? _minFps : 0; }
  float MaxFps() const { return _framesCount > 0 ? _maxFps : 0; }
  float AvgFps() const;
  Group GetPercentileRange(int index) const;
  const std::vector<float>& SlowestFrames() const { return _slowestFrames; }  // seconds, the longest first
  std::string SlowestFramesText(size_t most) const;                           // milliseconds
  std::string ToString() const;

 private:
  std::string _scene;
  int64_t _framesCount = 0;
  double _totalTime = 0;  // seconds
  float _minFps = 0, _maxFps = 0;
  std::array<double, kGroups> _durationInPercentile{};
  std::vector<float> _slowestFrames;
};

}  // namespace vantor
