#pragma once

#include <array>
#include <chrono>
#include <string>

#include "engine/base/App.h"

namespace engine {

// What the stages of a frame take, on average and in the slowest frame. The first frames don't count: they load.
class StageTimes {
 public:
  void Begin();
  void End(Stage stage);
  std::string ToText() const;

 private:
  using Watch = std::chrono::steady_clock;
  using Times = std::array<double, static_cast<size_t>(Stage::Count)>;  // in milliseconds

  Watch::time_point _last;
  Times _frame{}, _total{}, _slowest{};
  double _slowestSum = 0;
  int _frames = 0;
};

}  // namespace engine
