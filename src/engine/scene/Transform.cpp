/*
 * Keeps the tree of objects and their poses. A transform stores its local pose; the world matrix
 * is worked out when it is read and kept until a change here or above makes it invalid. Rectangles
 * take their size and local position from the parent's rectangle, from the top down. Refit tells
 * the hooks about new sizes only when all fitting is done, since hooks may change the tree or
 * destroy objects.
 */
#include "engine/scene/Transform.h"

#include <algorithm>

#include "engine/scene/Scene.h"
#include "engine/types/Describe.h"

namespace engine {

// Reading writes the fields directly, past the setters, so a matrix worked out earlier has to be
// made invalid afterwards.
void Transform::Describe(TypeBuilder& type) {
  type.Class<engine::Transform>()
      .Base<Component>()
      .Field("position", &Transform::_localPosition)
      .Field("rotation", &Transform::_localRotation)
      .Field("scale", &Transform::_localScale)
      .AfterRead(&Transform::PoseChanged)
      .Single();
}

// --- the tree ---

engine::Transform& Transform::Root() noexcept {
  engine::Transform* at = this;
  while (at->_parent != nullptr) at = at->_parent;
  return *at;
}

// A transform counts as a child of itself. SetParent relies on this to refuse the object as its
// own parent.
bool Transform::IsChildOf(const engine::Transform& other) const noexcept {
  const engine::Transform* at = this;
  while (at != nullptr && at != &other) at = at->_parent;
  return at != nullptr;
}

engine::Transform& Transform::Child(size_t index) const {
  if (index >= _children.size()) throw IndexOutOfRangeError("There is no child " + std::to_string(index) + ".");
  return *_children[index];
}

int Transform::SiblingIndex() const noexcept {
  if (_parent == nullptr) return 0;
  const auto& siblings = _parent->_children;
  return static_cast<int>(std::find(siblings.begin(), siblings.end(), this) - siblings.begin());
}

// The index is the place after the move: in a, b, c, d, moving "a" to 2 first leaves b, c, d and
// then gives b, c, a, d. Values out of range go to the nearest end.
void Transform::SetSiblingIndex(int index) {
  if (_parent == nullptr) return;
  auto& siblings = _parent->_children;
  const int last = static_cast<int>(siblings.size()) - 1;
  const int from = SiblingIndex(), to = std::clamp(index, 0, last);
  if (from == to) return;
  siblings.erase(siblings.begin() + from);
  siblings.insert(siblings.begin() + to, this);
  _parent->TellChildrenChanged();
}

// Goes down one name for each part of the path: "a/b" looks for "b" below a child "a". If several
// children share the name, the next is tried when the rest isn't found below the first.
engine::Transform* Transform::Find(std::string_view path) const {
  const size_t slash = std::min(path.find('/'), path.size());
  for (engine::Transform* child : _children) {
    if (child->Name() != path.substr(0, slash)) continue;
    if (slash == path.size()) return child;
    if (engine::Transform* found = child->Find(path.substr(slash + 1))) return found;
  }
  return nullptr;
}

// Counts up to the root, so one number at any object tells whether something in its whole tree has
// changed.
void Transform::CountStructureChange() noexcept {
  for (engine::Transform* at = this; at != nullptr; at = at->_parent) ++at->_structureRevision;
}

void Transform::TellChildrenChanged() {
  CountStructureChange();
  SceneWorld::Current().Tell(Owner(), &Component::OnChildrenChanged);
}

void Transform::SetParent(engine::Transform* parent, bool keepWorldPose) {
  // A sleeping root has no scene, so for it "no parent" is a real move: into the active scene.
  if (parent == _parent && (parent != nullptr || Owner()._scene != nullptr)) return;
  if (parent != nullptr && parent->IsChildOf(*this)) {
    throw InvalidOperationError("An object can't go below itself: " + Name());
  }
  // Must be read before Relink, after which the same local values would mean a pose under the new
  // parent.
  const Vector3 position = Position(), scale = LossyScale();
  const Quaternion rotation = Rotation();
  SceneWorld& world = SceneWorld::Current();
  const Ptr<SceneObject> object(&Owner());
  const Ref<engine::Transform> before(_parent);
  world.Relink(*object, parent);
  if (keepWorldPose) {
    SetPose(position, rotation);
    const Vector3 outer = parent != nullptr ? parent->LossyScale() : kOne;
    // Where the parent's scale is zero no local scale can restore the old one, so the value is
    // kept instead of dividing by zero.
    const auto part = [](float whole, float by) { return by != 0 ? whole / by : whole; };
    SetLocalScale({part(scale.x, outer.x), part(scale.y, outer.y), part(scale.z, outer.z)});
  }
  // The setters do nothing when the local values stay equal, yet the matrix still comes from the
  // old parent.
  PoseChanged();
  Refit();
  // Hooks may have destroyed the object, so this is asked again before each step.
  if (object.IsAlive()) world.Settle(*object, before);
  if (object.IsAlive()) world.TellParentChanged(*object);
}

// --- the pose ---

// Below an invalid matrix all others are invalid too.
void Transform::PoseChanged() noexcept {
  // Further moves before the next reading of the matrix neither raise the revision nor tell the
  // watchers.
  if (!_worldValid) return;
  ++_revision;
  _worldValid = false;
  TellWatchers();
  for (engine::Transform* child : _children) child->PoseChanged();
}

void Transform::TellWatchers() noexcept {
  // The step to the next reads the watcher after its call, so it must still exist then.
  for (PoseWatcher* watcher = _watchers; watcher != nullptr; watcher = watcher->_next) watcher->OnPoseChanged();
}

// The link lies in the watcher itself, so it can be in one list at a time.
void Transform::AddWatcher(PoseWatcher& watcher) noexcept { watcher._next = std::exchange(_watchers, &watcher); }

void Transform::RemoveWatcher(PoseWatcher& watcher) noexcept {
  PoseWatcher** at = &_watchers;
  while (*at != nullptr && *at != &watcher) at = &(*at)->_next;
  if (*at != nullptr) *at = watcher._next;
}

// Leaves the anchored position alone, for callers that have worked out the place from it.
// SetLocalPosition goes the other way and has it adapted.
void Transform::MoveLocally(Vector3 position) {
  if (position == _localPosition) return;
  _localPosition = position;
  PoseChanged();
}

void Transform::SetLocalPosition(Vector3 position) {
  if (position == _localPosition) return;
  MoveLocally(position);
  LocalPositionSet();
}

void Transform::SetLocalRotation(Quaternion rotation) {
  if (rotation == _localRotation) return;
  _localRotation = rotation;
  PoseChanged();
}

void Transform::SetLocalScale(Vector3 scale) {
  if (scale == _localScale) return;
  _localScale = scale;
  PoseChanged();
}

const Matrix4& Transform::LocalToWorld() const {
  if (!_worldValid) {
    _localToWorld = Matrix4::FromPose(_localPosition, _localRotation, _localScale);
    // Reading the parent makes all matrices above valid too, which PoseChanged needs to stop
    // early.
    if (_parent != nullptr) _localToWorld = _parent->LocalToWorld() * _localToWorld;
    _worldValid = true;
  }
  return _localToWorld;
}

Vector3 Transform::Position() const {
  const Matrix4& matrix = LocalToWorld();
  return {matrix.m[3][0], matrix.m[3][1], matrix.m[3][2]};
}

Quaternion Transform::Rotation() const {
  return _parent != nullptr ? _parent->Rotation() * _localRotation : _localRotation;
}

// Turns the matrix axes back by the world rotation and keeps the part along each own axis. Under a
// parent scaled (2, 1, 1), a child turned 90 degrees about z gets (1, 2, 1).
Vector3 Transform::LossyScale() const {
  if (_parent == nullptr) return _localScale;
  const Matrix4& matrix = LocalToWorld();
  const Quaternion back = Rotation().Inverse();
  const auto along = [&](int axis) { return back * Vector3{matrix.m[axis][0], matrix.m[axis][1], matrix.m[axis][2]}; };
  return {along(0).x, along(1).y, along(2).z};
}

void Transform::SetPosition(Vector3 position) {
  SetLocalPosition(_parent != nullptr ? _parent->InverseTransformPoint(position) : position);
}

void Transform::SetRotation(Quaternion rotation) {
  SetLocalRotation(_parent != nullptr ? _parent->Rotation().Inverse() * rotation : rotation);
}

void Transform::SetPose(Vector3 position, Quaternion rotation) {
  SetPosition(position);
  SetRotation(rotation);
}

void Transform::LookAt(Vector3 target, Vector3 up) { SetRotation(Quaternion::Look(target - Position(), up)); }

void Transform::Refit() {
  SceneWorld& world = SceneWorld::Current();
  auto resized = world.TakeList();
  Fit(resized);
  for (const Ptr<Component>& each : resized) {
    if (each.IsAlive()) world.Tell(each->Owner(), &Component::OnRectChanged);
    // The hook just told may have destroyed it.
    if (!each.IsAlive()) continue;
    const engine::Transform* parent = each->Transform().Parent();
    if (parent != nullptr) world.Tell(parent->Owner(), &Component::OnChildrenChanged);
  }
  world.ReturnList(std::move(resized));
}

// --- RectTransform ---

void RectTransform::Describe(TypeBuilder& type) {
  type.Class<engine::RectTransform>()
      .Base<engine::Transform>()
      .Field("anchorMin", &RectTransform::_anchorMin)
      .Field("anchorMax", &RectTransform::_anchorMax)
      .Field("pivot", &RectTransform::_pivot)
      .Field("anchoredPosition", &RectTransform::_anchoredPosition)
      .Field("sizeDelta", &RectTransform::_sizeDelta)
      .AfterRead(&RectTransform::Refit);
}

engine::Rect RectTransform::ParentRect() const {
  const auto* parent = dynamic_cast<const engine::RectTransform*>(Parent());
  return parent != nullptr ? parent->Rect() : engine::Rect{};
}

// When both anchors are the same point, the pivot has no influence here; otherwise it picks the
// place between them.
Vector2 RectTransform::AnchorPoint() const {
  const engine::Rect outer = ParentRect();
  const Vector2 fraction = _anchorMin + (_anchorMax - _anchorMin) * _pivot;
  return outer.Min() + outer.Size() * fraction;
}

void RectTransform::Fit(std::vector<Ptr<Component>>& resized) {
  const engine::Rect before = _resolved;
  _size = (_anchorMax - _anchorMin) * ParentRect().Size() + _sizeDelta;
  _resolved = Rect();
  const Vector2 place = AnchorPoint() + _anchoredPosition;
  MoveLocally({place.x, place.y, LocalPosition().z});
  // Children depend on this rectangle alone, so an equal one ends the descent.
  if (_resolved == before) return;
  PoseChanged();
  for (engine::Transform* child : Children()) child->Fit(resized);
  // Added after its children, so the deepest are told first. A new pivot alone shifts the
  // rectangle without resizing it and isn't listed.
  if (_resolved.Size() != before.Size()) resized.emplace_back(this);
}

// The reverse of the placing in Fit, so that the next Fit arrives at the same position.
void RectTransform::LocalPositionSet() { _anchoredPosition = LocalPosition().XY() - AnchorPoint(); }

void RectTransform::SetAnchors(Vector2 min, Vector2 max) {
  if (min == _anchorMin && max == _anchorMax) return;
  _anchorMin = min;
  _anchorMax = max;
  Refit();
}

void RectTransform::SetPivot(Vector2 pivot) {
  if (pivot == _pivot) return;
  _pivot = pivot;
  Refit();
}

void RectTransform::SetAnchoredPosition(Vector2 position) {
  if (position == _anchoredPosition) return;
  _anchoredPosition = position;
  // The rectangle around the pivot stays the same, so the children need no fitting.
  const Vector2 place = AnchorPoint() + position;
  MoveLocally({place.x, place.y, LocalPosition().z});
}

void RectTransform::SetSizeDelta(Vector2 delta) {
  if (delta == _sizeDelta) return;
  _sizeDelta = delta;
  Refit();
}

// In a parent 300 wide with anchors at 0 and 1, a width of 280 gives a delta of -20.
void RectTransform::SetSize(Vector2 size) { SetSizeDelta(size - (_anchorMax - _anchorMin) * ParentRect().Size()); }

// How far the lower corner lies from the lower anchor: a delta of -20 with the pivot at 0.5 and no
// shift gives 10.
Vector2 RectTransform::OffsetMin() const { return _anchoredPosition - _sizeDelta * _pivot; }
Vector2 RectTransform::OffsetMax() const { return _anchoredPosition + _sizeDelta * (Vector2{1, 1} - _pivot); }

void RectTransform::SetOffsetMin(Vector2 offset) {
  const Vector2 change = offset - OffsetMin();
  _sizeDelta -= change;
  // Shifting by this share keeps OffsetMax, so only the lower corner moves.
  _anchoredPosition += change * (Vector2{1, 1} - _pivot);
  Refit();
}

void RectTransform::SetOffsetMax(Vector2 offset) {
  const Vector2 change = offset - OffsetMax();
  _sizeDelta += change;
  // Likewise, this share keeps OffsetMin in place.
  _anchoredPosition += change * _pivot;
  Refit();
}

// Goes round the rectangle from its lowest x and y, along y first.
void RectTransform::WorldCorners(Vector3 (&corners)[4]) const {
  const engine::Rect rect = Rect();
  corners[0] = TransformPoint({rect.x, rect.y});
  corners[1] = TransformPoint({rect.x, rect.MaxY()});
  corners[2] = TransformPoint({rect.MaxX(), rect.MaxY()});
  corners[3] = TransformPoint({rect.MaxX(), rect.y});
}

}  // namespace engine
