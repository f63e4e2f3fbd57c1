/*
 * Gives an entity a distance along the track and fires once when the player's train reaches it.
 * The distance comes from the nearest point of the railway, or from whoever sets CURRENT_POSITION.
 * OnUpdate compares it with the train's own, and TryPick raises the PickUpEvent, applies the
 * effect and may end the entity. While that effect would still run, later updates pass the rest of
 * it to a train that replaces a lost one.
 */
#include "entities/movement/EntityRailwayPickable.h"

#include <utility>

#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"
#include "entities/model/EntityEvents.h"
#include "railway/RailwaySearcher.h"

namespace vantor {

void EntityRailwayPickable::Describe(engine::TypeBuilder& type) {
  type.Class<EntityRailwayPickable>()
      .Base<EntityComponent>()
      .Field("_pickOffset", &EntityRailwayPickable::_pickOffset)
      .Field("_autoDestroy", &EntityRailwayPickable::_autoDestroy)
      .Field("_pickVfx", &EntityRailwayPickable::_pickVfx)
      .Field("_appliedEffect", &EntityRailwayPickable::_appliedEffect);
}

void EntityRailwayPickable::OnInitialize() {
  _picked = false;
  _effectEnd = 0;
  _railwaysLinearPosition.reset();
  _cachedRailwaysVersion = -1;
  // Both subscriptions come before the first calculation, which does nothing while there is no
  // valid track; RailwaysGenerated then repeats it.
  _eventDispatcherService->AddListener(this, &EntityRailwayPickable::OnRailwaysGenerated);
  Model().Parameters().Subscribe(EntityParameters::CURRENT_POSITION,
                                 {this, &EntityRailwayPickable::OnCurrentPositionChanged});
  TryRecalculateUpgradePosition();
}

void EntityRailwayPickable::OnReset(bool) { Unsubscribe(); }

// Also without a reset, as when the scene goes.
void EntityRailwayPickable::OnDestroy() {
  // TryCache may yield no service here, whereas Unsubscribe relies on having one.
  if (const auto& events = _eventDispatcherService.TryCache()) {
    events->RemoveListener(this, &EntityRailwayPickable::OnRailwaysGenerated);
  }
}

void EntityRailwayPickable::Unsubscribe() {
  _eventDispatcherService->RemoveListener(this, &EntityRailwayPickable::OnRailwaysGenerated);
  Model().Parameters().Unsubscribe(EntityParameters::CURRENT_POSITION,
                                   {this, &EntityRailwayPickable::OnCurrentPositionChanged});
}

void EntityRailwayPickable::OnCurrentPositionChanged(const EntityParameterDTO&) {
  // Lets others move the pick-up point by setting the parameter. The change made by
  // TryRecalculateUpgradePosition also arrives here and stores the same value again.
  _railwaysLinearPosition = Controller().GetParameterValue(EntityParameters::CURRENT_POSITION);
}

void EntityRailwayPickable::TryRecalculateUpgradePosition() {
  const engine::Ref<RailwaysController>& railways = RailwaysController::Current();
  if (!railways || !railways->Cache()->IsValid()) return;
  // One search for each version of the track is enough; a new version searches again, even over a
  // position set from outside.
  if (_railwaysLinearPosition && railways->Cache()->version == _cachedRailwaysVersion) return;
  _cachedRailwaysVersion = railways->Cache()->version;
  const auto nearest = RailwaySearcher(railways).SearchNearestPoint(Transform().Position());
  // A place at the very beginning changes nothing, and is a place all the same.
  _railwaysLinearPosition = nearest.reference.EvaluateLinearPosition();
  Controller().SetParameter(EntityParameters::CURRENT_POSITION, *_railwaysLinearPosition);
}

void EntityRailwayPickable::OnUpdate() {
  if (!_railwaysLinearPosition) return;
  EntityController* train = _entityService->TryGettingPlayerEntity();
  if (train == nullptr) return;
  if (_picked) return AffectSpareTrain(*train);
  // At position 100 with an offset of 2, the train picks from 98 on. Any place beyond counts too,
  // so a fast train cannot jump over the point between two frames.
  if (train->GetParameterValue(EntityParameters::CURRENT_POSITION) < *_railwaysLinearPosition - _pickOffset) return;
  TryPick(*train);
}

void EntityRailwayPickable::TryPick(EntityController& picker) {
  // A pause does not use up the pick: _picked stays false and the next update tries again.
  if (_picked || _simulationService->IsPaused()) return;
  // Set before the event, so that a listener leading back here cannot pick twice.
  _picked = true;
  const VersionedEntityController self(Controller()), train(picker);
  // Copied before the event, whose listeners may end this entity or move it; the effect below
  // still appears where the pick took place.
  const engine::Vector3 position = Transform().Position();
  const engine::Quaternion rotation = Transform().Rotation();
  EventDispatcher()->Raise(PickUpEvent{train});
  if (_appliedEffect && train) {
    _affected = train;
    // An effect without a duration ends at once by this reckoning, so a spare train gets none of
    // it.
    _effectEnd = SimulationService::Now() + _appliedEffect->Definition()->duration.value_or(0);
    train->Model().Effects().AddEffect(engine::New<Effect>(_appliedEffect->Definition(), self));
  }
  if (!_pickVfx.IsEmpty()) _pickVfx.Spawn(position, rotation);
  if (_autoDestroy && self) self->EventDispatcher()->Raise(DoResetEntityEvent{});
}

// Whoever goes on for a lost train meets what is left of the effect: a raised bridge holds him, too.
void EntityRailwayPickable::AffectSpareTrain(EntityController& train) {
  const auto left = static_cast<float>(_effectEnd - SimulationService::Now());
  // Picked at 50 with a duration of 10, the effect ends at 60, and a train that takes over at 54
  // gets 6. While the affected train lives, nothing is added. Time can be left only if TryPick had
  // an effect, so _appliedEffect is set below.
  if (left <= 0 || _affected) return;
  _affected = train;
  train.Model().Effects().AddEffect(
      engine::New<Effect>(_appliedEffect->Definition()->Duration(left), VersionedEntityController(Controller())));
}

}  // namespace vantor
