#include "devtools/console/Types.h"

#include "devtools/console/CommandLine.h"

namespace vantor {

void RegisterDevtoolsConsoleTypes() { engine::TypeRegistry::Current().Add<CommandLine>(); }

}  // namespace vantor
