/*
 * Makes, changes and copies scene objects, while SceneWorld links them into the tree and runs
 * their hooks. A new object or copy begins outside the scenes, gets its place with Relink, then
 * its pose, and goes to Settle last, so that waking hooks see it finished. Hooks may end the very
 * object they run for, so a Ref or Ptr is held across such calls and tested afterwards.
 */
#include "engine/scene/SceneObject.h"

#include <algorithm>
#include <unordered_map>

#include "engine/scene/Scene.h"
#include "engine/types/Describe.h"

namespace engine {

void SceneObject::Describe(TypeBuilder& type) {
  type.Class<SceneObject>()
      .Base<Object>()
      .Property("active", &SceneObject::IsActiveSelf, &SceneObject::SetActive)
      .Operation("SetActive", &SceneObject::SetActive, {"active"});
}

engine::Transform& SceneObject::Transform() const {
  if (_transform == nullptr) ThrowNullReference("the transform of a destroyed object");
  return *_transform;
}

Ref<SceneObject> SceneObject::Create(std::string name, engine::Transform* parent) {
  const Ref<SceneObject> object = CreateAsleep(std::move(name));
  SceneWorld::Current().Relink(*object, parent);
  SceneWorld::Current().Settle(*object);
  return object;
}

Ref<SceneObject> SceneObject::CreateRect(std::string name, engine::Transform* parent) {
  const Ref<SceneObject> object = CreateAsleep(std::move(name), true);
  SceneWorld::Current().Relink(*object, parent);
  object->_transform->Refit();
  if (object) SceneWorld::Current().Settle(*object);  // the parent's hooks may have ended it
  return object;
}

Ref<SceneObject> SceneObject::CreateAsleep(std::string name, bool rect) {
  return Ref<SceneObject>(SceneWorld::Current().MakeObject(std::move(name), rect));
}

// Asks the root, so a move to another scene needs to change only that one object. Null once the
// object has lost its transform.
Ref<engine::Scene> SceneObject::Scene() const noexcept {
  return _transform != nullptr ? Ref<engine::Scene>(_transform->Root().Owner()._scene) : Ref<engine::Scene>();
}

void SceneObject::SetActive(bool active) {
  if (_activeSelf == active) return;
  _activeSelf = active;
  // Hooks in UpdateActive may end this object; _transform may be read afterwards only if the Ref
  // still holds.
  const Ref<SceneObject> kept(this);
  SceneWorld::Current().UpdateActive(*this);
  if (kept && _transform->_parent != nullptr) _transform->_parent->TellChildrenChanged();
}

// An object is dying as soon as an ancestor is. With A above B above C and only A marked, the walk
// from C stops at A and gives true; with none marked it runs out at null and gives false. An
// object without a transform has already ended.
bool SceneObject::IsDying() const noexcept {
  const engine::Transform* at = _transform;
  while (at != nullptr && !at->Owner()._dying) at = at->_parent;
  return at != nullptr || _transform == nullptr;
}

void SceneObject::SetLayer(int layer) {
  // Keeps the layer within 0 to 31 by its low five bits: 33 becomes 1, and -1 becomes 31.
  _layer = layer & 31;
  if (_transform != nullptr) _transform->TellWatchers();
}

Component& SceneObject::Add(const TypeInfo& type) {
  SceneWorld& world = SceneWorld::Current();
  const Ptr<SceneObject> pin(this);
  const auto has = [this](const TypeInfo& wanted) {
    return std::any_of(_components.begin(), _components.end(),
                       [&](const Component* component) { return component->Type().Is(wanted); });
  };
  if (type.IsSingle() && has(type)) throw InvalidOperationError(Name() + " already has a " + type.FullName() + ".");
  // Companions come first, each with its own companions through the same call, so the new
  // component finds them when it wakes. Their hooks may end this object, hence the test of the pin
  // below.
  for (const TypeInfo* companion : type.Companions()) {
    if (!has(*companion)) Add(*companion);
  }
  if (!pin.IsAlive()) ThrowNullReference("an object that ended while it got a companion");
  const Ptr<Component> component(world.MakeComponent(*this, type));
  if (_active) world.UpdateActive(*component);
  if (!component.IsAlive()) world.Keep(component);  // it ended itself, and the caller gets it all the same
  return *component;
}

// Parents come before their children. The size is read anew each round, so children that the
// function appends get their turn too. The function must not end the object it is given, whose
// _transform is read right after.
void SceneObject::ForEachInTree(const std::function<void(SceneObject&)>& function) {
  function(*this);
  for (size_t i = 0; i < _transform->_children.size(); ++i) _transform->_children[i]->Owner().ForEachInTree(function);
}

// --- copies ---

namespace {

// Points references inside the copied tree to the copy.
class TreeCopy : public CopyContext {
 public:
  // An object outside the copied tree comes back unchanged, so the copy shares it with the
  // original; so does null.
  Shared* Counterpart(Shared* object) const override {
    const auto found = _copies.find(object);
    return found != _copies.end() ? found->second : object;
  }
  void Add(const Shared& original, Shared& copy) { _copies.emplace(&original, &copy); }

