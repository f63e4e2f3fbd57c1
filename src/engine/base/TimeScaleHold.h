#pragma once

#include "engine/base/Shared.h"

namespace engine {

// Slows or stops the game's time for as long as it lives. The slowest of all holds counts, and their order doesn't
// matter: nobody restores what another one has set.
class TimeScaleHold {
 public:
  explicit TimeScaleHold(float scale);
  TimeScaleHold(TimeScaleHold&&) noexcept = default;
  TimeScaleHold& operator=(TimeScaleHold&&) noexcept = default;

 private:
  struct Entry;
  Ptr<Entry> _entry;
};

}  // namespace engine
