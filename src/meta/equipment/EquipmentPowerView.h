#pragma once

#include "engine/motion/Tween.h"
#include "framework/events/EventSubscriptions.h"
#include "ui/views/Views.h"

namespace engine {
class FeedbackPlayer;
class Label;
}  // namespace engine

namespace vantor {

class EquipmentService;
struct ImpactRecalculationRequested;
struct ItemChanged;
struct TrainRoadChanged;

struct EquipmentPowerPopupConfig : AAssetConfig {
  std::string PrefabAddress() const override { return "EquipmentPowerPopup"; }
  bool IsReusable() const override { return true; }

  float power = 0;       // now
  float powerDelta = 0;  // since the last time
};

// Shows the train's power whenever it is another one. What happens in one frame counts as one change.
class EquipmentPowerView : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  void OnStart() override;
  void OnDestroy() override { _subscriptions.Clear(); }

 private:
  void OnItemChanged(const ItemChanged&) { RequestPowerPopup(); }
  void OnImpactRecalculationRequested(const ImpactRecalculationRequested&) { RequestPowerPopup(); }
  void OnTrainRoadChanged(const TrainRoadChanged&) { RequestPowerPopup(); }
  void RequestPowerPopup();
  engine::Task<> ShowPowerPopup();
  float CurrentPower() const;

  float _previousPower = 0;
  bool _isRequested = false;
  CachedService<EquipmentService> _equipmentService;
  DefaultEventSubscriptions _subscriptions;
};

// Counts from the old power to the new one, and goes by itself. It lies over popups and blocks none: whoever buys one
// level after another isn't held up.
class EquipmentPowerPopup : public ZelTweenAnimatedHUDView<EquipmentPowerPopupConfig> {
 public:
  static void Describe(engine::TypeBuilder& type);

 protected:
  engine::Task<bool> Activate() override;
  void Deactivate() override;

 private:
  engine::Task<> HideAfterDuration();

  engine::Ref<engine::Label> _power, _powerDelta;
  engine::Ref<engine::FeedbackPlayer> _increaseFeedback, _decreaseFeedback;
  engine::Ref<engine::SceneObject> _upgradeIcon, _downgradeIcon;
  engine::Color _upgradeColor = engine::kWhite, _downgradeColor = engine::kWhite;
  float _numberAnimationDuration = 0.75f;
  engine::Ease _numberAnimationEase = engine::Ease::InOutBounce;
  float _numberAnimationDelay = 0.25f;
  float _duration = 1.6f;  // until it goes
  engine::Tween _powerTween;
};

}  // namespace vantor
