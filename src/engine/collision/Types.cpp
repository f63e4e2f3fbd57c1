/*
 * Registers four kinds of collider and the body with the current registry.
 */
#include "engine/collision/Body.h"
#include "engine/collision/Collider.h"

namespace engine {

void RegisterCollisionTypes() {
  TypeRegistry::Current().Add<BoxCollider, SphereCollider, CapsuleCollider, MeshCollider, Body>();
}

}  // namespace engine
