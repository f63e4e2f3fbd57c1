/*
 * Drives the loading screen: progress goes to the bar, and a failure becomes a question whose
 * answer the caller awaits. OnFailure opens a popup and waits; the retry button completes that
 * wait through _failureTsc and restarts the clock that holds back the next popup. The support
 * buttons open a mail link filled with the app's version, the ids known so far and the
 * initialization error. A failure can come while the view is off, so OnEnable brings the popup in
 * line with one that is still unanswered.
 */
#include "ui/loading/LoadingScreenView.h"

#include <fmt/format.h>

#include <cctype>

#include "backend/identity/DeviceIdService.h"
#include "backend/identity/ZelLogin.h"
#include "backend/online/AppChecker.h"
#include "core/services/GetService.h"
#include "engine/base/App.h"
#include "engine/interface/InterfaceTweens.h"
#include "engine/system/Application.h"
#include "engine/system/Device.h"
#include "engine/types/Describe.h"
#include "framework/analytics/AnalyticsService.h"
#include "framework/startup/ServicesInitializer.h"
#include "session/identity/AnalyticsUserIdService.h"
#include "ui/components/ButtonView.h"
#include "ui/components/ProgressBarView.h"

namespace vantor {

using namespace engine;

namespace {

double RealTime() { return App::Current().Clock().RealTime(); }

// Services are asked for with TryGetService, as a failed start may not have brought them up. An id
// that is missing or empty gets no line.
std::string SupportMailBody() {
  std::string body = fmt::format(
      "\n{:->67}\nAdd any additional infos above the line\n\nLoading issue:\n"
      "\tApp Version: {} ({})\n\tPlatform: {}",
      "", Application::Version(), Application::BuildNumber(), Device::Current().platform);
  const auto add = [&](const char* name, const std::string& id) {
    if (!id.empty()) body += fmt::format("\n\t{}: {}", name, id);
  };
  const ServicesManager& services = ServicesManager::Instance();
  if (const auto user = services.TryGetService<AnalyticsUserIdService>()) add("Analytics User Id", user->UserId());
  if (const auto device = services.TryGetService<DeviceIdService>()) add("Device Id", device->DeviceIdentifier());
  if (const auto login = services.TryGetService<ZelLogin>()) add("Authentication Id", login->GetAuthID());
  const std::string error = ServicesInitializer::GetInitializationError();
  if (!error.empty()) body += "\n\nError found:\n\n" + error;
  return body;
}

}  // namespace

void ALoadingScreenView::Describe(TypeBuilder& type) {
  type.Class<ALoadingScreenView>("Zelkor.GameLoading.ALoadingScreenView").Base<Component>();
}

// The field names are the keys that templates use, so a rename here breaks their data.
void LoadingScreenView::Describe(TypeBuilder& type) {
  type.Class<LoadingScreenView>("Zelkor.GameLoading.LoadingScreenView")
      .Base<ALoadingScreenView>()
      .Field("_canvasGroup", &LoadingScreenView::_canvasGroup)
      .Field("_progressBar", &LoadingScreenView::_progressBar)
      .Option("Required")
      .Field("_failurePopup", &LoadingScreenView::_failurePopup)
      .Option("Required")
      .Field("_retryButton", &LoadingScreenView::_retryButton)
      .Option("Required")
      .Field("_failureSupportButton", &LoadingScreenView::_failureSupportButton)
      .Option("Required")
      .Field("_timeoutSupportButton", &LoadingScreenView::_timeoutSupportButton)
      .Option("Required")
      .Field("_supportAddress", &LoadingScreenView::_supportAddress)
      .Field("_fadeDurationMs", &LoadingScreenView::_fadeDurationMs);
}

void LoadingScreenView::OnStart() { _timeSinceLastLoadingStart = RealTime(); }

// Listeners are added on enabling and removed on disabling, so a tap is handled once however often
// the view is toggled. ShowTimeoutSupportButton has to come after the enabling, which hides that
// button.
void LoadingScreenView::OnEnable() {
  _retryButton->OnClick.Add(this, &LoadingScreenView::RetryInitialization);
  _failureSupportButton->OnClick.Add(this, &LoadingScreenView::RequestFailureSupport);
  _timeoutSupportButton->OnClick.Add(this, &LoadingScreenView::RequestFailureSupport);
  HideTimeoutSupportButton();
  // A start can fail before the view is switched on.
  _failurePopup->SetActive(_failureTsc && !_failureTsc->IsCompleted());
}

void LoadingScreenView::OnDisable() {
  _retryButton->OnClick.Remove(this, &LoadingScreenView::RetryInitialization);
  _failureSupportButton->OnClick.Remove(this, &LoadingScreenView::RequestFailureSupport);
  _timeoutSupportButton->OnClick.Remove(this, &LoadingScreenView::RequestFailureSupport);
}

// --- progress ---

void LoadingScreenView::SetLoadingProgress(float progress, float durationSeconds) {
  _progressBar->SetProgress(progress, durationSeconds, true);
}
void LoadingScreenView::SetLoadingProgress(float progress, std::string title, float durationSeconds) {
  _progressBar->SetProgress(progress, std::move(title), durationSeconds, true);
}
Task<> LoadingScreenView::WaitForAnimationEnd() { return _progressBar->WaitForAnimationEnd(); }

Task<> LoadingScreenView::Close(bool isImmediate) {
  // Taken before the fade, since the component may be gone by its end.
  const Ref object(&Owner());
  _progressBar->StopAnimation();
  if (!isImmediate) co_await TweenAlpha(*_canvasGroup, 0, _fadeDurationMs).SetUnscaled().Ended();
  Destroy(object);
}

// --- failures ---

Task<FAILURE_RESPONSE> LoadingScreenView::OnFailure() {
  // A try begun at 10.0 that fails at 10.1 waits another 0.4 seconds. Until OnStart has run, the
  // begin counts as 0.
  const double rest = _timeSinceLastLoadingStart + COOLDOWN_TIME_BETWEEN_FAILURES - RealTime();
  if (rest > 0) co_await RealSeconds(rest);
  // The view may have been destroyed during the wait, and then its members must not be touched.
  if (!IsAlive()) throw CancelledError();
  // A source takes one result only, so a new failure needs a new one.
  _failureTsc.emplace();
  _progressBar->SetText("Failed loading services !");
  _failurePopup->SetActive(true);
  co_return co_await _failureTsc->GetTask();
}

void LoadingScreenView::RetryInitialization() {
  // Popup and time are dealt with before the result is set, because that may resume the caller,
  // whose next try can fail and read the time at once.
  _failurePopup->SetActive(false);
  _timeSinceLastLoadingStart = RealTime();
  if (_failureTsc) _failureTsc->TrySetResult(FAILURE_RESPONSE::RETRY);
}

void LoadingScreenView::HideTimeoutSupportButton() { _timeoutSupportButton->Owner().SetActive(false); }
void LoadingScreenView::ShowTimeoutSupportButton() { _timeoutSupportButton->Owner().SetActive(true); }

void LoadingScreenView::RequestFailureSupport() {
  if (const auto analytics = TryGetService<AnalyticsService>()) {
    analytics->SendEvent("requested_support");
  }
  const std::string subject = fmt::format("Loading issue on {}", Application::ProductName());
  // Subject and body are escaped, or an & in the error text would end the body early.
  AppChecker::OpenURL("mailto:" + _supportAddress + "?subject=" + EscapeUrl(subject) +
                      "&body=" + EscapeUrl(SupportMailBody()));
}

std::string LoadingScreenView::EscapeUrl(std::string_view text) {
  std::string escaped;
  for (const char c : text) {
    // Bytes above 127 can be negative as char, which isalnum does not allow, hence the cast. UTF-8
    // is escaped byte by byte: é becomes %C3%A9.
    const bool isPlain =
        std::isalnum(static_cast<unsigned char>(c)) != 0 || std::string_view("-._~").find(c) != std::string_view::npos;
    escaped += isPlain ? std::string(1, c) : fmt::format("%{:02X}", static_cast<unsigned char>(c));
  }
  return escaped;
}

}  // namespace vantor
