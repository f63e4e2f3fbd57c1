#pragma once

#include "ui/loading/LoadingScreenView.h"

namespace vantor {

// The maker's logo. Its object is switched on to play the animation on it, which calls OnAnimationFinished at its end.
class AnimatedZelkorLogo : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  engine::Task<bool> RunAnimation();
  void OnAnimationFinished() { _animationTcs.TrySetResult(true); }

 private:
  engine::TaskCompletionSource<bool> _animationTcs;
};

// A loading screen that comes up behind the maker's logo.
class ZelkorSplashScreenView : public LoadingScreenView {
 public:
  static void Describe(engine::TypeBuilder& type);

  // Ends when the logo has been played and the rest is there.
  engine::Task<> RunAnimation();

  void OnEnable() override;

 private:
  engine::Ref<AnimatedZelkorLogo> _zelkorLogo;
  engine::Ref<engine::SceneObject> _afterAnimationContainer;
};

}  // namespace vantor
