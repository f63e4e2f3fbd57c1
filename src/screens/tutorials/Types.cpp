#include "screens/tutorials/Types.h"

#include "engine/types/Type.h"
#include "screens/tutorials/PointerStepSharedDataSO.h"
#include "screens/tutorials/TutorialTag.h"

namespace vantor {

void RegisterScreensTutorialsTypes() { engine::TypeRegistry::Current().Add<PointerStepSharedDataSO, TutorialTag>(); }

}  // namespace vantor
