/*
 * Registers the components for ordering wagons by hand with the current engine::TypeRegistry, all
 * in one call.
 */
#include "engine/types/Type.h"
#include "meta/wagons/PointerInputListener.h"
#include "meta/wagons/WagonInputRaycaster.h"
#include "meta/wagons/WagonSelector.h"
#include "meta/wagons/WagonSelectorHint.h"

namespace vantor {

void RegisterMetaWagonsTypes() {
  engine::TypeRegistry::Current().Add<PointerInputListener, WagonInputRaycaster, WagonSelector, WagonSelectorHint>();
}

}  // namespace vantor
