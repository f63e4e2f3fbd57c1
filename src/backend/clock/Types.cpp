/*
 * Adds the two date services and the settings of the online one to the current type registry.
 */
#include "backend/clock/LocalDateService.h"
#include "backend/clock/OnlineDateService.h"
#include "backend/clock/OnlineDateSettings.h"

namespace vantor {

void RegisterBackendClockTypes() {
  engine::TypeRegistry::Current().Add<LocalDateService, OnlineDateService, OnlineDateSettings>();
}

}  // namespace vantor