 private:
  std::unordered_map<const Shared*, Shared*> _copies;
};

}  // namespace

// Works in passes: the first makes all objects and components, the second copies fields, the third
// calls AfterRead. A field on the top object may point to a child, whose copy doesn't exist until
// the first pass is over.
SceneObject* SceneWorld::CopyTree(const SceneObject& original) {
  TreeCopy context;
  std::vector<std::pair<const Component*, Component*>> pairs;
  SceneObject* top = nullptr;
  const std::function<void(const SceneObject&, Transform*)> copyObject = [&](const SceneObject& from,
                                                                             Transform* parent) {
    SceneObject* to = MakeObject(from.Name(), dynamic_cast<RectTransform*>(from._transform) != nullptr, parent);
    if (top == nullptr) top = to;
    // Sets the flag directly, since SetActive would run hooks on a half-made copy.
    to->_activeSelf = from._activeSelf;
    to->_tag = from._tag;
    to->_layer = from._layer;
    to->_hideFlags = from._hideFlags;
    context.Add(from, *to);
    for (const Component* component : from._components) {
      // MakeObject has already made the transform, so it is only paired here; its fields are
      // copied with the others.
      Component* copy = component == from._transform ? to->_transform : MakeComponent(*to, component->Type());
      context.Add(*component, *copy);
      pairs.emplace_back(component, copy);
    }
    for (const Transform* child : from._transform->_children) copyObject(child->Owner(), to->_transform);
  };
  try {
    copyObject(original, nullptr);
    for (const auto& [from, to] : pairs) {
      const TypeInfo& type = to->Type();
      CopyFields(type, type.From(to), type.From(const_cast<Component*>(from)), context);
    }
    // A loop of its own, so that each component finds the fields of all others filled in.
    for (const auto& [from, to] : pairs) to->Type().AfterRead(to->Type().From(to));
  } catch (...) {  // a constructor's, for example
    // The objects made so far hang below the top one and go with it.
    if (top != nullptr) EndObject(*top);
    throw;
  }
  return top;
}

Ref<SceneObject> SceneObject::CopyAsleep(const SceneObject& original) {
  return Ref<SceneObject>(SceneWorld::Current().CopyTree(original));
}

Ref<SceneObject> SceneObject::Instantiate(const SceneObject& original, engine::Transform* parent, bool keepWorldPose) {
  SceneWorld& world = SceneWorld::Current();
  SceneObject* copy = world.CopyTree(original);
  const Ref<SceneObject> result(copy);
  // Read before Relink and Refit, as hooks that run there could move or end the original.
  const Vector3 position = original.Transform().Position();
  const Quaternion rotation = original.Transform().Rotation();
  world.Relink(*copy, parent);
  copy->_transform->Refit();
  if (!result) return result;  // the parent's hooks have ended it
  // Carries over position and rotation only, not scale. When off, no pose is set here and the
  // copied fields decide.
  if (keepWorldPose) copy->_transform->SetPose(position, rotation);
  world.Settle(*copy);
  return result;
}

Ref<SceneObject> SceneObject::Instantiate(const SceneObject& original, Vector3 position, Quaternion rotation,
                                          engine::Transform* parent) {
  SceneWorld& world = SceneWorld::Current();
  SceneObject* copy = world.CopyTree(original);
  const Ref<SceneObject> result(copy);
  world.Relink(*copy, parent);
  copy->_transform->Refit();
  if (!result) return result;  // the parent's hooks have ended it
  // Comes after Relink, because a world pose can be turned into a local one only under the final
  // parent, and before Settle, so that hooks find the copy in its place.
  copy->_transform->SetPose(position, rotation);
  world.Settle(*copy);
  return result;
}

// Finds the copy by its index: the third component of the original has place 2, and so has its
// counterpart, since CopyTree keeps the order. The place is taken first, because hooks during
// Instantiate may change the original's list. Null when they have ended the copy.
Component* SceneObject::InstantiateComponent(const Component& original, engine::Transform* parent, bool keepWorldPose) {
  const auto& components = original.Owner()._components;
  const auto place = std::find(components.begin(), components.end(), &original) - components.begin();
  const Ref<SceneObject> copy = Instantiate(original.Owner(), parent, keepWorldPose);
  return copy ? copy->_components[static_cast<size_t>(place)] : nullptr;
}

}  // namespace engine
