#pragma once

#include <optional>

#include "engine/motion/AnimatorGraph.h"
#include "ui/views/AAnimationController.h"

namespace vantor {

// Moves the view by an animator with the triggers "Open" and "Close". The states that they lead to tell when they have
// ended, by the behaviours below.
class EngineAnimationController : public AAnimationController {
 public:
  static void Describe(engine::TypeBuilder& type);
  static constexpr engine::AnimatorId Open = "Open", Close = "Close";

  engine::Task<> Show(engine::Ref<AUIView> view) override;
  engine::Task<> Hide(engine::Ref<AUIView> view) override;

  void OnPopupOpenAnimationFinished() { End(_showTcs); }
  void OnPopupCloseAnimationFinished() { End(_hideTcs); }
  void OnDestroy() override;

 private:
  using Source = std::optional<engine::TaskCompletionSource<>>;
  engine::Task<> Run(engine::AnimatorId trigger, Source& source);
  static void End(const Source& source) {
    if (source) source->TrySetResult();
  }

  engine::Ref<engine::Animator> _animator;  // that of the same object unless data names another
  Source _showTcs, _hideTcs;
};

// For the state that shows the view, and the one that hides it.
class EngineAnimatedStateMachineBehaviorOpen : public engine::AnimatorBehaviour {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnStateExit(engine::Animator& animator, const engine::AnimatorStateInfo& state, int layer) override;
};
class EngineAnimatedStateMachineBehaviorClose : public engine::AnimatorBehaviour {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnStateExit(engine::Animator& animator, const engine::AnimatorStateInfo& state, int layer) override;
};

}  // namespace vantor
