#include "run/train/EntityPlayer.h"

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
  _entityService->SetPlayerEntity(&Controller());
  RecalculatePlayerParameters(_loadoutService->GetPlayerParameters());
  SetVfxRoot();
  // Those that were loaded before there was a train.
  for (const engine::Ref<WagonView>& wagon : _wagonSpawnerView->Wagons()) wagon->EntityWagonView()->JoinTrain();
}

void EntityPlayer::OnReset(bool) { _entityService->SetPlayerEntity(nullptr); }

void EntityPlayer::OnImpactRecalculationRequested(const ImpactRecalculationRequested& impact) {
  RecalculatePlayerParameters(impact.playerParameters);
}

void EntityPlayer::RecalculatePlayerParameters(const std::vector<EntityParameterBaseValue>& equipment) {
  // The train road has added to what a new entity begins with. Gear takes the place of that.
  if (equipment.empty()) return;
  for (const EntityParameterBaseValue& value : equipment) {
    Controller().SetParameter(value.Resolved(), value.Value, ParameterChangeInfo::Service());
  }
  if (const auto& trainRoad = _entityService->TrainRoad()) trainRoad->ApplyRewardsToEntity(Controller());
}

void EntityPlayer::SetVfxRoot() {
  const engine::Ref<WagonView>& locomotive = _wagonSpawnerView->Locomotive();
  Model().ChangeTransforms(Model().Transforms().WithVfx(locomotive ? locomotive->DefaultVfxTransform()
                                                                   : Controller().View()->DefaultVfxTransform()));
}

}  // namespace vantor
