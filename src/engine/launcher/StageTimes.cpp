/*
 * Splits the working time of a frame among its stages. Begin starts the clock, and End gives its
 * stage what has passed since the call before it, so the stages must end in the order in which
 * they run. The end of Stage::FrameEnd closes the frame and adds it to the totals, from which
 * ToText makes averages.
 */
#include "engine/launcher/StageTimes.h"

#include <fmt/format.h>

#include <numeric>
#include <utility>

#include "engine/base/WorkedTime.h"

namespace engine {

namespace {

constexpr int kLoadingFrames = 60;
constexpr const char* kNames[] = {"input",        "fixed steps", "posted work", "updates",   "waits",    "motion",
                                  "late updates", "destruction", "layout",      "rendering", "frame end"};
static_assert(std::size(kNames) == static_cast<size_t>(Stage::Count));

}  // namespace

void StageTimes::Begin() {
  _last = WorkedMilliseconds();
  _frame = {};
}

void StageTimes::End(Stage stage) {
  const double now = WorkedMilliseconds();
  _frame[static_cast<size_t>(stage)] = now - std::exchange(_last, now);
  // The counter goes up at the end of a frame alone; frames 1 to 60 are dropped and the 61st is
  // the first that counts.
  if (stage != Stage::FrameEnd || ++_frames <= kLoadingFrames) return;
  for (size_t i = 0; i < _frame.size(); ++i) _total[i] += _frame[i];
  const double sum = std::accumulate(_frame.begin(), _frame.end(), 0.0);
  if (sum <= _slowestSum) return;
  _slowestSum = sum;
  _slowest = _frame;
}

std::string StageTimes::ToText() const {
  const int frames = _frames - kLoadingFrames;
  if (frames <= 0) return fmt::format("Times are taken after {} frames.\n", kLoadingFrames);
  std::string text = "Milliseconds a frame: on average, in the slowest one\n";
  const auto add = [&text](const char* name, double average, double slowest) {
    text += fmt::format("  {:<12} {:7.3f} {:7.3f}\n", name, average, slowest);
  };
  for (size_t i = 0; i < _total.size(); ++i) add(kNames[i], _total[i] / frames, _slowest[i]);
  add("all", std::accumulate(_total.begin(), _total.end(), 0.0) / frames, _slowestSum);
  return text;
}

}  // namespace engine
