/*
 * Declares the plate that binds a slot id set in the editor data to a live EquipmentSlot. The slot
 * is looked up in OnStart; from then on events and taps work on that one object until OnDestroy
 * clears the subscriptions.
 */
#pragma once

#include "engine/scene/Component.h"
#include "framework/events/EventSubscriptions.h"

namespace engine {
class FeedbackPlayer;
}

namespace vantor {

class AddressableImage;
class EquipmentItem;
class EquipmentItemCard;
class EquipmentService;
class EquipmentSlot;
class ToasterHolderView;
struct ItemEquippingCanceled;
struct ItemEquippingStarted;
struct SlotEquipped;

// A slot with what lies in it. While the player looks for a place for an item, a tap puts it here.
class EquipmentSlotPlate : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  // Null before OnStart, and it stays null when the id names no slot, so callers have to check it.
  const engine::Ref<EquipmentSlot>& Slot() const noexcept { return _slot; }
  static void TellWhenItOpens(const EquipmentSlot& slot, ToasterHolderView& toast);

  void OnStart() override;
  void OnDestroy() override { _eventSubscriptions.Clear(); }

 private:
  void OnSlotEquipped(const SlotEquipped& event);
  void OnItemEquippingStarted(const ItemEquippingStarted& event);
  void OnItemEquippingCanceled(const ItemEquippingCanceled& event);
  void Clicked(const engine::Ref<EquipmentItem>& item);
  void UpdateCard();

  std::string _slotId;
  engine::Ref<AddressableImage> _emptySlotCategoryMark, _categoryMark;
  engine::Ref<EquipmentItemCard> _itemCard;
  // The first two are required and played without a check; the last two are optional.
  engine::Ref<engine::FeedbackPlayer> m_wiggleFeedback, m_maskHoleShowHideFeedback, _equipFeedback, _takeOffFeedback;
  engine::Ref<ToasterHolderView> _lockedToast;

  engine::Ref<EquipmentSlot> _slot;
  // True on plates whose category matches the item being placed. It is kept per plate, so a cancel
  // can tell which ones have to play their feedback back.
  bool _isInEquippingSequence = false;
  CachedService<EquipmentService> _equipmentService;
  DefaultEventSubscriptions _eventSubscriptions;
};

}  // namespace vantor
