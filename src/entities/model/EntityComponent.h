#pragma once

#include "engine/scene/Component.h"
#include "entities/model/EntityController.h"
#include "entities/model/UpdateBehaviours.h"

namespace vantor {

// A behaviour of an entity. Those of an entity stand anywhere in its tree and run in the order of
// OrderedEntityComponents, which needs the name of each class:
//
//   class EntityHealing : public EntityComponent {
//     static void Describe(engine::TypeBuilder& type) { type.Class<EntityHealing>().Base<EntityComponent>(); }
//     void OnInitialize() override { ... }
//   };
//
// Its hooks run only while the simulation does. Any of them may end the entity's life, or begin others.
class EntityComponent : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  // From its first life on.
  EntityController& Controller() const { return *_controller; }
  EntityModel& Model() const { return _controller->Model(); }
  const engine::Ptr<vantor::EventDispatcher>& EventDispatcher() const { return _controller->EventDispatcher(); }
  engine::Vector3 Position() const { return _controller->TargetPosition(); }

  // At the beginning of each life of the entity.
  virtual void OnInitialize() {}
  // At the end of each life that it has begun; not when the scene goes, or the program ends. An entity without a pool
  // is destroyed then.
  virtual void OnReset(bool isBeingDestroyed) {}
  virtual void OnUpdate() {}
  // These two come only with an update behaviour for them, here and at the entity's view.
  virtual void OnFixedUpdate() {}
  virtual void OnLateUpdate() {}

 private:
  friend class EntityView;
  bool ShouldUpdate(UpdateType type) {
    return _updateBehaviours.ShouldUpdate(*this, _updateCounter, type, type == UpdateType::Frame);
  }

  UpdateCounter _updateCounter;
  UpdateBehaviourContainer _updateBehaviours;
  engine::Ptr<EntityController> _controller;
};

}  // namespace vantor
