/*
 * Adds the logger and its settings to the current type registry.
 */
#include "core/log/ZelLogger.h"

namespace vantor {

void RegisterCoreLogTypes() { engine::TypeRegistry::Current().Add<ZelLogger, ZelLoggerSettings>(); }

}  // namespace vantor
