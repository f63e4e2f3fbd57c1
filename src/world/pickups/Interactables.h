#pragma once

#include "engine/collision/Collider.h"
#include "engine/scene/AuthoredEvent.h"
#include "entities/model/EntityComponent.h"
#include "entities/targeting/TargetBehaviourContainer.h"

// What happens when something comes into an area of an entity.
namespace vantor {

class EntitySpawner;
struct DoInteractEntityEvent;

// Tells its entity when something touches the box, the first few times.
class EntityInteractableArea : public EntityComponent, public engine::IContactHandler {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnTriggerEnter(engine::Collider& other) override;

 private:
  int _maxInteractions = 1;  // of all lives together
  engine::AuthoredEvent<> _onInteractEvent;
  int _currentInteractions = 0;
};

struct ParameterOverrideValue {
  static void Describe(engine::TypeBuilder& type);
  EntityParameter Parameter;
  float Value = 0;
};

// Changes others for some seconds. Its own RELOAD_TIME and MAX_RELOAD_TIME tell how long that still lasts.
class EntityInteractableParameterChange : public EntityComponent {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnInitialize() override;
  void OnUpdate() override;
  void OnReset(bool isBeingDestroyed) override;
  void OnDestroy() override { RestoreValues(); }  // without a reset, as when its tile goes

 private:
  struct Changed {
    VersionedEntityController entity;
    std::vector<ParameterOverrideValue> originalValues;
  };
  void OnInteract(const DoInteractEntityEvent&);
  void ResetParameters();
  void RestoreValues();

  TargetBehaviourContainer _targetBehaviours;
  std::vector<ParameterOverrideValue> _parameters;
  float _resetTime = 0;
  engine::AuthoredEvent<> _onStartInteraction, _onEndInteraction;

  std::vector<Changed> _changed;
  float _timer = 0;
  bool _reset = false;
};

// Lets other spawners spawn.
class EntityInteractableSpawner : public EntityComponent {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnInitialize() override;
  void OnReset(bool isBeingDestroyed) override;

 private:
  void OnInteract(const DoInteractEntityEvent&);
  std::vector<engine::Ref<EntitySpawner>> _spawners;
};

}  // namespace vantor
