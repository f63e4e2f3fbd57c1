/*
 * Adds the components, views and data assets of the shortcut tools to the current type registry in
 * one call; a new one belongs in this list too.
 */
#include "devtools/shortcuts/ConsoleCommands.h"
#include "devtools/shortcuts/DebugLoadoutPopup.h"
#include "devtools/shortcuts/ShortcutActions.h"
#include "devtools/shortcuts/ShortcutsUI.h"

namespace vantor {

void RegisterDevtoolsShortcutsTypes() {
  engine::TypeRegistry::Current()
      .Add<ConsoleCommands, Shortcuts, ShortcutActions, ShortcutsHud, ShortcutsUI, ShortcutsCategoryView,
           ShortcutSlotView, DebugLoadoutPopup, DebugLoadoutResourceViewPlugin>();
}

}  // namespace vantor
