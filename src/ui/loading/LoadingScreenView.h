#pragma once

#include <optional>

#include "ui/loading/ALoadingScreenView.h"

namespace engine {
class CanvasGroup;
}

namespace vantor {
class ButtonView;
class TextualProgressBarView;

// The loading screen: a progress bar with a text, a popup that offers another try after a failure, and buttons that
// write to the support.
class LoadingScreenView : public ALoadingScreenView {
 public:
  // Seconds from the begin of a try to the popup that tells of its failure, at least; else nobody would see the try.
  static constexpr double COOLDOWN_TIME_BETWEEN_FAILURES = 0.5;
  static void Describe(engine::TypeBuilder& type);

  void SetLoadingProgress(float progress, float durationSeconds) override;
  void SetLoadingProgress(float progress, std::string title, float durationSeconds) override;
  engine::Task<> WaitForAnimationEnd() override;
  engine::Task<FAILURE_RESPONSE> OnFailure() override;
  void HideTimeoutSupportButton() override;
  void ShowTimeoutSupportButton() override;
  engine::Task<> Close(bool isImmediate) override;

  // For a part of a link: everything but letters, digits and "-._~" as %XX.
  static std::string EscapeUrl(std::string_view text);

  void OnStart() override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  void RetryInitialization();
  void RequestFailureSupport();

  engine::Ref<engine::CanvasGroup> _canvasGroup;
  engine::Ref<TextualProgressBarView> _progressBar;
  engine::Ref<engine::SceneObject> _failurePopup;
  engine::Ref<ButtonView> _retryButton, _failureSupportButton, _timeoutSupportButton;
  std::string _supportAddress;
  float _fadeDurationMs = 0.5f;  // in seconds, whatever its name says

  std::optional<engine::TaskCompletionSource<FAILURE_RESPONSE>> _failureTsc;
  double _timeSinceLastLoadingStart = 0;  // when the present try began, in real time
};

}  // namespace vantor
