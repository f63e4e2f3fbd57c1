#pragma once

#include "core/values/OrderedMap.h"
#include "engine/base/Event.h"

namespace vantor {

class AnalyticsService;
class ResourcesCatalogueDto;
class TransactionContext;

// A change of the inventory, as listeners hear of it.
struct InventoryTransactionData {
  std::string ResourceId;
  int Quantity = 0;                             // what was added; negative for a removal
  int Balance = 0;                              // what there is now
  int Order = 0;                                // counted from 0 at each start
  const TransactionContext* Context = nullptr;  // may be none; whoever keeps it makes a copy
};

// Who wants to know what the player gets and gives.
class PlayerInventoryEvents {
 public:
  using Listener = engine::Delegate<void(const InventoryTransactionData&)>;

  // They listen as long as the result is kept.
  [[nodiscard]] engine::Subscription RegisterToItemChange(const std::string& resourceId, const Listener& callback) {
    return _items[resourceId].Subscribe(callback);
  }
  [[nodiscard]] engine::Subscription RegisterToCategoryChange(const std::string& categoryId, const Listener& callback) {
    return _categories[categoryId].Subscribe(callback);
  }
  [[nodiscard]] engine::Subscription RegisterToAnyItemChange(const Listener& callback) {
    return _any.Subscribe(callback);
  }

  void OnItemChanged(std::string_view categoryId, const InventoryTransactionData& transaction) const;

 private:
  using Event = engine::Event<void(const InventoryTransactionData&)>;
  using Events = OrderedMap<std::string, Event>;

  Events _items, _categories;
  Event _any;
};

// Tells analytics of a change, unless the catalogue wants it kept back.
void ReportItemChange(AnalyticsService& analytics, const ResourcesCatalogueDto& catalogue, std::string_view categoryId,
                      const InventoryTransactionData& transaction);
bool ShouldTrackResource(const ResourcesCatalogueDto& catalogue, std::string_view resourceId);

}  // namespace vantor
