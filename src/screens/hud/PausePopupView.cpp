#include "screens/hud/PausePopupView.h"

#include "engine/types/Describe.h"
#include "entities/simulation/RunEvents.h"
#include "ui/components/ButtonView.h"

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

// Makes room for the question, or it would come up again behind the one who leaves.
engine::Task<> PausePopupView::AskAndQuit() {
  const engine::Ref<PausePopupView> self(this);
  const engine::Task<ETextPopupResult> question = _confirmationPopupConfig->EnqueueTextPopupAsync();
  DoHideAnimation().Forget();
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
