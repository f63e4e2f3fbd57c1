/*
 * Keeps each collider's shape in world coordinates along with its ties to the world and to the
 * body that moves it, and answers queries against it. A change of the transform only marks the
 * shape as outdated; WorldShape makes it again when asked, through the subclass's MakeShape. For a
 * mesh that shape is just the box around it, so its own Cast, FindClosest and TimeUntilTouched
 * search a tree of triangles. Contacts reach the components of the collider's object and its
 * body's through CallHandlers.
 */
#include "engine/collision/Collider.h"

#include <algorithm>

#include "engine/base/App.h"
#include "engine/collision/Body.h"
#include "engine/collision/CollisionWorld.h"
#include "engine/collision/MeshTree.h"
#include "engine/picture/Mesh.h"
#include "engine/types/Describe.h"

namespace engine {

namespace {

// Where the matrix takes one of the axes; its length is the scale along it.
Vector3 AxisOf(const Matrix4& matrix, int axis) { return {matrix.m[axis][0], matrix.m[axis][1], matrix.m[axis][2]}; }

float LargestScale(const Matrix4& matrix) {
  return std::sqrt(std::max(
      {AxisOf(matrix, 0).SquaredLength(), AxisOf(matrix, 1).SquaredLength(), AxisOf(matrix, 2).SquaredLength()}));
}

// The box around a box in other coordinates.
Bounds Around(const Matrix4& matrix, const Bounds& box) {
  // Absolute values add up what every side contributes, so all eight corners stay inside. Extents
  // of (1, 1, 1) turned by 45 degrees around y reach about 1.41 along x and z.
  const auto reach = [&](int row) {
    return std::abs(matrix.m[0][row]) * box.extents.x + std::abs(matrix.m[1][row]) * box.extents.y +
           std::abs(matrix.m[2][row]) * box.extents.z;
  };
  return {matrix.Point(box.center), {reach(0), reach(1), reach(2)}};
}

// A shape is a middle, some half sides, their number, and a radius around them: three and no
// radius for a box, none for a sphere, one for a capsule.
Shape MakeBox(const Matrix4& world, Vector3 center, Vector3 extents) {
  return {world.Point(center),
          {AxisOf(world, 0) * extents.x, AxisOf(world, 1) * extents.y, AxisOf(world, 2) * extents.z},
          3,
          0};
}

}  // namespace

SceneObject& RayHit::Object() const { return collider->Owner(); }

// --- all colliders ---

void Collider::Describe(TypeBuilder& type) {
  type.Class<Collider>()
      .Base<Component>()
      .Field("isTrigger", &Collider::_isTrigger)
      .Field("touches", &Collider::_touches)
      .AfterRead(&Collider::ShapeChanged);
}

void Collider::OnEnable() {
  _outdated = true;
  Transform().AddWatcher(*this);
  CollisionWorld::Current().Add(*this);
  // SetBody goes through _world, so the body is looked for only after joining the world.
  FindBody();
}

void Collider::OnDisable() {
  // For the same reason it leaves its body before it leaves the world.
  SetBody(nullptr);
  _world->Remove(*this);
  Transform().RemoveWatcher(*this);
}

void Collider::OnParentChanged() {
  if (_world != nullptr) FindBody();
}

// Makes no shape here, so several moves in a row cost only one, when somebody next asks for it.
void Collider::OnPoseChanged() noexcept {
  _outdated = true;
  if (_world != nullptr) _world->NoteMove(*this);
}

void Collider::FindBody() {
  // Starts at its own object and goes up, so the nearest body wins. One without a place in the
  // world's list doesn't count, which lets a body that is being disabled lose its colliders to one
  // further up, or to none.
  for (engine::Transform* at = &Transform(); at != nullptr; at = at->Parent()) {
    for (Component* component : at->Owner().Components()) {
      auto* body = dynamic_cast<engine::Body*>(component);
      if (body != nullptr && body->_place >= 0) return SetBody(body);
    }
  }
  SetBody(nullptr);
}

// Keeps _body and that body's list in step, so that a collider is in one list at most, and there
// once.
void Collider::SetBody(engine::Body* body) {
  if (body == _body) return;
  if (_body != nullptr) std::erase(_body->_colliders, this);
  _body = body;
  if (body != nullptr) body->_colliders.push_back(this);
  _world->SetMoving(*this, body != nullptr);
}

const Shape& Collider::WorldShape() const {
  if (_outdated || _world == nullptr) {  // nobody tells of changes while it is switched off
    _shape = MakeShape(Transform().LocalToWorld());
    _outdated = false;
  }
  return _shape;
}

Bounds Collider::WorldBounds() const { return WorldShape().Bounds(); }
Vector3 Collider::ClosestPoint(Vector3 point) const { return FindClosest(point); }

std::optional<RayHit> Collider::Raycast(const Ray& ray, float maxDistance) const {
  // With a direction of length 1, distances along the ray are in the same units as maxDistance.
  const Ray unit{ray.origin, ray.direction.Normalized()};
  if (_world == nullptr || unit.direction == kZero) return {};
  const auto hit = Cast(unit, maxDistance);
  if (!hit) return {};
  return RayHit{unit.At(hit->distance), hit->normal, hit->distance, Ref<Collider>(const_cast<Collider*>(this))};
}

// A handler may destroy everything, its own object included.
void Collider::CallHandlers(Collider& other, bool asTrigger) {
  // Both objects are taken before the first handler runs; after that nothing of this collider is
  // read, since it may be gone.
  const Ptr<SceneObject> objects[] = {Ptr(&Owner()), Ptr(_body != nullptr ? &_body->Owner() : nullptr)};
  for (const Ptr<SceneObject>& object : objects) {
    // The body's object is skipped where it is the collider's own, so that no handler is called
    // twice for one contact.
    if (!object || (&object != objects && object == objects[0])) continue;
    // The size is read anew each time, because a handler can add or remove components. Once the
    // other collider is gone there is nothing left to pass on.
    for (size_t i = 0; i < object->Components().size() && other.IsAlive(); ++i) {
      // Holds the component through its own call, so that its id can still be read if it throws.
      const Ptr<Component> component(object->Components()[i]);
      auto* handler = component->IsActiveAndEnabled() ? dynamic_cast<IContactHandler*>(component.Get()) : nullptr;
      if (handler == nullptr) continue;
      // What one handler throws is logged under its component and doesn't keep the others from
      // being called.
      try {
        asTrigger ? handler->OnTriggerEnter(other) : handler->OnCollisionEnter(other);
      } catch (...) {
        LogException(std::current_exception(), component->InstanceId());
      }
    }
  }
}

// --- shapes ---

void BoxCollider::Describe(TypeBuilder& type) {
  type.Class<BoxCollider>().Base<Collider>().Field("center", &BoxCollider::_center).Field("size", &BoxCollider::_size);
}

Shape BoxCollider::MakeShape(const Matrix4& world) const {
  const auto half = [](float size) { return std::max(std::abs(size) / 2, 1e-3f); };  // flat ones can be hit too
  return MakeBox(world, _center, {half(_size.x), half(_size.y), half(_size.z)});
}

void SphereCollider::Describe(TypeBuilder& type) {
  type.Class<SphereCollider>()
      .Base<Collider>()
      .Field("center", &SphereCollider::_center)
      .Field("radius", &SphereCollider::_radius);
}

Shape SphereCollider::MakeShape(const Matrix4& world) const {
  // It stays round under uneven scales and takes the largest: with 1, 2 and 3 a radius of 0.5
  // becomes 1.5.
  return {world.Point(_center), {}, 0, _radius * LargestScale(world)};
}

void CapsuleCollider::Describe(TypeBuilder& type) {
  type.Class<CapsuleCollider>()
      .Base<Collider>()
      .Field("center", &CapsuleCollider::_center)
      .Field("radius", &CapsuleCollider::_radius)
      .Field("height", &CapsuleCollider::_height)
      .Field("direction", &CapsuleCollider::_direction);
}

Shape CapsuleCollider::MakeShape(const Matrix4& world) const {
  const int axis = static_cast<int>(_direction);
  const Vector3 along = AxisOf(world, axis);
  const float length = along.Length();
  // Only the scales across the capsule widen it, and the larger one counts. For axis 2 these are
  // axes 0 and 1.
  const float radius =
      _radius * std::max(AxisOf(world, (axis + 1) % 3).Length(), AxisOf(world, (axis + 2) % 3).Length());
  // The height includes both round ends: 2 with a radius of 0.5 leaves 0.5 to each side of the
  // middle.
  const float half = std::max(0.0f, _height * length / 2 - radius);
  // What is no higher than twice its radius is a sphere. Unless the radius is negative, a length
  // of zero ends here too, before the division below.
  if (half == 0) return {world.Point(_center), {}, 0, radius};
  return {world.Point(_center), {along * (half / length)}, 1, radius};
}

// --- meshes ---

namespace {

// One tree for all colliders of a mesh.
struct MeshTrees {
  // These references don't keep the mesh or the tree alive; For drops an entry once either is
  // gone.
  struct Known {
    Ref<Mesh> mesh;
    uint32_t revision;
    Ref<MeshTree> tree;
  };
  std::vector<Known> known;

