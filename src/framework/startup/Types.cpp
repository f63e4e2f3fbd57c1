/*
 * Adds the start-up's types to the registry that is current at the moment of the call.
 */
#include "framework/startup/ServicesInitializer.h"
#include "framework/startup/ServicesInitializerDebug.h"
#include "framework/startup/ServicesInitializerSettings.h"

namespace vantor {

void RegisterFrameworkStartupTypes() {
  engine::TypeRegistry::Current().Add<ServicesInitializer, ServicesInitializerDebug, ServicesInitializerSettings>();
}

}  // namespace vantor
