/*
 * Leads the player through a queue of upgrade boxes while the simulation is paused. Activate fills
 * the queue and shows the first box that has an offer; a taken card drops the front box, and GoOn
 * shows the next or closes the popup. A reroll draws again from the front box, for free, for an ad
 * or by a debug operation. The steps run as routines, and a choice or a reroll stops those still
 * running before it starts its own, so what must outlast them is kept in fields.
 */
#include "screens/upgrade/UpgradePopup.h"

#include "configuration/game/GameConfigDTO.h"
#include "configuration/game/GameConfigService.h"
#include "core/services/GetService.h"
#include "engine/base/Format.h"
#include "engine/base/Waits.h"
#include "engine/interface/CanvasGroup.h"
#include "engine/interface/Label.h"
#include "engine/motion/FeedbackPlayer.h"
#include "engine/types/Describe.h"
#include "entities/simulation/SimulationService.h"
#include "loadout/upgrades/UpgradeService.h"
#include "screens/upgrade/UpgradeButtonParts.h"
#include "screens/upgrade/UpgradeButtons.h"
#include "ui/buttons/ARewardedButtonAny.h"
#include "ui/buttons/AnalyticsScreenEvents.h"
#include "ui/buttons/GameButton.h"
#include "ui/images/AddressableImage.h"
#include "world/gameplay/GameplayService.h"

