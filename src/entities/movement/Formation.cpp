/*
 * Keeps entities in their starting arrangement around the average position of those still alive. A
 * formation holds plain pointers to its slots while callers own them, so either may go first: a
 * dropped slot removes itself, and a dying formation clears the slots' pointers to it. TryUpdate
 * has to run before the centres mean anything.
 */
#include "entities/movement/Formation.h"

#include <utility>

#include "entities/movement/NavMeshAgentWrapper.h"

namespace vantor {

using engine::Vector3;

FormationSlot::FormationSlot(Formation& formation, int index, VersionedEntityController entity)
    : _formation(&formation),
      _index(index),
      _initWorldPosition(entity->Transforms().root->Position()),
      _entity(std::move(entity)),
      _agentWrapper(_entity->GetEntityComponent<NavMeshAgentWrapper>()) {}

void FormationSlot::Dispose() {
  if (_formation != nullptr) _formation->Remove(*this);
}

void FormationSlot::TryUpdate(int simulationFrame) {
  if (_formation != nullptr) _formation->TryUpdate(simulationFrame);
}

Vector3 FormationSlot::CurrentTargetPosition() const {
  if (_formation == nullptr) return _initWorldPosition;
  // Started at x = 8 around a centre of 4, with the centre now at 2, the place is 8 - 4 + 2 = 6.
  return _initWorldPosition - _formation->InitialFormationCenter() + _formation->FormationCenter();
}

Formation::~Formation() {
  for (FormationSlot* slot : _slots) slot->_formation = nullptr;
}

engine::Ptr<FormationSlot> Formation::Add(const VersionedEntityController& entity) {
  if (!entity || !entity->Enabled()) return {};
  // The index is the count on joining and is not renumbered by Remove, so it need not match the
  // place in Slots().
  auto slot = engine::New<FormationSlot>(*this, static_cast<int>(_slots.size()), entity);
  _slots.push_back(slot.Get());
  _isDirty = true;
  return slot;
}

void Formation::Remove(FormationSlot& slot) {
  _isDirty = std::erase(_slots, &slot) > 0 || _isDirty;
  slot._formation = nullptr;
}

void Formation::TryUpdate(int simulationFrame) {
  // Several slots may ask in one frame; the first does the work.
  if (simulationFrame <= _lastSimulationFrame) return;
  _lastSimulationFrame = simulationFrame;
  if (std::exchange(_isDirty, false)) {
    Vector3 sum;
    // Counts the dead as well, until their slots are dropped, while the centre below counts the
    // living alone.
    for (const FormationSlot* slot : _slots) sum += slot->_initWorldPosition;
    _initialFormationCenter = _slots.empty() ? Vector3() : sum / static_cast<float>(_slots.size());
  }
  Vector3 places, velocities;
  int living = 0;
  for (const FormationSlot* slot : _slots) {
    if (!slot->_entity || !slot->_entity->Enabled()) continue;
    ++living;
    places += slot->_entity->Transforms().root->Position();
    // A living entity without an agent counts as standing still and lowers the average.
    if (slot->_agentWrapper) velocities += slot->_agentWrapper->Agent().Velocity();
  }
  _formationCenter = living > 0 ? places / static_cast<float>(living) : Vector3();
  _formationVelocity = living > 0 ? velocities / static_cast<float>(living) : Vector3();
}

}  // namespace vantor
