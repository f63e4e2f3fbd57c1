#include "assets/pools/Types.h"

#include "assets/pools/ObjectPoolingManager.h"
#include "assets/pools/PoolServiceConfig.h"

void PoolingSystem::RegisterPoolsTypes() {
  engine::TypeRegistry::Current().Add<APoolable, ObjectPoolingManager, PoolServiceConfig>();
}
