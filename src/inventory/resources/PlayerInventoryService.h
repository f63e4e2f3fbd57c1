#pragma once

#include "core/services/Service.h"
#include "inventory/resources/APlayerInventoryController.h"
#include "inventory/resources/ResourcesCatalogueDto.h"

namespace vantor {

// Everything that the player owns or has done, as far as it can be counted: so many of each resource.
//
//   const int gold = _inventory->GetQuantity("currency.gold");
//   _inventory->AddQuantity("currency.gold", -price, &context);
//
// Changes that belong together are SavedTogether. Listeners are called within the change, which is saved by then.
class PlayerInventoryService : public engine::Shared,
                               public IService,
                               public IServiceWithDependencies,
                               public IInitSensitiveService {
 public:
  using Listener = PlayerInventoryEvents::Listener;
  static void Describe(engine::TypeBuilder& type);

  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override;

  int GetQuantity(std::string_view resourceId) const {
    return _mainController->PlayerInventory().GetQuantity(resourceId);
  }
  // Answers the new quantity, which can be negative.
  int AddQuantity(std::string_view resourceId, int quantity, const TransactionContext* context = nullptr) {
    return _mainController->AddQuantity(resourceId, quantity, context);
  }
  bool SetQuantity(std::string_view resourceId, int quantity, const TransactionContext* context = nullptr) {
    return _mainController->SetQuantity(resourceId, quantity, context);
  }
  void DeleteResource(std::string_view resourceId, const TransactionContext* context = nullptr) {
    _mainController->DeleteResource(resourceId, context);
  }
  const std::vector<ResourceItem>& Inventory() const { return _mainController->PlayerInventory().Items(); }
  const ResourcesCatalogueDto& Settings() const { return _settings; }

  void PersistData(PersistencePolicy policy = PersistencePolicy::RAM_AND_LOCAL_AND_DEBOUNCE_REMOTE) {
    _mainController->PersistData(policy);
  }

  // Listeners go with a reset of the service.
  [[nodiscard]] engine::Subscription RegisterToItemChange(const std::string& resourceId, const Listener& callback) {
    return _events->RegisterToItemChange(resourceId, callback);
  }
  [[nodiscard]] engine::Subscription RegisterToCategoryChange(const std::string& categoryId, const Listener& callback) {
    return _events->RegisterToCategoryChange(categoryId, callback);
  }
  [[nodiscard]] engine::Subscription RegisterToAnyItemChange(const Listener& callback) {
    return _events->RegisterToAnyItemChange(callback);
  }

 private:
  void OnTransaction(const InventoryTransactionData& transaction);

  engine::Ref<AnalyticsService> _analytics;
  ResourcesCatalogueDto _settings;
  std::unique_ptr<PlayerInventoryEvents> _events;
  engine::Ptr<APlayerInventoryController> _mainController;
};

}  // namespace vantor
