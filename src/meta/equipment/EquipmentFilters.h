/*
 * Declares a filter button and the row that holds such buttons. They are coupled through
 * CategoryFilterChanged: a button raises it, and the row answers by calling SetSelected on its
 * buttons according to their Category.
 */
#pragma once

#include "engine/scene/Component.h"
#include "framework/events/EventSubscriptions.h"

namespace vantor {

class AddressableImage;
class ADualStateView;
class ButtonView;
class EquipmentService;
struct CategoryFilterChanged;
struct EquipmentCategoryConfigDTO;

// One category, or all of them.
class EquipmentFilter : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  const EquipmentCategoryConfigDTO* Category() const noexcept { return _category; }  // none for all
  void Init(const EquipmentCategoryConfigDTO& category);
  void SetSelected(bool isSelected);

  void OnWake() override;

 private:
  void Clicked();

  engine::Ref<ButtonView> _button;
  engine::Ref<ADualStateView> _selected;
  engine::Ref<AddressableImage> _icon;
  // Not owned; null until Init is called.
  const EquipmentCategoryConfigDTO* _category = nullptr;
};

// The filters above a list of gear. What is chosen goes over the event bus.
class EquipmentFilters : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void SelectNoFilter();

  void OnWake() override;
  void OnDestroy() override { _eventSubscriptions.Clear(); }

 private:
  void OnCategoryFilterChanged(const CategoryFilterChanged& event);

  // The first is a button already in place, the second the pattern from which one button per
  // category is made.
  engine::Ref<EquipmentFilter> _notFilteredButton, _filterButtonPrefab;
  engine::Ref<engine::Transform> _filtersContainer;
  // Starts with _notFilteredButton, followed by the buttons made in OnWake.
  std::vector<engine::Ref<EquipmentFilter>> _filterButtons;
  CachedService<EquipmentService> _equipmentService;
  DefaultEventSubscriptions _eventSubscriptions;
};

}  // namespace vantor
