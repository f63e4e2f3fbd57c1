#pragma once

#include "loadout/conditions/GameplayInitialConditionsService.h"

namespace vantor {

// How often the train comes back after its end in one run.
class PlayerRespawnController {
 public:
  explicit PlayerRespawnController(engine::Ref<GameplayInitialConditionsService> conditions)
      : _conditions(std::move(conditions)) {}

  bool CanRespawn() const;
  int Respawns() const noexcept { return _respawns; }  // in this run
  // Answers whether there is a new train.
  bool Respawn();
  void DisableRespawns() { _respawnsDisabled = true; }  // the player has given up
  void Reset();

 private:
  engine::Ref<GameplayInitialConditionsService> _conditions;
  int _respawns = 0;
  bool _respawnsDisabled = false;
};

// How often the offers of a run's level-ups change for free.
class UpgradeRerollController {
 public:
  explicit UpgradeRerollController(engine::Ref<GameplayInitialConditionsService> conditions)
      : _conditions(std::move(conditions)) {}

  bool CanFreeReroll() const;
  // Answers whether there was one left.
  bool Reroll();
  void Reset() { _rerolls = 0; }

 private:
  engine::Ref<GameplayInitialConditionsService> _conditions;
  int _rerolls = 0;
};

}  // namespace vantor
