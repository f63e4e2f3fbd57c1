/*
 * Registers the settings of the online clock with their fields and fetches the asset that holds
 * them.
 */
#include "backend/clock/OnlineDateSettings.h"

#include "core/services/ConfigGetter.h"
#include "engine/types/Describe.h"

namespace vantor {

void OnlineDateSettings::Describe(engine::TypeBuilder& type) {
  // The texts are the registered names. They are separate from the C++ identifiers, so renaming a
  // member leaves its registered name as it was.
  type.Class<OnlineDateSettings>("Zelkor.Date.Utilities.OnlineDateSettings")
      .Base<engine::DataAsset>()
      .Field("_debugState", &OnlineDateSettings::_debugState)
      .Field("_serviceUpdateState", &OnlineDateSettings::_serviceUpdateState)
      .Field("_onlineCheckRetryCount", &OnlineDateSettings::_onlineCheckRetryCount)
      .Field("_delayBetweenRetries", &OnlineDateSettings::_delayBetweenRetries)
      .Field("_forceOnlineSyncOnFirstSession", &OnlineDateSettings::_forceOnlineSyncOnFirstSession);
}

engine::Ptr<OnlineDateSettings> OnlineDateSettings::Instance() {
  // The result can be null: OnlineDateService::AsyncInit checks for that and throws.
  return ConfigGetter::GetConfigOrCreateInEditor<OnlineDateSettings>("ZelkorServices/Core", "OnlineDate");
}

}  // namespace vantor
