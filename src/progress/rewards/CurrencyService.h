#pragma once

#include "core/services/ServicesManager.h"
#include "progress/missions/MissionTracker.h"
#include "progress/missions/MissionTypes.h"
#include "progress/rewards/CurrencyPrice.h"

namespace vantor {

class EventDispatcherService;
class GameConfigService;
class PlayerInventoryService;
class Reward;
struct CurrencyConfigDTO;
struct InventoryTransactionData;

struct CurrencyChanged {
  CurrencyKey currency;
  int count = 0;  // what the player has now
};

// What the player has of each configured currency.
//
//   if (_currencies->TrySpend(CurrencyKeys::gems, 30)) OpenChest();
//
// Every change is raised as CurrencyChanged; missions hear of those that are made here.
class CurrencyService : public engine::Shared, public IService, public IServiceWithDependencies {
 public:
  static void Describe(engine::TypeBuilder& type);

  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override;

  // None for a currency that isn't configured.
  const CurrencyConfigDTO* GetConfig(const CurrencyKey& currency) const;
  int GetPriority(const CurrencyKey& currency) const;  // the lowest is shown first

  const CurrencyPrice& CurrentAmounts() const { return _currentAmounts; }
  int Get(const CurrencyKey& currency) const { return _currentAmounts.Get(currency); }
  bool IsEnough(const CurrencyKey& currency, int count) const { return Get(currency) >= count; }
  bool IsEnough(const CurrencyPrice& price) const { return CurrencyPrice::IsEnough(_currentAmounts, price); }
  CurrencyPrice GetLack(const CurrencyPrice& price) const { return CurrencyPrice::GetLack(_currentAmounts, price); }

  // Negative counts are taken as 0.
  void Add(const CurrencyKey& currency, int count);
  void Set(const CurrencyKey& currency, int count);
  // False when the player hasn't enough; nothing is spent then.
  bool TrySpend(const CurrencyKey& currency, int count);
  bool TrySpend(CurrencyPrice price);

  Reward StateToReward() const;

 private:
  void SetBalance(const CurrencyKey& currency, int count);
  void OnInventoryChanged(const InventoryTransactionData& change);

  engine::Ref<GameConfigService> _gameConfigService;
  engine::Ref<PlayerInventoryService> _playerInventoryService;
  std::vector<engine::Subscription> _inventoryChanges;
  engine::Ref<EventDispatcherService> _eventDispatcherService;
  CurrencyPrice _currentAmounts;
  MissionTracker _missionTrackerSpend{MissionTypes::SpendCurrency}, _missionTrackerEarn{MissionTypes::EarnCurrency};
};

}  // namespace vantor
