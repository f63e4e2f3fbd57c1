#pragma once

#include <optional>

#include "engine/scene/Component.h"
#include "ui/buttons/RewardedAds.h"

namespace engine {
class CanvasGroup;
class LayoutElement;
}  // namespace engine

namespace vantor {

class ButtonView;
class GameButton;

// A button that plays an ad and tells how it ended; whoever listens gives the reward. From the click until then nothing
// else can be touched.
//
//   _revive->AdEnded.Add(this, &Page::Revive);  // with AD_STATUS::SUCCEEDED when the reward was earned
class ARewardedButtonAny : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  engine::Event<void()> Clicked;           // an ad begins; AdEnded always follows
  engine::Event<void(bool)> StateChanged;  // whether it can be used
  engine::Event<void(AD_STATUS)> AdEnded;

  bool IsAdReady() const { return IRewardedAds::Current()->IsAdReady(_location); }
  virtual bool GetRewardedButtonInteractability() const { return IsAdReady(); }
  virtual std::string GetRewardedButtonAnalyticSource() const { return _analyticSource; }
  // Looks anew whether it can be used, and shows that.
  void SetRewardedButtonInteractability();
  virtual void SetVisibility(bool isVisible) = 0;
  // The next use counts as a new impression.
  void ResetAdData() { _adData = nullptr; }

  void OnWake() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnDestroy() override { _click.Dispose(); }

 protected:
  virtual engine::Event<void()>& ButtonClick() = 0;
  virtual void OnRewardedAdStarted() {}
  virtual void OnRewardedAdEnded(AD_STATUS) {}
  virtual void AppendContext(AnalyticsContext& context) const {}

  std::string _location;  // the ad's placement

 private:
  void OnButtonClick();
  engine::Task<> ShowAd();
  void SendRewardedButtonImpression();
  void OnAdClosed();
  engine::Task<> UpdateInNextFrame();

  std::string _analyticSource;         // what analytics call the button
  engine::Ptr<AdDisplayData> _adData;  // of the present impression
  bool _isShowingAd = false;
  std::optional<bool> _previousState;
  engine::Subscription _click, _loaded, _closed;
};

// On a plain button, which is hidden when it can't be used.
class RewardedButtonView : public ARewardedButtonAny {
 public:
  static void Describe(engine::TypeBuilder& type);
  void SetVisibility(bool isVisible) override;

 protected:
  engine::Event<void()>& ButtonClick() override;

 private:
  engine::Ref<engine::CanvasGroup> _canvasGroup;
  engine::Ref<engine::LayoutElement> _layoutElement;
};

// On a game button, which shakes its head when it can't be used.
class RewardedGameButton : public ARewardedButtonAny {
 public:
  static void Describe(engine::TypeBuilder& type);
  engine::Ref<GameButton> Button() const;
  void SetVisibility(bool isVisible) override;
  void OnWake() override;

 protected:
  engine::Event<void()>& ButtonClick() override;
};

}  // namespace vantor
