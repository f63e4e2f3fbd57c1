/*
 * Runs one gear slot on the screen: it finds the slot by its id, draws what lies in it and decides
 * what a tap means. Slot events redraw the card, while the start and cancel events of an equipping
 * sequence switch _isInEquippingSequence, which changes the meaning of a tap from opening the item
 * to putting the chosen one here. OnStart has to find the slot before anything else is wired up,
 * since the other methods use _slot without a check.
 */
#include "meta/equipment/EquipmentSlotPlate.h"

#include "core/services/GetService.h"
#include "engine/base/Format.h"
#include "engine/motion/FeedbackPlayer.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"
#include "loadout/equipment/EquipmentService.h"
#include "meta/equipment/EquipmentItemCard.h"
#include "meta/equipment/EquipmentPopupView.h"
#include "meta/station/ToasterView.h"
#include "screens/tutorials/TutorialTag.h"
#include "ui/images/AddressableImage.h"

namespace vantor {

// The fields without the Required option may stay unset. The code therefore tests the toast and
// the equip and take-off feedbacks before use, but not the required ones.
void EquipmentSlotPlate::Describe(engine::TypeBuilder& type) {
  type.Class<EquipmentSlotPlate>("Game.Meta.Equipment.UI.EquipmentSlotPlate")
      .Base<Component>()
      .Field("_slotId", &EquipmentSlotPlate::_slotId)
      .Option("Required")
      .Field("_emptySlotCategoryMark", &EquipmentSlotPlate::_emptySlotCategoryMark)
      .Option("Required")
      .Field("_categoryMark", &EquipmentSlotPlate::_categoryMark)
      .Field("_itemCard", &EquipmentSlotPlate::_itemCard)
      .Option("Required")
      .Field("m_wiggleFeedback", &EquipmentSlotPlate::m_wiggleFeedback)
      .Option("Required")
      .Field("m_maskHoleShowHideFeedback", &EquipmentSlotPlate::m_maskHoleShowHideFeedback)
      .Option("Required")
      .Field("_equipFeedback", &EquipmentSlotPlate::_equipFeedback)
      .Field("_takeOffFeedback", &EquipmentSlotPlate::_takeOffFeedback)
      .Field("_lockedToast", &EquipmentSlotPlate::_lockedToast);
}

void EquipmentSlotPlate::OnStart() {
  _slot = _equipmentService->GetSlot(_slotId);
  // With an unknown id the plate hides itself and leaves before subscribing, so no handler or tap
  // can reach the null slot.
  if (!_slot) return Owner().SetActive(false);
  if (const auto tag = Get<TutorialTag>()) tag->SetTag("equipment_slot_" + _slotId);
  EquipmentItemCard::ShowCategory(_categoryMark, &_slot->Category());
  _itemCard->OnItemClicked.Add(this, &EquipmentSlotPlate::Clicked);
  _eventSubscriptions.Subscribe(this, &EquipmentSlotPlate::OnSlotEquipped);
  _eventSubscriptions.Subscribe(this, &EquipmentSlotPlate::OnItemEquippingStarted);
  _eventSubscriptions.Subscribe(this, &EquipmentSlotPlate::OnItemEquippingCanceled);
  UpdateCard();
}

void EquipmentSlotPlate::UpdateCard() {
  _itemCard->SetItem(_slot->Item());
  _itemCard->SetIsUnlocked(_slot->IsUnlocked());
  // The mark of the empty slot gets a category only when nothing is equipped; null stands for no
  // category to show. Whether the slot is unlocked is passed along in both cases.
  EquipmentItemCard::ShowCategory(_emptySlotCategoryMark, _slot->IsEquipped() ? nullptr : &_slot->Category(),
                                  _slot->IsUnlocked());
}

void EquipmentSlotPlate::OnSlotEquipped(const SlotEquipped& event) {
  // The event goes out for any slot, so each plate picks out its own by address.
  if (&event.slot != _slot.Get()) return;
  // Has to be read before UpdateCard, which replaces the card's item with the slot's present one.
  // Afterwards there would be no telling whether the plate had shown something.
  const bool wasEquipped = static_cast<bool>(_itemCard->Item());
  UpdateCard();
  const auto& feedback = event.isEquipped ? _equipFeedback : _takeOffFeedback;
  // Putting on plays its feedback even when it replaces another item. Taking off plays only if the
  // card held one, so an event for a slot that was already empty stays quiet.
  if (feedback && (event.isEquipped || wasEquipped)) feedback->Play();
}

void EquipmentSlotPlate::OnItemEquippingStarted(const ItemEquippingStarted& event) {
  // Only plates of the item's category join the sequence. Locked ones join as well, but Clicked
  // still turns them down first.
  if (event.item.Category() != _slot->Category()) return;
  _isInEquippingSequence = true;
  m_maskHoleShowHideFeedback->Play();
}

void EquipmentSlotPlate::OnItemEquippingCanceled(const ItemEquippingCanceled&) {
  // The event reaches every plate, and the exchange lets only those that joined play the feedback
  // again. A second cancel in a row does nothing.
  if (std::exchange(_isInEquippingSequence, false)) {
    m_maskHoleShowHideFeedback->Play(Transform().Position(), 1, true);
  }
}

// Needs no plate, so other views with a toast of their own can give the same message. A slot with
// road step 7 gives "Opens at road step 7."
void EquipmentSlotPlate::TellWhenItOpens(const EquipmentSlot& slot, ToasterHolderView& toast) {
  toast.ShowText(engine::Format("Opens at road step {0}.", slot.RoadStep()));
}

void EquipmentSlotPlate::Clicked(const engine::Ref<EquipmentItem>& item) {
  // The order of the checks matters: a locked slot refuses everything, even during a sequence, and
  // then the sequence comes before the item, so a tap on a filled slot equips the chosen item and
  // doesn't open the one lying there.
  if (!_slot->IsUnlocked()) {
    if (_lockedToast) TellWhenItOpens(*_slot, *_lockedToast);
    return;
  }
  if (_isInEquippingSequence) {
    // If the service no longer has a chosen item, the tap is simply dropped.
    if (const engine::Ref<EquipmentItem> chosen = _equipmentService->EquippingSequenceItem()) _slot->TryEquip(*chosen);
  } else if (item) {
    EquipmentPopupView::Open(item);
  } else {
    m_wiggleFeedback->Play();
    // An empty slot has nothing to open, so it wiggles and announces its category as the filter to
    // use.
    GetService<EventDispatcherService>()->Raise(CategoryFilterChanged{&_slot->Category()});
  }
}

}  // namespace vantor
