#pragma once

#include "engine/scene/Component.h"
#include "framework/events/EventSubscriptions.h"

namespace engine {
class Label;
}

namespace vantor {

class AddressableImage;
class ButtonView;
class EquipmentItem;
class Stylizer;
struct CurrencyChanged;
struct EquipmentCategoryConfigDTO;
struct ItemChanged;

// An item of gear, in a list, in a slot or by itself. Parts that a template doesn't have aren't shown.
class EquipmentItemCard : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  // The sign of a category; none hides it.
  static void ShowCategory(const engine::Ref<AddressableImage>& image, const EquipmentCategoryConfigDTO* category,
                           bool isUnlocked = true);

  engine::Event<void(const engine::Ref<EquipmentItem>&)> OnItemClicked;  // none for an empty card

  const engine::Ref<EquipmentItem>& Item() const noexcept { return _item; }
  void SetItem(engine::Ref<EquipmentItem> item);
  void SetIsUnlocked(bool isUnlocked);

  void OnWake() override;
  void OnDestroy() override { _eventSubscriptions.Clear(); }

 private:
  void UpdateVisuals();
  void UpdateMarks();
  void OnCurrencyChanged(const CurrencyChanged&) { UpdateMarks(); }
  void OnItemChanged(const ItemChanged& event);
  void Clicked() { OnItemClicked.Raise(engine::Ref(_item)); }

  engine::Ref<AddressableImage> _itemImage, _itemCategoryMark;
  engine::Ref<engine::Label> _itemLevel;
  std::string _itemLevelTemplate = "{0}";
  engine::Ref<Stylizer> _rarityStylizer;
  engine::Ref<ButtonView> _buttonView;
  engine::Ref<engine::SceneObject> _upgradeAvailableMark, _higherRarityMark;

  engine::Ref<EquipmentItem> _item;
  bool _isUnlocked = true;
  DefaultEventSubscriptions _eventSubscriptions;
};

}  // namespace vantor
