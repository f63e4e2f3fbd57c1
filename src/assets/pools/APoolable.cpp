/*
 * Sends an object back to the pool of its template once per use, and switches it off when the pool
 * takes it.
 */
#include "assets/pools/APoolable.h"

#include "assets/pools/ObjectPoolingManager.h"
#include "engine/types/Describe.h"

namespace vantor {

void APoolable::Describe(engine::TypeBuilder& type) {
  type.Class<APoolable>("PoolingSystem.APoolable")
      .Base<engine::Component>()
      .Field("_assetReference", &APoolable::_assetReference)
      .Operation("Release", &APoolable::Release);
}

void APoolable::Release() {
  // The state changes before the pool is called, so a second or nested call returns here.
  if (std::exchange(_state, State::Released) == State::Released) return;
  if (const auto manager = ObjectPoolingManager::Find()) manager->ReleaseObject(_assetReference.AssetGuid(), this);
}

void APoolable::OnRelease() { Owner().SetActive(false); }

}  // namespace vantor
