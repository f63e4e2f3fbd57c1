/*
 * Holds the data of an entity through its lives, and measures distances to the space it takes.
 * Initialize begins a life from the configuration, UpdateEffects carries it on, and Reset ends it
 * but leaves id, group, tags and parameters readable.
 */
#include "entities/model/EntityModel.h"

#include <limits>

#include "engine/collision/Collider.h"
#include "engine/types/Describe.h"
#include "entities/model/EntityController.h"

namespace vantor {

using engine::Ref;
using engine::Transform;

void EntityConfigSO::Describe(engine::TypeBuilder& type) {
  type.Class<EntityConfigSO>()
      .Base<DataAsset>()
      .Field("Id", &EntityConfigSO::Id)
      .Field("Group", &EntityConfigSO::Group)
      .Field("Tags", &EntityConfigSO::Tags)
      .Field("InheritedParameters", &EntityConfigSO::InheritedParameters)
      .Field("SyncParameters", &EntityConfigSO::SyncParameters);
}

// --- place and space ---

EntityTransforms::EntityTransforms(Ref<Transform> root, Ref<Transform> target, Ref<Transform> vfx)
    : root(std::move(root)), target(target ? std::move(target) : this->root), vfx(vfx ? std::move(vfx) : this->root) {}

EntityTransforms EntityTransforms::WithVfx(Ref<Transform> transform) const {
  return EntityTransforms(root, target, std::move(transform));
}

engine::Bounds EntityBounds::Bounds() const { return _collider ? _collider->WorldBounds() : engine::Bounds(); }

// Boxes overlap when their centres are no further apart on each axis than both extents together.
// Touching counts: extents 2 and 3 with centres 5 apart still meet.
bool EntityBounds::Intersects(const EntityController& other) const {
  if (!_collider) return false;
  const engine::Bounds a = Bounds(), b = other.Model().Bounds().Bounds();
  const engine::Vector3 way = a.center - b.center, reach = a.extents + b.extents;
  return std::abs(way.x) <= reach.x && std::abs(way.y) <= reach.y && std::abs(way.z) <= reach.z;
}

// From this entity's box to the other's target position, so the two directions can differ.
float EntityBounds::Distance(const EntityController& other) const {
  return _collider ? Distance(other.TargetPosition()) : std::numeric_limits<float>::max();
}

float EntityBounds::Distance(engine::Vector3 position) const { return std::sqrt(SqrDistance(position)); }

// Clamps the position into the box to get its closest point, so a position inside gives 0. With x
// from 0 to 2, a position at x 5 is 3 away, which adds 9.
float EntityBounds::SqrDistance(engine::Vector3 position) const {
  if (!_collider) return (position - _transform->Position()).SquaredLength();
  const engine::Bounds box = Bounds();
  const engine::Vector3 min = box.Min(), max = box.Max();
  const engine::Vector3 closest(std::clamp(position.x, min.x, max.x), std::clamp(position.y, min.y, max.y),
                                std::clamp(position.z, min.z, max.z));
  return (position - closest).SquaredLength();
}

// Compares squares to save the root; both limits belong to the range.
bool EntityBounds::IsInRange(engine::Vector3 position, float minRange, float maxRange) const {
  const float distance = SqrDistance(position);
  return minRange * minRange <= distance && distance <= maxRange * maxRange;
}

// --- the model ---

EntityModel::EntityModel(EntityController& controller, EntityTransforms transforms, Ref<engine::Collider> collider)
    : _traits(controller), _transforms(std::move(transforms)), _bounds(std::move(collider), _transforms.target) {
  // The effects are built before the transforms, by the order of the fields, so they can get them
  // only here.
  _effects.ShowOn(_transforms);
}

void EntityModel::ChangeCollider(Ref<engine::Collider> collider) {
  _bounds = EntityBounds(std::move(collider), _transforms.target);
}

// The new version outdates the references to the former life; the first life raises it from -1 to
// 0.
void EntityModel::Initialize(const EntityConfigSO& config) {
  ++_version;
  _id = config.Id;
  _group = config.Group;
  _tags = config.Tags;
  _traits.Clear();
  _effects.Clear();
  _parameters.Clear();
}

// An exception from a trait or effect is logged, and the clearing below still happens.
void EntityModel::Reset() {
  _parameters.Reset();
  try {
    _traits.HandleTraits();
    UpdateEffects(0);
  } catch (...) {  // the life ends all the same
    engine::LogCallbackError();
  }
  _traits.Clear();
  _effects.Clear();
}

// Effects first, so that the parameters are counted from their state in this frame.
void EntityModel::UpdateEffects(float deltaTime) {
  _effects.Update(deltaTime);
  _parameters.ApplyEffects(_effects, deltaTime);
}

}  // namespace vantor
