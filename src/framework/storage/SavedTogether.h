#pragma once

#include "engine/base/Event.h"

namespace vantor {

// What changes while one of these lives belongs together, such as a price, its goods and the progress that they bring:
// it reaches the disk in one step when the last one goes, on whatever way that is. Nothing may be waited for meanwhile.
//
//   const SavedTogether save;
//   _currencies->TrySpend(price);
//   reward.Claim();
class SavedTogether {
 public:
  SavedTogether();
  SavedTogether(const SavedTogether&) = delete;
  SavedTogether& operator=(const SavedTogether&) = delete;
  ~SavedTogether();

  static bool IsAny();
  // When the last one goes: whoever keeps changes in memory hands them to the store now.
  static engine::Event<void()>& Ending();
  // Then the store saves everything.
  static engine::Event<void()>& Ended();

 private:
  struct State;
  static State& Current();
};

}  // namespace vantor
