/*
 * Hands a change of the inventory to its listeners and, separately, turns it into an analytics
 * event. The catalogue decides by resource and category what analytics may hear; listeners are
 * told regardless of that.
 */
#include "inventory/resources/PlayerInventoryEvents.h"

#include "framework/analytics/AnalyticsService.h"
#include "inventory/resources/ResourcesCatalogueDto.h"
#include "inventory/resources/TransactionContext.h"

namespace vantor {

void PlayerInventoryEvents::OnItemChanged(std::string_view categoryId,
                                          const InventoryTransactionData& transaction) const {
  _any.Raise(transaction);
  // Looked up rather than indexed, so an id nobody listens to gets no entry. Listeners to
  // everything hear first, then those of the item, then those of the category.
  if (const auto item = _items.find(transaction.ResourceId); item != _items.end()) item->second.Raise(transaction);
  if (const auto category = _categories.find(categoryId); category != _categories.end()) {
    category->second.Raise(transaction);
  }
}

bool ShouldTrackResource(const ResourcesCatalogueDto& catalogue, std::string_view resourceId) {
  const ResourceDto* resource = catalogue.FindResource(resourceId);
  // The resource's own setting beats its category: with FORCE_TRACK it is tracked even where
  // trackingEnabled is false. A resource without a category is tracked.
  if (resource != nullptr && resource->OverrideTracking() != TrackingOverride::DEFAULT) {
    return resource->OverrideTracking() == TrackingOverride::FORCE_TRACK;
  }
  const ResourceCategoryDto* category = catalogue.TryGetResourceCategory(resourceId);
  return category == nullptr || category->trackingEnabled;
}

void ReportItemChange(AnalyticsService& analytics, const ResourcesCatalogueDto& catalogue, std::string_view categoryId,
                      const InventoryTransactionData& transaction) {
  const ResourceCategoryDto* category = catalogue.FindCategory(categoryId);
  // The catalogue is asked only if it knows the given category; otherwise the change is reported.
  if (category != nullptr && !ShouldTrackResource(catalogue, transaction.ResourceId)) return;
  const TransactionContext* context = transaction.Context;
  AnalyticsContext parameters;
  if (context != nullptr) parameters.Add(context->AnalyticsContext());
  parameters.AddParameter("resource_name", transaction.ResourceId);
  parameters.AddParameter("category", categoryId);
  parameters.AddParameter("amount", transaction.Quantity);
  parameters.AddParameter("balance", transaction.Balance);
  if (context != nullptr && !context->Source().empty()) parameters.AddParameter("source", context->Source());
  if (context != nullptr) parameters.AddParameter("funnelId", context->FunnelId());
  if (category != nullptr && !category->trackingLabel.empty()) {
    parameters.AddParameter("type", category->trackingLabel);
  }
  // The sign picks the name but stays in the amount: -5 goes out as a "resource_spend" of -5. A
  // quantity of 0 counts as spent too.
  analytics.SendEvent(transaction.Quantity > 0 ? "resource_receive" : "resource_spend",
                      static_cast<float>(transaction.Quantity), parameters);
}

}  // namespace vantor
