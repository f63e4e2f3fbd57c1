#pragma once

#include <vector>

#include "engine/base/Math.h"
#include "entities/model/VersionedEntityController.h"

namespace vantor {

class Formation;
class NavMeshAgentWrapper;

// The place of one entity in a formation. Whoever drops it leaves the formation.
class FormationSlot : public engine::Shared {
 public:
  FormationSlot(Formation& formation, int index, VersionedEntityController entity);
  ~FormationSlot() override { Dispose(); }
  void Dispose();

  int Index() const noexcept { return _index; }
  const VersionedEntityController& Entity() const noexcept { return _entity; }
  engine::Vector3 InitWorldPosition() const noexcept { return _initWorldPosition; }
  void TryUpdate(int simulationFrame);
  // Where it was among the others, seen from where they are now.
  engine::Vector3 CurrentTargetPosition() const;

 private:
  friend class Formation;
  Formation* _formation;  // none once it has left
  int _index;
  engine::Vector3 _initWorldPosition;
  VersionedEntityController _entity;
  engine::Ref<NavMeshAgentWrapper> _agentWrapper;
};

struct FormationSlotAdded {
  engine::Ptr<FormationSlot> slot;
};

// Entities that keep their places around a middle that moves.
class Formation : public engine::Shared {
 public:
  ~Formation() override;

  // None for an entity whose life is over.
  engine::Ptr<FormationSlot> Add(const VersionedEntityController& entity);
  void Remove(FormationSlot& slot);
  // Once for each frame of the simulation.
  void TryUpdate(int simulationFrame);

  const std::vector<FormationSlot*>& Slots() const noexcept { return _slots; }
  engine::Vector3 InitialFormationCenter() const noexcept { return _initialFormationCenter; }
  engine::Vector3 FormationCenter() const noexcept { return _formationCenter; }
  engine::Vector3 FormationVelocity() const noexcept { return _formationVelocity; }

 private:
  std::vector<FormationSlot*> _slots;  // in the order in which they came
  int _lastSimulationFrame = -1;
  bool _isDirty = true;
  engine::Vector3 _initialFormationCenter, _formationCenter, _formationVelocity;
};

}  // namespace vantor
