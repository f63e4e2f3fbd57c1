/*
 * Gathers frame durations into running figures, so that statistics need no list of all frames.
 * AddFrame updates the extremes, the totals, the time spent in each group of frame rates and a
 * short list of the slowest frames; the other methods derive their numbers and texts from these.
 */
#include "devtools/overlays/PerformanceStats.h"

#include <algorithm>

#include "engine/base/Format.h"

namespace vantor {

using engine::Format;

namespace {

constexpr float kFpsOfGroup = 10;
constexpr size_t kSlowestFrames = 25;

std::string Highlighted(const std::string& text) { return "<color=#00ffff>" + text + "</color>"; }
std::string Highlighted(float fps) { return Highlighted(Format("{0:0.#}", fps)); }

}  // namespace

void PerformanceStats::AddFrame(float seconds) {
  if (seconds < 0) return;
  const float fps = 1 / seconds;
  // The first frame sets both extremes, as the initial 0 would otherwise stay the minimum forever.
  _minFps = _framesCount > 0 ? std::min(_minFps, fps) : fps;
  _maxFps = _framesCount > 0 ? std::max(_maxFps, fps) : fps;
  ++_framesCount;
  _totalTime += seconds;
  // A frame of 0.04 seconds runs at 25 fps and falls into group 2. Faster rates than the last
  // group covers, even the infinite one of a frame of 0 seconds, count there.
  const float group = std::min(fps / kFpsOfGroup, static_cast<float>(kGroups - 1));
  _durationInPercentile[static_cast<size_t>(group)] += seconds;

  if (_slowestFrames.size() == kSlowestFrames) {
    // The list runs from longest to shortest, so a frame shorter than the last entry can't belong
    // to it.
    if (seconds < _slowestFrames.back()) return;
    _slowestFrames.pop_back();
  }
  // Finds the place that keeps the order; equal durations go behind those already there.
  _slowestFrames.insert(std::ranges::upper_bound(_slowestFrames, seconds, std::greater()), seconds);
}

float PerformanceStats::AvgFps() const {
  // Divides frames by time rather than averaging the rates: frames of 0.1 and 0.3 seconds give 5.
  return _totalTime > 0 ? static_cast<float>(static_cast<double>(_framesCount) / _totalTime) : 0;
}

PerformanceStats::Group PerformanceStats::GetPercentileRange(int index) const {
  index = std::clamp(index, 0, kGroups - 1);
  const float min = static_cast<float>(index) * kFpsOfGroup, max = min + kFpsOfGroup;
  // The share is of time, not of frames, so one long frame weighs more than many short ones.
  return {static_cast<float>(_durationInPercentile[static_cast<size_t>(index)] / _totalTime), min, max,
          Format("{0:0.#} - {1:0.#}{2}", min, max, index == kGroups - 1 ? "+" : "")};
}

std::string PerformanceStats::SlowestFramesText(size_t most) const {
  std::string text;
  for (size_t i = 0; i < std::min(most, _slowestFrames.size()); ++i) {
    text += (i > 0 ? ", " : "") + Format("{0:0}", _slowestFrames[i] * 1000);
  }
  return text;
}

std::string PerformanceStats::ToString() const {
  if (_framesCount == 0) return "Scene: " + _scene + " (no data)";
  std::string text = "Scene: " + _scene + "\n\tMin: " + Highlighted(MinFps()) + ", max: " + Highlighted(MaxFps()) +
                     ", avg: " + Highlighted(AvgFps()) + "\n\tGroups:";
  for (int i = 0; i < kGroups; ++i) {
    const Group group = GetPercentileRange(i);
    text += "  " + group.name + ": " + Highlighted(Format("{0:0.#}%", group.timeFraction * 100));
  }
  return text + "\n\tSlowest frames (ms): " + SlowestFramesText(kSlowestFrames) + "\n";
}

}  // namespace vantor
