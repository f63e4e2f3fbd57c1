/*
 * Answers what a slot may hold and carries out changes to it. The unlock flag and level are read
 * from the saved progression at each call, while the worn item is held by the slot itself and
 * changed through EquipmentService::Equip. The Try methods check first and return false without a
 * change when the rules forbid it.
 */
#include "loadout/equipment/EquipmentSlot.h"

#include "framework/events/EventDispatcherService.h"
#include "framework/storage/SavedTogether.h"
#include "loadout/equipment/EquipmentProgression.h"
#include "loadout/equipment/EquipmentService.h"
#include "loadout/road/TrainRoadService.h"
#include "progress/rewards/Reward.h"

namespace vantor {

// Kept under the category's id, whereas the unlock flag is kept under the slot's own.
int EquipmentSlot::Level() const { return _service->_progression->GetSlot(Category().id).level; }

bool EquipmentSlot::IsUnlocked() const { return !EmptyAllowed() || _service->_progression->GetSlot(Id()).unlocked; }

int EquipmentSlot::RoadStep() const {
  return _service->_trainRoadService->FindUpgradeWith({RewardGroup::EquipmentSlotUnlock, Id()}) + 1;
}

// The flag is stored before the announcement, so whoever asks IsUnlocked() in response gets true.
bool EquipmentSlot::TryUnlock() {
  if (IsUnlocked()) return false;
  const SavedTogether save;
  auto saved = _service->_progression->GetSlot(Id());
  saved.unlocked = true;
  _service->_progression->SetSlot(std::move(saved));
  _service->Announce(*this);
  _service->_eventDispatcherService->Raise<EquipmentAttentionChanged>();
  return true;
}

bool EquipmentSlot::CanEquip(const EquipmentItem& item) const {
  return item._isPersistent && IsUnlocked() && item.Category() == Category() && _item.Get() != &item;
}

// An item worn in a slot that can't be empty stays there: moving it here would leave that slot
// bare.
bool EquipmentSlot::TryEquip(EquipmentItem& item) {
  if (!CanEquip(item) || (item.IsEquipped() && !item.Slot()->EmptyAllowed())) return false;
  _service->Equip(*this, &item);
  return true;
}

bool EquipmentSlot::TryUnequip() {
  if (!IsEquipped() || !EmptyAllowed()) return false;
  _service->Equip(*this, nullptr);
  return true;
}

}  // namespace vantor
