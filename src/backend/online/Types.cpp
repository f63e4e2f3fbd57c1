#include "backend/online/Types.h"

#include "backend/online/AppChecker.h"
#include "backend/online/GeoLocationService.h"
#include "backend/online/IpAddressService.h"
#include "backend/online/LinkFormatterService.h"
#include "backend/online/LocationClients.h"
#include "backend/online/OnlineCheckerService.h"
#include "backend/online/PingProxyService.h"

namespace vantor {

void RegisterBackendOnlineTypes() {
  engine::TypeRegistry& types = engine::TypeRegistry::Current();
  types.Add<AppCheckerLister>();
  types.Add<GeoLocationService>();
  types.Add<IpAddressService>();
  types.Add<LinkFormatterService>();
  types.Add<LocationSettings>();
  types.Add<OnlineCheckerConfig>();
  types.Add<OnlineCheckerService>();
  types.Add<PingProxyConfig>();
  types.Add<PingProxyService>();
}

}  // namespace vantor
