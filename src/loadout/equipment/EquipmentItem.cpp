/*
 * Lets one piece of gear answer for its level, price and parameters, and start its own upgrade or
 * equipping. The item itself keeps little more than kind, uuid and slot: the level of owned gear
 * lies in the save under its category, and the service knows catalogue, slots and prices. An item
 * begins as an offer with its creation level and counts as owned after MarkAsPersistent.
 */
#include "loadout/equipment/EquipmentItem.h"

#include "framework/storage/SavedTogether.h"
#include "loadout/equipment/EquipmentProgression.h"
#include "loadout/equipment/EquipmentService.h"
#include "progress/rewards/CurrencyService.h"

namespace vantor {

EquipmentItem::EquipmentItem(EquipmentService& service, const EquipmentItemKind& kind, std::string uuid, int level)
    : _service(&service), _kind(kind), _uuid(std::move(uuid)), _creationLevel(std::max(level, 0)) {}

// An empty slot counts as worse than the item, and asking for that first keeps Item() from being
// read there. With orders 1 and 3 worn, an item of order 2 is superior because of the first.
bool EquipmentItem::CheckIsSuperiorRarity() const {
  if (IsEquipped()) return false;
  return std::ranges::any_of(_service->GetSlotsByCategory(Category(), true), [this](const auto& slot) {
    return !slot->IsEquipped() || slot->Item()->Rarity().order < Rarity().order;
  });
}

ItemEquippingStatus EquipmentItem::TryEquipInSuitableSlot(ItemEquippingPolicy policy) {
  using enum ItemEquippingStatus;
  if (IsEquipped()) return FailedAlreadyEquipped;
  const EquipmentService::Slots slots = _service->GetSlotsByCategory(Category(), true);
  if (slots.empty()) return FailedNotAvailableSlots;
  // The first empty slot wins. When all are full, only ToEmptyOrSingleSlot goes on, and it
  // replaces what is worn only if there is a single slot; with two, the choice is left to the
  // caller.
  auto place = std::ranges::find(slots, false, [](const auto& slot) { return slot->IsEquipped(); });
  if (place == slots.end()) {
    if (policy == ItemEquippingPolicy::ToEmptySlot) return FailedNotAvailableSlots;
    if (slots.size() > 1) return FailedAllSlotsEquipped;
    place = slots.begin();
  }
  return (*place)->TryEquip(*this) ? Success : FailedInternalError;
}

// The level in the save may lie above a level list that has become shorter: a stored 12 with a
// maximum of 9 reads as 9. The inner max keeps the upper bound from falling below 0, which
// std::clamp doesn't allow.
int EquipmentItem::Level() const {
  const int level = _isPersistent ? _service->_progression->GetSlot(Category().id).level : _creationLevel;
  return std::clamp(level, 0, std::max(MaxLevel(), 0));
}

int EquipmentItem::MaxLevel() const { return _service->MaxLevel(); }

EquipmentParameters EquipmentItem::Parameters() const {
  return _service->GetParameters(EmbeddedRarityConfig(), Level());
}

CurrencyPrice EquipmentItem::UpgradePrice() const {
  return MaxLevelReached() ? CurrencyPrice() : _service->GetUpgradePrice(Category(), Level());
}

bool EquipmentItem::CheckIsUpgradeAvailable() const {
  return IsEquipped() && !MaxLevelReached() && _service->_currencyService->IsEnough(UpgradePrice());
}

bool EquipmentItem::TryUpgrade(int levels) {
  if (!_isPersistent) return false;
  const int before = Level();
  int level = before;
  CurrencyPrice total;
  // Nothing is spent inside the loop, so the sum of all steps is checked and not just the next
  // one. With prices 10, 20 and 30 and 35 to spend, the sums 10 and 30 pass and 60 doesn't: two
  // levels for 30.
  while (level < std::min(before + levels, MaxLevel())) {
    const CurrencyPrice next = total + _service->GetUpgradePrice(Category(), level);
    if (!_service->_currencyService->IsEnough(next)) break;
    total = next;
    ++level;
  }
  if (level == before) return false;
  // Lives until the return, so it spans both the payment and the new level. If the payment fails,
  // the level stays as it was.
  const SavedTogether save;
  if (!_service->_currencyService->TrySpend(total)) return false;
  _service->SetLevel(*this, level);
  return true;
}

engine::Ptr<ARewardResource> EquipmentItem::SellReward() const { return _service->GetSellReward(_kind); }

// The flag is set before the service is told, so a second call does nothing and listeners already
// see the level of the category.
void EquipmentItem::MarkAsPersistent() {
  if (!std::exchange(_isPersistent, true)) _service->AddPersistentItem(*this);
}

}  // namespace vantor
