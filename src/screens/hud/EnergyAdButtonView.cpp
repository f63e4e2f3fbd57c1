/*
 * Gives the player energy in return for watching an ad. OnFrame searches for the energy entity
 * until it has one, then listens to its amount, and each change works out anew whether the button
 * can be pressed. SetVisibility reads the same amount to decide whether the container shows. An ad
 * holds the simulation by a pause token from its start to its end; after that the button's object
 * is switched off and, on success, the energy is paid out.
 */
#include "screens/hud/EnergyAdButtonView.h"

#include <algorithm>

#include "configuration/game/GameConfigDTO.h"
#include "configuration/game/GameConfigService.h"
#include "engine/base/App.h"
#include "engine/base/Format.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"
#include "entities/model/EntityService.h"
#include "ui/buttons/AnalyticsScreenEvents.h"
#include "ui/buttons/GameButton.h"

namespace vantor {

using P = EntityParameters;

void EnergyAdButtonView::Describe(engine::TypeBuilder& type) {
  type.Class<EnergyAdButtonView>()
      .Base<RewardedGameButton>()
      .Field("_energyTextTemplate", &EnergyAdButtonView::_energyTextTemplate)
      .Field("container", &EnergyAdButtonView::container)
      .Option("Required");
}

const CommonConfigDTO& EnergyAdButtonView::Common() const { return _gameConfigService->GameConfig().combat.common; }

// The check for a full store and the payout both work on the base value, while SetVisibility reads
// the amount in the default mode.
float EnergyAdButtonView::Amount() const {
  return _energyController->GetParameterValue(P::AMOUNT, EEntityParameterMode::Base);
}
float EnergyAdButtonView::MaxAmount() const { return _energyController->GetParameterValue(P::MAX_AMOUNT); }

void EnergyAdButtonView::OnWake() {
  RewardedGameButton::OnWake();
  _showFrom = engine::Time().time + Common().addEnergyRewardedButtonDelay;
}

void EnergyAdButtonView::OnEnable() {
  RewardedGameButton::OnEnable();
  Button()->SetText(engine::Format(_energyTextTemplate, Common().energyPerAd));
}

// The run's energy may come after its screen.
void EnergyAdButtonView::OnFrame() {
  // While a controller is held the search ends here; otherwise the listener would be added again
  // on every frame.
  if (_energyController) return;
  const EntityControllers found = _entityService->GetControllers(EEntityGroup::ENERGY);
  if (found.IsEmpty()) return;
  _energyController = VersionedEntityController(*found.begin());
  _energyController->Model().Parameters().Subscribe(P::AMOUNT, {this, &EnergyAdButtonView::OnEnergyAmountChanged});
  // The listener hears only of later changes, so the state for the amount that is already there is
  // worked out once here.
  SetRewardedButtonInteractability();
}

void EnergyAdButtonView::Unsubscribe() {
  if (!_energyController) return;
  _energyController->Model().Parameters().Unsubscribe(P::AMOUNT, {this, &EnergyAdButtonView::OnEnergyAmountChanged});
}

void EnergyAdButtonView::OnDestroy() {
  if (_pauseToken) _pauseToken->Dispose();
  Unsubscribe();
  RewardedGameButton::OnDestroy();
}

bool EnergyAdButtonView::GetRewardedButtonInteractability() const {
  // The controller is tested first because IsFull reads through it.
  return _energyController && !IsFull() && RewardedGameButton::GetRewardedButtonInteractability();
}

// It comes below one amount and goes above another, so that it doesn't flicker in between.
void EnergyAdButtonView::SetVisibility(bool isVisible) {
  if (!_energyController) return;
  const float amount = _energyController->GetParameterValue(P::AMOUNT);
  // Between the two limits neither line applies and the flag keeps its last value. With a show
  // amount of 20 and a hide amount of 50, a drop to 15 sets it, 40 leaves it set, and 51 clears
  // it.
  if (amount < static_cast<float>(Common().addEnergyRewardedShowAmount)) minEnergyReached = true;
  if (amount > static_cast<float>(Common().addEnergyRewardedHideAmount)) minEnergyReached = false;
  const bool isShown = isVisible && minEnergyReached && engine::Time().time >= _showFrom;
  container->SetActive(isShown);
  RewardedGameButton::SetVisibility(isShown);
}

void EnergyAdButtonView::OnRewardedAdStarted() {
  _pauseToken = _simulationService->Pause();
  _eventDispatcherService->Raise(RewardedButtonPressedAnalyticsEvent{"energy", "Energy"});
}

void EnergyAdButtonView::OnRewardedAdEnded(AD_STATUS status) {
  if (IsDying()) return;  // the run ended during the ad
  // The member is emptied before the token is disposed of, so OnDestroy finds none and doesn't
  // dispose of it again.
  if (_pauseToken) std::exchange(_pauseToken, {})->Dispose();
  // The payout below changes the very amount that is listened to, so the listener goes first.
  Unsubscribe();
  // This comes before the status is looked at: a failed ad takes the button away too.
  Owner().SetActive(false);
  if (status != AD_STATUS::SUCCEEDED || !_energyController) return;
  const float amount = Amount() + static_cast<float>(Common().energyPerAd);
  // With 45 of 50 and 10 for an ad, the sum of 55 is stored as 50. The inner max keeps the upper
  // bound from going below the lower one, which std::clamp doesn't allow.
  _energyController->SetParameter(P::AMOUNT, std::clamp(amount, 0.0f, std::max(MaxAmount(), 0.0f)));
}

}  // namespace vantor
