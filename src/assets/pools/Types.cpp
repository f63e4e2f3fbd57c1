#include "assets/pools/Types.h"

#include "assets/pools/ObjectPoolingManager.h"
#include "assets/pools/PoolServiceConfig.h"

namespace vantor {

void RegisterAssetsPoolsTypes() {
  engine::TypeRegistry::Current().Add<APoolable, ObjectPoolingManager, PoolServiceConfig>();
}

}  // namespace vantor
