/*
 * Registers the spawning components, and has the content check of an EntitySpawner passed on to
 * its area, which knows its own limits.
 */
#include "world/spawning/EntityDisallowMultiple.h"
#include "world/spawning/EntityPoolableSpawner.h"
#include "world/spawning/EntitySpawner.h"

namespace vantor {

void RegisterWorldSpawningTypes() {
  engine::TypeRegistry::Current().Add<EntitySpawner, EntityPoolableSpawner, EntityDisallowMultiple>();
  engine::ContentChecks::Current().Add<EntitySpawner>(
      [](const EntitySpawner& spawner, const engine::ContentChecks::Tell& tell) { spawner.Area().Validate(tell); });
}

}  // namespace vantor
