/*
 * Adds MainThreadExecutor to the current type registry of the engine.
 */
#include "core/async/MainThreadExecutor.h"
#include "engine/types/Type.h"

namespace vantor {

void RegisterCoreAsyncTypes() { engine::TypeRegistry::Current().Add<MainThreadExecutor>(); }

}  // namespace vantor
