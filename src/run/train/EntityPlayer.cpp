/*
 * Registers its entity as the player's train and works out its parameters from gear and road
 * rewards. The values without either are kept in _bases, so each recalculation starts from the
 * same numbers instead of adding to its last result. The first one runs at initialization, later
 * ones when an event brings new gear values. It also moves the root of the effects whenever the
 * locomotive changes.
 */
#include "run/train/EntityPlayer.h"

#include <algorithm>

#include "engine/types/Describe.h"
#include "entities/model/EntityService.h"
#include "entities/model/EntityView.h"
#include "loadout/items/LoadoutService.h"
#include "run/train/WagonSpawnerView.h"

namespace vantor {

void EntityPlayer::Describe(engine::TypeBuilder& type) {
  type.Class<EntityPlayer>()
      .Base<EntityComponent>()
      .Field("_wagonSpawnerView", &EntityPlayer::_wagonSpawnerView)
      .Option("Required");
}

void EntityPlayer::OnEnable() {
  _wagonSpawnerView->Init();
  _wagonSpawnerView->LocomotiveChanged.Add(this, &EntityPlayer::SetVfxRoot);
  _eventSubscriptions.Subscribe(this, &EntityPlayer::OnImpactRecalculationRequested);
}

void EntityPlayer::OnDisable() {
  _eventSubscriptions.Clear();
  _wagonSpawnerView->LocomotiveChanged.Remove(this, &EntityPlayer::SetVfxRoot);
}

void EntityPlayer::OnInitialize() {
  // Has to come before JoinTrain below, which asks the service for this entity and does nothing
  // without it.
  _entityService->SetPlayerEntity(&Controller());
  _bases.clear();
  // The present values already include the rewards. If a parameter reads 120 with a reward of 20,
  // its base becomes 100, and the recalculation gives 120 again, not 140.
  for (const EntityParameterBaseValue& reward : RoadRewards())
    BaseOf(reward.Resolved()) -= reward.Value;  // it has them
  RecalculatePlayerParameters(_loadoutService->GetPlayerParameters());
  SetVfxRoot();
  // Those that were loaded before there was a train.
  for (const engine::Ref<WagonView>& wagon : _wagonSpawnerView->Wagons()) wagon->EntityWagonView()->JoinTrain();
}

void EntityPlayer::OnReset(bool) { _entityService->SetPlayerEntity(nullptr); }

void EntityPlayer::OnImpactRecalculationRequested(const ImpactRecalculationRequested& impact) {
  RecalculatePlayerParameters(impact.playerParameters);
}

// The reference holds only until the next new parameter, as the vector may then move its elements.
float& EntityPlayer::BaseOf(const EntityParameter& parameter) {
  const auto known = std::ranges::find(_bases, parameter, &std::pair<EntityParameter, float>::first);
  if (known != _bases.end()) return known->second;
  return _bases.emplace_back(parameter, Controller().GetParameterValue(parameter, EEntityParameterMode::Base)).second;
}

std::vector<EntityParameterBaseValue> EntityPlayer::RoadRewards() {
  const auto& trainRoad = _entityService->TrainRoad();
  return trainRoad ? trainRoad->RewardsFor(Controller()) : std::vector<EntityParameterBaseValue>();
}

void EntityPlayer::RecalculatePlayerParameters(const std::vector<EntityParameterBaseValue>& equipment) {
  const std::vector<EntityParameterBaseValue> rewards = RoadRewards();
  // Takes all missing bases before the first parameter is set, so that none is read from a value
  // written below.
  for (const auto* values : {&equipment, &rewards}) {
    for (const EntityParameterBaseValue& value : *values) BaseOf(value.Resolved());
  }
  for (const auto& [parameter, base] : std::vector(_bases)) {  // listeners may end this life and begin another
    float total = base;
    // Gear replaces the base, and its last value for a parameter wins; rewards are added on top.
    // With a base of 100, gear of 150 and rewards of 20 and 5 the total is 175. A parameter that
    // gear no longer names falls back to its base.
    for (const EntityParameterBaseValue& value : equipment) total = value.Resolved() == parameter ? value.Value : total;
    for (const EntityParameterBaseValue& reward : rewards) total += reward.Resolved() == parameter ? reward.Value : 0;
    Controller().SetParameter(parameter, total, ParameterChangeInfo::Service());
  }
}

void EntityPlayer::SetVfxRoot() {
  // While there is no locomotive, the effects stay on the entity's own view.
  const engine::Ref<WagonView>& locomotive = _wagonSpawnerView->Locomotive();
  Model().ChangeTransforms(Model().Transforms().WithVfx(locomotive ? locomotive->DefaultVfxTransform()
                                                                   : Controller().View()->DefaultVfxTransform()));
}

}  // namespace vantor
