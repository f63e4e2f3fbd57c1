/*
 * Shows the summed parameters of the equipped gear and, on a tap, a popup that splits them by
 * source. Both read the same parameters group of the equipment service and add up nothing
 * themselves. The summary refreshes at the start and on each recalculation event, while the popup
 * fills its views once for each activation.
 */
#include "meta/equipment/EquipmentSummaryStats.h"

#include "core/services/GetService.h"
#include "engine/types/Describe.h"
#include "loadout/equipment/EquipmentService.h"
#include "loadout/items/LoadoutService.h"
#include "meta/equipment/EquipmentParametersView.h"
#include "ui/components/ButtonView.h"
#include "ui/views/UIService.h"

namespace vantor {

void EquipmentSummaryStats::Describe(engine::TypeBuilder& type) {
  type.Class<EquipmentSummaryStats>("Game.Meta.Equipment.UI.EquipmentSummaryStats")
      .Base<Component>()
      .Field("_button", &EquipmentSummaryStats::_button)
      .Option("Required")
      .Field("_parameters", &EquipmentSummaryStats::_parameters)
      .Option("Required");
}

// The sums are new whenever runs hear of them; a step of the train road is followed by that, too.
void EquipmentSummaryStats::OnWake() {
  _button->OnClick.Add(this, &EquipmentSummaryStats::ShowPopup);
  // Subscribing on wake, before OnStart draws the first values, means that a recalculation in
  // between isn't missed.
  _subscriptions.Subscribe(this, &EquipmentSummaryStats::OnImpactRecalculationRequested);
}

void EquipmentSummaryStats::UpdateParameters() {
  // Reads the total from the service anew each time, so the event serves only as a signal and its
  // contents aren't needed.
  _parameters->SetParameters(_equipmentService->EquippedParametersGroup().Total, false);
}

void EquipmentSummaryStats::ShowPopup() {
  GetService<UIService>()->EnqueuePopup(engine::New<EquipmentSummaryStatsPopupConfig>());
}

void EquipmentSummaryStatsPopup::Describe(engine::TypeBuilder& type) {
  type.Class<EquipmentSummaryStatsPopup>("Game.Meta.Equipment.UI.EquipmentSummaryStatsPopup")
      .Base<IPopup>()
      .Field("_totalParameters", &EquipmentSummaryStatsPopup::_totalParameters)
      .Option("Required")
      .Field("_trainParameters", &EquipmentSummaryStatsPopup::_trainParameters)
      .Option("Required")
      .Field("_escortParameters", &EquipmentSummaryStatsPopup::_escortParameters)
      .Option("Required")
      .Field("_trainRoadParameters", &EquipmentSummaryStatsPopup::_trainRoadParameters)
      .Option("Required");
}

engine::Task<bool> EquipmentSummaryStatsPopup::Activate() {
  // The popup has no subscription, so the figures are those of the moment it was activated. All
  // four views are filled from one group, which keeps the total and its parts in step.
  const auto& group = GetService<EquipmentService>()->EquippedParametersGroup();
  _totalParameters->SetParameters(group.Total, false);
  _trainParameters->SetParameters(group.Train, false);
  _escortParameters->SetParameters(group.Escort, false);
  _trainRoadParameters->SetParameters(group.TrainRoad, false);
  // The base activation comes last, so the numbers are in place before the popup's own opening
  // begins.
  return GameAnimatedPopupView::Activate();
}

}  // namespace vantor
