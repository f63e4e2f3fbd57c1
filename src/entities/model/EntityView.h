#pragma once

#include "entities/model/EntityComponent.h"
#include "framework/events/EventDispatcherService.h"

namespace vantor {

class EntityCatalog;
class EntityService;
class PoolableEntity;
struct DoResetEntityEvent;
struct TargetingEvent;

// Makes a scene object an entity. It stands on the root of the object; entities below it live and end with it.
//
// An entity's life begins when its object wakes or comes from its pool, and ends with a DoResetEntityEvent on its
// dispatcher.
class EntityView final : public EntityComponent {
 public:
  static void Describe(engine::TypeBuilder& type);

  // Begins a life, unless one is under way.
  void InitializeEntity();

  const engine::Ptr<EntityConfigSO>& EntityConfig() const noexcept { return _entityConfig; }
  void SetEntityConfig(engine::Ptr<EntityConfigSO> config) { _entityConfig = std::move(config); }  // between lives

  // The entity takes the parameters over that its configuration tells, and keeps some equal to the parent's. One
  // without a parent is its own.
  void SetParent(EntityController* parent);
  const VersionedEntityController& Parent() const noexcept { return _parent; }
  // The last entity on the way up through parents whose objects lie above this one.
  EntityController& RootParentControllerInHierarchy() const;

  const engine::Ref<engine::Transform>& DefaultVfxTransform() const noexcept { return _vfxTransform; }
  void ChangeCollider(engine::Ref<engine::Collider> collider);

  void OnWake() override { InitializeEntity(); }
  void OnDestroy() override;

 private:
  friend class EntityUpdater;
  void CreateController();
  void OnDoReset(const DoResetEntityEvent& event);
  void EndLife(bool isBeingDestroyed);
  void Leave();
  void Update(UpdateType type);
  // Soon: the memory that it reads can be on its way.
  void Fetch() const {
    for (const engine::Ptr<EntityComponent>& component : _components) __builtin_prefetch(component.Get());
  }
  void Raise(const TargetingEvent& event);
  void OnElementaryTypeAdded(const engine::Ptr<ElementaryDamageType>& type);

  void Link(EntityController& parent);
  void Unlink();
  void OnParentChange(const EntityParameterDTO& change);
  void OnOwnChange(const EntityParameterDTO& change);
  void Copy(const EntityParameterDTO& change, EntityController& to);

  std::vector<engine::Ptr<EntityComponent>> _components;  // in their order
  int _life = 0;                                          // another number for each life; 0 while there is none
  int _lives = 0;
  size_t _begun = 0;  // components, in this life

  engine::Ptr<EntityConfigSO> _entityConfig;
  engine::Ref<engine::Transform> _targetTransform, _vfxTransform;
  engine::Ref<engine::Collider> _collider;
  engine::Ref<EntityView> _defaultParentEntityView;

  CachedService<EntityService> _entityService;
  CachedService<EventDispatcherService> _eventDispatcher;
  engine::Ref<PoolableEntity> _poolable;
  engine::Ptr<EntityCatalog> _catalog;
  bool _isRegistered = false;  // there
  VersionedEntityController _parent;
  engine::Ptr<EntityController> _linked;            // the parent whose parameters are kept equal
  std::vector<EntityParameter> _syncingParameters;  // on their way to the other side
};

}  // namespace vantor
