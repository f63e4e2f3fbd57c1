#pragma once

#include "engine/scene/Component.h"

namespace vantor {

// Commands of the editor for the panels that stand over the game.
class ConsoleCommands : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  static void HelloCheatCommand();
  // They come and go.
  static void Shortcuts();
  static void PerformanceStats();
  static void DebugButtons();  // those that stand on the game's own screens
};

}  // namespace vantor
