/*
 * Enters the storage services and the config in the type registry that is current at the call.
 */
#include "framework/storage/DataCacheLocal.h"
#include "framework/storage/IsFirstSessionService.h"

namespace vantor {

void RegisterFrameworkStorageTypes() {
  auto& registry = engine::TypeRegistry::Current();
  registry.Add<DataCacheLocal>();
  registry.Add<IsFirstSessionService>();
  registry.Add<IsFirstSessionConfig>();
}

}  // namespace vantor
