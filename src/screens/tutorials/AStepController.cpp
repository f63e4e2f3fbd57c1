/*
 * Leads one type of step through its life: StartStep finds the row, lets the derived class prepare
 * and shows the view, whose callback comes back through StepCompleted. FinishStep hides the view
 * but keeps it for the next row, while Cleanup destroys it. IsLost tells meanwhile whether the
 * view is gone or a popup covers its target.
 */
#include "screens/tutorials/AStepController.h"

#include "core/log/ZelLog.h"
#include "core/services/GetService.h"
#include "engine/base/Format.h"
#include "engine/content/Content.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"
#include "ui/views/UIService.h"

namespace vantor {

using namespace engine;

namespace {

// A lesson may speak about something in the popup itself.
bool IsUnderPopup(const Ref<SceneObject>& target) {
  const auto ui = TryGetService<UIService>();
  if (!target || !ui || !ui->Popups().IsPopupShown()) return false;
  const Ref<IPopup>& popup = ui->Popups().CurrentPopup();
  // A target inside the popup's own hierarchy isn't covered by it.
  return popup && popup->isShown && !target->Transform().IsChildOf(popup->Transform());
}

}  // namespace

void AnyStepView::Describe(TypeBuilder& type) { type.Class<AnyStepView>().Base<Component>(); }

void AStepController::Describe(TypeBuilder& type) {
  type.Class<AStepController>("Zelkor.Tutorial.AStepController").Base<DataAsset>();
}

void AViewStepController::Describe(TypeBuilder& type) {
  type.Class<AViewStepController>().Base<AStepController>().Field("_viewTemplate", &AViewStepController::viewTemplate);
}

void AViewStepController::StartStep(int stepId, Completed onStepCompleted) {
  OnStepCompleted = std::move(onStepCompleted);
  // A missing row, a failed Prepare or a view that can't be made all end in the same way: logged,
  // and reported as completed, so the tutorial isn't left waiting.
  try {
    auto row = GetStepConfig(stepId);
    if (!row) throw KeyNotFoundError(Format("The type {0} has no row {1}.", StepName(), stepId));
    Prepare(*row);
    Show(std::move(row));
  } catch (...) {
    ZelLog::Exception(std::current_exception());
    StepCompleted();
  }
}

void AViewStepController::Show(std::shared_ptr<const TutorialData> row) {
  // Without a template nothing is shown and _isShown stays false, so IsLost can't take the absent
  // view for a lost one.
  if (viewTemplate.IsEmpty()) return;
  // The view is made for the first row and used again for later ones. If its scene took it away, a
  // new one is made here.
  if (!CurrentView) {
    const auto made = Content::Current().Load<Template>(viewTemplate.AssetGuid());
    if (!made) throw KeyNotFoundError("There is no view " + viewTemplate.AssetGuid());
    CurrentView = made->Instantiate()->Get<AnyStepView>();
  }
  _isShown = true;
  CurrentView->ShowView(std::move(row), {this, &AViewStepController::StepCompleted});
}

bool AViewStepController::IsLost() const { return _isShown && (!CurrentView || IsUnderPopup(CurrentView->Target())); }

void AViewStepController::StepCompleted() {
  const Completed completed = OnStepCompleted;  // it may begin the next step of this type
  if (completed) completed();
}

void AViewStepController::FinishStep() {
  _isShown = false;
  // From here on a late StepCompleted finds an empty callback and does nothing.
  OnStepCompleted = {};  // a view that leaves can still be touched
  if (CurrentView) CurrentView->HideView();
}

void AViewStepController::Cleanup() {
  _isShown = false;
  OnStepCompleted = {};
  if (!CurrentView) return;
  // CurrentView is emptied before the object is destroyed, so a later StartStep makes a new view
  // and can't reach the dying one.
  const Ref<SceneObject> view(&std::exchange(CurrentView, {})->Owner());
  view->SetActive(false);  // at once it gives back what another tutorial may point at in this frame
  Destroy(view);
}

}  // namespace vantor
