/*
 * Fills a pooled scroller with the gear that the service returns for the chosen category. A filter
 * event picks the category, and events about content or worn items redraw the list if they touch
 * it. ShowItems fetches the entries into _items and adds the one shared Cards object once per
 * entry; Cards then finds an item by its index when its card comes into view.
 */
#include "meta/equipment/EquipmentList.h"

#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"
#include "loadout/equipment/EquipmentService.h"
#include "meta/equipment/EquipmentItemCard.h"
#include "meta/equipment/EquipmentPopupView.h"
#include "ui/lists/GridPooledScroller.h"

namespace vantor {

// One object for all entries, which finds them by their index.
class EquipmentList::Cards : public IGenericScrollableElement {
 public:
  explicit Cards(EquipmentList& list) : _list(&list) {}
  engine::Ref<engine::RectTransform> Prefab() const override { return _list->_cardPrefab->Owner().RectTransform(); }
  int ItemsPerPool() const override { return _list->_poolSize; }
  engine::Ref<engine::RectTransform> Instantiate(engine::RectTransform& parent) override {
    const auto instance = IGenericScrollableElement::Instantiate(parent);
    // Wired where a card is made, not where it is filled, so that a card which is filled again
    // doesn't gather a second listener.
    instance->Get<EquipmentItemCard>()->OnItemClicked.Add(&EquipmentPopupView::Open);
    return instance;
  }
  void OnBecameVisible(ScrollerItem& item) override {
    item.instance->Get<EquipmentItemCard>()->SetItem(_list->_items[static_cast<size_t>(item.index)]);
  }

 private:
  engine::Ref<EquipmentList> _list;
};

void EquipmentList::Describe(engine::TypeBuilder& type) {
  type.Class<EquipmentList>("Game.Meta.Equipment.UI.EquipmentList")
      .Base<Component>()
      .Requires<GridPooledScroller>()
      .Field("_cardPrefab", &EquipmentList::_cardPrefab)
      .Option("Required")
      .Field("_poolSize", &EquipmentList::_poolSize)
      .Field("_replacementText", &EquipmentList::_replacementText);
}

void EquipmentList::OnWake() {
  _scroller = Get<GridPooledScroller>();
  _cards = engine::New<Cards>(*this);
  _subscriptions.Subscribe(this, &EquipmentList::OnCategoryFilterChanged);
  _subscriptions.Subscribe(this, &EquipmentList::OnCategoryContentChanged);
  _subscriptions.Subscribe(this, &EquipmentList::OnItemEquipped);
}

void EquipmentList::OnCategoryFilterChanged(const CategoryFilterChanged& event) {
  // Before the first event _category holds nothing, which differs from a held null, so a first
  // choice of all categories still fills the list.
  if (_category == event.category) return;
  _category = event.category;
  ShowItems();
}

void EquipmentList::OnCategoryContentChanged(const CategoryContentChanged& event) { UpdateFor(event.category); }

void EquipmentList::OnItemEquipped(const ItemEquipped& event) { UpdateFor(event.item.Category()); }

void EquipmentList::UpdateFor(const EquipmentCategoryConfigDTO& category) {
  // Until a filter is chosen, nothing is drawn. With a held null a change in any category counts,
  // otherwise just one in the chosen category.
  if (_category && (*_category == nullptr || **_category == category)) ShowItems();
}

void EquipmentList::ShowItems() {
  // Old entries go before _items is replaced, since their indexes refer to it. New ones follow in
  // the same order, so entry 3 shows _items[3].
  _scroller->ClearAllData();
  _items = _equipmentService->GetFilteredAndSortedItems(*_category, true);
  if (_replacementText) _replacementText->SetActive(_items.empty());
  for (size_t i = 0; i < _items.size(); ++i) _scroller->AddItem(_cards);
  _scroller->RecomputeAllItemsPosition();
  _scroller->UpdateAllItemsVisibility();
}

}  // namespace vantor
