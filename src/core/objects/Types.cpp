#include "core/objects/Types.h"

#include "core/objects/RecordableCursor.h"

namespace vantor {

void RegisterCoreObjectsTypes() { engine::TypeRegistry::Current().Add<RecordableCursor>(); }

}  // namespace vantor
