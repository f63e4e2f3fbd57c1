/*
 * Passes the owning scene object to the current AssetLoader's ReleaseInstance on destruction,
 * which ends that object's use of its template.
 */
#include "assets/address/InstanceReleaser.h"

#include "engine/content/AssetLoader.h"
#include "engine/types/Describe.h"

namespace vantor {

void InstanceReleaser::Describe(engine::TypeBuilder& type) {
  type.Class<InstanceReleaser>("Zelkor.AssetAddressEssentials.InstanceReleaser").Base<engine::Component>().Single();
}

void InstanceReleaser::OnDestroy() { engine::AssetLoader::Current().ReleaseInstance(&Owner()); }

}  // namespace vantor
