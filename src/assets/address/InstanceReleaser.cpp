#include "assets/address/InstanceReleaser.h"

#include "engine/content/AssetLoader.h"
#include "engine/types/Describe.h"

namespace Zelkor::AssetAddressEssentials {

void InstanceReleaser::Describe(engine::TypeBuilder& type) {
  type.Class<InstanceReleaser>().Base<engine::Component>().Single();
}

void InstanceReleaser::OnDestroy() { engine::AssetLoader::Current().ReleaseInstance(&Owner()); }

}  // namespace Zelkor::AssetAddressEssentials
