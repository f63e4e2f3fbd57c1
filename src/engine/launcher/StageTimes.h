#pragma once

#include <array>
#include <string>

#include "engine/base/App.h"

namespace engine {

// What the stages of a frame take of the processor's time, on average and in the slowest frame, without what other
// threads and programs do meanwhile. The first frames don't count: they load.
class StageTimes {
 public:
  void Begin();
  void End(Stage stage);
  std::string ToText() const;

 private:
  using Times = std::array<double, static_cast<size_t>(Stage::Count)>;  // in milliseconds

  double _last = 0;
  Times _frame{}, _total{}, _slowest{};
  double _slowestSum = 0;
  int _frames = 0;
};

}  // namespace engine
