#include "framework/startup/ServicesInitializerSettings.h"

#include "core/services/ConfigGetter.h"
#include "engine/content/Content.h"
#include "engine/types/Describe.h"
#include "framework/startup/DeveloperTools.h"

namespace vantor {

void ServicesInitializerSettings::Describe(engine::TypeBuilder& type) {
  type.Class<ServicesInitializerSettings>("Zelkor.ServicesManagerNS.ServicesInitializerSettings")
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

// Builds for players leave out the services of developers.
void ServicesInitializerSettings::OnLoad() {
  if (!kDeveloperTools) return;
  for (const std::string& name : registeredServices) {
    if (engine::TypeRegistry::Current().Find(name) == nullptr) {
      engine::Content::Current().Tell(*this, "There is no service " + name + ".");
    }
  }
}

}  // namespace vantor
