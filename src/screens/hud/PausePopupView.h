/*
 * Holds the pause popup, its configuration and the button that opens it. Activate takes a pause
 * token from the simulation, and Deactivate gives it up again. Resuming closes the popup at once,
 * while quitting asks for confirmation first.
 */
#pragma once

#include "entities/simulation/SimulationService.h"
#include "ui/popups/PopupButton.h"
#include "ui/popups/TextPopup.h"

namespace vantor {

class ButtonView;

struct PausePopupViewConfig : AAssetConfig {
  std::string PrefabAddress() const override { return "PausePopupView"; }
  bool IsReusable() const override { return false; }
};

// The run stands still while it is there. From it the player goes on, or gives up.
class PausePopupView : public GameAnimatedPopupView<PausePopupViewConfig> {
 public:
  static void Describe(engine::TypeBuilder& type);
  bool HasTapToClose() const override { return false; }

 protected:
  engine::Task<bool> Activate() override;
  void Deactivate() override;

 private:
  void ResumeClicked();
  // The click doesn't wait for the answer; the coroutine goes on by itself.
  void QuitClicked() { AskAndQuit().Forget(); }
  engine::Task<> AskAndQuit();

  engine::Ref<ButtonView> _quitButton, _resumeButton;
  engine::Ptr<TextPopupConfigSO> _confirmationPopupConfig;
  CachedService<SimulationService> _simulationService;
  CachedService<EventDispatcherService> _eventDispatcherService;
  // Emptied before it is disposed of, so a second Deactivate does nothing.
  engine::Ptr<IToken> _pauseToken;
};

// Opens it.
class PauseButtonView : public APopupButton {
 public:
  PauseButtonView() : APopupButton(engine::New<PausePopupViewConfig>()) {}
  static void Describe(engine::TypeBuilder& type);
};

}  // namespace vantor
