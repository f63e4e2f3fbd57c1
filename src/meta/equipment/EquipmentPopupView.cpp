/*
 * Shows one item in a popup where it can be put on, taken off and upgraded. Open queues the popup
 * with the item in its config, and Activate wires the buttons and events and draws everything
 * once. After that the buttons just ask the item or its slot to change, and the handlers of the
 * events redraw the parts concerned. If no slot is free, the popup closes and hands the item to
 * the service, so that the player can choose one.
 */
#include "meta/equipment/EquipmentPopupView.h"

#include <algorithm>

#include "core/services/GetService.h"
#include "engine/base/Format.h"
#include "engine/interface/Label.h"
#include "engine/motion/FeedbackPlayer.h"
#include "engine/types/Describe.h"
#include "framework/events/EventDispatcherService.h"
#include "loadout/equipment/EquipmentService.h"
#include "meta/equipment/EquipmentItemCard.h"
#include "meta/equipment/EquipmentLoadoutLinesView.h"
#include "meta/equipment/EquipmentParametersView.h"
#include "meta/equipment/EquipmentSlotPlate.h"
#include "meta/station/ToasterView.h"
#include "progress/rewards/CurrencyService.h"
#include "screens/rewards/CurrencyPlate.h"
#include "screens/rewards/CurrencyPriceView.h"
#include "ui/buttons/GameButton.h"
#include "ui/buttons/GameButtonBuilder.h"
#include "ui/images/AddressableImage.h"
#include "ui/styles/StylesList.h"
#include "ui/styles/Stylizer.h"
#include "ui/views/UIService.h"

