/*
 * Declares the view of the player's loadout and the plugin that dresses its single entries, both
 * of which read their levels and contents anew at each update.
 */
#pragma once

#include "engine/base/Math.h"
#include "framework/events/EventSubscriptions.h"
#include "screens/rewards/RewardResourceView.h"

namespace engine {
class Graphic;
}

namespace vantor {

class GameConfigService;
class RewardView;
class Style;
class Stylizer;
class UpgradeService;
struct LoadoutUpgradesChangedEvent;

// The player's wagons, abilities and perks.
class CurrentLoadoutView : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnEnable() override;
  void OnDisable() override { _subscriptions.Clear(); }

 private:
  // The event's content isn't used; the whole reward is built again.
  void OnUpgradesChanged(const LoadoutUpgradesChangedEvent&) { UpdateVisual(); }
  void UpdateVisual();

  engine::Ref<RewardView> _playersCurrentContent;
  DefaultEventSubscriptions _subscriptions;
};

// Shows the level of such a thing as stars, and its own style.
class CurrentLoadoutResourceViewPlugin : public ARewardResourceViewPlugin {
 public:
  static void Describe(engine::TypeBuilder& type);
  void Init(const engine::Ref<RewardResourceView>& view) override;
  void VisualUpdated() override;

 private:
  void SetDefaultVisuals();
  void SetStars(int activeStarsCount);

  engine::Ref<Stylizer> _stylizer;
  // For entries without a loadout config. It is required, since SetDefaultVisuals applies it
  // unchecked.
  engine::Ptr<Style> _defaultStyle;
  // Coloured from the first on, so their order counts.
  std::vector<engine::Ref<engine::Graphic>> _stars;
  // Both start out white, so active and inactive stars look alike until the colours are set.
  engine::Color _activeStarColor = engine::kWhite, _inactiveStarColor = engine::kWhite;
  CachedService<UpgradeService> _upgradeService;
  CachedService<GameConfigService> _gameConfigService;
};

}  // namespace vantor
