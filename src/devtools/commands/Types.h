#pragma once

namespace vantor {

void RegisterDevtoolsCommandsTypes();

}  // namespace vantor
