#include "core/async/Types.h"

#include "core/async/MainThreadExecutor.h"
#include "core/async/ZelLogger.h"

namespace vantor {

void RegisterAsyncTypes() { engine::TypeRegistry::Current().Add<ZelLogger, ZelLoggerSettings, MainThreadExecutor>(); }

}  // namespace vantor
