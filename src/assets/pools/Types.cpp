#include "assets/pools/Types.h"

#include "assets/pools/ObjectPoolingManager.h"
#include "assets/pools/PoolServiceConfig.h"
#include "assets/pools/PoolableVFX.h"

namespace vantor {

void RegisterAssetsPoolsTypes() {
  engine::TypeRegistry::Current().Add<APoolable, PoolableVFX, ObjectPoolingManager, PoolServiceConfig>();
}

}  // namespace vantor
