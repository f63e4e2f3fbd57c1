#pragma once

#include "engine/scene/Component.h"

namespace vantor {

// Commands of the editor for what stands over the game.
class ConsoleCommands : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  static void HelloCheatCommand();
  static void Popups();  // tells the log which are open and which wait
  // They come and go.
  static void Shortcuts();
  static void PerformanceStats();
  static void DebugButtons();  // those that stand on the game's own screens
};

}  // namespace vantor
