/*
 * Leaves a wreck in the place of each wagon when the train is reset, moving at the speed noted in
 * the last update. A train that is initialized after a respawn also spawns the whistle's entity,
 * once, in its first update.
 */
#include "run/train/TrainDerailment.h"

#include "core/services/GetService.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"
#include "run/train/WagonSpawnerView.h"
#include "run/train/WreckedWagon.h"
#include "world/gameplay/GameplayService.h"

namespace vantor {

void TrainDerailment::Describe(engine::TypeBuilder& type) {
  type.Class<TrainDerailment>()
      .Base<EntityComponent>()
      .Field("_wagonSpawnerView", &TrainDerailment::_wagonSpawnerView)
      .Option("Required")
      .Field("_wreck", &TrainDerailment::_wreck)
      .Option("Required")
      .Field("_whistleId", &TrainDerailment::_whistleId);
}

void TrainDerailment::OnInitialize() {
  const auto gameplay = TryGetService<GameplayService>();
  _isSpareTrain = gameplay && gameplay->PlayerRespawnController().Respawns() > 0;
}

// The train's own places, at which abilities appear, are there from its first frame on.
void TrainDerailment::OnUpdate() {
  _speed = Controller().GetParameterValue(EntityParameters::CURRENT_SPEED);
  // The exchange comes first, so the flag is cleared even where there is no whistle id.
  if (std::exchange(_isSpareTrain, false) && !_whistleId.empty()) {
    GetService<GameplayService>()->SpawnEntity(SpawningData().Tag("spawner_player").EntityId(_whistleId));
  }
}

void TrainDerailment::OnReset(bool) {
  int index = 0;
  for (const engine::Ref<WagonView>& wagon : _wagonSpawnerView->Wagons()) {
    // Empty slots don't use up an index: full, empty, full gives 0 and 1.
    if (wagon) engine::SceneObject::Instantiate(*_wreck)->Init(wagon->Transform(), index++, _speed);
  }
}

}  // namespace vantor
