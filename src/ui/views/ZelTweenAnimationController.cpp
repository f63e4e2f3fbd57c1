/*
 * Shows and hides a view by playing an authored sequence on its object, after stopping the
 * opposite sequence.
 */
#include "ui/views/ZelTweenAnimationController.h"

#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"
#include "ui/views/AUIView.h"

namespace vantor {

using namespace engine;

void ZelTweenAnimationController::Describe(TypeBuilder& type) {
  type.Class<ZelTweenAnimationController>("Zelkor.UI.ZelTweenAnimationController")
      .Base<AAnimationController>()
      .Field("ShowSequence", &ZelTweenAnimationController::ShowSequence)
      .Field("HideSequence", &ZelTweenAnimationController::HideSequence);
}

Task<> ZelTweenAnimationController::Show(Ref<AUIView> view) {
  HideSequence.Stop();
  co_await AAnimationController::Show(view);
  ShowSequence.FillTargets(&view->Owner());
  // The base part has run by now, so the view is already visible when the sequence starts.
  co_await ShowSequence.Play();
}

Task<> ZelTweenAnimationController::Hide(Ref<AUIView> view) {
  ShowSequence.Stop();  // it may have endless steps
  HideSequence.FillTargets(&view->Owner());
  co_await HideSequence.Play();
  // The controller may be gone when the sequence ends; then the base part is skipped.
  if (IsAlive()) co_await AAnimationController::Hide(view);
}

}  // namespace vantor
