/*
 * Keeps a list of the scales held in the current application and writes the smallest, capped at 1,
 * to `slowestHold` when an entry comes, or goes before the application ends.
 */
#include "engine/base/TimeScaleHold.h"

#include <algorithm>
#include <vector>

#include "engine/base/App.h"

namespace engine {
namespace {

struct Holds {
  std::vector<float> scales;
  void Follow() const {
    Time().slowestHold = scales.empty() ? 1 : std::min(1.0f, *std::min_element(scales.begin(), scales.end()));
  }
};

}  // namespace

struct TimeScaleHold::Entry : Shared {
  explicit Entry(float value) : scale(value) {
    Holds& holds = App::Current().Static<Holds>();
    holds.scales.push_back(scale);
    holds.Follow();
  }
  ~Entry() override {
    App* app = App::Active();
    if (app == nullptr || app->IsEnding()) return;
    Holds& holds = app->Static<Holds>();
    // Equal scales are interchangeable: with {0.5, 0.5}, erasing the first match leaves one 0.5 in
    // force.
    const auto own = std::find(holds.scales.begin(), holds.scales.end(), scale);
    if (own != holds.scales.end()) holds.scales.erase(own);
    holds.Follow();
  }
  const float scale;
};

TimeScaleHold::TimeScaleHold(float scale) : _entry(New<Entry>(scale)) {}

}  // namespace engine
