/*
 * Gathers the colliders below its object once, on waking, and switches them together with itself.
 * One that is added later stays untouched.
 */
#include "world/level/DisableNavColliders.h"

#include "engine/collision/Collider.h"
#include "engine/types/Describe.h"

namespace vantor {

void DisableNavColliders::Describe(engine::TypeBuilder& type) { type.Class<DisableNavColliders>().Base<Component>(); }

void DisableNavColliders::OnWake() { _colliders = Owner().GetAllInChildren<engine::Collider>(); }

void DisableNavColliders::Switch(bool on) {
  for (const engine::Ref<engine::Collider>& collider : _colliders) {
    // Entries that are empty by now are skipped.
    if (collider) collider->SetEnabled(on);
  }
}

}  // namespace vantor
