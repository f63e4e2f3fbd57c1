#include "player/store/Types.h"

#include "player/store/DataCache.h"
#include "player/store/DataCacheOnlineConfig.h"

namespace vantor {

void RegisterPlayerStoreTypes() { engine::TypeRegistry::Current().Add<DataCache, DataCacheOnlineConfig>(); }

}  // namespace vantor
