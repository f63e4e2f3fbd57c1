#include "core/async/Types.h"

#include "core/async/MainThreadExecutor.h"
#include "core/async/ZelLogger.h"

void Zelkor::RegisterAsyncTypes() {
  engine::TypeRegistry::Current().Add<Logging::ZelLogger, Logging::ZelLoggerSettings, MainThreadExecutor>();
}
