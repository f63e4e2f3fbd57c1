/*
 * Mirrors the currency amounts that the inventory holds under prefixed keys. AsyncInit fills the
 * mirror and subscribes to each configured key. Changes made here go through SetBalance, which
 * writes the mirror, then the inventory, then raises the event and tells the missions. Changes
 * made elsewhere come in through OnInventoryChanged, which updates the mirror and raises the same
 * event, without mission progress. Comparing with the mirror is what tells the two apart.
 */
#include "progress/rewards/CurrencyService.h"

#include <algorithm>

#include "configuration/game/GameConfigDTO.h"
#include "configuration/game/GameConfigService.h"
#include "core/values/MathHelper.h"
#include "engine/types/Describe.h"
#include "framework/events/EventDispatcherService.h"
#include "framework/storage/SavedTogether.h"
#include "inventory/resources/PlayerInventoryService.h"
#include "inventory/resources/ResourceKeys.h"
#include "inventory/resources/TransactionContext.h"
#include "progress/rewards/RewardHelper.h"

namespace vantor {

void CurrencyService::Describe(engine::TypeBuilder& type) {
  type.Class<CurrencyService>().Base<IService>().Base<IServiceWithDependencies>();
}

std::vector<const engine::TypeInfo*> CurrencyService::GetDependencyClasses() const {
  return ServiceTypes<GameConfigService, PlayerInventoryService, EventDispatcherService>();
}

engine::Task<ServiceInitializationResponse> CurrencyService::AsyncInit() {
  BindService(_gameConfigService);
  BindService(_playerInventoryService);
  BindService(_eventDispatcherService);
  // Starting afresh lets the service be initialized again: old subscriptions go before new ones
  // are made, and a currency that is no longer configured leaves the mirror.
  _currentAmounts.Clear();
  _inventoryChanges.clear();
  for (const CurrencyConfigDTO& currency : _gameConfigService->GameConfig().economy.currencies) {
    const std::string key = CurrencyKey(currency.id).InventoryKey();
    _inventoryChanges.push_back(
        _playerInventoryService->RegisterToItemChange(key, {this, &CurrencyService::OnInventoryChanged}));
    _currentAmounts.Set(CurrencyKey(currency.id), _playerInventoryService->GetQuantity(key));
  }
  co_return ServiceInitializationResponse::Success;
}

void CurrencyService::ResetService() {
  _inventoryChanges.clear();
  _currentAmounts.Clear();
}

const CurrencyConfigDTO* CurrencyService::GetConfig(const CurrencyKey& currency) const {
  return _gameConfigService->GameConfig().economy.GetCurrencyById(currency.id);
}

int CurrencyService::GetPriority(const CurrencyKey& currency) const {
  const CurrencyConfigDTO* config = GetConfig(currency);
  // A currency without a configuration ranks with those whose priority is 0.
  return config != nullptr ? config->priority : 0;
}

void CurrencyService::Add(const CurrencyKey& currency, int count) {
  SetBalance(currency, AddSaturated(Get(currency), std::max(count, 0)));
}

void CurrencyService::Set(const CurrencyKey& currency, int count) { SetBalance(currency, std::max(count, 0)); }

bool CurrencyService::TrySpend(const CurrencyKey& currency, int count) {
  if (!IsEnough(currency, count)) return false;
  // A negative count passes IsEnough and is spent as 0, so the call succeeds and changes nothing.
  SetBalance(currency, Get(currency) - std::max(count, 0));
  return true;
}

bool CurrencyService::TrySpend(CurrencyPrice price) {  // a copy: it may be what is owned now
  if (!IsEnough(price)) return false;
  const SavedTogether save;
  // The balance is read anew for each currency, since missions that an earlier one completed may
  // have paid in the meantime.
  for (const auto& [currency, amount] : price) SetBalance(currency, Get(currency) - amount);
  return true;
}

Reward CurrencyService::StateToReward() const {
  Reward reward;
  for (const CurrencyConfigDTO& config : _gameConfigService->GameConfig().economy.currencies) {
    const CurrencyKey currency(config.id);
    // A currency of which the player has none leaves no resource, since Reward::Add ignores a
    // count of 0.
    reward.Add(RewardHelper::Currency(currency, Get(currency)));
  }
  return reward;
}

void CurrencyService::SetBalance(const CurrencyKey& currency, int count) {
  const int previous = Get(currency);
  if (count == previous) return;
  // This must come before AddQuantity. When the inventory reports the change back,
  // OnInventoryChanged then finds equal amounts and returns; in the other order it would raise the
  // event as well.
  _currentAmounts.Set(currency, count);

  const std::string key = currency.InventoryKey();
  TransactionContext context(currency.id.starts_with("key_chest_") ? "mission" : "");
  context.AddToAnalyticsContext("stage_id", _playerInventoryService->GetQuantity(ResourceKeys::shownStage));
  context.AddToAnalyticsContext("world_id", _playerInventoryService->GetQuantity(ResourceKeys::shownChapter));
  // The difference: of a currency that isn't configured today the player may have some that isn't known here.
  _playerInventoryService->AddQuantity(key, count - previous, &context);
  // Read again, so that the event tells the balance as it is after the inventory call, even if
  // something changed it during that.
  _eventDispatcherService->Raise(CurrencyChanged{currency, Get(currency)});
  // Last, since missions may pay at once.
  if (count < previous) {
    // Both trackers get a positive difference: from 50 to 20 is 30 spent, from 20 to 50 is 30
    // earned. A change through Set counts in the same way.
    _missionTrackerSpend.AddProgress(previous - count, currency.id);
  } else {
    _missionTrackerEarn.AddProgress(count - previous, currency.id);
  }
}

void CurrencyService::OnInventoryChanged(const InventoryTransactionData& change) {
  // Reading the optional unchecked relies on the subscriptions: they are made just for keys from
  // InventoryKey, which have the prefix.
  const CurrencyKey currency = *CurrencyKey::FromInventoryKey(change.ResourceId);
  const int count = _playerInventoryService->GetQuantity(change.ResourceId);
  if (count == Get(currency)) return;  // it was made here
  _currentAmounts.Set(currency, count);
  _eventDispatcherService->Raise(CurrencyChanged{currency, count});
}

}  // namespace vantor