namespace vantor {

namespace Actions = StylesList::ButtonActions;

void EquipmentPopupView::Describe(engine::TypeBuilder& type) {
  type.Class<EquipmentPopupView>("Game.Meta.Equipment.UI.EquipmentPopupView")
      .Base<IPopup>()
      .Field("_stylizer", &EquipmentPopupView::_stylizer)
      .Option("Required")
      .Field("_equipmentNameText", &EquipmentPopupView::_equipmentNameText)
      .Option("Required")
      .Field("_rarityNameText", &EquipmentPopupView::_rarityNameText)
      .Option("Required")
      .Field("_levelText", &EquipmentPopupView::_levelText)
      .Option("Required")
      .Field("_categoryText", &EquipmentPopupView::_categoryText)
      .Option("Required")
      .Field("_descriptionText", &EquipmentPopupView::_descriptionText)
      .Option("Required")
      .Field("_equipmentCard", &EquipmentPopupView::_equipmentCard)
      .Option("Required")
      .Field("_materialPlate", &EquipmentPopupView::_materialPlate)
      .Option("Required")
      .Field("_eqiupUnequipButton", &EquipmentPopupView::_eqiupUnequipButton)
      .Option("Required")
      .Field("_equipButtonString", &EquipmentPopupView::_equipButtonString)
      .Field("_unequipButtonString", &EquipmentPopupView::_unequipButtonString)
      .Field("_lockedToast", &EquipmentPopupView::_lockedToast)
      .Option("Required")
      .Field("_upgradePriceView", &EquipmentPopupView::_upgradePriceView)
      .Option("Required")
      .Field("_upgradeButton", &EquipmentPopupView::_upgradeButton)
      .Option("Required")
      .Field("_maxLevelDescription", &EquipmentPopupView::_maxLevelDescription)
      .Option("Required")
      .Field("_maxLevelString", &EquipmentPopupView::_maxLevelString)
      .Field("_maxLevelOfBestString", &EquipmentPopupView::_maxLevelOfBestString)
      .Field("_upgradeFeedbacks", &EquipmentPopupView::_upgradeFeedbacks)
      .Field("_trainParametersTitle", &EquipmentPopupView::_trainParametersTitle)
      .Option("Required")
      .Field("_escortParametersTitle", &EquipmentPopupView::_escortParametersTitle)
      .Option("Required")
      .Field("_parameters", &EquipmentPopupView::_parameters)
      .Option("Required")
      .Field("_customParameterView", &EquipmentPopupView::_customParameterView)
      .Option("Required")
      .Field("_parametersHighlightDuration", &EquipmentPopupView::_parametersHighlightDuration)
      .Field("_loadoutLines", &EquipmentPopupView::_loadoutLines)
      .Option("Required");
}

void EquipmentPopupView::Open(const engine::Ref<EquipmentItem>& item) {
  // An empty card reports a click with no item, and then nothing opens.
  if (item) GetService<UIService>()->EnqueuePopup(engine::New<EquipmentPopupConfig>(item));
}

engine::Task<bool> EquipmentPopupView::Activate() {
  co_await GameAnimatedPopupView::Activate();
  // Without an item there is nothing to draw, so this leaves before any button or event is wired.
  if (!config->Item) co_return false;
  Listen(_eqiupUnequipButton->OnClick, this, &EquipmentPopupView::OnEquipButtonClick);
  Listen(_upgradeButton->OnClick, this, &EquipmentPopupView::OnUpgradeButtonClick);
  // Cleared first, so that a popup which is activated again doesn't handle each event twice.
  _eventSubscriptions.Clear();
  _eventSubscriptions.Subscribe(this, &EquipmentPopupView::OnItemEquipped);
  _eventSubscriptions.Subscribe(this, &EquipmentPopupView::OnItemChanged);
  _eventSubscriptions.Subscribe(this, &EquipmentPopupView::OnCurrencyChanged);
  // Feedbacks start from the first one again with each opening.
  _upgrades = 0;
  InitVisual();
  co_return true;
}

// Sets what stays the same while the popup is open, such as names, category and custom parameter.
// What can change has methods of its own, which the event handlers call again.
void EquipmentPopupView::InitVisual() {
  const EquipmentItem& item = Item();
  _equipmentNameText->SetText(item.EmbeddedRarityConfig().name);
  _descriptionText->SetText(item.EmbeddedRarityConfig().description);
  _rarityNameText->SetText(item.Rarity().name);
  _stylizer->ApplyStyle(item.Rarity().styleId);
  _categoryText->SetText(item.Category().name);
  _equipmentCard->SetItem(config->Item);
  _materialPlate->SetCurrency(CurrencyKey(item.Category().currencyId));
  const bool isForEscort = item.Category().propertiesApplyToSelf;
  _trainParametersTitle->SetActive(!isForEscort);
  _escortParametersTitle->SetActive(isForEscort);
  _customParameterView->SetCustomParameter(item.Config().customParameter);
  _loadoutLines->Init(item);
  UpdateLevelVisual();
  // Without the highlight, since this call decides which lines are visible, and the highlight
  // later passes over hidden ones.
  UpdateParameters(false);
  UpdateEquipButtonVisual();
  UpdateUpgradeButtonsVisual();
}

void EquipmentPopupView::UpdateLevelVisual() {
  // Both numbers are one higher than inside, where levels start at 0: level 0 of 39 reads "Level
  // 1/40".
  _levelText->SetText(engine::Format("Level {0}/{1}", Item().Level() + 1, Item().MaxLevel() + 1));
}

void EquipmentPopupView::UpdateParameters(bool highlight) {
  // What applies to the train is an addition to its sum and gets a plus. What applies to the
  // category itself stands as a plain number.
  const bool asBonus = !Item().Category().propertiesApplyToSelf;
  if (highlight) {
    _parameters->SetParametersWithHighlightSequence(Item().Parameters(), asBonus, _parametersHighlightDuration);
  } else {
    _parameters->SetParameters(Item().Parameters(), asBonus);
  }
}

void EquipmentPopupView::UpdateEquipButtonVisual() {
  const bool isWorn = Item().IsEquipped();
  _eqiupUnequipButton->ApplyBuilder(GameButtonBuilder()
                                        .Text(isWorn ? _unequipButtonString : _equipButtonString)
                                        .Style(isWorn ? Actions::cancellation : Actions::importantAction));
  // The slot is asked just for a worn item, since one that isn't worn need not have any. An item
  // in a slot that mustn't be empty can't be taken off, so its button goes away.
  const bool isPossible = !isWorn || Item().Slot()->EmptyAllowed();
  _eqiupUnequipButton->Owner().SetActive(isPossible);
  _eqiupUnequipButton->SetAvailable(isPossible);
}

void EquipmentPopupView::UpdateUpgradeButtonsVisual() {
  if (!config->Item) return;
  const bool isWorn = Item().IsEquipped(), isMaximum = Item().MaxLevelReached();
  // An item that isn't worn shows neither button nor description, a worn one shows the button, and
  // a worn one at its highest level shows the description in its place.
  _upgradeButton->Owner().SetActive(isWorn && !isMaximum);
  _maxLevelDescription->Owner().SetActive(isWorn && isMaximum);
  _maxLevelDescription->SetText(Item().HasBetterRarity() ? _maxLevelString : _maxLevelOfBestString);
  // The price is read after this check, as at the highest level there is no next one to pay for.
  if (!isWorn || isMaximum) return;
  _upgradePriceView->SetPrice(Item().UpgradePrice());
  CurrencyPriceHelper::ShowAffordable(_upgradeButton, Item().CheckIsUpgradeAvailable());
}

void EquipmentPopupView::OnItemEquipped(const ItemEquipped& event) {
  // Compares the object and not its id, so a second item of the same kind doesn't touch this
  // popup.
  if (config->Item == &event.item) UpdateEquipButtonVisual();
}

void EquipmentPopupView::OnItemChanged(const ItemChanged& event) {
  if (config->Item != &event.item) return;
  UpdateLevelVisual();
  // With the highlight this time, to draw the eye to the numbers that the change has moved.
  UpdateParameters(true);
  UpdateUpgradeButtonsVisual();
}

void EquipmentPopupView::OnEquipButtonClick() {
  if (Item().IsEquipped()) {
    // Stays open if the slot refuses, so the item is still in view.
    if (Item().Slot()->TryUnequip()) Close();
    return;
  }
  // The policy covers an empty slot, or the one slot of a category that has no other. Where
  // several are full the player has to choose which item gives way.
  switch (Item().TryEquipInSuitableSlot(ItemEquippingPolicy::ToEmptyOrSingleSlot)) {
    case ItemEquippingStatus::Success:
      return Close();
    case ItemEquippingStatus::FailedAllSlotsEquipped:
      return LetChooseSlot().Forget();
    case ItemEquippingStatus::FailedNotAvailableSlots:
      // Tells for each slot of the category when it opens, then falls through, so the button
      // wiggles as with any other failure.
      for (const auto& slot : GetService<EquipmentService>()->GetSlotsByCategory(Item().Category(), false)) {
        EquipmentSlotPlate::TellWhenItOpens(*slot, *_lockedToast);
      }
      [[fallthrough]];
    default:
      _eqiupUnequipButton->PlayWiggleFeedback();
  }
}

engine::Task<> EquipmentPopupView::LetChooseSlot() {
  // Taken before the wait, so that the item is at hand whatever closing does to the popup and its
  // config.
  const engine::Ref<EquipmentItem> item = config->Item;
  // The choice is made on the slots of the page, so the popup has to be out of the way before the
  // sequence begins.
  co_await SafeCloseAsync();
  GetService<EquipmentService>()->StartEquippingSequenceForItem(item);
}

void EquipmentPopupView::OnUpgradeButtonClick() {
  // On success nothing is redrawn here: level, numbers and price follow in OnItemChanged.
  if (!Item().TryUpgrade()) {
    _upgradeButton->PlayWiggleFeedback();
    return _upgradePriceView->HighlightNotEnough();
  }
  // With three feedbacks, five upgrades play numbers 0, 1, 2, 2 and 2. The check for an empty list
  // is needed because its size is unsigned, and 0 - 1 would become a huge index.
  if (!_upgradeFeedbacks.empty()) _upgradeFeedbacks[std::min(_upgrades++, _upgradeFeedbacks.size() - 1)]->Play();
}

}  // namespace vantor
