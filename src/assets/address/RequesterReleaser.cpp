/*
 * Collects the loads made for one scene object and releases each handle once as the component is
 * destructed, so an address loaded twice is released twice.
 */
#include "assets/address/RequesterReleaser.h"

#include "engine/types/Describe.h"

namespace vantor {

void RequesterReleaser::Describe(engine::TypeBuilder& type) {
  type.Class<RequesterReleaser>("Zelkor.AssetAddressEssentials.RequesterReleaser").Base<engine::Component>().Single();
}

RequesterReleaser::~RequesterReleaser() {
  for (const engine::Ptr<engine::AssetLoad>& handle : handles) engine::AssetLoader::Current().Release(handle);
}

}  // namespace vantor
