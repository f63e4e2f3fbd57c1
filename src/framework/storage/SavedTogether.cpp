/*
 * Counts the living SavedTogether objects of the current app and holds the file storage while
 * there are any. The last destructor raises ending, lifts the hold and raises ended, in this
 * order.
 */
#include "framework/storage/SavedTogether.h"

#include "engine/base/App.h"
#include "framework/storage/FileStorage.h"

namespace vantor {

struct SavedTogether::State {
  int count = 0;
  engine::Event<void()> ending, ended;
};

SavedTogether::State& SavedTogether::Current() { return engine::App::Current().Static<State>(); }

SavedTogether::SavedTogether() {
  if (Current().count++ == 0) FileStorage::SetHeld(true);
}

SavedTogether::~SavedTogether() {
  State& state = Current();
  // Raised while the count is still 1, so what the handlers store now still falls under the hold.
  if (state.count == 1) state.ending.Raise();
  if (--state.count > 0) return;
  FileStorage::SetHeld(false);
  state.ended.Raise();
}

bool SavedTogether::IsAny() { return Current().count > 0; }
engine::Event<void()>& SavedTogether::Ending() { return Current().ending; }
engine::Event<void()>& SavedTogether::Ended() { return Current().ended; }

}  // namespace vantor
