/*
 * Fills and runs one card of the upgrade choice. Init gives it a loadout id, lets the plugin look
 * up the matching configuration and fills texts, icon, marks and stars from that and the player's
 * level. ShowAsync makes the card visible, StepBack dims it, and a click adds one level, updates
 * the loadout and raises OnUpgraded. Init has to come before a click, which needs the id, the
 * plugin and the owning UpgradeButtons.
 */
#include "screens/upgrade/UpgradeButton.h"

#include <algorithm>

#include "configuration/game/GameConfigDTO.h"
#include "configuration/game/GameConfigService.h"
#include "core/log/ZelLog.h"
#include "core/objects/UIHelper.h"
#include "core/services/GetService.h"
#include "engine/base/Waits.h"
#include "engine/interface/CanvasGroup.h"
#include "engine/interface/Label.h"
#include "engine/motion/FeedbackPlayer.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"
#include "framework/events/EventDispatcherService.h"
#include "screens/upgrade/UpgradeButtonParts.h"
#include "screens/upgrade/UpgradeButtonPlugins.h"
#include "screens/upgrade/UpgradeButtons.h"
#include "ui/components/ButtonView.h"
#include "ui/images/AddressableImage.h"
#include "ui/styles/Stylizer.h"

namespace vantor {

void UpgradeButton::Describe(engine::TypeBuilder& type) {
  type.Class<UpgradeButton>()
      .Base<Component>()
      .Field("_plugin", &UpgradeButton::_plugin)
      .Field("_canvasGroup", &UpgradeButton::_canvasGroup)
      .Option("Required")
      .Field("_stylizer", &UpgradeButton::_stylizer)
      .Option("Required")
      .Field("_buttonView", &UpgradeButton::_buttonView)
      .Option("Required")
      .Field("_name", &UpgradeButton::_name)
      .Option("Required")
      .Field("_description", &UpgradeButton::_description)
      .Option("Required")
      .Field("_icon", &UpgradeButton::_icon)
      .Option("Required")
      .Field("_newMark", &UpgradeButton::_newMark)
      .Option("Required")
      .Field("_levelUpMark", &UpgradeButton::_levelUpMark)
      .Option("Required")
      .Field("_starsHolder", &UpgradeButton::_starsHolder)
      .Option("Required")
      .Field("_stars", &UpgradeButton::_stars)
      .Field("_onAppearFeedback", &UpgradeButton::_onAppearFeedback);
}

// Keeps the card invisible until ShowAsync has waited out its delay.
void UpgradeButton::OnEnable() { _canvasGroup->SetAlpha(0); }

void UpgradeButton::Init(engine::Ref<UpgradeButtons> upgradeButtons, std::string loadoutId) {
  _upgradeButtons = std::move(upgradeButtons);
  _loadoutId = std::move(loadoutId);
  _buttonView->SetEnabled(true);
  _click = _buttonView->OnClick.Subscribe(this, &UpgradeButton::OnClick);
  if (!_plugin) {
    return ZelLog::Error("Plugin is not set for UpgradeButtonView. Please assign a plugin in the inspector.");
  }
  const CombatConfigDTO& combat = _gameConfigService->GameConfig().combat;
  const EntityLevel level = _upgradeService->GetEntityLevel(_loadoutId);
  _plugin->Init(combat, _loadoutId, level);
  const ILoadoutConfig& config = _plugin->Config();

  _icon->SetSprite(_plugin->IconId());
  _newMark->SetActive(!level.Exists());
  _levelUpMark->SetActive(level.Exists());
  _name->SetText(config.name);
  _stylizer->ApplyStyle(config.styleId);
  // One level needs no stars. With a maximum of 3 and four stars in the template, stars 0 to 2 are
  // shown and filled from the current level, and star 3 is switched off.
  _starsHolder->SetActive(level.max > 1);
  for (size_t i = 0; i < _stars.size(); ++i) {
    const auto star = static_cast<int>(i);
    _stars[i]->Owner().SetActive(star < level.max);
    if (star < level.max) _stars[i]->Init(level.current, star);
  }
  // A card the player owns at level 1 describes what level 2 brings; a new one, or one without a
  // further upgrade, falls back on the general description.
  const auto* step = level.Exists() ? combat.GetUpgradeByEntityLevel(_loadoutId, level.current + 1) : nullptr;
  _description->SetText(step != nullptr ? step->description : config.description);
}

engine::Task<> UpgradeButton::ShowAsync(float delay) {
  _canvasGroup->SetAlpha(0);
  co_await engine::RealSeconds(delay);
  _canvasGroup->SetAlpha(1);
  if (_onAppearFeedback) co_await engine::Settled(_onAppearFeedback->PlayAsync({}));
}

void UpgradeButton::StepBack() {
  // Stops first, so that a routine still waiting to show the card can't set it back to full alpha.
  StopAllRoutines();
  _canvasGroup->SetAlpha(0.35f);
}

void UpgradeButton::OnClick() {
  // Off before anything else, so a second press can't take the card twice; Init turns it on again.
  _buttonView->SetEnabled(false);
  // Whatever goes wrong with it, the player must not be stuck before a card that he has taken.
  std::exception_ptr error;
  try {
    TakeUpgrade();
  } catch (...) {
    error = std::current_exception();
  }
  OnUpgraded.Raise();
  // Thrown on only after OnUpgraded, so the listeners have done their part and the error still
  // isn't lost.
  if (error) std::rethrow_exception(error);
}

void UpgradeButton::TakeUpgrade() {
  GetService<EventDispatcherService>()->Raise(AnalyticsChoseUpgradeEvent{{_loadoutId}});
  _upgradeService->AddEntityLevel(_loadoutId, 1, EUpgradeType::RoguelikeIngame, _upgradeButtons->Upgrades());
  GetService<LoadoutService>()->UpdateLoadout(_plugin->LoadoutMask());
}

// Evens out the sizes anew each frame while at least one label is alive, and ends by itself when
// all are destroyed or the list is empty.
engine::Task<> UpgradeButton::SyncNameSizes(std::vector<engine::Ref<engine::Label>> names) {
  while (std::ranges::any_of(names, [](const auto& name) { return static_cast<bool>(name); })) {
    SyncTextSizes(names);
    co_await engine::NextFrame();
  }
}

}  // namespace vantor
