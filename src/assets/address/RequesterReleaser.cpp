#include "assets/address/RequesterReleaser.h"

#include "engine/types/Describe.h"

namespace Zelkor::AssetAddressEssentials {

void RequesterReleaser::Describe(engine::TypeBuilder& type) {
  type.Class<RequesterReleaser>().Base<engine::Component>().Single();
}

RequesterReleaser::~RequesterReleaser() {
  for (const engine::Ptr<engine::AssetLoad>& handle : handles) engine::AssetLoader::Current().Release(handle);
}

}  // namespace Zelkor::AssetAddressEssentials
