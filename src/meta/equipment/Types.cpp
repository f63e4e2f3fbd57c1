/*
 * Makes the components of the equipment screens known to the engine's type registry and adds the
 * equipment page to the navigation. It has to run before anything looks these types up or opens
 * the page.
 */
#include "engine/types/Type.h"
#include "meta/equipment/EquipmentEnvironmentOrchestrator.h"
#include "meta/equipment/EquipmentFilters.h"
#include "meta/equipment/EquipmentItemCard.h"
#include "meta/equipment/EquipmentList.h"
#include "meta/equipment/EquipmentLoadoutLinesView.h"
#include "meta/equipment/EquipmentPageView.h"
#include "meta/equipment/EquipmentParametersView.h"
#include "meta/equipment/EquipmentPopupView.h"
#include "meta/equipment/EquipmentPowerView.h"
#include "meta/equipment/EquipmentSlotPlate.h"
#include "meta/equipment/EquipmentSummaryStats.h"
#include "meta/equipment/EqupmentStartingLoadoutList.h"
#include "meta/station/NavigationPages.h"

namespace vantor {

// A new component with a Describe of its own needs a place in one of these lists. The calls are
// grouped by screen area only; nothing here depends on their order.
void RegisterMetaEquipmentTypes() {
  engine::TypeRegistry& types = engine::TypeRegistry::Current();
  types.Add<EquipmentPageView, EquipmentFilters, EquipmentFilter, EquipmentList, EquipmentItemCard,
            EquipmentSlotPlate>();
  types.Add<EquipmentPopupView, EquipmentLoadoutLinesView, EquipmentLoadoutLineView>();
  types.Add<EquipmentParametersView, EquipmentParameterView, EquipmentSummaryStats, EquipmentSummaryStatsPopup>();
  types.Add<EquipmentPowerView, EquipmentPowerPopup, EquipmentEnvironmentOrchestrator, EqupmentStartingLoadoutList>();
  // Ties the navigation bar's page type to its game context and to one config object, created here
  // and handed over.
  NavigationPages::Current().Add(ENavigationBarPageType::Equipment, EGameContext::EQUIPMENT,
                                 engine::New<EquipmentPageConfig>());
}

}  // namespace vantor
