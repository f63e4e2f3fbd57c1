#pragma once

#include <limits>
#include <optional>

#include "engine/collision/Shape.h"
#include "engine/content/LayerMask.h"
#include "engine/scene/SceneObject.h"

namespace engine {

class Body;
class Collider;
class CollisionWorld;
class Mesh;
class MeshTree;

inline constexpr float kAnyDistance = std::numeric_limits<float>::infinity();

// Where a ray meets a collider.
struct RayHit {
  Vector3 point, normal;
  float distance = 0;
  Ref<engine::Collider> collider;

  SceneObject& Object() const;
};

// A component that wants to hear when a collider of its object, or of the body that its object is, begins to touch
// another one. Both sides hear it, once for each meeting. A meeting needs a body on one side at least.
class IContactHandler {
 public:
  virtual ~IContactHandler() = default;
  virtual void OnCollisionEnter(Collider& other) {}  // both are solid
  virtual void OnTriggerEnter(Collider& other) {}    // one is a trigger at least
};

// The space that an object takes. Its object's layer is the collider's.
class Collider : public Component, private PoseWatcher {
 public:
  static void Describe(TypeBuilder& type);

  bool IsTrigger() const noexcept { return _isTrigger; }
  void SetTrigger(bool on) { _isTrigger = on; }
  // Layers whose colliders it can touch. Two touch each other only when both allow it.
  void SetTouches(LayerMask layers) { _touches = layers; }
  // The enabled body at or above its object; none for what stands still or is moved by its transform alone.
  engine::Body* Body() const noexcept { return _body; }

  Bounds WorldBounds() const;
  // The point itself when it is inside.
  Vector3 ClosestPoint(Vector3 point) const;
  // None as well when the ray begins inside, or the collider is switched off.
  std::optional<RayHit> Raycast(const Ray& ray, float maxDistance = kAnyDistance) const;

  void OnEnable() override;
  void OnDisable() override;
  void OnParentChanged() override;

 protected:
  // Its shape in the world; for a mesh, the box around it.
  virtual Shape MakeShape(const Matrix4& world) const = 0;
  const Shape& WorldShape() const;
  void ShapeChanged() noexcept { OnPoseChanged(); }
  template <class T>
  void Change(T& field, T value) {
    field = value;
    ShapeChanged();
  }

  // See Shape.h.
  virtual std::optional<SurfaceHit> Cast(const Ray& ray, float limit) const { return WorldShape().Cast(ray, limit); }
  virtual Vector3 FindClosest(Vector3 point) const { return WorldShape().ClosestPoint(point); }
  virtual float TimeUntilTouched(const Shape& by, Vector3 way, float reach) const {
    return TimeOfTouch(by, way, WorldShape(), reach);
  }
  virtual bool IsMesh() const { return false; }

 private:
  friend class engine::Body;
  friend class CollisionWorld;
  void OnPoseChanged() noexcept override;
  void FindBody();
  void SetBody(engine::Body* body);
  void CallHandlers(Collider& other, bool asTrigger);

  bool _isTrigger = false;
  LayerMask _touches = kAllLayers;

  engine::Body* _body = nullptr;
  mutable Shape _shape;
  mutable bool _outdated = true;  // the shape
  // For the world; none while it is switched off.
  CollisionWorld* _world = nullptr;
  int _moved = -1, _moving = -1, _place = -1;  // in its lists and in its grid
  int _layer = 0;                              // of the grid
  uint32_t _ticket = 0;                        // another one for each time that it is switched on
  bool _isNew = false;                         // hasn't been in a step yet
  Vector3 _before;                             // where its middle was after the last step
  Vector3 _way;                                // within this one
};

class BoxCollider : public Collider {
 public:
  static void Describe(TypeBuilder& type);
  Vector3 Center() const noexcept { return _center; }
  Vector3 Size() const noexcept { return _size; }
  void SetSize(Vector3 size) { Change(_size, size); }

 private:
  Shape MakeShape(const Matrix4& world) const override;
  Vector3 _center, _size = kOne;
};

// Stays round whatever the scale: the largest one counts.
class SphereCollider : public Collider {
 public:
  static void Describe(TypeBuilder& type);
  void SetRadius(float radius) { Change(_radius, radius); }

 private:
  Shape MakeShape(const Matrix4& world) const override;
  Vector3 _center;
  float _radius = 0.5f;
};

ENGINE_ENUM(CapsuleAxis, X, Y, Z);

class CapsuleCollider : public Collider {
 public:
  static void Describe(TypeBuilder& type);
  void SetRadius(float radius) { Change(_radius, radius); }
  void SetHeight(float height) { Change(_height, height); }
  void SetDirection(CapsuleAxis direction) { Change(_direction, direction); }

 private:
  Shape MakeShape(const Matrix4& world) const override;
  Vector3 _center;
  float _radius = 0.5f, _height = 2;  // from end to end, at least twice the radius
  CapsuleAxis _direction = CapsuleAxis::Y;
};

// The triangles of a mesh, such as the drawn one. They are a surface without an inside: rays meet their front sides
// only, and two meshes never touch each other.
class MeshCollider : public Collider {
 public:
  static void Describe(TypeBuilder& type);
  ~MeshCollider() override;

  const Ptr<engine::Mesh>& Mesh() const noexcept { return _mesh; }
  // Whoever changes the triangles of the mesh sets it again.
  void SetMesh(Ptr<engine::Mesh> mesh);

 private:
  Shape MakeShape(const Matrix4& world) const override;
  std::optional<SurfaceHit> Cast(const Ray& ray, float limit) const override;
  Vector3 FindClosest(Vector3 point) const override;
  float TimeUntilTouched(const Shape& by, Vector3 way, float reach) const override;
  bool IsMesh() const override { return true; }
  const MeshTree& Tree() const;
  Triangle ToWorld(const Triangle& triangle) const;

  Ptr<engine::Mesh> _mesh;
  mutable Ptr<MeshTree> _tree;  // once it is needed
  mutable Matrix4 _toWorld, _toLocal;
};

}  // namespace engine