namespace vantor {

// DebugReroll is bound to StartReroll and not to Reroll, so it doesn't ask the reroll controller.
void UpgradePopup::Describe(engine::TypeBuilder& type) {
  type.Class<UpgradePopup>("Game.Gameplay.UI.UpgradePopup.UpgradePopup")
      .Base<IPopup>()
      .Field("_titleText", &UpgradePopup::_titleText)
      .Field("_titleImages", &UpgradePopup::_titleImages)
      .Field("_titleTemplate", &UpgradePopup::_titleTemplate)
      .Field("_upgradeNumberCounter", &UpgradePopup::_upgradeNumberCounter)
      .Option("Required")
      .Field("_rerollButtons", &UpgradePopup::_rerollButtons)
      .Option("Required")
      .Field("_upgradeButtonHolder", &UpgradePopup::_upgradeButtonHolder)
      .Option("Required")
      .Field("_freeRerollButton", &UpgradePopup::_freeRerollButton)
      .Option("Required")
      .Field("_adRerollButton", &UpgradePopup::_adRerollButton)
      .Option("Required")
      .Field("_rerollCooldown", &UpgradePopup::_rerollCooldown)
      .Field("_choiceDuration", &UpgradePopup::_choiceDuration)
      .Field("_showHideRerollButtonsFeedback", &UpgradePopup::_showHideRerollButtonsFeedback)
      .Option("Required")
      .Field("_showNextBoxFeedback", &UpgradePopup::_showNextBoxFeedback)
      .Operation("DebugReroll", &UpgradePopup::StartReroll)
      .Operation("DebugUnlockAll", &UpgradePopup::DebugUnlockAll);
}

engine::Task<bool> UpgradePopup::Activate() {
  co_await GameAnimatedPopupView::Activate();
  Owner().SetActive(true);
  const CombatConfigDTO& combat = GetService<GameConfigService>()->GameConfig().combat;
  _upgradeBoxesQueue.clear();
  for (const std::string& id : config->boxIds) {
    // An id without a box is left out and so doesn't count in the total below.
    if (const UpgradeBoxesDTO* box = combat.GetUpgradeBoxById(id)) _upgradeBoxesQueue.push_back(box);
  }
  _totalUpgradeBoxesCount = static_cast<int>(_upgradeBoxesQueue.size());
  // Comes before the pause and the listeners, so a popup with nothing to offer has none of them to
  // undo.
  if (!TryInitFirstAvailableBox(false)) co_return false;

  _pauseToken = GetService<SimulationService>()->Pause();
  Listen(_upgradeButtonHolder->OnUpgraded, this, &UpgradePopup::OnUpgraded);
  Listen(_freeRerollButton->OnClick, this, &UpgradePopup::Reroll);
  Listen(_adRerollButton->Clicked, this, &UpgradePopup::OnAdClicked);
  Listen(_adRerollButton->AdEnded, this, &UpgradePopup::OnAdEnded);
  // Matches the button group that ShowBoxSteps switches off. From Hidden, UpdateRerollButtons sees
  // a change as soon as a reroll is possible, and plays the buttons in.
  _rerollButtonState = ERerollButtonState::Hidden;
  _isWaitingForAds = false;
  ShowBox();
  co_return true;
}

void UpgradePopup::OnDestroy() {
  EndUse();
  GameAnimatedPopupView::OnDestroy();
}

void UpgradePopup::EndUse() {
  StopAllRoutines();
  // Both Deactivate and OnDestroy come here. The exchange empties the field first, so the token is
  // disposed only once.
  if (const auto token = std::exchange(_pauseToken, {})) token->Dispose();
}

// Drops boxes from the front until one has an offer. That one stays in the queue until a card is
// taken, so that a reroll can draw from it again. With 3 boxes in total and 2 left the counter
// gets index 1, the second; dropped boxes count as passed.
bool UpgradePopup::TryInitFirstAvailableBox(bool isReroll) {
  while (!_upgradeBoxesQueue.empty()) {
    if (_upgradeButtonHolder->Init(*_upgradeBoxesQueue.front(), isReroll)) {
      const auto left = static_cast<int>(_upgradeBoxesQueue.size());
      _upgradeNumberCounter->Init(_totalUpgradeBoxesCount - left, _totalUpgradeBoxesCount);
      return true;
    }
    _upgradeBoxesQueue.pop_front();
  }
  return false;
}

void UpgradePopup::OnUpgraded() {
  // A cooldown or button animation that still ran could make the reroll buttons touchable again
  // while the player looks at his choice.
  StopAllRoutines();
  _rerollButtons->SetBlocksPointers(false);
  // At once: an ad that ends now changes the next offer, and this box gives nothing twice.
  if (!_upgradeBoxesQueue.empty()) _upgradeBoxesQueue.pop_front();
  StartRoutine(&UpgradePopup::GoOn).Forget();
}

engine::Task<> UpgradePopup::GoOn() {
  if (_choiceDuration > 0) co_await engine::RealSeconds(_choiceDuration);
  if (!TryInitFirstAvailableBox(false)) {
    Finish();
    co_return;
  }
  _rerollButtonState = ERerollButtonState::Hidden;
  ShowBox();
  if (_showNextBoxFeedback) _showNextBoxFeedback->Play();
}

// What is touched while it leaves must not spend anything.
void UpgradePopup::Finish() {
  StopListening();
  Close();
}

// --- the cards ---

void UpgradePopup::ShowBox() { StartRoutine(&UpgradePopup::ShowBoxSteps).Forget(); }

engine::Task<> UpgradePopup::ShowBoxSteps() {
  _rerollButtons->SetBlocksPointers(false);
  _rerollButtons->Owner().SetActive(false);
  co_await StartRoutine(&UpgradePopup::RerollUpgradeButtons);
  co_await StartRoutine(&UpgradePopup::UpdateRerollButtons, true);
  // The first run that gets this far starts to listen for loaded ads. For later boxes the flag is
  // already true, so no second listener is added.
  if (std::exchange(_isWaitingForAds, true)) co_return;
  Listen(IRewardedAds::Current()->OnAdLoaded, this, &UpgradePopup::OnRewardedAdLoaded);
}

engine::Task<> UpgradePopup::RerollSteps() {
  _rerollButtons->SetBlocksPointers(false);
  // If the box has no other offer, it is dropped and the next one is drawn, still as a reroll, so
  // the counts of what was shown are kept.
  if (!TryInitFirstAvailableBox(true)) {
    if (_titleText) _titleText->SetText({});
    Finish();
    co_return;
  }
  // The cards and the reroll buttons go on side by side here, while in ShowBoxSteps the buttons
  // wait for the cards.
  const engine::Task<> cards = StartRoutine(&UpgradePopup::RerollUpgradeButtons);
  co_await StartRoutine(&UpgradePopup::UpdateRerollButtons, true);
  co_await cards;
}

engine::Task<> UpgradePopup::RerollUpgradeButtons() {
  // Needs a TryInitFirstAvailableBox that returned true just before, since PickerGroup
  // dereferences a pointer that is null without a group.
  const UpgradesConfigDTO& group = _upgradeButtonHolder->PickerGroup().Config();
  if (_titleText) _titleText->SetText(engine::Format(_titleTemplate, group.name));
  for (const auto& image : _titleImages) image->SetSprite(group.iconTitleId);
  return _upgradeButtonHolder->ShowAsync();
}

// --- another offer ---

UpgradePopup::ERerollButtonState UpgradePopup::FindRerollButtonState() const {
  // The order decides: a picker without another offer hides both buttons, and a free reroll goes
  // before an ad even if one is ready.
  if (!_upgradeButtonHolder->IsRerollAvailable()) return ERerollButtonState::Hidden;
  if (GetService<GameplayService>()->UpgradeRerollController().CanFreeReroll()) return ERerollButtonState::Free;
  return _adRerollButton->IsAdReady() ? ERerollButtonState::Ad : ERerollButtonState::Hidden;
}

// Free to Free waits for the cooldown, if asked to, and makes the buttons touchable again without
// an animation. Free to Ad plays the group out, swaps the buttons and plays it in. Hidden to Free
// only plays in. Free to Hidden only plays out, and the group stays untouchable.
engine::Task<> UpgradePopup::UpdateRerollButtons(bool withCooldown) {
  _rerollButtons->SetBlocksPointers(false);
  const ERerollButtonState previous = std::exchange(_rerollButtonState, FindRerollButtonState());
  const bool hasChanged = previous != _rerollButtonState;
  if (!hasChanged && withCooldown) co_await engine::RealSeconds(_rerollCooldown);
  if (hasChanged && previous != ERerollButtonState::Hidden)
    co_await StartRoutine(&UpgradePopup::PlayRerollButtons, false);
  _freeRerollButton->Owner().SetActive(_rerollButtonState == ERerollButtonState::Free);
  _adRerollButton->Owner().SetActive(_rerollButtonState == ERerollButtonState::Ad);
  if (_rerollButtonState == ERerollButtonState::Hidden) co_return;
  _rerollButtons->Owner().SetActive(true);
  if (hasChanged) co_await StartRoutine(&UpgradePopup::PlayRerollButtons, true);
  _rerollButtons->SetBlocksPointers(true);
}

engine::Task<> UpgradePopup::PlayRerollButtons(bool isShowing) {
  using enum engine::FeedbackDirection;
  _showHideRerollButtonsFeedback->SetDirection(isShowing ? TopToBottom : BottomToTop);
  co_await engine::Settled(_showHideRerollButtonsFeedback->PlayAsync({}));
}

void UpgradePopup::Reroll() {
  // The controller has to grant the reroll first; StartReroll itself asks nothing.
  if (GetService<GameplayService>()->UpgradeRerollController().Reroll()) StartReroll();
}

void UpgradePopup::StartReroll() {
  // Steps of the offer before would otherwise go on beside the new ones and work on the same
  // buttons.
  StopAllRoutines();
  StartRoutine(&UpgradePopup::RerollSteps).Forget();
}

void UpgradePopup::OnAdClicked() {
  // Only reports the touch. The new offer waits for OnAdEnded, and comes only if the ad succeeded.
  GetService<EventDispatcherService>()->Raise(RewardedButtonPressedAnalyticsEvent{"reroll", "Reroll"});
}

void UpgradePopup::OnAdEnded(AD_STATUS status) {
  if (status == AD_STATUS::SUCCEEDED) StartReroll();
}

void UpgradePopup::OnRewardedAdLoaded() {
  if (_rerollButtonState == ERerollButtonState::Hidden) StartRoutine(&UpgradePopup::UpdateAfterAdLoaded).Forget();
}

engine::Task<> UpgradePopup::UpdateAfterAdLoaded() {
  co_await engine::RealSeconds(0.2);
  // Asked again after the wait, because another loaded ad may have brought the buttons back by
  // then.
  if (_rerollButtonState == ERerollButtonState::Hidden)
    co_await StartRoutine(&UpgradePopup::UpdateRerollButtons, false);
}

void UpgradePopup::DebugUnlockAll() {
  GetService<UpgradeService>()->UnlockAll();
  StartReroll();
}

}  // namespace vantor
