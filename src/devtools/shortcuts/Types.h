#pragma once

namespace vantor {

void RegisterDevtoolsShortcutsTypes();

}  // namespace vantor
