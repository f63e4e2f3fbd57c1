#pragma once

#include "engine/scene/Component.h"
#include "framework/events/EventSubscriptions.h"

namespace engine {
class Material;
}

namespace vantor {

class ADualStateView;
class EntityPlayer;
class EntityService;
class PlayerInventoryService;
class WagonInputRaycaster;
struct ImpactRecalculationRequested;
struct RaycastData;

// Shows players that wagons can be picked up, by a sign on the train and a light that goes from wagon to wagon. It
// comes when they haven't done it for a while, and stops for good when they know.
class WagonSelectorHint : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  void OnWake() override;
  void OnStart() override { Restart(); }
  void OnDestroy() override { _subscriptions.Clear(); }

 private:
  void Restart();
  void OnWagonTouched(const RaycastData&);
  void OnImpactRecalculationRequested(const ImpactRecalculationRequested&) { Restart(); }
  bool IsHintsDisabledForever() const;
  bool TryGetPlayer();

  engine::Task<> ShowHints();
  void ShowHint();
  void HideHint();
  void TryCreateHint();
  engine::Task<> Highlight();

  engine::Ref<ADualStateView> _hintTemplate;
  engine::Ptr<engine::Material> _highlightMaterial;
  float _hintDurationSeconds = 0;
  float _highlightPauseBetweenWagons = 0, _highlightPauseAfterWholeCycle = 0;  // seconds
  int _minWagonsToStartHint = 3;                                               // and the locomotive
  int _maxHintsToDisableHint = 0, _maxSelectionToDisableHint = 0;
  float _cooldownBeforeHintSeconds = 0, _cooldownBetweenHintsMinutes = 0;

  engine::Ref<ADualStateView> _hint;
  engine::Ref<EntityPlayer> _player;
  engine::Task<> _hints, _highlight;
  CachedService<EntityService> _entityService;
  CachedService<PlayerInventoryService> _playerInventoryService;
  DefaultEventSubscriptions _subscriptions;
};

}  // namespace vantor
