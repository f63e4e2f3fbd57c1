/*
 * Draws one equipment item as a card, or an empty or locked slot. A new item, a changed lock and a
 * change to an item of the same category all lead to UpdateVisuals, which sets image, level,
 * category and rarity and ends with UpdateMarks. The parts of the card are optional, so each is
 * tested before use and one class can serve cards with different layouts.
 */
#include "meta/equipment/EquipmentItemCard.h"

#include "engine/base/Format.h"
#include "engine/interface/Label.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"
#include "loadout/equipment/EquipmentEvents.h"
#include "loadout/equipment/EquipmentItem.h"
#include "progress/rewards/CurrencyService.h"
#include "ui/components/ButtonView.h"
#include "ui/images/AddressableImage.h"
#include "ui/styles/StylesList.h"
#include "ui/styles/Stylizer.h"

namespace vantor {

void EquipmentItemCard::Describe(engine::TypeBuilder& type) {
  type.Class<EquipmentItemCard>("Game.Meta.Equipment.UI.EquipmentItemCard")
      .Base<Component>()
      .Field("_itemImage", &EquipmentItemCard::_itemImage)
      .Field("_itemLevel", &EquipmentItemCard::_itemLevel)
      .Field("_itemCategoryMark", &EquipmentItemCard::_itemCategoryMark)
      .Field("_rarityStylizer", &EquipmentItemCard::_rarityStylizer)
      .Field("_buttonView", &EquipmentItemCard::_buttonView)
      .Field("_upgradeAvailableMark", &EquipmentItemCard::_upgradeAvailableMark)
      .Field("_higherRarityMark", &EquipmentItemCard::_higherRarityMark)
      .Field("_itemLevelTemplate", &EquipmentItemCard::_itemLevelTemplate);
}

void EquipmentItemCard::ShowCategory(const engine::Ref<AddressableImage>& image,
                                     const EquipmentCategoryConfigDTO* category, bool isUnlocked) {
  if (!image) return;
  // Without a category the image is switched off and its sprite left as it was.
  image->Owner().SetActive(category != nullptr);
  if (category != nullptr) image->SetSprite(isUnlocked ? category->iconId : category->lockedIconId);
}

void EquipmentItemCard::OnWake() {
  if (_buttonView) _buttonView->OnClick.Add(this, &EquipmentItemCard::Clicked);
  _eventSubscriptions.Subscribe(this, &EquipmentItemCard::OnCurrencyChanged);
  _eventSubscriptions.Subscribe(this, &EquipmentItemCard::OnItemChanged);
  // Drawn once here so that a card that never gets an item still shows its empty state.
  UpdateVisuals();
}

// A null item is allowed and empties the card.
void EquipmentItemCard::SetItem(engine::Ref<EquipmentItem> item) {
  _item = std::move(item);
  UpdateVisuals();
}

void EquipmentItemCard::SetIsUnlocked(bool isUnlocked) {
  // Redraws only if the value really changes.
  if (std::exchange(_isUnlocked, isUnlocked) != isUnlocked) UpdateVisuals();
}

// Items of a category share their level.
void EquipmentItemCard::OnItemChanged(const ItemChanged& event) {
  if (_item && _item->Category() == event.item.Category()) UpdateVisuals();
}

void EquipmentItemCard::UpdateVisuals() {
  if (_itemImage) {
    _itemImage->Owner().SetActive(static_cast<bool>(_item));
    if (_item) _itemImage->SetSprite(_item->EmbeddedRarityConfig().iconId);
  }
  if (_itemLevel) {
    const bool isWorn = _item && _item->IsEquipped();
    _itemLevel->Owner().SetActive(isWorn);
    // Levels count from 0 but are shown from 1, so level 0 reads as 1. The label is on only for
    // equipped items.
    if (isWorn) _itemLevel->SetText(engine::Format(_itemLevelTemplate, _item->Level() + 1));
  }
  ShowCategory(_itemCategoryMark, _item ? &_item->Category() : nullptr);
  if (_rarityStylizer) {
    // The lock wins over the item: a locked card with an item in it still gets the locked style,
    // and the item's rarity counts only once it is unlocked.
    _rarityStylizer->ApplyStyle(!_isUnlocked ? StylesList::EquipmentRarity::locked
                                : _item      ? _item->Rarity().styleId
                                             : StylesList::EquipmentRarity::none);
  }
  UpdateMarks();
}

void EquipmentItemCard::UpdateMarks() {
  // An empty card turns both marks off, and the item is tested first so that neither check runs on
  // null.
  if (_upgradeAvailableMark) _upgradeAvailableMark->SetActive(_item && _item->CheckIsUpgradeAvailable());
  if (_higherRarityMark) _higherRarityMark->SetActive(_item && _item->CheckIsSuperiorRarity());
}

}  // namespace vantor
