/*
 * Runs a rewarded ad from a button: it reports an impression, follows whether an ad is ready,
 * plays the ad on a click and raises AdEnded with the status. The base class holds this whole
 * flow, while subclasses supply the click event and the way availability is shown. _adData ties
 * the steps together, since it is made with the impression, handed to the ad service and dropped
 * when the ad ends or the button is disabled.
 */
#include "ui/buttons/ARewardedButtonAny.h"

#include "core/log/ZelLog.h"
#include "engine/interface/CanvasGroup.h"
#include "engine/interface/LayoutElement.h"
#include "engine/types/Describe.h"
#include "framework/analytics/AnalyticsContext.h"
#include "ui/buttons/GameButton.h"
#include "ui/components/ButtonView.h"
#include "ui/components/TouchShield.h"

namespace vantor {

using namespace engine;

void ARewardedButtonAny::Describe(TypeBuilder& type) {
  type.Class<ARewardedButtonAny>("Game.Core.Ads.ARewardedButtonAny")
      .Base<Component>()
      .Field("_location", &ARewardedButtonAny::_location)
      .Field("_analyticSource", &ARewardedButtonAny::_analyticSource);
}

// Lasts until OnDestroy, unlike the ad subscriptions, which come and go with OnEnable and
// OnDisable.
void ARewardedButtonAny::OnWake() { _click = ButtonClick().Subscribe(this, &ARewardedButtonAny::OnButtonClick); }

void ARewardedButtonAny::OnEnable() {
  SendRewardedButtonImpression();
  IRewardedAds& ads = *IRewardedAds::Current();
  _loaded = ads.OnAdLoaded.Subscribe(this, &ARewardedButtonAny::SetRewardedButtonInteractability);
  _closed = ads.OnAdClosed.Subscribe(this, &ARewardedButtonAny::OnAdClosed);
  // The ad may have become ready or been used up while the button was disabled and not listening.
  SetRewardedButtonInteractability();
}

void ARewardedButtonAny::OnDisable() {
  ResetAdData();
  _loaded.Dispose();
  _closed.Dispose();
}

void ARewardedButtonAny::SendRewardedButtonImpression() {
  // Existing data means this impression is already reported. ShowAd calls this again because a
  // second ad without a disable in between starts with none.
  if (_adData) return;
  AnalyticsContext context;
  AppendContext(context);
  context.AddParameter("interactable", GetRewardedButtonInteractability());
  context.AddParameter("source", GetRewardedButtonAnalyticSource());
  _adData = IRewardedAds::Current()->SendRewardedButtonImpression(_location, context);
}

void ARewardedButtonAny::SetRewardedButtonInteractability() {
  const bool state = GetRewardedButtonInteractability();
  SetVisibility(state);
  // _previousState starts empty, which equals neither true nor false, so the first call always
  // raises StateChanged. The new state is stored before the event, so a listener that calls back
  // here doesn't raise it twice.
  if (std::exchange(_previousState, state) != state) StateChanged.Raise(state);
}

// By then the service has begun to load the next one.
void ARewardedButtonAny::OnAdClosed() { StartRoutine(&ARewardedButtonAny::UpdateInNextFrame).Forget(); }
Task<> ARewardedButtonAny::UpdateInNextFrame() {
  co_await NextFrame();
  SetRewardedButtonInteractability();
}

void ARewardedButtonAny::OnButtonClick() {
  // Readiness is asked anew, as it may have changed since the button was last updated.
  if (!_isShowingAd && GetRewardedButtonInteractability()) ShowAd().Forget();
}

// Ads need a moment to cover the screen, and what else is touched meanwhile would cost the reward.
Task<> ARewardedButtonAny::ShowAd() {
  _isShowingAd = true;
  // Held until the coroutine ends, so touches stay blocked while the AdEnded listeners run.
  const Subscription noTouches = ShieldFromTouches();
  // Stays FAILED if anything in the try block throws, so AdEnded is raised in that case too.
  AD_STATUS status = AD_STATUS::FAILED;
  try {
    SendRewardedButtonImpression();
    Clicked.Raise();
    OnRewardedAdStarted();
    status = co_await IRewardedAds::Current()->ShowRewarded(_adData);
  } catch (...) {
    ZelLog::Exception(std::current_exception(), this);
  }
  // Flag and data are cleared before AdEnded, so its listeners find the button done with this ad.
  _isShowingAd = false;
  ResetAdData();
  AdEnded.Raise(status);
  OnRewardedAdEnded(status);
}

// --- plain buttons ---

void RewardedButtonView::Describe(TypeBuilder& type) {
  type.Class<RewardedButtonView>("Game.Core.Ads.RewardedButtonView")
      .Base<ARewardedButtonAny>()
      .Requires<ButtonView>()
      .Field("_canvasGroup", &RewardedButtonView::_canvasGroup)
      .Field("_layoutElement", &RewardedButtonView::_layoutElement);
}

Event<void()>& RewardedButtonView::ButtonClick() { return Get<ButtonView>()->OnClick; }

void RewardedButtonView::SetVisibility(bool isVisible) {
  // Hiding works through alpha, pointers and layout, and the scene object is not deactivated, so
  // this component can still hear that an ad has loaded and show the button again.
  Get<ButtonView>()->Component::SetEnabled(isVisible);
  if (_canvasGroup) {
    _canvasGroup->SetAlpha(isVisible ? 1 : 0);
    _canvasGroup->SetBlocksPointers(isVisible);
  }
  if (_layoutElement) _layoutElement->SetIgnoresLayout(!isVisible);
}

// --- game buttons ---

void RewardedGameButton::Describe(TypeBuilder& type) {
  type.Class<RewardedGameButton>("Game.Core.Ads.RewardedGameButton").Base<ARewardedButtonAny>().Requires<GameButton>();
}

Ref<GameButton> RewardedGameButton::Button() const { return Get<GameButton>(); }

void RewardedGameButton::OnWake() {
  Button()->SetNotAvailableBehaviour(GameButtonNotAvailableBehaviour::Pressable);
  ARewardedButtonAny::OnWake();
}

Event<void()>& RewardedGameButton::ButtonClick() { return Button()->OnClick; }
// Here visibility means only availability; the button itself is not hidden.
void RewardedGameButton::SetVisibility(bool isVisible) { Button()->SetAvailable(isVisible); }

}  // namespace vantor
