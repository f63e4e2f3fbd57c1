/*
 * Declares a popup for trying out loadouts and the plugin that shows and changes the level of a
 * single entry. The popup deals with the whole: it fills its views, resets all upgrades and holds
 * the pause. The plugin deals with one reward view, from whose data it works out the id on each
 * use instead of storing it. They don't call each other; both go through the upgrade and loadout
 * services.
 */
#pragma once

#include "core/services/ServicesManager.h"
#include "framework/tokens/Tokens.h"
#include "screens/rewards/RewardResourceView.h"
#include "ui/popups/GameAnimatedPopupView.h"

namespace engine {
class Graphic;
}

namespace vantor {

class GameConfigService;
class LoadoutService;
class RewardView;
class UpgradeService;
struct EntityLevel;

struct DebugLoadoutPopupConfig : AAssetConfig {
  std::string PrefabAddress() const override { return "DebugLoadoutPopup"; }
  bool IsReusable() const override { return false; }
};

// Every wagon, ability and perk: a touch takes one along, or raises it. The run stands still meanwhile.
class DebugLoadoutPopup : public GameAnimatedPopupView<DebugLoadoutPopupConfig> {
 public:
  static void Describe(engine::TypeBuilder& type);
  void ResetToDefault();

 protected:
  engine::Task<bool> Activate() override;
  void Deactivate() override;

 private:
  void UpdateRewards();

  engine::Ref<RewardView> _wagonsView, _abilitiesView, _perksView;
  CachedService<GameConfigService> _gameConfigService;
  CachedService<UpgradeService> _upgradeService;
  CachedService<LoadoutService> _loadoutService;
  // Empty while the popup is closed; its lifetime is the length of the pause.
  std::optional<TokenHold> _pauseToken;
};

// The level of one of them.
class DebugLoadoutResourceViewPlugin : public ARewardResourceViewPlugin {
 public:
  static void Describe(engine::TypeBuilder& type);
  void Init(const engine::Ref<RewardResourceView>& view) override;
  void VisualUpdated() override;
  // From the last level back to none.
  void UpdateLevel();

 private:
  // None if the view shows nothing that has a loadout id; callers then do nothing.
  std::optional<std::string> LoadoutId() const;
  void ShowLevel(const EntityLevel& level);

  engine::Ref<engine::Label> _currentLevel;
  engine::Ref<engine::SceneObject> _currentLevelPlate;
  engine::Ref<engine::Graphic> _background;
  engine::Color _activeBackgroundColor, _inactiveBackgroundColor;
  CachedService<UpgradeService> _upgradeService;
  CachedService<LoadoutService> _loadoutService;
};

}  // namespace vantor
