#pragma once

namespace vantor {

void RegisterDevtoolsConsoleTypes();

}  // namespace vantor
