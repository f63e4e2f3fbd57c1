/*
 * Plays a view's coming and going through an animator and turns the end of a state into the end of
 * a task. Show and Hide call Run, which fires a trigger; the state behaviours complete the
 * matching source when their state is left.
 */
#include "ui/views/EngineAnimationController.h"

#include "engine/base/Waits.h"
#include "engine/motion/Animator.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"
#include "ui/views/AUIView.h"

namespace vantor {

using namespace engine;

void EngineAnimationController::Describe(TypeBuilder& type) {
  type.Class<EngineAnimationController>("Zelkor.UI.EngineAnimationController")
      .Base<AAnimationController>()
      .Field("_animator", &EngineAnimationController::_animator);
}

Task<> EngineAnimationController::Run(AnimatorId trigger, Source& source) {
  End(source);  // nobody would tell of the last one any more
  source.emplace();
  if (!_animator) _animator = Get<Animator>();
  // Lets the animation, and the task with it, end while time is stopped.
  _animator->unscaled = true;
  _animator->SetTrigger(trigger);
  return source->GetTask();
}

Task<> EngineAnimationController::Show(Ref<AUIView> view) {
  // The base comes first, so the view is there to be seen while the animator opens it.
  co_await AAnimationController::Show(view);
  co_await Run(Open, _showTcs);
}

Task<> EngineAnimationController::Hide(Ref<AUIView> view) {
  co_await Run(Close, _hideTcs);
  // Lets the last pose be drawn; the view may be destroyed in the meantime.
  co_await NextFrame();
  if (IsAlive()) co_await AAnimationController::Hide(view);
}

void EngineAnimationController::OnDestroy() {
  // Whoever waits goes on, though the states won't report any more.
  End(_showTcs);
  End(_hideTcs);
}

namespace {

template <void (EngineAnimationController::*tell)()>
void Tell(Animator& animator) {
  // Without a controller beside the animator, nobody is told.
  if (const auto controller = animator.Get<EngineAnimationController>()) (controller.Get()->*tell)();
}

}  // namespace

void EngineAnimatedStateMachineBehaviorOpen::Describe(TypeBuilder& type) {
  type.Class<EngineAnimatedStateMachineBehaviorOpen>("Zelkor.UI.EngineAnimatedStateMachineBehaviorOpen")
      .Base<AnimatorBehaviour>();
}
void EngineAnimatedStateMachineBehaviorOpen::OnStateExit(Animator& animator, const AnimatorStateInfo&, int) {
  Tell<&EngineAnimationController::OnPopupOpenAnimationFinished>(animator);
}

void EngineAnimatedStateMachineBehaviorClose::Describe(TypeBuilder& type) {
  type.Class<EngineAnimatedStateMachineBehaviorClose>("Zelkor.UI.EngineAnimatedStateMachineBehaviorClose")
      .Base<AnimatorBehaviour>();
}
void EngineAnimatedStateMachineBehaviorClose::OnStateExit(Animator& animator, const AnimatorStateInfo&, int) {
  Tell<&EngineAnimationController::OnPopupCloseAnimationFinished>(animator);
}

}  // namespace vantor
