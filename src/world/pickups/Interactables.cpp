/*
 * Turns a touch into an interaction event on the entity and lets other components of that entity
 * answer it. One answer overrides parameters of targets for a limited time and puts the old values
 * back; the other makes a list of spawners spawn. Both listen from initialize to reset, and the
 * area knows nothing of who answers.
 */
#include "world/pickups/Interactables.h"

#include <algorithm>

#include "engine/base/App.h"
#include "engine/types/Describe.h"
#include "entities/model/EntityEvents.h"
#include "world/spawning/EntitySpawner.h"

namespace vantor {

// --- the area ---

void EntityInteractableArea::Describe(engine::TypeBuilder& type) {
  type.Class<EntityInteractableArea>()
      .Base<EntityComponent>()
      .Requires<engine::BoxCollider>()
      .Field("_maxInteractions", &EntityInteractableArea::_maxInteractions)
      .Field("_onInteractEvent", &EntityInteractableArea::_onInteractEvent);
}

void EntityInteractableArea::OnTriggerEnter(engine::Collider&) {
  // The count is not cleared on reset. With a maximum of 1, a second touch ends here and raises
  // neither event.
  if (_currentInteractions >= _maxInteractions) return;
  ++_currentInteractions;
  Controller().Raise(DoInteractEntityEvent{});
  _onInteractEvent.Raise();
}

// --- changes ---

void ParameterOverrideValue::Describe(engine::TypeBuilder& type) {
  type.Class<ParameterOverrideValue>()
      .Field("Parameter", &ParameterOverrideValue::Parameter)
      .Field("Value", &ParameterOverrideValue::Value);
}

void EntityInteractableParameterChange::Describe(engine::TypeBuilder& type) {
  type.Class<EntityInteractableParameterChange>()
      .Base<EntityComponent>()
      .Field("_targetBehaviours", &EntityInteractableParameterChange::_targetBehaviours)
      .Field("_parameters", &EntityInteractableParameterChange::_parameters)
      .Field("_resetTime", &EntityInteractableParameterChange::_resetTime)
      .Field("_onStartInteraction", &EntityInteractableParameterChange::_onStartInteraction)
      .Field("_onEndInteraction", &EntityInteractableParameterChange::_onEndInteraction);
}

void EntityInteractableParameterChange::OnInitialize() {
  _timer = 0;
  Controller().AddListener(this, &EntityInteractableParameterChange::OnInteract);
  Controller().SetParameter(EntityParameters::MAX_RELOAD_TIME, _resetTime);
}

void EntityInteractableParameterChange::OnReset(bool) {
  // A reset during the countdown must give the targets their values back, as no later update of
  // this life would do it.
  ResetParameters();
  Controller().RemoveListener(this, &EntityInteractableParameterChange::OnInteract);
}

void EntityInteractableParameterChange::OnInteract(const DoInteractEntityEvent&) {
  _reset = false;
  // A new interaction restarts the time and does not add to it: with 3 seconds, one after 2
  // seconds ends the change at 5, not 6.
  _timer = _resetTime;
  // Who is changed already goes back to what he was before that.
  std::erase_if(_changed, [](const Changed& changed) { return changed.entity.IsOutdated(); });
  for (EntityController* target : _targetBehaviours.TryGettingTarget(Controller())) {
    // Values are saved just once for each target. Saving again during a change would take the
    // override for the original: a speed of 8 set to 2 would come back as 2.
    if (std::ranges::find(_changed, VersionedEntityController(target), &Changed::entity) == _changed.end()) {
      // The overrides are copied for their parameter names; the loop below replaces each value
      // with the target's own base value.
      Changed& changed = _changed.emplace_back(target, _parameters);
      for (auto& [parameter, value] : changed.originalValues) {
        value = target->GetParameterValue(parameter, EEntityParameterMode::Base);
      }
    }
    for (const auto& [parameter, value] : _parameters) target->SetParameter(parameter, value);
  }
  _onStartInteraction.Raise();
}

void EntityInteractableParameterChange::OnUpdate() {
  // Also stores the clamped time. If 0.01 is left and a frame takes 0.02, the timer falls to -0.01
  // and the values are restored; the next update publishes 0 and stops at the line below.
  Controller().SetParameter(EntityParameters::RELOAD_TIME, _timer = std::max(_timer, 0.f));
  if (_timer == 0) return;
  _timer -= engine::Time().delta;
  if (_timer <= 0) ResetParameters();
}

void EntityInteractableParameterChange::ResetParameters() {
  // Time running out and a reset both lead here; only the first after an interaction restores and
  // raises the end event.
  if (std::exchange(_reset, true)) return;
  RestoreValues();
  _onEndInteraction.Raise();
}

void EntityInteractableParameterChange::RestoreValues() {
  // The list is emptied before the values are written, so a later call, such as the one on destroy
  // after a reset, finds nothing to restore.
  for (const Changed& changed : std::exchange(_changed, {})) {
    for (const auto& [parameter, value] : changed.originalValues) {
      // A target whose life is over is skipped; its old values must not reach the next life.
      if (changed.entity) changed.entity->SetParameter(parameter, value);
    }
  }
}

// --- spawners ---

void EntityInteractableSpawner::Describe(engine::TypeBuilder& type) {
  type.Class<EntityInteractableSpawner>().Base<EntityComponent>().Field("_spawners",
                                                                        &EntityInteractableSpawner::_spawners);
}

void EntityInteractableSpawner::OnInitialize() {
  Controller().AddListener(this, &EntityInteractableSpawner::OnInteract);
}

void EntityInteractableSpawner::OnReset(bool) {
  Controller().RemoveListener(this, &EntityInteractableSpawner::OnInteract);
}

void EntityInteractableSpawner::OnInteract(const DoInteractEntityEvent&) {
  for (const engine::Ref<EntitySpawner>& spawner : _spawners) {
    if (spawner) spawner->SpawnEntities();
  }
}

}  // namespace vantor
