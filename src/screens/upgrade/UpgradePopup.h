#pragma once

#include <deque>

#include "loadout/upgrades/UpgradePopupConfig.h"
#include "ui/buttons/RewardedAds.h"
#include "ui/popups/GameAnimatedPopupView.h"

namespace engine {
class CanvasGroup;
class FeedbackPlayer;
class Label;
}  // namespace engine

namespace vantor {

class AddressableImage;
class ARewardedButtonAny;
class GameButton;
class IToken;
class UpgradeButtons;
class UpgradeNumberCounter;
struct UpgradeBoxesDTO;

// The choice of a level-up: for one box after another the player takes one thing of what it offers. He may ask for
// another offer, some times in a run for free, and then for an ad.
class UpgradePopup : public GameAnimatedPopupView<UpgradePopupConfig> {
 public:
  ENGINE_NESTED_ENUM(ERerollButtonState, Hidden, Free, Ad);
  static void Describe(engine::TypeBuilder& type);
  bool HasTapToClose() const override { return false; }

  void OnDestroy() override;

 protected:
  engine::Task<bool> Activate() override;
  void Deactivate() override { EndUse(); }

 private:
  void EndUse();
  bool TryInitFirstAvailableBox(bool isReroll);
  void OnUpgraded();
  void Finish();

  // The steps of a showing. Each ends with this use of the popup.
  void ShowBox();
  engine::Task<> ShowBoxSteps();
  engine::Task<> GoOn();
  engine::Task<> RerollSteps();
  engine::Task<> RerollUpgradeButtons();
  engine::Task<> UpdateRerollButtons(bool withCooldown);
  engine::Task<> PlayRerollButtons(bool isShowing);
  engine::Task<> UpdateAfterAdLoaded();
  ERerollButtonState FindRerollButtonState() const;

  void Reroll();
  void StartReroll();
  void OnAdClicked();
  void OnAdEnded(AD_STATUS status);
  void OnRewardedAdLoaded();
  void DebugUnlockAll();

  engine::Ref<engine::Label> _titleText;
  std::vector<engine::Ref<AddressableImage>> _titleImages;
  std::string _titleTemplate = "{0}";
  engine::Ref<UpgradeNumberCounter> _upgradeNumberCounter;
  engine::Ref<engine::CanvasGroup> _rerollButtons;
  engine::Ref<UpgradeButtons> _upgradeButtonHolder;
  engine::Ref<GameButton> _freeRerollButton;
  engine::Ref<ARewardedButtonAny> _adRerollButton;
  float _rerollCooldown = 0.3f;
  float _choiceDuration = 0;  // for which the player sees what he has taken
  engine::Ref<engine::FeedbackPlayer> _showHideRerollButtonsFeedback, _showNextBoxFeedback;

  engine::Ptr<IToken> _pauseToken;
  ERerollButtonState _rerollButtonState = ERerollButtonState::Hidden;
  std::deque<const UpgradeBoxesDTO*> _upgradeBoxesQueue;  // the present one first
  int _totalUpgradeBoxesCount = 0;
  bool _isWaitingForAds = false;
};

}  // namespace vantor
