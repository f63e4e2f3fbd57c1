#include "framework/storage/Types.h"

#include "framework/storage/DataCacheLocal.h"

namespace vantor {

void RegisterStorageTypes() { engine::TypeRegistry::Current().Add<DataCacheLocal>(); }

}  // namespace vantor
