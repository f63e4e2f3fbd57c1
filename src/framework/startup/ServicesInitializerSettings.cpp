#include "framework/startup/ServicesInitializerSettings.h"

#include "core/services/ConfigGetter.h"
#include "engine/types/Describe.h"

namespace Zelkor::ServicesManagerNS {

void ServicesInitializerSettings::Describe(engine::TypeBuilder& type) {
  type.Class<ServicesInitializerSettings>()
      .Base<engine::DataAsset>()
      .Field("instantiateServicesOnAwake", &ServicesInitializerSettings::instantiateServicesOnAwake)
      .Field("initializeServicesOnAwake", &ServicesInitializerSettings::initializeServicesOnAwake)
      .Field("serviceInitTimeout", &ServicesInitializerSettings::serviceInitTimeout)
      .Field("failIfOneServiceFails", &ServicesInitializerSettings::failIfOneServiceFails)
      .Field("forceSequentialInitialization", &ServicesInitializerSettings::forceSequentialInitialization)
      .Field("activateAllTrackers", &ServicesInitializerSettings::activateAllTrackers)
      .Field("registeredServices", &ServicesInitializerSettings::registeredServices);
}

engine::Ptr<ServicesInitializerSettings> ServicesInitializerSettings::Instance() {
  return ConfigGetter::GetConfigOrCreateInEditor<ServicesInitializerSettings>("ZelkorServices/Core", "ServicesManager");
}

}  // namespace Zelkor::ServicesManagerNS
