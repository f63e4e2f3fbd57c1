/*
 * Adds the two context services to the current type registry.
 */
#include "engine/types/Type.h"
#include "ui/context/ContextualPopupService.h"

namespace vantor {

void RegisterUiContextTypes() { engine::TypeRegistry::Current().Add<GameContextService, ContextualPopupService>(); }

}  // namespace vantor
