#pragma once

#include "engine/scene/SceneObject.h"
#include "entities/model/EffectsContainer.h"
#include "entities/model/EntityConfigSO.h"
#include "entities/model/EntityParametersContainer.h"
#include "entities/model/Trait.h"

namespace engine {
class Collider;
}

namespace vantor {

struct EntityTransforms {
  // What is missing is the root.
  explicit EntityTransforms(engine::Ref<engine::Transform> root, engine::Ref<engine::Transform> target = {},
                            engine::Ref<engine::Transform> vfx = {});
  EntityTransforms WithVfx(engine::Ref<engine::Transform> transform) const;

  engine::Ref<engine::Transform> root;
  engine::Ref<engine::Transform> target;  // what others aim at, and measure distances to
  engine::Ref<engine::Transform> vfx;     // where effects are shown
};

// The space that an entity takes: the box around its collider, or only the place of its target transform.
class EntityBounds {
 public:
  EntityBounds(engine::Ref<engine::Collider> collider, engine::Ref<engine::Transform> transform)
      : _collider(std::move(collider)), _transform(std::move(transform)) {}

  engine::Bounds Bounds() const;  // empty at the world's origin without a collider
  bool Intersects(const EntityController& other) const;
  float Distance(const EntityController& other) const;  // the largest float without a collider
  float Distance(engine::Vector3 position) const;
  float SqrDistance(engine::Vector3 position) const;
  bool IsInRange(engine::Vector3 position, float minRange, float maxRange) const;

 private:
  engine::Ref<engine::Collider> _collider;
  engine::Ref<engine::Transform> _transform;
};

// The data of an entity. Each of its lives begins from its configuration; after the end of one everything can still be
// read until the next begins.
class EntityModel {
 public:
  EntityModel(EntityController& controller, EntityTransforms transforms, engine::Ref<engine::Collider> collider);

  const std::string& Id() const noexcept { return _id; }
  void SetCustomConfigId(std::string id) { _id = std::move(id); }
  EEntityGroup Group() const noexcept { return _group; }
  EntityTagList& Tags() noexcept { return _tags; }
  const EntityTagList& Tags() const noexcept { return _tags; }

  const EntityTransforms& Transforms() const noexcept { return _transforms; }
  void ChangeTransforms(EntityTransforms transforms) { _transforms = std::move(transforms); }
  const EntityBounds& Bounds() const noexcept { return _bounds; }
  void ChangeCollider(engine::Ref<engine::Collider> collider);

  EntityParametersContainer& Parameters() noexcept { return _parameters; }
  TraitsContainer& Traits() noexcept { return _traits; }
  EffectsContainer& Effects() noexcept { return _effects; }

  // Which life it is, from 0 on; -1 before the first.
  int Version() const noexcept { return _version; }

  // For the updater: the effects grow older and change the parameters.
  void UpdateEffects(float deltaTime);

 private:
  friend class EntityView;
  void Initialize(const EntityConfigSO& config);
  void Reset();

  // What each frame reads comes first.
  EffectsContainer _effects;
  TraitsContainer _traits;
  EntityParametersContainer _parameters;
  int _version = -1;
  EEntityGroup _group = EEntityGroup::NONE;
  std::string _id;
  EntityTagList _tags;
  EntityTransforms _transforms;
  EntityBounds _bounds;
};

}  // namespace vantor
