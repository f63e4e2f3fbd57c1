#include "engine/collision/Body.h"
#include "engine/collision/Collider.h"
#include "engine/collision/ColliderPicker.h"

namespace engine {

void RegisterCollisionTypes() {
  TypeRegistry::Current().Add<BoxCollider, SphereCollider, CapsuleCollider, MeshCollider, Body, ColliderPicker>();
}

}  // namespace engine
