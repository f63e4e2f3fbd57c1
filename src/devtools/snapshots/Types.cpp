/*
 * Adds the snapshot tools to the type registry that is current at the call.
 */
#include "devtools/snapshots/DataCacheDebug.h"
#include "devtools/snapshots/PlayerSnapshotLoader.h"

namespace vantor {

void RegisterDevtoolsSnapshotsTypes() { engine::TypeRegistry::Current().Add<PlayerSnapshotLoader, DataCacheDebug>(); }

}  // namespace vantor
