#pragma once

#include "engine/navigation/Navigation.h"
#include "entities/model/EntityComponent.h"

namespace vantor {

// A point beside an entity that walkers are sent to. It can be drawn by its weight only while one can walk from it to
// that entity.
class EntityNavmeshTarget : public EntityComponent {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnInitialize() override;
  void OnReset(bool isBeingDestroyed) override;
  void OnUpdate() override;

 private:
  bool CheckAvailability() const;
  void OnWeightChanged(const EntityParameterDTO&) { UpdateCurrentWeight(); }
  void UpdateCurrentWeight();

  float _maxDistance = 0;  // over ground, from the point to where one can walk
  int _areaMask = -1;
  int _agentTypeID = -1;
  engine::Ref<engine::Transform> _rootEntityTransform;
  bool _isAvailable = true;
};

// How likely an entity is drawn among others.
class EntityWeight : public EntityComponent {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnInitialize() override;

 private:
  float _weight = 1;
};

}  // namespace vantor
