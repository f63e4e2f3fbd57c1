#include "screens/hud/PausePopupView.h"

#include "core/services/GetService.h"
#include "engine/types/Describe.h"
#include "entities/simulation/RunEvents.h"
#include "ui/components/ButtonView.h"
#include "ui/components/InputBlockerService.h"

namespace vantor {

void PausePopupView::Describe(engine::TypeBuilder& type) {
  type.Class<PausePopupView>("Zelkor.UI.PausePopupView")
      .Base<IPopup>()
      .Field("_quitButton", &PausePopupView::_quitButton)
      .Option("Required")
      .Field("_resumeButton", &PausePopupView::_resumeButton)
      .Option("Required")
      .Field("_confirmationPopupConfig", &PausePopupView::_confirmationPopupConfig)
      .Option("Required");
}

engine::Task<bool> PausePopupView::Activate() {
  Listen(_quitButton->OnClick, this, &PausePopupView::QuitClicked);
  Listen(_resumeButton->OnClick, this, &PausePopupView::ResumeClicked);
  _pauseToken = _simulationService->Pause();
  return GameAnimatedPopupView::Activate();
}

void PausePopupView::Deactivate() {
  if (_pauseToken) std::exchange(_pauseToken, {})->Dispose();
}

void PausePopupView::ResumeClicked() {
  StopListening();  // a question that is asked while it leaves would come over a run that goes on
  Close();
}

// Makes room for the question first, or it would be seen behind it, and behind the one who leaves.
engine::Task<> PausePopupView::AskAndQuit() {
  const engine::Ref<PausePopupView> self(this);
  {
    const TokenHold noInput(GetService<InputBlockerService>()->Block());
    co_await DoHideAnimation();
  }
  if (!self) co_return;
  const engine::Task<ETextPopupResult> question = _confirmationPopupConfig->EnqueueTextPopupAsync();
  co_await engine::Settled(question);
  if (!self) co_return;
  if (!question.IsCompletedSuccessfully() || question.Result() != ETextPopupResult::LeftButton) {
    co_await DoShowAnimation();
    co_await question;  // or nobody hears why it couldn't be asked
    co_return;
  }
  StopListening();
  co_await CloseAsync();  // the run has to go on to its end
  _eventDispatcherService->Raise<GameQuit>();
}

void PauseButtonView::Describe(engine::TypeBuilder& type) {
  type.Class<PauseButtonView>("Game.Gameplay.UI.PauseButtonView").Base<APopupButton>();
}

}  // namespace vantor
