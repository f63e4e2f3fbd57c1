/*
 * Adds the components, popups and configuration types of the HUD to the engine's type registry in
 * a single call.
 */
#include "engine/types/Type.h"
#include "screens/hud/ActivePerksHolderView.h"
#include "screens/hud/CastAbilityButton.h"
#include "screens/hud/CurrentLoadoutView.h"
#include "screens/hud/EnergyAdButtonView.h"
#include "screens/hud/EnergyCounterView.h"
#include "screens/hud/GameplayDisabler.h"
#include "screens/hud/GameplayHud.h"
#include "screens/hud/GameplayProgressBarRadar.h"
#include "screens/hud/GameplayRewardCurrencyModifier.h"
#include "screens/hud/KillCounter.h"
#include "screens/hud/LocomotivePicture.h"
#include "screens/hud/PausePopupView.h"
#include "screens/hud/RunMoments.h"
#include "screens/hud/ScreenOverlays.h"
#include "screens/hud/TrainHealthView.h"

namespace vantor {

// Nothing is registered until this is called, and the types go to whichever registry is current at
// that moment.
void RegisterScreensHudTypes() {
  // The types are template arguments, so a new one needs its header above as well as its name in
  // this list.
  engine::TypeRegistry::Current()
      .Add<GameplayHud, CastAbilityButton, CastAbilityButtonsHolder, EnergyCounterView, EnergyAdButtonView,
           ActivePerksHolderView, PerkView, GameplayProgressBarConfigSO, GameplayProgressBarRadar,
           GameplayProgressBarTrain, DamageOverlay, LowHealthOverlay, KillCounter, KillCounterView, TrainHealthView,
           PausePopupView, PauseButtonView, GameplayDisabler, CurrentLoadoutView, CurrentLoadoutResourceViewPlugin,
           GameplayRewardCurrencyModifier, RunMoments, LocomotivePicture>();
}

}  // namespace vantor
