#include "core/async/Types.h"

#include "core/async/MainThreadExecutor.h"
#include "core/async/ZelLogger.h"

void core::async::RegisterTypes() {
  engine::TypeRegistry::Current()
      .Add<Zelkor::Logging::ZelLogger, Zelkor::Logging::ZelLoggerSettings, Zelkor::MainThreadExecutor>();
}
