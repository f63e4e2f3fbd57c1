#pragma once

#include "framework/events/EventSubscriptions.h"
#include "ui/buttons/AnalyticsScreenEvents.h"
#include "ui/views/Views.h"

namespace vantor {

class ButtonView;
class EquipmentFilters;
struct ItemEquippingCanceled;
struct ItemEquippingStarted;

// For analytics.
struct AnalyticsEquipmentOpenedEvent {};

struct EquipmentPageConfig : AAssetConfig {
  std::string PrefabAddress() const override { return "EquipmentPageView"; }
  bool IsReusable() const override { return true; }
};

// The workshop: what the train wears, and what else the player has for it.
class EquipmentPageView : public ZelTweenAnimatedPageView<EquipmentPageConfig> {
 public:
  static void Describe(engine::TypeBuilder& type);

 protected:
  engine::Task<bool> Activate() override;
  void Deactivate() override;

 private:
  engine::Task<> ShowAll();
  void OnItemEquippingStarted(const ItemEquippingStarted&);
  void OnItemEquippingCanceled(const ItemEquippingCanceled&);
  void DebugAddAll();
  void DebugAddInitial();
  void DebugClearAll();

  engine::Ref<EquipmentFilters> _filters;
  engine::Ref<ButtonView> _choosingShade;  // over everything but the slots, while an item looks for one
  bool _activated = false;
  DefaultEventSubscriptions _subscriptions;
};

}  // namespace vantor
