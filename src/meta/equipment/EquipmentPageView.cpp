/*
 * Opens and closes the equipment page and shows a shade while an item waits for its slot. Activate
 * subscribes to the equipping events, links a click on the shade to canceling, announces the page
 * on the bus and leaves the first filling of the list to ShowAll. Deactivate undoes this, and ends
 * a choice that is still open.
 */
#include "meta/equipment/EquipmentPageView.h"

#include "core/services/GetService.h"
#include "engine/types/Describe.h"
#include "loadout/equipment/EquipmentService.h"
#include "meta/equipment/EquipmentFilters.h"
#include "ui/components/ButtonView.h"

namespace vantor {

void EquipmentPageView::Describe(engine::TypeBuilder& type) {
  type.Class<EquipmentPageView>("Game.Meta.Equipment.UI.EquipmentPageView")
      .Base<IPage>()
      .Field("_filters", &EquipmentPageView::_filters)
      .Option("Required")
      .Field("_choosingShade", &EquipmentPageView::_choosingShade)
      .Option("Required")
      .Operation("DebugAddAll", &EquipmentPageView::DebugAddAll)
      .Operation("DebugAddInitial", &EquipmentPageView::DebugAddInitial)
      .Operation("DebugClearAll", &EquipmentPageView::DebugClearAll);
}

engine::Task<bool> EquipmentPageView::Activate() {
  co_await IPage::Activate();
  _activated = true;
  _subscriptions.Subscribe(this, &EquipmentPageView::OnItemEquippingStarted);
  _subscriptions.Subscribe(this, &EquipmentPageView::OnItemEquippingCanceled);
  const auto equipment = GetService<EquipmentService>();
  Listen(_choosingShade->OnClick, equipment.Get(), &EquipmentService::CancelEquippingSequence);
  const auto bus = GetService<EventDispatcherService>();
  bus->Raise(AnalyticsPerformanceContextChangeEvent{"EquipmentPage"});
  bus->Raise(EnvironmentShown{true});
  bus->Raise<AnalyticsEquipmentOpenedEvent>();
  Owner().SetActive(true);
  // Not awaited: Activate returns true without waiting for the frame that ShowAll lets pass.
  StartRoutine(&EquipmentPageView::ShowAll).Forget();
  co_return true;
}

void EquipmentPageView::Deactivate() {
  // The flag is taken and reset in one step, so a second call, or one without an Activate before
  // it, neither cancels a sequence nor raises EnvironmentShown{false}.
  if (std::exchange(_activated, false)) {
    // This comes before the subscriptions are cleared, so that an ItemEquippingCanceled raised
    // here can still hide the shade.
    GetService<EquipmentService>()->CancelEquippingSequence();
    GetService<EventDispatcherService>()->Raise(EnvironmentShown{false});
  }
  _subscriptions.Clear();
}

// Once the list knows its place.
engine::Task<> EquipmentPageView::ShowAll() {
  co_await engine::NextFrame();
  _filters->SelectNoFilter();
  // Marked after the filter is set, so the list is asked for while new items still count as new.
  GetService<EquipmentService>()->MarkNewEquipmentAsSeen();
}

void EquipmentPageView::DebugAddAll() {
  GetService<EquipmentService>()->DebugAddAllEquipment();
  // Back to no filter, so that a chosen category doesn't keep the added items out of sight.
  _filters->SelectNoFilter();
}
void EquipmentPageView::DebugAddInitial() {
  GetService<EquipmentService>()->DebugAddInitialEquipment();
  _filters->SelectNoFilter();
}
void EquipmentPageView::DebugClearAll() {
  GetService<EquipmentService>()->DeleteAllItems();
  GetService<EquipmentService>()->SendDebugEvents();
}

void EquipmentPageView::OnItemEquippingStarted(const ItemEquippingStarted&) { _choosingShade->Owner().SetActive(true); }
void EquipmentPageView::OnItemEquippingCanceled(const ItemEquippingCanceled&) {
  _choosingShade->Owner().SetActive(false);
}

}  // namespace vantor
