/*
 * Offers commands in the in-game console that open and close debug panels or write to the log.
 * Describe exposes each method, and the two HUD commands share Toggle.
 */
#include "devtools/shortcuts/ConsoleCommands.h"

#include "core/services/GetService.h"
#include "devtools/overlays/PerformanceStatsUI.h"
#include "devtools/shortcuts/ShortcutsUI.h"
#include "engine/base/LogConsole.h"
#include "engine/scene/Scene.h"
#include "engine/types/Describe.h"
#include "ui/buttons/DebugButton.h"
#include "ui/views/UIService.h"

namespace vantor {

namespace {

// Keeps no flag of its own: the scene is searched for the HUD, and what is found decides between
// hiding and showing. A panel closed in another way therefore doesn't confuse the next call.
// Without a UI service nothing happens.
template <class Hud>
void Toggle() {
  const auto ui = GetService<UIService>();
  if (!ui) return;
  if (const auto shown = engine::SceneWorld::Current().FindFirst<Hud>()) {
    ui->HideHUD(shown);
  } else {
    ui->ShowHUD<Hud>(engine::New<typename Hud::Config>());
  }
}

}  // namespace

void ConsoleCommands::Describe(engine::TypeBuilder& type) {
  constexpr const char* kGroup = "Panels";
  // Options apply to the operation before them. Popups lacks AutoCloseEditor, unlike the three
  // commands that change what is seen on the screen.
  type.Class<ConsoleCommands>("Game.ConsoleCommands")
      .Base<Component>()
      .Option("ExposeClass")
      .Operation("HelloCheatCommand", &ConsoleCommands::HelloCheatCommand)
      .Option("ExposeMethod")
      .Operation("Popups", &ConsoleCommands::Popups)
      .Option("ExposeMethod", kGroup)
      .Operation("Shortcuts", &ConsoleCommands::Shortcuts)
      .Option("ExposeMethod", kGroup)
      .Option("AutoCloseEditor")
      .Operation("PerformanceStats", &ConsoleCommands::PerformanceStats)
      .Option("ExposeMethod", kGroup)
      .Option("AutoCloseEditor")
      .Operation("DebugButtons", &ConsoleCommands::DebugButtons)
      .Option("ExposeMethod", kGroup)
      .Option("AutoCloseEditor");
}

void ConsoleCommands::HelloCheatCommand() { engine::LogInfo("Hello cheat command"); }
void ConsoleCommands::Popups() {
  if (const auto ui = GetService<UIService>()) engine::LogInfo(ui->Popups().GetStateDescription());
}
void ConsoleCommands::Shortcuts() { Toggle<ShortcutsHud>(); }
void ConsoleCommands::PerformanceStats() { Toggle<PerformanceStatsHud>(); }
// Asks for the current state and sets the opposite for all buttons at once.
void ConsoleCommands::DebugButtons() { DebugButton::ShowAll(!DebugButton::AreShown()); }

}  // namespace vantor
