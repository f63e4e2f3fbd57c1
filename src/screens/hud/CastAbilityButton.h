#pragma once

#include <map>

#include "framework/events/EventSubscriptions.h"
#include "run/train/EntityAbility.h"
#include "run/train/EntityEnergy.h"

namespace engine {
class FeedbackPlayer;
class Image;
class Label;
}  // namespace engine

namespace vantor {

class GameButton;
class GameContextService;
class LoadoutService;
class UIUberParameters;

// For analytics.
struct AnalyticsAbilityUsedEvent {
  float energyCost = 0, currentEnergy = 0;
  std::string abilityId;
  std::vector<std::string> availableAbilitiyIds;
};

// Casts an ability, and lets it cool down: without a button it doesn't.
class CastAbilityButton : public engine::Component {
 public:
  struct AvailabilityStatus {
    bool canAfford = false;
    float cooldownTimeRemaining = 0;  // seconds
    bool IsOnCooldown() const { return cooldownTimeRemaining > 0; }
    bool IsAvailable() const { return canAfford && !IsOnCooldown(); }
  };
  static void Describe(engine::TypeBuilder& type);

  // Also when its level has changed.
  void SetAbility(EntityAbility& ability);
  // Tells for some seconds what it does.
  void Introduce();
  int GetCost() const { return _entityAbility ? _entityAbility->Cost() : 0; }
  AvailabilityStatus GetAvailabilityStatus() const;

  void OnStart() override;
  void OnFrame() override;

 private:
  void OnClick();
  std::vector<std::string> GetAvailableAbilityIds() const;

  engine::Ref<GameButton> _button;
  engine::Ref<engine::Image> _cooldownImage;
  std::vector<engine::Ref<engine::SceneObject>> _unavailableOverlays;  // while there is too little energy
  engine::Color _availableTextColor = engine::kWhite;
  engine::Color _unavailableByCooldownTextColor = engine::kWhite, _unavailableByEnergyTextColor = engine::kWhite;
  engine::Ref<UIUberParameters> _imageParameters;
  engine::Ref<engine::FeedbackPlayer> _unavailableFeedback, _availableReadyFeedback, _introducedFeedback;
  engine::Ref<engine::Label> _nameText, _purposeText;
  std::vector<engine::Ref<engine::SceneObject>> _stars;

  CachedService<UpgradeService> _upgradeService;
  CachedService<EventDispatcherService> _eventDispatcherService;
  CachedService<LoadoutService> _loadoutService;
  EntityEnergy::Cached _entityEnergy;
  engine::Ref<EntityAbility> _entityAbility;
  bool _wasAvailable = false;
};

// A button for each of the train's abilities.
class CastAbilityButtonsHolder : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  // Makes all of them anew.
  void Show();

  void OnEnable() override;
  void OnDisable() override { _subscriptions.Clear(); }

 private:
  void OnAbilityCreated(const EntityAbilityCreated& event);
  void OnAbilityUpdated(const EntityAbilityUpdated& event);
  void OnAbilityDestroyed(const EntityAbilityDestroyed& event);
  void Show(EntityAbility& ability);

  engine::Ref<CastAbilityButton> _abilityButtonView;
  CachedService<EntityService> _entityService;
  CachedService<GameContextService> _gameContextService;
  DefaultEventSubscriptions _subscriptions;
  // By the ability's id; none for those that have gone with their train.
  std::map<std::string, engine::Ref<CastAbilityButton>, std::less<>> _abilityButtons;
};

}  // namespace vantor
