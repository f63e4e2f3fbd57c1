#pragma once

#include <vector>

#include "engine/base/Math.h"
#include "engine/scene/Component.h"

namespace engine {

// Hears that an object's layer, or its pose or size in the world, has changed. Before the matrix is read again it
// needn't hear of the next change.
class PoseWatcher {
 public:
  virtual void OnPoseChanged() noexcept = 0;

 protected:
  ~PoseWatcher() = default;

 private:
  friend class Transform;
  PoseWatcher* _next = nullptr;
};

// Place of an object in the tree and in space. Every scene object has exactly one; that of an interface element is a
// RectTransform.
class Transform : public Component {
 public:
  static void Describe(TypeBuilder& type);

  // --- the tree ---
  engine::Transform* Parent() const noexcept { return _parent; }
  // Goes behind the other children. Keeps the world pose, or else the local one. No parent puts it among the roots of
  // the active scene. A parent inside this object's own tree throws InvalidOperationError.
  void SetParent(engine::Transform* parent, bool keepWorldPose = true);
  engine::Transform& Root() noexcept;
  bool IsChildOf(const engine::Transform& other) const noexcept;  // also of itself
  // The children, in order. The list changes with the tree: copy it where a walk may change that.
  const std::vector<engine::Transform*>& Children() const noexcept { return _children; }
  size_t ChildCount() const noexcept { return _children.size(); }
  engine::Transform& Child(size_t index) const;  // IndexOutOfRangeError
  int SiblingIndex() const noexcept;
  void SetSiblingIndex(int index);  // past the end means last
  void MoveFirst() { SetSiblingIndex(0); }
  void MoveLast() { SetSiblingIndex(INT32_MAX); }
  // A descendant by its path of names, such as "Panel/Title"; none when there is none.
  engine::Transform* Find(std::string_view path) const;
  // Grows when children are added, removed, moved, or switched on or off anywhere below, or somebody counts a change.
  uint32_t StructureRevision() const noexcept { return _structureRevision; }
  void CountStructureChange() noexcept;

  // --- the pose ---
  Vector3 LocalPosition() const noexcept { return _localPosition; }
  Quaternion LocalRotation() const noexcept { return _localRotation; }
  Vector3 LocalScale() const noexcept { return _localScale; }
  Vector3 LocalEulerAngles() const { return _localRotation.ToEuler(); }
  void SetLocalPosition(Vector3 position);
  void SetLocalRotation(Quaternion rotation);
  void SetLocalScale(Vector3 scale);
  void SetLocalEulerAngles(Vector3 degrees) { SetLocalRotation(Quaternion::FromEuler(degrees)); }

  Vector3 Position() const;
  Quaternion Rotation() const;
  Vector3 LossyScale() const;  // what the scales of all parents come to, where rotations allow one
  Vector3 EulerAngles() const { return Rotation().ToEuler(); }
  void SetPosition(Vector3 position);
  void SetRotation(Quaternion rotation);
  void SetEulerAngles(Vector3 degrees) { SetRotation(Quaternion::FromEuler(degrees)); }
  void SetPose(Vector3 position, Quaternion rotation);

  Vector3 Right() const { return Rotation() * kRight; }
  Vector3 Up() const { return Rotation() * kUp; }
  Vector3 Forward() const { return Rotation() * kForward; }
  void LookAt(Vector3 target, Vector3 up = kUp);
  void Rotate(Vector3 degrees) { SetLocalRotation(_localRotation * Quaternion::FromEuler(degrees)); }
  void Translate(Vector3 offset) { SetPosition(Position() + Rotation() * offset); }

  const Matrix4& LocalToWorld() const;
  Matrix4 WorldToLocal() const { return LocalToWorld().Inverse(); }
  Vector3 TransformPoint(Vector3 local) const { return LocalToWorld().Point(local); }
  Vector3 InverseTransformPoint(Vector3 world) const { return WorldToLocal().Point(world); }

  // Grows with every change of the world pose or size, so that caches can see one.
  uint32_t Revision() const {
    LocalToWorld();  // changes are counted only from a valid matrix on
    return _revision;
  }
  // Until it is taken away, at the end of the object at the latest.
  void AddWatcher(PoseWatcher& watcher) noexcept;
  void RemoveWatcher(PoseWatcher& watcher) noexcept;

 protected:
  // The local position was set by hand; a rectangle follows with its anchored position.
  virtual void LocalPositionSet() {}
  // Lays the rectangle out anew, and those below it, when the parent's is another one. Then come the hooks.
  void Refit();
  virtual void Fit(std::vector<Ptr<Component>>& resized) {}
  void MoveLocally(Vector3 position);
  void PoseChanged() noexcept;

 private:
  friend class SceneObject;
  friend class SceneWorld;
  friend class RectTransform;
  void TellChildrenChanged();
  void TellWatchers() noexcept;

  engine::Transform* _parent = nullptr;
  std::vector<engine::Transform*> _children;
  Vector3 _localPosition;
  Quaternion _localRotation;
  Vector3 _localScale = kOne;
  uint32_t _revision = 0, _structureRevision = 0;
  PoseWatcher* _watchers = nullptr;
  mutable bool _worldValid = false;
  mutable Matrix4 _localToWorld;
};

// The rectangle of an interface element. Its anchors are fractions of the parent's rectangle; the local position and
// the anchored position follow each other.
class RectTransform : public Transform {
 public:
  static void Describe(TypeBuilder& type);

  Vector2 AnchorMin() const noexcept { return _anchorMin; }
  Vector2 AnchorMax() const noexcept { return _anchorMax; }
  Vector2 Pivot() const noexcept { return _pivot; }
  Vector2 AnchoredPosition() const noexcept { return _anchoredPosition; }
  Vector2 SizeDelta() const noexcept { return _sizeDelta; }
  void SetAnchors(Vector2 min, Vector2 max);
  void SetPivot(Vector2 pivot);
  void SetAnchoredPosition(Vector2 position);
  void SetSizeDelta(Vector2 delta);

  // Distances of the lower left and upper right corner from their anchors.
  Vector2 OffsetMin() const;
  Vector2 OffsetMax() const;
  void SetOffsetMin(Vector2 offset);
  void SetOffsetMax(Vector2 offset);

  // The resulting rectangle in local coordinates: the pivot is the origin.
  engine::Rect Rect() const noexcept { return {-_pivot.x * _size.x, -_pivot.y * _size.y, _size.x, _size.y}; }
  Vector2 Size() const noexcept { return _size; }
  // Changes the size delta so that the rectangle gets this size with its present anchors.
  void SetSize(Vector2 size);
  void SetWidth(float width) { SetSize({width, _size.y}); }
  void SetHeight(float height) { SetSize({_size.x, height}); }
  // In world coordinates: bottom left, top left, top right, bottom right.
  void WorldCorners(Vector3 (&corners)[4]) const;

 protected:
  void LocalPositionSet() override;
  void Fit(std::vector<Ptr<Component>>& resized) override;  // size and local position from anchors

 private:
  friend class SceneWorld;
  Vector2 AnchorPoint() const;  // what the anchored position is measured from, in the parent's coordinates
  engine::Rect ParentRect() const;

  Vector2 _anchorMin{0.5f, 0.5f}, _anchorMax{0.5f, 0.5f}, _pivot{0.5f, 0.5f};
  Vector2 _anchoredPosition, _sizeDelta{100, 100}, _size{100, 100};
  engine::Rect _resolved;  // what the children were laid out in
};

}  // namespace engine
