/*
 * Hands each message on to the engine's log console; debug messages go out as info, the others
 * under their own severity.
 */
#include "core/log/CustomLogger.h"

#include "engine/base/LogConsole.h"

namespace vantor {

void EngineLogger::LogDebugInternal(const std::string& message) { engine::LogInfo(message); }
void EngineLogger::LogWarningInternal(const std::string& message) { engine::LogWarning(message); }
void EngineLogger::LogErrorInternal(const std::string& message) { engine::LogError(message); }
void EngineLogger::LogExceptionInternal(const std::exception_ptr& exception) { engine::LogException(exception); }

}  // namespace vantor
