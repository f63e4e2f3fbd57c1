/*
 * Plays the logo's animation, then reveals the rest of the loading screen. The view's RunAnimation
 * switches on the logo's object and waits for a task that OnAnimationFinished completes; then it
 * activates the container. OnEnable hides that container, so the view has to be enabled before its
 * animation is run.
 */
#include "ui/loading/ZelkorSplashScreenView.h"

#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"

namespace vantor {

void AnimatedZelkorLogo::Describe(engine::TypeBuilder& type) {
  type.Class<AnimatedZelkorLogo>("Zelkor.GameLoading.AnimatedZelkorLogo")
      .Base<engine::Component>()
      .Operation("OnAnimationFinished", &AnimatedZelkorLogo::OnAnimationFinished);
}

engine::Task<bool> AnimatedZelkorLogo::RunAnimation() {
  Owner().SetActive(true);
  // The completion source isn't renewed: after the first finish, a further call gets a task that
  // has already ended.
  return _animationTcs.GetTask();
}

void ZelkorSplashScreenView::Describe(engine::TypeBuilder& type) {
  type.Class<ZelkorSplashScreenView>("Zelkor.GameLoading.ZelkorSplashScreenView")
      .Base<LoadingScreenView>()
      .Field("_zelkorLogo", &ZelkorSplashScreenView::_zelkorLogo)
      .Field("_afterAnimationContainer", &ZelkorSplashScreenView::_afterAnimationContainer);
}

void ZelkorSplashScreenView::OnEnable() {
  LoadingScreenView::OnEnable();
  _afterAnimationContainer->SetActive(false);
}

engine::Task<> ZelkorSplashScreenView::RunAnimation() {
  co_await _zelkorLogo->RunAnimation();
  _afterAnimationContainer->SetActive(true);
}

}  // namespace vantor
