#include "core/helpers/Types.h"

#include "core/helpers/TransformHelper.h"

namespace vantor {

void RegisterHelpersTypes() { engine::TypeRegistry::Current().Add<RecordableCursor>(); }

}  // namespace vantor
