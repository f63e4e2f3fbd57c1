/*
 * Builds a row of category buttons and keeps the chosen one marked. A click only raises
 * CategoryFilterChanged with the button's category; EquipmentFilters hears that event like any
 * other listener and updates the marks. A null category stands for no filter throughout.
 */
#include "meta/equipment/EquipmentFilters.h"

#include "core/services/GetService.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"
#include "loadout/equipment/EquipmentService.h"
#include "ui/components/ButtonView.h"
#include "ui/images/ADualStateView.h"
#include "ui/images/AddressableImage.h"

namespace vantor {

void EquipmentFilter::Describe(engine::TypeBuilder& type) {
  type.Class<EquipmentFilter>("Game.Meta.Equipment.UI.EquipmentFilter")
      .Base<Component>()
      .Field("_button", &EquipmentFilter::_button)
      .Option("Required")
      .Field("_selected", &EquipmentFilter::_selected)
      .Option("Required")
      .Field("_icon", &EquipmentFilter::_icon);
}

void EquipmentFilter::Init(const EquipmentCategoryConfigDTO& category) {
  // Only the address is kept, so the category has to outlive the button.
  _category = &category;
  if (_icon) _icon->SetSprite(category.iconId);
}

void EquipmentFilter::SetSelected(bool isSelected) { _selected->SetInstant(isSelected); }

void EquipmentFilter::OnWake() { _button->OnClick.Add(this, &EquipmentFilter::Clicked); }

void EquipmentFilter::Clicked() { GetService<EventDispatcherService>()->Raise(CategoryFilterChanged{_category}); }

void EquipmentFilters::Describe(engine::TypeBuilder& type) {
  type.Class<EquipmentFilters>("Game.Meta.Equipment.UI.EquipmentFilters")
      .Base<Component>()
      .Field("_notFilteredButton", &EquipmentFilters::_notFilteredButton)
      .Option("Required")
      .Field("_filtersContainer", &EquipmentFilters::_filtersContainer)
      .Option("Required")
      .Field("_filterButtonPrefab", &EquipmentFilters::_filterButtonPrefab)
      .Option("Required");
}

void EquipmentFilters::OnWake() {
  // The button for no filter comes first and never gets Init here, so its category stays null.
  _filterButtons = {_notFilteredButton};
  for (const EquipmentCategoryConfigDTO* category : _equipmentService->GetCategories()) {
    _filterButtons.push_back(engine::SceneObject::Instantiate(*_filterButtonPrefab, _filtersContainer.Get()));
    _filterButtons.back()->Init(*category);
  }
  _eventSubscriptions.Subscribe(this, &EquipmentFilters::OnCategoryFilterChanged);
  // Marks the button for no filter at the start by a direct call, without raising an event for
  // others.
  OnCategoryFilterChanged({});
}

void EquipmentFilters::SelectNoFilter() { GetService<EventDispatcherService>()->Raise<CategoryFilterChanged>(); }

void EquipmentFilters::OnCategoryFilterChanged(const CategoryFilterChanged& event) {
  for (const auto& button : _filterButtons) {
    const EquipmentCategoryConfigDTO* category = button->Category();
    // Equal pointers cover the same object and also null against null. Otherwise both must be set
    // before they are compared by value, so equal categories held in different objects still
    // match.
    button->SetSelected(category == event.category || (category && event.category && *category == *event.category));
  }
}

}  // namespace vantor
