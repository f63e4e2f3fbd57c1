#pragma once

#include <optional>

#include "engine/scene/Component.h"
#include "framework/events/EventSubscriptions.h"

namespace vantor {

class EquipmentItem;
class EquipmentItemCard;
class EquipmentService;
class GridPooledScroller;
struct CategoryContentChanged;
struct CategoryFilterChanged;
struct EquipmentCategoryConfigDTO;
struct ItemEquipped;

// What the player has and doesn't wear, from better to worse. It stands beside the scroller that it fills.
class EquipmentList : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  void OnWake() override;
  void OnDestroy() override { _subscriptions.Clear(); }

 private:
  class Cards;
  void OnCategoryFilterChanged(const CategoryFilterChanged& event);
  void OnCategoryContentChanged(const CategoryContentChanged& event);
  void OnItemEquipped(const ItemEquipped& event);
  void UpdateFor(const EquipmentCategoryConfigDTO& category);
  void ShowItems();

  engine::Ref<EquipmentItemCard> _cardPrefab;
  int _poolSize = 10;
  engine::Ref<engine::SceneObject> _replacementText;  // when there is nothing

  engine::Ref<GridPooledScroller> _scroller;
  engine::Ptr<Cards> _cards;
  std::vector<engine::Ref<EquipmentItem>> _items;
  std::optional<const EquipmentCategoryConfigDTO*> _category;  // none for all; nothing before the first time
  CachedService<EquipmentService> _equipmentService;
  DefaultEventSubscriptions _subscriptions;
};

}  // namespace vantor
