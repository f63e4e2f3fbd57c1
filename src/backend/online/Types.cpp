/*
 * Adds the online services, their settings and the app checker's lister to the engine's type
 * registry in one call. They go to the registry that is current when it runs.
 */
#include "backend/online/AppChecker.h"
#include "backend/online/GeoLocationService.h"
#include "backend/online/IpAddressService.h"
#include "backend/online/LinkFormatterService.h"
#include "backend/online/LocationClients.h"
#include "backend/online/OnlineCheckerService.h"
#include "backend/online/PingProxyService.h"

namespace vantor {

void RegisterBackendOnlineTypes() {
  engine::TypeRegistry::Current()
      .Add<AppCheckerLister, GeoLocationService, IpAddressService, LinkFormatterService, LocationSettings,
           OnlineCheckerConfig, OnlineCheckerService, PingProxyConfig, PingProxyService>();
}

}  // namespace vantor
