#pragma once

#include <string>

namespace vantor {

class EquipmentItem;
class EquipmentSlot;
struct EquipmentCategoryConfigDTO;

// On the event bus.

// Whether the player should look at his gear may have changed.
struct EquipmentAttentionChanged {};

struct SlotEquipped {
  const EquipmentSlot& slot;
  bool isEquipped;  // now
};
struct ItemEquipped {
  EquipmentItem& item;
  bool isEquipped;  // now
};
// Its level is another one, and with it that of all items of its category.
struct ItemChanged {
  EquipmentItem& item;
};
struct CategoryContentChanged {
  const EquipmentCategoryConfigDTO& category;
};
// Screens show this category; none for all.
struct CategoryFilterChanged {
  const EquipmentCategoryConfigDTO* category = nullptr;
};

// The player chooses a slot for this item.
struct ItemEquippingStarted {
  EquipmentItem& item;
};
struct ItemEquippingCanceled {};

// The workshop has come up behind its page, or is to leave.
struct EnvironmentShown {
  bool shown;
};

// For analytics.
struct AnalyticsElementReceivedEvent {
  const EquipmentItem& item;
};
struct AnalyticsElementEquippedEvent {
  const EquipmentItem& item;
};
struct AnalyticsDuplicateEquipmentRewardClaimedEvent {
  std::string analyticsItemName;
};

}  // namespace vantor
