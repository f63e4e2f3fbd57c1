#pragma once

#include "entities/model/EntityService.h"
#include "loadout/items/EquipmentParameters.h"
#include "loadout/upgrades/AnalyticsElementEvents.h"
#include "progress/missions/MissionTracker.h"
#include "progress/missions/MissionTypes.h"

namespace vantor {

class CurrencyService;
class GameConfigService;
class PlayerInventoryService;
class Reward;
class RewardService;
struct EconomyConfigDTO;
struct RewardKey;
struct TrainRoadConfigDTO;
struct TrainRoadResourceConfigDTO;

// The player has gone on along the train road.
struct TrainRoadChanged {};

// A road of upgrades that players buy with train parts, one after another. Some of them raise the health or attack of
// all entities of certain tags, for good. How far the player is follows from the parts that he has spent on it.
class TrainRoadService : public engine::Shared,
                         public IService,
                         public IServiceWithDependencies,
                         public ITrainRoadRewards {
 public:
  static void Describe(engine::TypeBuilder& type);

  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override;

  int GetCurrentProgress() const;      // the parts that he has spent
  int GetCurrentUpgradeIndex() const;  // and with it the number of upgrades that he has
  int GetTotalUpgradeCount() const;
  int GetTotalProgress() const;
  int FindUpgradeWith(const RewardKey& key) const;  // the index of the first one that brings it, or -1

  // The next upgrade; none when he has them all.
  const TrainRoadConfigDTO* TryGetCurrentRewardConfig() const;
  int GetCurrentUpgradeCost() const;
  bool CanAffordCurrentUpgrade() const;
  Reward GetCurrentReward() const;
  // Does nothing when he can't pay for it. Whoever has a train tells EquipmentService::RequestImpactRecalculation.
  void BuyCurrentUpgrade();
  void ApplyNextUpgrade();  // without payment, for developers

  // What the player has of a lasting bonus.
  int GetResourceValue(std::string_view resourceId) const;
  void AddResourceValue(std::string_view resourceId, int count);
  std::vector<EntityParameterBaseValue> RewardsFor(const EntityController& entity) override;
  Reward StateToReward() const;
  EquipmentParameters StateToEquipmentParameters() const;

 private:
  struct Bonus {
    const TrainRoadResourceConfigDTO* resource;
    EntityParameter parameter;
    EntityTagList tags;
  };
  const EconomyConfigDTO& Economy() const;
  void ReadBonuses();
  bool TryGrantCurrentUpgrade(bool forParts);

  engine::Ref<GameConfigService> _gameConfigService;
  engine::Ref<PlayerInventoryService> _playerInventoryService;
  engine::Ref<EventDispatcherService> _eventDispatcherService;
  engine::Ref<CurrencyService> _currencyService;
  engine::Ref<RewardService> _rewardService;
  engine::Ref<EntityService> _entityService;
  std::vector<Bonus> _bonuses;  // in the order of the configuration
  AnalyticsElementUpgradedEvent _elementUpgradedEvent;
  MissionTracker _missionTracker{MissionTypes::UpgradeTrain};
};

}  // namespace vantor
