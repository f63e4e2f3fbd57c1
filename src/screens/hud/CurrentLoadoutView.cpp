/*
 * Shows what the player has in his loadout by way of the reward view. The view turns the player's
 * state into a reward when it is enabled and again whenever upgrades change. For a single
 * resource, the plugin gets from the reward key to the loadout id, then to its config and level,
 * and sets style and stars from these.
 */
#include "screens/hud/CurrentLoadoutView.h"

#include "configuration/game/GameConfigDTO.h"
#include "configuration/game/GameConfigService.h"
#include "engine/interface/Graphic.h"
#include "engine/types/Describe.h"
#include "loadout/upgrades/UpgradeService.h"
#include "progress/rewards/RewardHelper.h"
#include "screens/rewards/RewardView.h"
#include "ui/styles/Stylizer.h"

namespace vantor {

void CurrentLoadoutView::Describe(engine::TypeBuilder& type) {
  type.Class<CurrentLoadoutView>()
      .Base<Component>()
      .Field("_playersCurrentContent", &CurrentLoadoutView::_playersCurrentContent)
      .Option("Required");
}

void CurrentLoadoutView::OnEnable() {
  _subscriptions.Subscribe(this, &CurrentLoadoutView::OnUpgradesChanged);
  // Changes made while the view was disabled weren't heard, so it catches up here.
  UpdateVisual();
}

void CurrentLoadoutView::UpdateVisual() {
  // Limits the reward to these three groups; anything else the player owns is left out.
  static constexpr RewardGroup kLoadout[] = {RewardGroup::Wagon, RewardGroup::Ability, RewardGroup::Perk};
  _playersCurrentContent->SetReward(RewardHelper::PlayerStateToReward(kLoadout));
}

void CurrentLoadoutResourceViewPlugin::Describe(engine::TypeBuilder& type) {
  using T = CurrentLoadoutResourceViewPlugin;
  type.Class<T>()
      .Base<ARewardResourceViewPlugin>()
      .Field("_stylizer", &T::_stylizer)
      .Option("Required")
      .Field("_defaultStyle", &T::_defaultStyle)
      .Option("Required")
      .Field("_stars", &T::_stars)
      .Field("_activeStarColor", &T::_activeStarColor)
      .Field("_inactiveStarColor", &T::_inactiveStarColor);
}

void CurrentLoadoutResourceViewPlugin::Init(const engine::Ref<RewardResourceView>& view) {
  ARewardResourceViewPlugin::Init(view);
  // Gives the view a defined look until VisualUpdated comes with data.
  SetDefaultVisuals();
}

void CurrentLoadoutResourceViewPlugin::SetDefaultVisuals() {
  _stylizer->ApplyStyle(_defaultStyle);
  SetStars(0);
}

void CurrentLoadoutResourceViewPlugin::VisualUpdated() {
  const auto& data = View()->Data();
  // Each step can come up empty: no data, a key that names no loadout item, an id without a
  // config. All of them end in the default look, so nothing of earlier data stays on the view.
  const std::optional<std::string> id = data ? RewardHelper::TryLoadoutIdFromRewardKey(data->key) : std::nullopt;
  const ILoadoutConfig* config = id ? _gameConfigService->GameConfig().combat.GetLoadoutById(*id) : nullptr;
  if (config == nullptr) return SetDefaultVisuals();
  SetStars(_upgradeService->GetEntityLevel(*id).current);
  _stylizer->ApplyStyle(config->styleId);
}

void CurrentLoadoutResourceViewPlugin::SetStars(int activeStarsCount) {
  for (size_t i = 0; i < _stars.size(); ++i) {
    // Stars are coloured, not switched off: a count of 1 with three stars gives one active and two
    // inactive ones, and 0 makes them all inactive.
    _stars[i]->SetColor(static_cast<int>(i) < activeStarsCount ? _activeStarColor : _inactiveStarColor);
  }
}

}  // namespace vantor
