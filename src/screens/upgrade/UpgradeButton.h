#pragma once

#include <span>

#include "core/services/ServicesManager.h"
#include "engine/scene/Component.h"

namespace engine {
class CanvasGroup;
class FeedbackPlayer;
class Label;
}  // namespace engine

namespace vantor {

class AddressableImage;
class AUpgradeButtonPlugin;
class ButtonView;
class GameConfigService;
class Stylizer;
class UpgradeButtons;
class UpgradeService;
class UpgradeStar;

// For analytics.
struct AnalyticsChoseUpgradeEvent {
  std::vector<std::string> upgrades;
};

// The card of one thing that a level-up offers. A touch takes it, once.
class UpgradeButton : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  // Gives the names on all cards one size for as long as there are any.
  static engine::Task<> SyncNameSizes(std::vector<engine::Ref<engine::Label>> names);

  engine::Event<void()> OnUpgraded;
  const engine::Ref<vantor::ButtonView>& ButtonView() const noexcept { return _buttonView; }
  const engine::Ref<engine::Label>& NameLabel() const noexcept { return _name; }

  void Init(engine::Ref<UpgradeButtons> upgradeButtons, std::string loadoutId);
  engine::Task<> ShowAsync(float delay);
  // The player has taken another one.
  void StepBack();

  void OnEnable() override;

 private:
  void OnClick();
  void TakeUpgrade();

  engine::Ref<AUpgradeButtonPlugin> _plugin;
  engine::Ref<engine::CanvasGroup> _canvasGroup;
  engine::Ref<Stylizer> _stylizer;
  engine::Ref<vantor::ButtonView> _buttonView;
  engine::Ref<engine::Label> _name, _description;
  engine::Ref<AddressableImage> _icon;
  engine::Ref<engine::SceneObject> _newMark, _levelUpMark, _starsHolder;
  std::vector<engine::Ref<UpgradeStar>> _stars;
  engine::Ref<engine::FeedbackPlayer> _onAppearFeedback;
  CachedService<GameConfigService> _gameConfigService;
  CachedService<UpgradeService> _upgradeService;
  engine::Ref<UpgradeButtons> _upgradeButtons;
  std::string _loadoutId;
  engine::Subscription _click;
};

}  // namespace vantor
