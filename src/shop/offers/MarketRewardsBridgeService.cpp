/*
 * Turns growth of certain inventory resources into reward claims. At start it reads the market
 * settings once and subscribes to the resources that offers bring; later a positive change of one
 * looks up the reward of that id and claims it. The subscriptions last until the service is reset.
 */
#include "shop/offers/MarketRewardsBridgeService.h"

#include <algorithm>
#include <set>

#include "configuration/remote/IRemoteSettings.h"
#include "core/log/ZelLog.h"
#include "core/services/ServicesManager.h"
#include "engine/types/Describe.h"
#include "inventory/resources/PlayerInventoryService.h"
#include "progress/rewards/RewardService.h"
#include "shop/offers/MarketModuleDto.h"

namespace vantor {

void MarketRewardsBridgeService::Describe(engine::TypeBuilder& type) {
  type.Class<MarketRewardsBridgeService>("_Game.Meta.Market.Core.MarketRewardsBridgeService")
      .Base<IService>()
      .Base<IServiceWithDependencies>();
}

std::vector<const engine::TypeInfo*> MarketRewardsBridgeService::GetDependencyClasses() const {
  auto classes = IRemoteSettings::DependencyClasses();
  std::ranges::copy(ServiceTypes<PlayerInventoryService, RewardService>(), std::back_inserter(classes));
  return classes;
}

engine::Task<ServiceInitializationResponse> MarketRewardsBridgeService::AsyncInit() {
  BindService(_rewardService);
  BindService(_playerInventoryService);
  InitListeners();
  co_return ServiceInitializationResponse::Success;
}

void MarketRewardsBridgeService::InitListeners() {
  const MarketModuleDto market = IRemoteSettings::Get<MarketRemoteSettingsDto>().market;
  // Holds views into the strings of market, so market has to stay alive and unchanged until the
  // end of the method.
  std::set<std::string_view> known;
  // What only counts purchases brings nothing else.
  for (const auto& price : market.offerPrices) {
    if (!price || !IsLimited(price->PaymentType())) continue;
    // A limit without a reward goes into the set early, so the loop below takes it for done and
    // never subscribes. Otherwise each purchase that counts it would log a missing reward.
    if (!_rewardService->HasReward(price->currency.resourceId)) known.insert(price->currency.resourceId);
  }
  for (const MarketOfferContentDto& line : market.offerContent) {
    const std::string& id = line.item.resourceId;
    // Two offers that bring the same resource share one subscription, or a single change would
    // claim the reward twice.
    if (!known.insert(id).second) continue;
    _changes.push_back(
        _playerInventoryService->RegisterToItemChange(id, {this, &MarketRewardsBridgeService::OnItemChanged}));
  }
}

void MarketRewardsBridgeService::OnItemChanged(const InventoryTransactionData& transaction) {
  const std::string& id = transaction.ResourceId;
  if (transaction.Quantity <= 0) return;
  // Claiming can add items and so come back here before it ends. If the reward of A brings B and
  // that of B brings A, the second A stops here instead of going round for ever.
  if (std::ranges::count(_claimed, id) > 0) return ZelLog::Error("The reward " + id + " brings itself");
  const std::optional<Reward> reward = _rewardService->GetReward(id);
  if (!reward) return ZelLog::Error("No reward found for resource ID: " + id);
  _claimed.push_back(id);
  // Takes the id off when the scope ends, also after an exception. Nested claims end in reverse
  // order, so the last entry is the right one.
  const engine::Subscription end([this] { _claimed.pop_back(); });
  reward->ClaimAndShow();
}

}  // namespace vantor
