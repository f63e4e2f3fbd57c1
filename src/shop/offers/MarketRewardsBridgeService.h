#pragma once

#include "core/services/Service.h"
#include "inventory/resources/PlayerInventoryEvents.h"

namespace engine {
class TypeBuilder;
}

namespace vantor {

class PlayerInventoryService;
class RewardService;

// Offers bring plain resources of the inventory. Each time that one of them grows, by however many, the player gets the
// reward of the same id.
class MarketRewardsBridgeService : public engine::Shared, public IService, public IServiceWithDependencies {
 public:
  static void Describe(engine::TypeBuilder& type);

  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override { _changes.clear(); }

 private:
  void InitListeners();
  void OnItemChanged(const InventoryTransactionData& transaction);

  engine::Ref<PlayerInventoryService> _playerInventoryService;
  engine::Ref<RewardService> _rewardService;
  std::vector<engine::Subscription> _changes;
  std::vector<std::string> _claimed;  // while they are
};

}  // namespace vantor
