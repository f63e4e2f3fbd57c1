/*
 * Registers this folder's config and service types with the current TypeRegistry.
 */
#include "assets/bundles/AddressableAssetsCDNService.h"

namespace vantor {

void RegisterAssetsBundlesTypes() {
  engine::TypeRegistry::Current().Add<AddressableAssetsCDNConfig, AddressableAssetsCDNService>();
}

}  // namespace vantor
