/*
 * Runs the screens that cover the game around an ad, and the spinner on them. OnWake sets what is
 * visible at first, and OnStart begins the wait after which a loading screen appears. The reward
 * screen builds on this: Init gives it the record and the analytics that its later events need,
 * then brings up the button after a wait of its own.
 */
#include "shop/ads/AdScreens.h"

#include "engine/base/App.h"
#include "engine/base/Waits.h"
#include "engine/interface/CanvasGroup.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"
#include "shop/ads/AdsAnalyticsController.h"

namespace vantor {

using namespace engine;

// --- while an ad is loaded ---

void LoadingScreenScript::Describe(TypeBuilder& type) {
  type.Class<LoadingScreenScript>("Zelkor.Ads.LoadingScreenScript")
      .Base<Component>()
      .Field("canvasGroup", &LoadingScreenScript::canvasGroup)
      .Option("Required")
      .Field("timeBeforeRealDisplay", &LoadingScreenScript::timeBeforeRealDisplay)
      .Field("waiting", &LoadingScreenScript::waiting)
      .Field("none", &LoadingScreenScript::none);
}

// With a wait the screen starts fully transparent, but its object is active. Only the alpha
// changes here; whether it blocks pointers is a separate setting that TellNone switches off.
void LoadingScreenScript::OnWake() { canvasGroup->SetAlpha(timeBeforeRealDisplay <= 0 ? 1 : 0); }

void LoadingScreenScript::OnStart() {
  if (timeBeforeRealDisplay > 0) StartRoutine(&LoadingScreenScript::Appear).Forget();
}

Task<> LoadingScreenScript::Appear() {
  co_await RealSeconds(timeBeforeRealDisplay);
  // Checked because the canvas group may have been destroyed during the wait.
  if (canvasGroup) canvasGroup->SetAlpha(1);
}

void LoadingScreenScript::TellNone() {
  // The wait in Appear may still be running, so the message is made visible at once. When Appear
  // ends later it sets the same alpha again.
  canvasGroup->SetAlpha(1);
  canvasGroup->SetBlocksPointers(false);
  if (waiting) waiting->SetActive(false);
  if (none) none->SetActive(true);
}

// --- while a reward is earned ---

void WaitingForRewardScreenScript::Describe(TypeBuilder& type) {
  type.Class<WaitingForRewardScreenScript>("Zelkor.Ads.WaitingForRewardScreenScript")
      .Base<LoadingScreenScript>()
      .Field("timeBeforeGetRewardDisplay", &WaitingForRewardScreenScript::timeBeforeGetRewardDisplay)
      .Field("getRewardButton", &WaitingForRewardScreenScript::getRewardButton)
      .Operation("OnGetRewardClick", &WaitingForRewardScreenScript::OnGetRewardClick);
}

void WaitingForRewardScreenScript::OnWake() {
  // The override replaces the base method, so without this call the alpha would not be set.
  LoadingScreenScript::OnWake();
  if (getRewardButton) getRewardButton->SetActive(timeBeforeGetRewardDisplay <= 0);
}

Task<> WaitingForRewardScreenScript::Init(Ptr<AdsAnalyticsController> adsAnalytics, Ptr<AdActionData> adData) {
  // Both members are stored before the wait, since the screen may be closed while it lasts and
  // OnDisable then needs them.
  _adsAnalytics = std::move(adsAnalytics);
  _adData = std::move(adData);
  _adsAnalytics->SendAdEvent(*_adData, AD_ANALYTICS_STATUS::DISPLAY_WAITING_FOR_REWARD_POPUP_WHILE);
  if (timeBeforeGetRewardDisplay > 0) co_await RealSeconds(timeBeforeGetRewardDisplay);
  // Looked at after the wait, as the button may be unset or gone by then. In that case the event
  // for the button isn't sent either.
  if (!getRewardButton) co_return;
  _adsAnalytics->SendAdEvent(*_adData, AD_ANALYTICS_STATUS::DISPLAY_CLAIM_REWARD_BUTTON_WHILE);
  getRewardButton->SetActive(true);
}

// Needs Init to have run, for it uses both members unchecked. It gives no reward itself; that is
// up to whoever listens to the event.
void WaitingForRewardScreenScript::OnGetRewardClick() {
  _adsAnalytics->SendAdEvent(*_adData, AD_ANALYTICS_STATUS::GET_REWARD_BUTTON_CLICK_WHILE);
  OnGetRewardClicked.Raise();
}

void WaitingForRewardScreenScript::OnDisable() {
  // Disabled before Init, the screen has nothing to report. Checking the record is enough, because
  // Init sets the analytics first.
  if (_adData) _adsAnalytics->SendAdEvent(*_adData, AD_ANALYTICS_STATUS::CLOSE_WAITING_REWARD_POPUP_FOR);
}

// --- the spinner ---

void UIRotator::Describe(TypeBuilder& type) {
  type.Class<UIRotator>("Zelkor.Ads.UIRotator").Base<Component>().Field("rotationSpeed", &UIRotator::rotationSpeed);
}

void UIRotator::OnFrame() {
  // At 180 degrees per second, a frame of 0.02 seconds turns it by 3.6 degrees. The unscaled delta
  // keeps it turning while a display holds the time scale at 0.
  Transform().SetLocalEulerAngles(Transform().LocalEulerAngles() + rotationSpeed * engine::Time().unscaledDelta);
}

}  // namespace vantor
