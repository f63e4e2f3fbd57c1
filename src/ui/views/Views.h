#pragma once

#include <optional>

#include "engine/base/Waits.h"
#include "engine/scene/SceneObject.h"
#include "ui/views/AAssetConfig.h"
#include "ui/views/AUIView.h"
#include "ui/views/EngineAnimationController.h"
#include "ui/views/ZelTweenAnimationController.h"

// What concrete views derive from. A popup that asks for a name:
//
//   struct NamePopupConfig : AAssetConfig { ... std::string suggestion; };
//
//   class NamePopup : public ZelTweenAnimatedPopupPromptView<NamePopupConfig, std::string> {
//     engine::Task<bool> Activate() override {
//       co_await APopupView::Activate();
//       _name->SetText(config->suggestion);
//       co_return true;
//     }
//   };
//
//   const std::string name = co_await ui->PromptPopupAsync<NamePopup>(engine::New<NamePopup::Config>(...));
namespace vantor {

// A view that knows the class of its configuration.
template <class TConfig, class TKind>
class AUIViewOf : public TKind {
 public:
  using Config = TConfig;
  engine::Ptr<TConfig> config;  // none when it was given one of another class

  void InternalInitialize(engine::Ptr<AAssetConfig> newConfig, engine::Ref<UIService> ui,
                          engine::Ref<SessionTrackerService> sessionTracker) override {
    config = engine::As<TConfig>(newConfig);
    TKind::InternalInitialize(std::move(newConfig), std::move(ui), std::move(sessionTracker));
  }

 protected:
  AAssetConfig& ShownConfig() const override { return *config; }
};

template <class TConfig>
using APageView = AUIViewOf<TConfig, IPage>;
template <class TConfig>
using AHUDView = AUIViewOf<TConfig, IHUD>;

template <class TConfig, class TResult>
class APopupView : public AUIViewOf<TConfig, IPopup> {
 public:
  using Result = TResult;

  // They close the popup with a result, once for each use. The task ends when those who wait have the result.
  void Close(TResult output = {}) { SafeCloseAsync(std::move(output)).Forget(); }
  void CloseUnanswered() override { Close(); }
  engine::Task<> SafeCloseAsync(TResult output = {}) {
    if (!_closeTask) _closeTask = CloseAsync(std::move(output));
    return _closeTask;
  }
  engine::Task<> CloseAsync() { return CloseAsync(TResult()); }
  virtual engine::Task<> CloseAsync(TResult output) {
    if (this->IsLeaving()) co_return co_await WaitForClose();
    const auto prompt = _promptTcs;  // a reused popup may have another one by the end
    const engine::Task<> leaving = this->Leave();
    co_await engine::Settled(leaving);
    if (prompt) prompt->TrySetResult(std::move(output));
    co_await leaving;
  }

  engine::Task<TResult> WaitForPromptResult() const {
    if (!_promptTcs) throw engine::InvalidOperationError("Popup is not activated");
    return _promptTcs->GetTask();
  }
  engine::Task<> WaitForClose() override { co_await WaitForPromptResult(); }
  engine::TaskBase Prompt() const override { return WaitForPromptResult(); }
  void EndWait(bool isCancelled) override {
    if (!_promptTcs || this->IsLeaving()) return;
    isCancelled ? _promptTcs->TrySetCancelled() : _promptTcs->TrySetResult();
  }

 protected:
  // Comes first in the activation of derived classes.
  engine::Task<bool> Activate() override {
    // Who waits for the result goes on waiting when the popup is updated.
    if (!_promptTcs || _promptTcs->IsCompleted() || this->IsLeaving()) _promptTcs.emplace();
    _closeTask = {};
    this->StayFromNowOn();
    return engine::Task<bool>::From(true);
  }

 private:
  std::optional<engine::TaskCompletionSource<TResult>> _promptTcs;
  engine::Task<> _closeTask;
};

// A view that an animation controller shows and hides.
template <class TView, class TAnimation>
class AAnimatedView : public TView {
 public:
  engine::Ref<TAnimation> animationController;  // found on the view's object unless somebody sets it before

  void OnWake() override {
    if (!animationController) animationController = this->template Get<TAnimation>();
    TView::OnWake();
  }

 protected:
  void InitializeAnimation() override { animationController->Initialize(); }
  engine::Task<> DoShowAnimation() override { return animationController->Show(this); }
  engine::Task<> DoHideAnimation() override { return animationController->Hide(this); }
};

template <class TConfig, class TAnimation>
using AAnimatedPageView = AAnimatedView<APageView<TConfig>, TAnimation>;
template <class TConfig, class TAnimation>
using AAnimatedHUDView = AAnimatedView<AHUDView<TConfig>, TAnimation>;
template <class TConfig, class TAnimation, class TResult>
using AAnimatedPopupView = AAnimatedView<APopupView<TConfig, TResult>, TAnimation>;

// Animated by authored tween sequences; popups answer whether something was done.
template <class TConfig>
using ZelTweenAnimatedPageView = AAnimatedPageView<TConfig, ZelTweenAnimationController>;
template <class TConfig>
using ZelTweenAnimatedHUDView = AAnimatedHUDView<TConfig, ZelTweenAnimationController>;
template <class TConfig>
using ZelTweenAnimatedPopupView = AAnimatedPopupView<TConfig, ZelTweenAnimationController, bool>;
template <class TConfig, class TResult>
using ZelTweenAnimatedPopupPromptView = AAnimatedPopupView<TConfig, ZelTweenAnimationController, TResult>;

// Animated by an animator with the states "Open" and "Close".
template <class TConfig>
using EngineAnimatedPageView = AAnimatedPageView<TConfig, EngineAnimationController>;
template <class TConfig>
using EngineAnimatedHUDView = AAnimatedHUDView<TConfig, EngineAnimationController>;
template <class TConfig>
using EngineAnimatedPopupView = AAnimatedPopupView<TConfig, EngineAnimationController, bool>;
template <class TConfig, class TResult>
using EngineAnimatedPopupPromptView = AAnimatedPopupView<TConfig, EngineAnimationController, TResult>;

}  // namespace vantor
