/*
 * Answers how much of each initial condition a run starts with, as the sum of a lasting part and
 * an equipment part. The lasting part is read from the inventory on each call, while the equipment
 * part is a copy from the latest impact event.
 */
#pragma once

#include "configuration/types/GameplayInitialCondition.h"
#include "core/services/ServicesManager.h"
#include "core/values/EnumArray.h"

namespace vantor {

class EventDispatcherService;
class GameConfigService;
class PlayerInventoryService;
class Reward;
struct ImpactRecalculationRequested;

// What a run starts with: what the player has for good, and what his equipment adds.
class GameplayInitialConditionsService : public engine::Shared, public IService, public IServiceWithDependencies {
 public:
  static void Describe(engine::TypeBuilder& type);

  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override;

  int GetQuantity(GameplayInitialCondition condition) const;
  int GetEquipmentQuantity(GameplayInitialCondition condition) const { return _equipmentQuantities[condition]; }
  int GetPersistentQuantity(GameplayInitialCondition condition) const;
  // Takes a value below the configured initial one as well, but the next AsyncInit lifts it again.
  void SetPersistentQuantity(GameplayInitialCondition condition, int value);
  void AddPersistentQuantity(GameplayInitialCondition condition, int value);

  // Reward is just declared above, so callers need its full header.
  Reward PersistentStateToReward() const;

 private:
  void OnImpactRecalculationRequested(const ImpactRecalculationRequested& impact);
  void SetInitialValues();

  engine::Ref<PlayerInventoryService> _playerInventoryService;
  engine::Ref<GameConfigService> _gameConfigService;
  engine::Ref<EventDispatcherService> _eventDispatcherService;
  // Not saved here; ResetService clears it.
  EnumArray<int, GameplayInitialCondition> _equipmentQuantities;
};

}  // namespace vantor
