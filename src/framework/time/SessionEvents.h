#pragma once

#include <string>

#include "engine/base/Event.h"

namespace vantor {

// What happens to the player's session, for those who needn't know who keeps it.
class SessionEvents {
 public:
  static engine::Event<void(bool isFocusOn)>& OnFocusChanged();
  static engine::Event<void(const std::string& restartReason)>& OnSessionRestart();

  // --- for the keeper of the session ---
  static void TriggerFocusChanged(bool isFocusOn) { OnFocusChanged().Raise(isFocusOn); }
  static void TriggerSessionRestart(const std::string& restartReason) { OnSessionRestart().Raise(restartReason); }
};

}  // namespace vantor
