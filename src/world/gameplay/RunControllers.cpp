/*
 * Counts respawns and free rerolls against limits that are read from the conditions at each
 * question.
 */
#include "world/gameplay/RunControllers.h"

#include "core/services/GetService.h"
#include "world/gameplay/GameplayService.h"

namespace vantor {

bool PlayerRespawnController::CanRespawn() const {
  // With a limit of 1, the first try finds 0 < 1 and passes, the second finds 1 < 1 and fails.
  return !_respawnsDisabled && _respawns < _conditions->GetQuantity(GameplayInitialCondition::MaxRespawns);
}

bool PlayerRespawnController::Respawn() {
  if (!CanRespawn()) return false;
  ++_respawns;
  GetService<GameplayService>()->SpawnPlayer();
  return true;
}

void PlayerRespawnController::Reset() {
  _respawns = 0;
  _respawnsDisabled = false;
}

bool UpgradeRerollController::CanFreeReroll() const {
  return _rerolls < _conditions->GetQuantity(GameplayInitialCondition::FreeRerolls);
}

bool UpgradeRerollController::Reroll() {
  if (!CanFreeReroll()) return false;
  ++_rerolls;
  return true;
}

}  // namespace vantor
