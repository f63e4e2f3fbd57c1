/*
 * Runs the row of buttons with which the player casts abilities. The holder keeps one button per
 * ability id and follows the events for abilities that are created, updated and destroyed; its
 * private Show finds or makes the button and hands it the ability. In each frame a button compares
 * cost with energy, reads the cooldown, colours itself to match and moves the cooldown on. A click
 * tries to cast that same ability and reports a success for analytics.
 */
#include "screens/hud/CastAbilityButton.h"

#include "core/objects/StringHelper.h"
#include "engine/interface/Image.h"
#include "engine/interface/Label.h"
#include "engine/motion/FeedbackPlayer.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"
#include "entities/model/EntityService.h"
#include "loadout/upgrades/UpgradeService.h"
#include "screens/tutorials/TutorialTag.h"
#include "ui/buttons/GameButton.h"
#include "ui/context/GameContextService.h"
#include "ui/styles/UIUberParameters.h"

namespace vantor {
void CastAbilityButton::Describe(engine::TypeBuilder& type) {
  type.Class<CastAbilityButton>("Game.Gameplay.UI.CastAbilityButton")
      .Base<Component>()
      .Field("_button", &CastAbilityButton::_button)
      .Option("Required")
      .Field("_cooldownImage", &CastAbilityButton::_cooldownImage)
      .Option("Required")
      .Field("_unavailableOverlays", &CastAbilityButton::_unavailableOverlays)
      .Field("_availableTextColor", &CastAbilityButton::_availableTextColor)
      .Field("_unavailableByCooldownTextColor", &CastAbilityButton::_unavailableByCooldownTextColor)
      .Field("_unavailableByEnergyTextColor", &CastAbilityButton::_unavailableByEnergyTextColor)
      .Field("_imageParameters", &CastAbilityButton::_imageParameters)
      .Option("Required")
      .Field("_unavailableFeedback", &CastAbilityButton::_unavailableFeedback)
      .Option("Required")
      .Field("_availableReadyFeedback", &CastAbilityButton::_availableReadyFeedback)
      .Option("Required")
      .Field("_introducedFeedback", &CastAbilityButton::_introducedFeedback)
      .Option("Required")
      .Field("_nameText", &CastAbilityButton::_nameText)
      .Option("Required")
      .Field("_purposeText", &CastAbilityButton::_purposeText)
      .Option("Required")
      .Field("_stars", &CastAbilityButton::_stars);
}

void CastAbilityButton::SetAbility(EntityAbility& ability) {
  _entityAbility = engine::Ref(&ability);
  const AbilityConfigDTO& config = ability.Config();
  // What brings nothing into the world can't be used.
  Owner().SetActive(!config.spawnerTag.empty());
  if (config.spawnerTag.empty()) return;
  const int level = _upgradeService->GetEntityLevel(config.id).current;
  _button->SetIcon(config.iconId);
  // Written here and not per frame, so a changed cost shows only after another SetAbility, as
  // OnAbilityUpdated brings about.
  _button->SetText(TextMeshProIcon("energy") + std::to_string(ability.Cost()));
  for (size_t i = 0; i < _stars.size(); ++i) _stars[i]->SetActive(static_cast<int>(i) < level);
}

void CastAbilityButton::Introduce() {
  _nameText->SetText(_entityAbility->Config().name);
  _purposeText->SetText(_entityAbility->Config().description);
  _introducedFeedback->Play();
}

// The ability and the energy must both be there. OnFrame checks them first, and another caller has
// to do the same.
CastAbilityButton::AvailabilityStatus CastAbilityButton::GetAvailabilityStatus() const {
  return {_entityEnergy.Get()->HasEnoughEnergy(static_cast<float>(_entityAbility->Cost())),
          _entityAbility->CooldownLeft()};
}

void CastAbilityButton::OnStart() { _button->OnClick.Add(this, &CastAbilityButton::OnClick); }

void CastAbilityButton::OnFrame() {
  if (!_entityAbility || !_entityEnergy.Get()) return;
  const AvailabilityStatus status = GetAvailabilityStatus();
  for (const auto& overlay : _unavailableOverlays) overlay->SetActive(!status.canAfford);
  // Too little energy outweighs the cooldown: if both hold the button back, the colour for energy
  // is used.
  _button->TextReference()->SetColor(status.IsAvailable() ? _availableTextColor
                                     : status.canAfford   ? _unavailableByCooldownTextColor
                                                          : _unavailableByEnergyTextColor);
  _imageParameters->SetGrayscale(status.IsAvailable() ? 0 : 1);
  // Plays on the step from unavailable to available. The exchange gives the old value, while
  // _wasAvailable already holds the new one: false then true plays, true then true doesn't. As the
  // field starts out false, a button that is ready in its first frame plays too.
  if (!std::exchange(_wasAvailable, status.IsAvailable()) && _wasAvailable) _availableReadyFeedback->Play();

  _cooldownImage->SetEnabled(status.IsOnCooldown());
  if (!status.IsOnCooldown()) return;
  // The share that is left: 3 seconds of a maximum of 12 fill a quarter of the image.
  _cooldownImage->SetFillAmount(status.cooldownTimeRemaining /
                                _entityAbility->Controller().GetParameterValue(EntityParameters::MAX_COOLDOWN));
  // Last, so that this frame shows the time that was read above. The cooldown depends on this call
  // and stands still while the button gets no frames.
  _entityAbility->CoolDown();
}

void CastAbilityButton::OnClick() {
  const engine::Ref<EntityEnergy>& energy = _entityEnergy.Get();
  if (!_entityAbility || !energy) return;
  // TryCast decides with the present energy, not with the colours of the last frame. A refusal
  // plays its feedback and raises no event.
  if (!_entityAbility->TryCast(*energy)) return _unavailableFeedback->Play();
  // The energy is read after the cast, not before it.
  _eventDispatcherService->Raise(AnalyticsAbilityUsedEvent{static_cast<float>(_entityAbility->Cost()), energy->Amount(),
                                                           _entityAbility->Id(), GetAvailableAbilityIds()});
}

std::vector<std::string> CastAbilityButton::GetAvailableAbilityIds() const {
  std::vector<std::string> ids;
  // Neither energy nor cooldown is checked here, so an ability is listed even while its button is
  // grey.
  for (const AbilityConfigDTO* ability : _loadoutService->GetAbilities(false)) ids.push_back(ability->id);
  return ids;
}

// --- the row ---

void CastAbilityButtonsHolder::Describe(engine::TypeBuilder& type) {
  type.Class<CastAbilityButtonsHolder>("Game.Gameplay.UI.CastAbilityButtonsHolder")
      .Base<Component>()
      .Field("_abilityButtonView", &CastAbilityButtonsHolder::_abilityButtonView)
      .Option("Required");
}

void CastAbilityButtonsHolder::OnEnable() {
  // Which event is meant follows from each handler's parameter. OnDisable clears these
  // subscriptions, so enabling again doesn't double them.
  _subscriptions.Subscribe(this, &CastAbilityButtonsHolder::OnAbilityCreated);
  _subscriptions.Subscribe(this, &CastAbilityButtonsHolder::OnAbilityUpdated);
  _subscriptions.Subscribe(this, &CastAbilityButtonsHolder::OnAbilityDestroyed);
}

void CastAbilityButtonsHolder::Show() {
  for (const auto& [id, button] : std::exchange(_abilityButtons, {})) {
    // An entry can be empty after OnAbilityDestroyed. The old buttons go at once because the new
    // ones take their tags from their place among the siblings, where old ones would still count.
    if (button) engine::DestroyNow(engine::Ref(&button->Owner()));
  }
  for (EntityController& entity : _entityService->GetControllers(EEntityGroup::ABILITY)) {
    if (const auto ability = entity.GetEntityComponent<EntityAbility>()) Show(*ability);
  }
}

void CastAbilityButtonsHolder::Show(EntityAbility& ability) {
  // A new id gets an empty entry here, so one test covers both an unknown ability and one whose
  // button has been destroyed. A button that still exists is used again.
  engine::Ref<CastAbilityButton>& button = _abilityButtons[ability.Id()];
  if (!button) button = engine::SceneObject::Instantiate(*_abilityButtonView, &Transform());
  button->SetAbility(ability);
  if (const auto tag = button->Get<TutorialTag>()) {
    // The tag follows the place in the row, not the ability: a sibling index of 2 gives
    // ability_button_2.
    tag->SetTag("ability_button_" + std::to_string(button->Transform().SiblingIndex()));
  }
}

// The train has come with the first ones, and a spare train brings those again that players know.
void CastAbilityButtonsHolder::OnAbilityCreated(const EntityAbilityCreated& event) {
  // Has to be asked before Show, which adds the id to the map; afterwards no ability would count
  // as new.
  const bool isNew =
      _gameContextService->GetContext() == EGameContext::GAMEPLAY && !_abilityButtons.contains(event.ability.Id());
  Show(event.ability);
  if (isNew) _abilityButtons[event.ability.Id()]->Introduce();
}

void CastAbilityButtonsHolder::OnAbilityUpdated(const EntityAbilityUpdated& event) {
  const auto button = _abilityButtons.find(event.ability.Id());
  // Without this check Show would make a button for an ability that has none.
  if (button != _abilityButtons.end() && button->second) Show(event.ability);
}

void CastAbilityButtonsHolder::OnAbilityDestroyed(const EntityAbilityDestroyed& event) {
  const auto button = _abilityButtons.find(event.ability.Id());
  if (button == _abilityButtons.end() || !button->second) return;
  // The id stays in the map with an empty reference, so OnAbilityCreated still knows it when the
  // ability returns. The reference is emptied along with the destruction, so Show makes a fresh
  // button instead of using the one that is going.
  engine::Destroy(engine::Ref(&std::exchange(button->second, {})->Owner()));
}

}  // namespace vantor
