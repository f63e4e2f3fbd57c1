#include "framework/storage/Types.h"

#include "framework/storage/DataCacheLocal.h"

namespace vantor {

void RegisterFrameworkStorageTypes() { engine::TypeRegistry::Current().Add<DataCacheLocal>(); }

}  // namespace vantor