  Ptr<MeshTree> For(Mesh& mesh) {
    std::erase_if(known, [](const Known& each) { return !each.mesh || !each.tree; });
    for (const Known& each : known) {
      // A tree fits one revision of its mesh, so a mesh that has changed since finds no match and
      // gets a new one.
      if (each.mesh == &mesh && each.revision == mesh.Revision()) return each.tree.Lock();
    }
    auto tree = New<MeshTree>(mesh);
    known.push_back({Ref<Mesh>(&mesh), mesh.Revision(), tree});
    return tree;
  }
};

}  // namespace

void MeshCollider::Describe(TypeBuilder& type) {
  type.Class<MeshCollider>().Base<Collider>().Field("mesh", &MeshCollider::_mesh);
}

MeshCollider::~MeshCollider() = default;

void MeshCollider::SetMesh(Ptr<engine::Mesh> mesh) {
  // Forgotten first, so that the next call of Tree looks up the one for the new mesh.
  _tree = nullptr;
  Change(_mesh, std::move(mesh));
}

const MeshTree& MeshCollider::Tree() const {
  // Made when first needed. Without a mesh it is built over an empty one, so that the searches
  // need no case of their own.
  if (!_tree) _tree = _mesh ? App::Current().Static<MeshTrees>().For(*_mesh) : New<MeshTree>(engine::Mesh());
  return *_tree;
}

// Also stores the matrices that the searches below use, so they are as fresh as the shape.
Shape MeshCollider::MakeShape(const Matrix4& world) const {
  _toWorld = world;
  _toLocal = world.Inverse();
  const Bounds local = _mesh ? _mesh->LocalBounds() : Bounds{};
  return MakeBox(world, local.center, local.extents);
}

Triangle MeshCollider::ToWorld(const Triangle& triangle) const {
  return {
      {_toWorld.Point(triangle.corners[0]), _toWorld.Point(triangle.corners[1]), _toWorld.Point(triangle.corners[2])}};
}

std::optional<SurfaceHit> MeshCollider::Cast(const Ray& ray, float limit) const {
  // Called for what it does on the side: it brings _toWorld and _toLocal up to date.
  WorldShape();
  // The direction isn't normalized again, so distances count the same in both coordinates. At
  // scale 2 a length of 1 becomes 0.5, and a wall 10 metres away, 5 in the mesh, is still met at
  // 10.
  const auto hit = Tree().Cast({_toLocal.Point(ray.origin), _toLocal.Direction(ray.direction)}, limit);
  if (!hit) return {};
  // Normals need the transposed inverse to stay perpendicular to the surface under uneven scales.
  // With x scaled by 2, (1, 1, 0) becomes (0.5, 1, 0) before its length is made 1 again.
  const Vector3 normal{Dot(AxisOf(_toLocal, 0), hit->normal), Dot(AxisOf(_toLocal, 1), hit->normal),
                       Dot(AxisOf(_toLocal, 2), hit->normal)};
  return SurfaceHit{hit->distance, normal / normal.Length()};
}

Vector3 MeshCollider::FindClosest(Vector3 point) const {
  WorldShape();
  // Stays the answer where the mesh has no triangles.
  Vector3 closest = point;
  float least = std::numeric_limits<float>::infinity();
  // The squared distance to a box, zero inside it. From (4, 5, 0) to one with extents of 1 around
  // the origin, 3 and 4 remain, which gives 25.
  const auto distanceTo = [&](const Bounds& box) {
    const Vector3 away = point - box.center;
    const Vector3 out{std::max(0.0f, std::abs(away.x) - box.extents.x),
                      std::max(0.0f, std::abs(away.y) - box.extents.y),
                      std::max(0.0f, std::abs(away.z) - box.extents.z)};
    return out.SquaredLength();
  };
  // Skips parts of the tree whose box is no nearer than the best triangle so far. The boxes are
  // compared in the world, because uneven scales can change what is nearest; the one around a
  // turned box may be larger, which costs time but loses no triangle.
  Tree().ForEach([&](const Bounds& box) { return distanceTo(Around(_toWorld, box)) < least; },
                 [&](const Triangle& triangle) {
                   const Vector3 its = ToWorld(triangle).ClosestPoint(point);
                   const float distance = (its - point).SquaredLength();
                   if (distance >= least) return;
                   least = distance;
                   closest = its;
                 });
  return closest;
}

float MeshCollider::TimeUntilTouched(const Shape& by, Vector3 way, float reach) const {
  WorldShape();
  Bounds path = by.Bounds();
  path.Encapsulate(Bounds{path.center + way, path.extents});
  // Room for the reach, and a little more so that rounding drops no triangle that is barely
  // touched.
  path.extents += Vector3{1, 1, 1} * (reach + 1e-3f);
  // The path goes into mesh coordinates once, so the tree's boxes can be compared as they are, and
  // only triangles in those that overlap it are taken to the world.
  const Bounds local = Around(_toLocal, path);
  const Vector3 min = local.Min(), max = local.Max();
  float time = kNeverTouches;
  Tree().ForEach(
      [&](const Bounds& box) {
        const Vector3 low = box.Min(), high = box.Max();
        return low.x <= max.x && high.x >= min.x && low.y <= max.y && high.y >= min.y && low.z <= max.z &&
               high.z >= min.z;
      },
      [&](const Triangle& triangle) {
        // Nothing comes before a touch at time 0, so the remaining triangles are no longer tested.
        if (time > 0) time = std::min(time, TimeOfTouch(by, way, ToWorld(triangle), reach));
      });
  return time;
}

}  // namespace engine
