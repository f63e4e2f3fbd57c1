/*
 * Keeps one online or offline status, taken from the pings of PingProxyService. The start, the
 * interval, the return of the focus and outside callers all go through AsyncOnlineCheck, which
 * shares one running task among them. When it ends, the status is updated, listeners hear of a
 * change, and then the waiting actions run if the device is online. _isMandatoryCheckNeeded marks
 * the status as unknown, which makes the next GetCurrentStatus check first.
 */
#include "backend/online/OnlineCheckerService.h"

#include "backend/online/PingProxyService.h"
#include "core/async/MainThreadExecutor.h"
#include "core/async/TasksExtensions.h"
#include "core/log/ZelLog.h"
#include "core/services/ConfigGetter.h"
#include "core/services/ServicesManager.h"
#include "core/services/ServicesManagerEvents.h"
#include "engine/base/App.h"
#include "engine/base/Waits.h"
#include "engine/system/Device.h"
#include "engine/types/Describe.h"
#include "framework/analytics/AnalyticsObject.h"
#include "framework/analytics/AnalyticsService.h"

namespace vantor {

namespace {

constexpr const char* kEmitter = "OnlineCheckerService";

}  // namespace

void OnlineCheckerConfig::Describe(engine::TypeBuilder& type) {
  type.Class<OnlineCheckerConfig>("Zelkor.OnlineChecker.OnlineCheckerConfig")
      .Base<engine::DataAsset>()
      .Field("refreshInterval", &OnlineCheckerConfig::refreshInterval)
      .Field("checkOnFocusDelay", &OnlineCheckerConfig::checkOnFocusDelay)
      .Field("focusStrategy", &OnlineCheckerConfig::focusStrategy)
      .Field("refreshStrategy", &OnlineCheckerConfig::refreshStrategy)
      .Field("startupStrategy", &OnlineCheckerConfig::startupStrategy);
}

engine::Ptr<OnlineCheckerConfig> OnlineCheckerConfig::Instance() {
  return ConfigGetter::GetConfigOrCreateInEditor<OnlineCheckerConfig>("ZelkorServices/Core", "OnlineChecker");
}

void OnlineCheckerService::Describe(engine::TypeBuilder& type) {
  type.Class<OnlineCheckerService>("Zelkor.OnlineChecker.OnlineCheckerService").Base<IService>();
}

OnlineCheckerService::OnlineCheckerService() {
  // ResetService leaves this subscription in place, so it needs to be made just once, here, and
  // not on each start.
  ServicesManagerEvents::OnServicesReset().Add(this, &OnlineCheckerService::OnServicesReset);
}

std::vector<const engine::TypeInfo*> OnlineCheckerService::GetDependencyClasses() const {
  return ServiceTypes<AnalyticsService, MainThreadExecutor, PingProxyService>();
}

engine::Task<ServiceInitializationResponse> OnlineCheckerService::AsyncInit() {
  BindService(_analytics);
  BindService(_mainThreadExecutor);
  BindService(_pingProxy);
  _onlineCheckerConfig = OnlineCheckerConfig::Instance();
  if (!_onlineCheckerConfig) throw engine::InvalidOperationError("The online status has no settings.");

  // The cached ping will do here, because PingProxyService is a dependency and has pinged in its
  // own start. Without this strategy the status stays unknown until something else checks.
  if (_onlineCheckerConfig->startupStrategy) co_await AsyncOnlineCheck(true);
  engine::App& app = engine::App::Current();
  // The interval and the focus check both take their token from this source, so it has to exist
  // before either can begin. ResetService cancels it, hence a new one for each start.
  _cancellationTokenSource.emplace();
  if (_onlineCheckerConfig->refreshStrategy) CheckOnlineInterval(_cancellationTokenSource->Token()).Forget();
  if (_onlineCheckerConfig->focusStrategy) {
    _focusChanged = app.FocusChanged.Subscribe(this, &OnlineCheckerService::ApplicationOnFocusChanged);
  }
  _quitting = app.Quitting.Subscribe(this, &OnlineCheckerService::StopInterval);
  _analytics->AddEventContextSetter(kEmitter, {this, &OnlineCheckerService::SetEventContext});
  co_return ServiceInitializationResponse::Success;
}

void OnlineCheckerService::ResetService() {
  _quitting.Dispose();
  _focusChanged.Dispose();
  StopInterval();
  _whenOnlineActions.clear();
}

void OnlineCheckerService::StopInterval() { SafeCancel(_cancellationTokenSource); }

void OnlineCheckerService::OnServicesReset() {
  // A known online status outlives the reset. An offline or unknown one has to be checked again
  // before it is given out.
  if (!TryIsOnline()) _isMandatoryCheckNeeded = true;
}

// --- the status ---

engine::Task<bool> OnlineCheckerService::IsOnline() { co_return co_await GetCurrentStatus() == OnlineStatus::ONLINE; }

engine::Task<OnlineStatus> OnlineCheckerService::GetCurrentStatus() {
  // When this check is cancelled by a reset, the flag stays set and the next caller checks again.
  if (_isMandatoryCheckNeeded) co_await AsyncOnlineCheck();
  co_return _currentStatus;
}

std::optional<OnlineStatus> OnlineCheckerService::TryGetCurrentStatus() const {
  return _isMandatoryCheckNeeded ? std::nullopt : std::optional(_currentStatus);
}

engine::Task<> OnlineCheckerService::AsyncOnlineCheck(bool allowProxyCache) {
  // Whoever joins a running check gets its result, even one that rests on a cached ping, whatever
  // the joiner passed for allowProxyCache.
  if (!_currentCheckTask || _currentCheckTask.IsCompleted()) {
    _currentCheckTask = AsyncOnlineCheckInternal(allowProxyCache);
  }
  return _currentCheckTask;
}

engine::Task<> OnlineCheckerService::AsyncOnlineCheckInternal(bool allowProxyCache) {
  const PingResult result = (co_await _pingProxy->PingAsync(allowProxyCache))->Result;
  const bool isOnline = result == PingResult::Success;
  // Set before UpdateStatus, so that a listener that calls TryGetCurrentStatus from within the
  // event already finds the status known.
  _isMandatoryCheckNeeded = result == PingResult::Cancelled;  // a reset says nothing about the network
  UpdateStatus(isOnline ? OnlineStatus::ONLINE : OnlineStatus::OFFLINE);
  if (!isOnline) co_return;
  // The list is emptied before the first action runs. Each action thus runs once, and one that
  // registers a new action doesn't change the vector under the loop. A failing action is logged
  // and the others still run.
  for (const Action& action : std::exchange(_whenOnlineActions, {})) {
    try {
      action();
    } catch (...) {
      ZelLog::Exception(kEmitter, std::current_exception());
    }
  }
}

void OnlineCheckerService::UpdateStatus(OnlineStatus newStatus) {
  // exchange returns the former status, so an equal one raises no event and sets no property. As
  // the status begins as OFFLINE, a first check that fails is silent, while a first success is
  // reported.
  if (std::exchange(_currentStatus, newStatus) == newStatus) return;
  OnOnlineStatusChanged.Raise(newStatus);
  _analytics->SetUserProperty(ANALYTICS_USER_PROPERTY_ONLINE_STATE, newStatus == OnlineStatus::ONLINE);
}

void OnlineCheckerService::SetEventContext(AnalyticsObject& item) {
  // An unknown status is reported as false, since an event can't wait for a check.
  AddParameter(item.Parameters(), ANALYTICS_USER_PROPERTY_ONLINE_STATE, TryIsOnline());
}

// --- checks that come by themselves ---

engine::Task<> OnlineCheckerService::CheckOnlineInterval(engine::CancellationToken token) {
  while (true) {
    // The delay stands outside the try: an exception from it ends the loop, while a failed check
    // is only logged and the next round follows. Without the focus a round is skipped, and the
    // whole interval passes before the next one.
    co_await engine::Delay(_onlineCheckerConfig->refreshInterval, token);
    if (!engine::App::Current().HasFocus()) continue;
    try {
      co_await AsyncOnlineCheck();
    } catch (...) {
      ZelLog::Exception(kEmitter, std::current_exception());
    }
  }
}

void OnlineCheckerService::ApplicationOnFocusChanged(bool hasFocus) {
  if (hasFocus) CheckOnFocus().Forget();
}

engine::Task<> OnlineCheckerService::CheckOnFocus() {
  const bool isReachable = engine::Device::Current().reachability() != engine::NetworkReachability::NotReachable;
  // A device without a network goes offline at once, without the delay or a ping. If it already
  // counts as offline, the delayed check below still follows.
  if (!isReachable && _currentStatus == OnlineStatus::ONLINE) {
    UpdateStatus(OnlineStatus::OFFLINE);
    co_return;
  }
  co_await engine::Delay(_onlineCheckerConfig->checkOnFocusDelay, _cancellationTokenSource->Token());
  co_await AsyncOnlineCheck();
}

// --- actions that wait ---

void OnlineCheckerService::DoWhenOnline(Action action) {
  engine::App& app = engine::App::Current();
  if (!app.IsMainThread()) {
    return app.Post([self = engine::Ref<OnlineCheckerService>(this), action = std::move(action)] {
      // The service may be gone by the time the posted call runs.
      if (self) self->DoWhenOnline(action);
    });
  }
  _mainThreadExecutor->RunTask(CheckIfOnlineAndProcess(std::move(action))).Forget();
}

engine::Task<> OnlineCheckerService::CheckIfOnlineAndProcess(Action action) {
  if (co_await IsOnline()) {
    action();
  } else {
    // An equal action that already waits is removed first, so the new one goes to the end: with A,
    // B waiting, adding A again gives B, A.
    std::erase(_whenOnlineActions, action);
    _whenOnlineActions.push_back(std::move(action));
  }
}

void OnlineCheckerService::CancelDoWhenOnline(const Action& action) { std::erase(_whenOnlineActions, action); }

}  // namespace vantor
