/*
 * Adds the stage sign, its news component and the stage sequence components to the current type
 * registry.
 */
#include "engine/types/Type.h"
#include "screens/stages/StageInfoPopup.h"
#include "screens/stages/StageSequenceView.h"

namespace vantor {

void RegisterScreensStagesTypes() {
  engine::TypeRegistry::Current().Add<StageInfoPopup, StageNews, StageSequenceView, StageSequenceWaypoint>();
}

}  // namespace vantor
