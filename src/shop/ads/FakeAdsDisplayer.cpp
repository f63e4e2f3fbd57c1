/*
 * Runs the card of a fake ad, with a countdown for the full-screen types, and hands the result to
 * the provider. Init sets the type and start time, OnFrame works out _timeLeft from them, and
 * CloseAd reads it to tell whether a reward is due. So Init must come first.
 */
#include "shop/ads/FakeAdsDisplayer.h"

#include <algorithm>
#include <cmath>

#include "engine/interface/Label.h"
#include "engine/types/Describe.h"
#include "framework/time/GameTimerService.h"
#include "shop/ads/FakeAdsProvider.h"

namespace vantor {

using namespace engine;

void FakeAdsDisplayer::Describe(TypeBuilder& type) {
  type.Class<FakeAdsDisplayer>("Zelkor.Ads.FakeAdsDisplayer")
      .Base<Component>()
      .Field("closeButton", &FakeAdsDisplayer::closeButton)
      .Field("displayText", &FakeAdsDisplayer::displayText)
      .Field("counter", &FakeAdsDisplayer::counter)
      .Field("stayWords", &FakeAdsDisplayer::stayWords)
      .Field("endWords", &FakeAdsDisplayer::endWords)
      .Field("lamps", &FakeAdsDisplayer::lamps)
      .Field("lampOut", &FakeAdsDisplayer::lampOut)
      .Operation("CloseAd", &FakeAdsDisplayer::CloseAd)
      .Operation("FailAd", &FakeAdsDisplayer::FailAd);
}

bool FakeAdsDisplayer::IsFullScreen() const { return _adType == AD_TYPE::REWARDED || _adType == AD_TYPE::INTERSTITIAL; }

void FakeAdsDisplayer::Init(AD_TYPE type) {
  _adType = type;
  _startTime = _gameTimer->GetPlaytimeSinceStartup();
  if (!IsFullScreen()) return;
  if (displayText) {
    // Added to the text already there, so a second Init would add it again. The "n" turns a
    // closing "a" into "an".
    displayText->SetText(displayText->Text() + (type == AD_TYPE::REWARDED ? " Rewarded" : "n Interstitial"));
  }
  // Fills _timeLeft at once; if it were still 0, a rewarded ad closed before the next frame would
  // count as earned.
  OnFrame();
}

void FakeAdsDisplayer::OnFrame() {
  if (!IsFullScreen()) return;
  const float duration = _provider->DurationBeforeDisplayingAdCloseButton();
  const float timeLeft = duration - (_gameTimer->GetPlaytimeSinceStartup() - _startTime);
  // Cut to whole seconds, so the end comes once less than one second is left: with a duration of
  // 5, just after 4.
  _timeLeft = static_cast<int>(timeLeft);
  if (closeButton && _adType == AD_TYPE::INTERSTITIAL) closeButton->SetActive(_timeLeft < 1);
  if (stayWords) stayWords->SetActive(_timeLeft >= 1);
  if (endWords) endWords->SetActive(_timeLeft < 1);
  if (counter) counter->SetText(std::to_string(std::max(_timeLeft, 0)));
  // The last one goes out when the reward is earned.
  const float shareLeft = std::clamp((timeLeft - 1) / std::max(duration - 1, 1.0f), 0.0f, 1.0f);
  // With 4 lamps, a duration of 5 and 3.5 left, the share is 2.5 / 4 = 0.625; 2.5 lamps round up
  // to 3 lit, and one is out.
  const auto left = static_cast<size_t>(std::ceil(shareLeft * static_cast<float>(lamps.size())));
  for (size_t i = 0; i + left < lamps.size(); ++i) lamps[i]->SetColor(lampOut);
}

void FakeAdsDisplayer::CloseAd() {
  _provider->CloseFakeAd(_adType, true, _adType == AD_TYPE::REWARDED && _timeLeft < 1);
}
void FakeAdsDisplayer::FailAd() { _provider->CloseFakeAd(_adType, false, false); }

}  // namespace vantor
