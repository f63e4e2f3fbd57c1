#include "framework/startup/Types.h"

#include "framework/startup/ServicesInitializer.h"
#include "framework/startup/ServicesInitializerDebug.h"
#include "framework/startup/ServicesInitializerSettings.h"

void Zelkor::RegisterStartupTypes() {
  using namespace ServicesManagerNS;
  engine::TypeRegistry::Current().Add<ServicesInitializer, ServicesInitializerDebug, ServicesInitializerSettings>();
}
