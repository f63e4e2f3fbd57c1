/*
 * Puts the settings service and the popup, plate and button types into the current type registry.
 */
#include "engine/types/Type.h"
#include "meta/settings/SettingsPopup.h"
#include "meta/settings/SettingsService.h"

namespace vantor {

void RegisterMetaSettingsTypes() {
  engine::TypeRegistry::Current().Add<SettingsService, SettingsPopupView, SettingsPlate, SettingsButtonView>();
}

}  // namespace vantor
