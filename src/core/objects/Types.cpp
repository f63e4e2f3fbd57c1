/*
 * Adds RecordableCursor to the type registry that is current at the call.
 */
#include "core/objects/RecordableCursor.h"

namespace vantor {

void RegisterCoreObjectsTypes() { engine::TypeRegistry::Current().Add<RecordableCursor>(); }

}  // namespace vantor
