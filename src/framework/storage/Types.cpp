#include "framework/storage/Types.h"

#include "framework/storage/DataCacheLocal.h"

void Zelkor::RegisterStorageTypes() { engine::TypeRegistry::Current().Add<DataCacheLocalNS::DataCacheLocal>(); }
