/*
 * Runs the life of a view: Prepare fills it from a configuration, Show and Hide play its
 * animations and raise the configuration's events, and the end of a hide undoes the activation.
 * The flags isShown and _isActivated keep these steps from running twice. Popups leave through the
 * popup controller, which also hears when one is destroyed unasked.
 */
#include "ui/views/AUIView.h"

#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"
#include "session/tracker/SessionTrackerService.h"
#include "ui/views/AAssetConfig.h"
#include "ui/views/UIService.h"

namespace vantor {

using namespace engine;

void AUIView::Describe(TypeBuilder& type) { type.Class<AUIView>("Zelkor.UI.AUIView").Base<Component>(); }
void IPage::Describe(TypeBuilder& type) { type.Class<IPage>("Zelkor.UI.IPage").Base<AUIView>(); }
void IHUD::Describe(TypeBuilder& type) { type.Class<IHUD>("Zelkor.UI.IHUD").Base<AUIView>(); }
void IPopup::Describe(TypeBuilder& type) { type.Class<IPopup>("Zelkor.UI.IPopup").Base<AUIView>(); }

void AUIView::InternalInitialize(Ptr<AAssetConfig> config, Ref<UIService> ui,
                                 Ref<SessionTrackerService> sessionTracker) {
  baseConfig = std::move(config);
  uiService = std::move(ui);
  sessionTrackerService = std::move(sessionTracker);
}

// --- preparing ---

Task<bool> AUIView::Prepare() { return Prepare(nullptr); }

Task<bool> AUIView::Prepare(Ptr<AAssetConfig> newConfig) {
  co_await _prepareSemaphore->WaitAsync();
  // Gives the turn back when the coroutine ends, by an exception too. It holds the semaphore
  // itself, not the view.
  const Subscription turn([semaphore = _prepareSemaphore] { semaphore->Release(); });
  RunDeactivate();
  if (newConfig) InternalInitialize(std::move(newConfig), uiService, sessionTrackerService);
  _isActivated = true;
  // Activate runs up to its first wait within the call, so a higher count with the task unfinished
  // means that it's waiting on a question of its own.
  const int questions = uiService->QuestionCount();
  const Task<bool> activation = Activate();
  if (!activation.IsCompleted() && uiService->QuestionCount() != questions) {
    throw InvalidOperationError(Name() + " asks players something while it prepares itself, and they can't answer.");
  }
  co_return co_await activation;
}

Task<bool> AUIView::UpdateView(Ptr<AAssetConfig> newConfig) {
  const bool isReady = co_await Prepare(std::move(newConfig));
  // The view is on the screen already, so no animation runs and the configuration's events aren't
  // raised.
  if (isReady) OnShowEnded();
  co_return isReady;
}

void AUIView::RunDeactivate() {
  _isActivated = false;
  StopListening();
  Deactivate();
}

void AUIView::Withdraw() {
  if (_isActivated) RunDeactivate();
}

// --- showing ---

Task<> AUIView::Show() {
  if (isShown) co_return;
  // Set before the first wait, so that a second call during the animation returns at once.
  isShown = true;
  totalPlaytimeWhenShown = sessionTrackerService->GetTotalPlayTime();
  ShownConfig().OnShowStarted.Raise();
  co_await DoShowAnimation();
  if (!IsAlive() || !isShown) co_return;  // it may have been closed meanwhile
  ShownConfig().OnShowEnded.Raise();
  OnShowEnded();
}

Task<> AUIView::Hide() {
  // RunHide clears isShown before it waits. A second call therefore starts nothing and gets the
  // task that is still running.
  if (isShown && IsAlive()) _hiding = RunHide();
  return _hiding && !_hiding.IsCompleted() ? _hiding : Task<>::From();
}

Task<> AUIView::RunHide() {
  isShown = false;
  showPlaytimeDuration = sessionTrackerService->GetTotalPlayTime() - totalPlaytimeWhenShown;
  ShownConfig().OnHideStarted.Raise();
  co_await DoHideAnimation();
  if (!IsAlive()) co_return;
  ShownConfig().OnHideEnded.Raise();
  OnHideEnded();
  // Comes last, so that OnHideEnded still finds what Activate set up.
  RunDeactivate();
}

void AUIView::SetLayerOrder(int order) { order < 0 ? Transform().MoveLast() : Transform().SetSiblingIndex(order); }

// --- popups ---

Task<> IPopup::Leave() {
  // Tells OnDestroy that the popup goes in an orderly way and needs no report.
  _isLeaving = true;
  const Ptr<PopupController> popups(&uiService->Popups());
  popups->SetPopupAsClosed(*this);
  if (!isShown) {  // its turn in the queue will pass without it
    shouldShow = false;
    co_return;
  }
  if (popups->HasChildPopups()) {
    // The popup stays visible until its first child can take over; its hiding then runs alongside
    // the queue.
    co_await popups->WaitForFirstChildPopupToBeReady();
    Hide().Forget();
  }
  co_await popups->FinishQueuingPopups();
  co_await popups->ClosePopup(this);
}

void IPopup::OnDestroy() {
  if (_isLeaving) return;
  EndWait(true);
  // A popup destroyed before it was initialized has no service to tell.
  if (uiService) uiService->Popups().PopupDestroyed(*this);
}

}  // namespace vantor
