/*
 * Draws an offer from a box and builds a card for each thing in it. Init picks the ids, and
 * ShowAsync then loads the cards one by one, wires them and lets them appear. Loading takes time,
 * so both raise _showings, by which an older ShowAsync knows that it is out of date. When a card
 * is taken the others step back, and OnUpgraded tells the owner to go on.
 */
#include "screens/upgrade/UpgradeButtons.h"

#include "assets/address/AddressableAssetsUtility.h"
#include "configuration/game/CombatConfigDTO.h"
#include "core/log/ZelLog.h"
#include "core/objects/TransformHelper.h"
#include "core/services/GetService.h"
#include "engine/types/Describe.h"
#include "framework/events/EventDispatcherService.h"
#include "loadout/upgrades/UpgradeService.h"
#include "screens/upgrade/UpgradeButton.h"
#include "ui/buttons/ExclusiveButtonGroup.h"

namespace vantor {

void UpgradeButtons::Describe(engine::TypeBuilder& type) {
  type.Class<UpgradeButtons>()
      .Base<Component>()
      .Field("_holder", &UpgradeButtons::_holder)
      .Option("Required")
      .Field("_appearanceDelay", &UpgradeButtons::_appearanceDelay)
      .Field("exclusiveButtonGroup", &UpgradeButtons::_exclusiveButtonGroup)
      .Option("Required");
}

// False means that there was no group or that it gave nothing. After true PickerGroup can be used,
// since ids come only from a group that isn't null.
bool UpgradeButtons::Init(const UpgradeBoxesDTO& box, bool isReroll) {
  ++_showings;
  // The counter outlives the picker, so a reroll hands the new picker the same counter as before,
  // while a new box starts with an empty one.
  if (!isReroll) _shownCounter->Clear();
  _picker = _upgradeService->GetUpgradePickerFromUpgradeIds(_shownCounter, box.availableUpgrades);
  _pickerGroup = _picker->GetRandomGroup();
  _upgrades = _pickerGroup != nullptr ? _pickerGroup->GetRandomEntities(_pickerGroup->Config().maxOptions)
                                      : std::vector<std::string>();
  _isRerollAvailable = _picker->IsRerollAvailable();
  return !_upgrades.empty();
}

engine::Task<> UpgradeButtons::ShowAsync() {
  // If this showing is 2 and a new Init makes the count 3, the card that comes next no longer
  // matches. It is destroyed, and the loop ends without touching the new offer.
  const int showing = ++_showings;
  DestroyAllChildren(*_holder);
  _exclusiveButtonGroup->Reset();
  const std::vector<std::string> upgrades = _upgrades;  // another offer may come before all of this one is there
  std::vector<engine::Ref<UpgradeButton>> buttons;
  for (const std::string& id : upgrades) {
    const auto button = co_await MakeButton(id);
    if (showing != _showings) {  // the player was faster than the card
      if (button) Destroy(engine::Ref<engine::SceneObject>(&button->Owner()));
      co_return;
    }
    // One thing without a card doesn't spoil the offer; the others are still shown.
    if (!button) continue;
    button->Init(engine::Ref<UpgradeButtons>(this), id);
    _exclusiveButtonGroup->AddButton(button->ButtonView());
    button->OnUpgraded.Add([self = engine::Ref<UpgradeButtons>(this), button] {
      if (self) self->Taken(button);
    });
    buttons.push_back(button);
  }
  if (buttons.empty()) co_return OnUpgraded.Raise();  // nobody can be asked to choose from nothing
  // At once: who takes a card before all have come ends this here.
  GetService<EventDispatcherService>()->Raise(AnalyticsShowUpgradesEvent{upgrades});
  // The appearances already run side by side; the loop only waits until the last one is over.
  for (const engine::TaskBase& appearance : Appear(buttons)) co_await engine::Settled(appearance);
}

std::vector<engine::TaskBase> UpgradeButtons::Appear(const std::vector<engine::Ref<UpgradeButton>>& buttons) const {
  std::vector<engine::Ref<engine::Label>> names;
  std::vector<engine::TaskBase> appearances;
  for (const auto& button : buttons) {
    if (!button) continue;
    // The delay grows with the cards started so far and not with the place in the list, so a
    // skipped card leaves no gap. With a delay of 0.1 three cards get 0, 0.1 and 0.2.
    appearances.push_back(
        button->StartRoutine(&UpgradeButton::ShowAsync, _appearanceDelay * static_cast<float>(appearances.size())));
    names.push_back(button->NameLabel());
  }
  UpgradeButton::SyncNameSizes(std::move(names)).Forget();
  return appearances;
}

void UpgradeButtons::Taken(const engine::Ref<UpgradeButton>& button) {
  // Asks the scene for the cards instead of keeping a list of them, so it reaches just those under
  // the holder at this moment.
  for (const auto& card : _holder->Owner().GetAllInChildren<UpgradeButton>()) {
    if (card != button) card->StepBack();
  }
  OnUpgraded.Raise();
}

// The id is taken by value, because the coroutine may still run when the caller's string is gone.
// The answer is empty if the id has no configuration.
engine::Task<engine::Ref<UpgradeButton>> UpgradeButtons::MakeButton(std::string loadoutId) {
  const auto loadout = GetService<LoadoutService>();
  const LoadoutsConfigDTO* config = loadout->TryGetLoadoutConfigForEntity(loadoutId);
  if (config == nullptr) {
    ZEL_LOG(WARNING, "Loadout config not found for upgrade: " + loadoutId);
    co_return engine::Ref<UpgradeButton>();
  }
  co_return co_await AddressableAssetsUtility::InstantiatePrefabAsync<UpgradeButton>(config->upgradeButtonId, _holder,
                                                                                     false);
}

}  // namespace vantor
