/*
 * Lists all wagons, abilities and perks of the combat config as rewards and lets their levels be
 * changed while the simulation stands still. Opening the popup takes a pause and fills three
 * reward views; closing it gives the pause back. The plugin turns the key of a reward into a
 * loadout id, shows the level which the upgrade service reports for it, and raises or clears that
 * level. Neither class keeps levels of its own: the upgrade service holds them, and after a change
 * the view is refreshed and the loadout service is told to update.
 */
#include "devtools/shortcuts/DebugLoadoutPopup.h"

#include "configuration/game/CombatConfigDTO.h"
#include "configuration/game/GameConfigDTO.h"
#include "configuration/game/GameConfigService.h"
#include "core/services/GetService.h"
#include "engine/base/Format.h"
#include "engine/interface/Label.h"
#include "engine/types/Describe.h"
#include "entities/simulation/SimulationService.h"
#include "loadout/upgrades/UpgradeService.h"
#include "progress/rewards/RewardHelper.h"
#include "screens/rewards/RewardView.h"

namespace vantor {

void DebugLoadoutPopup::Describe(engine::TypeBuilder& type) {
  type.Class<DebugLoadoutPopup>("Zelkor.UI.DebugLoadoutPopup")
      .Base<AUIView>()
      .Field("_wagonsView", &DebugLoadoutPopup::_wagonsView)
      .Option("Required")
      .Field("_abilitiesView", &DebugLoadoutPopup::_abilitiesView)
      .Option("Required")
      .Field("_perksView", &DebugLoadoutPopup::_perksView)
      .Option("Required")
      .Operation("ResetToDefault", &DebugLoadoutPopup::ResetToDefault);
}

engine::Task<bool> DebugLoadoutPopup::Activate() {
  co_await GameAnimatedPopupView::Activate();
  // The hold is kept in a member, so the pause outlasts this coroutine and ends only when
  // Deactivate drops it.
  _pauseToken.emplace(GetService<SimulationService>()->Pause());
  UpdateRewards();
  co_return true;
}

void DebugLoadoutPopup::Deactivate() {
  GameAnimatedPopupView::Deactivate();
  _pauseToken.reset();
}

void DebugLoadoutPopup::UpdateRewards() {
  // Generic in the configs, since the three lists may hold different types; an id in each element
  // is enough. An empty list gives an empty reward.
  const auto fill = [](RewardView& view, RewardGroup group, const auto& configs) {
    Reward reward;
    for (const auto& config : configs) reward.Add(RewardHelper::Create(group, config.id, 1));
    view.SetReward(reward);
  };
  const CombatConfigDTO& combat = _gameConfigService->GameConfig().combat;
  fill(*_wagonsView, RewardGroup::Wagon, combat.wagons);
  fill(*_abilitiesView, RewardGroup::Ability, combat.abilities);
  fill(*_perksView, RewardGroup::Perk, combat.perks);
}

void DebugLoadoutPopup::ResetToDefault() {
  // The levels go first: the views filled next and the loadout updated last then both work from
  // the reset state.
  _upgradeService->ResetToInitialState();
  UpdateRewards();
  _loadoutService->UpdateLoadout(ELoadoutMask::ALL);
}

// --- one of them ---

void DebugLoadoutResourceViewPlugin::Describe(engine::TypeBuilder& type) {
  type.Class<DebugLoadoutResourceViewPlugin>("Zelkor.UI.DebugLoadoutResourceViewPlugin")
      .Base<ARewardResourceViewPlugin>()
      .Field("_currentLevel", &DebugLoadoutResourceViewPlugin::_currentLevel)
      .Option("Required")
      .Field("_currentLevelPlate", &DebugLoadoutResourceViewPlugin::_currentLevelPlate)
      .Option("Required")
      .Field("_background", &DebugLoadoutResourceViewPlugin::_background)
      .Option("Required")
      .Field("_activeBackgroundColor", &DebugLoadoutResourceViewPlugin::_activeBackgroundColor)
      .Field("_inactiveBackgroundColor", &DebugLoadoutResourceViewPlugin::_inactiveBackgroundColor)
      .Operation("UpdateLevel", &DebugLoadoutResourceViewPlugin::UpdateLevel);
}

void DebugLoadoutResourceViewPlugin::Init(const engine::Ref<RewardResourceView>& view) {
  ARewardResourceViewPlugin::Init(view);
  ShowLevel({0, 0});
}

std::optional<std::string> DebugLoadoutResourceViewPlugin::LoadoutId() const {
  // A view may have no data yet, and a key need not belong to the loadout; both cases give no id.
  const auto& data = View()->Data();
  return data ? RewardHelper::TryLoadoutIdFromRewardKey(data->key) : std::nullopt;
}

void DebugLoadoutResourceViewPlugin::VisualUpdated() {
  if (const auto id = LoadoutId()) ShowLevel(_upgradeService->GetEntityLevel(*id));
}

void DebugLoadoutResourceViewPlugin::ShowLevel(const EntityLevel& level) {
  // The highest int as maximum means no limit, so only the current level is printed: 2 of 5 reads
  // "2/5", an endless 2 reads "2".
  const bool isEndless = level.max == std::numeric_limits<int>::max();
  _currentLevel->SetText(!level.Exists() ? ""
                                         : engine::Format(isEndless ? "{0}" : "{0}/{1}", level.current, level.max));
  _currentLevelPlate->SetActive(level.Exists());
  _background->SetColor(level.Exists() ? _activeBackgroundColor : _inactiveBackgroundColor);
}

void DebugLoadoutResourceViewPlugin::UpdateLevel() {
  const auto id = LoadoutId();
  if (!id) return;
  // A touch at the maximum starts the round again. With a maximum of 3, touches lead from 1 to 2
  // to 3, and the next one clears the levels.
  if (_upgradeService->GetEntityLevel(*id).IsMax()) {
    _upgradeService->ResetEntityLevels(*id);
  } else {
    _upgradeService->AddEntityLevel(*id, 1, EUpgradeType::RoguelikeIngame);
  }
  VisualUpdated();
  _loadoutService->UpdateLoadout(ELoadoutMask::ALL);
}

}  // namespace vantor
