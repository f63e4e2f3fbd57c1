/*
 * Declares the summary of the gear's parameters and the popup it opens. They share no state: the
 * popup's config carries no values, and each side asks the equipment service for its own.
 */
#pragma once

#include "framework/events/EventSubscriptions.h"
#include "ui/popups/GameAnimatedPopupView.h"

namespace vantor {

class ButtonView;
class EquipmentParametersView;
class EquipmentService;
struct ImpactRecalculationRequested;

// The power of the whole train. A tap tells where it comes from.
class EquipmentSummaryStats : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  void OnWake() override;
  // The first drawing waits for the start, while the button and the event are already connected in
  // OnWake.
  void OnStart() override { UpdateParameters(); }
  void OnDestroy() override { _subscriptions.Clear(); }

 private:
  void OnImpactRecalculationRequested(const ImpactRecalculationRequested&) { UpdateParameters(); }
  void UpdateParameters();
  void ShowPopup();

  engine::Ref<ButtonView> _button;
  engine::Ref<EquipmentParametersView> _parameters;
  CachedService<EquipmentService> _equipmentService;
  DefaultEventSubscriptions _subscriptions;
};

// Holds no data beyond the address, so any code may open the popup with a fresh config and it will
// still show the current gear.
struct EquipmentSummaryStatsPopupConfig : AAssetConfig {
  std::string PrefabAddress() const override { return "EquipmentSummaryStatsPopup"; }
  bool IsReusable() const override { return true; }
};

class EquipmentSummaryStatsPopup : public GameAnimatedPopupView<EquipmentSummaryStatsPopupConfig> {
 public:
  static void Describe(engine::TypeBuilder& type);

 protected:
  engine::Task<bool> Activate() override;

 private:
  // One view for each part of the group: the total, the train, the escort and the train road. Each
  // is required and filled in Activate without a check.
  engine::Ref<EquipmentParametersView> _totalParameters, _trainParameters, _escortParameters, _trainRoadParameters;
};

}  // namespace vantor
