/*
 * Brings every call to the SDK onto the main thread through the executor, and turns its callbacks
 * into tasks. Tracking and questions first await the one shared Init, which starts the SDK if
 * needed and polls until it reports itself enabled; only then is their own action queued. Whether
 * the SDK was started is kept with the app and not with the wrapper, so a new wrapper after a
 * reset finds it.
 */
#include "analytics/partners/AdjustWrapper.h"

#include "core/async/MainThreadExecutor.h"
#include "engine/base/App.h"
#include "engine/base/Waits.h"
#include "framework/analytics/AnalyticsService.h"

namespace vantor {

using engine::Task;
using engine::TaskCompletionSource;

namespace {

// The SDK outlives the services.
struct AdjustState {
  // isStarted is set when Start has been called, hasRun once the SDK has said that it is enabled.
  // The first without the second means a start under way.
  bool isStarted = false, hasRun = false;
};

}  // namespace

AdjustWrapper::AdjustWrapper(engine::Ptr<IAdjustSdk> sdk, AdjustSdkConfig config,
                             engine::Ref<MainThreadExecutor> mainThreadExecutor,
                             engine::Ref<AnalyticsService> analytics)
    : _sdk(std::move(sdk)),
      _config(std::move(config)),
      _mainThreadExecutor(std::move(mainThreadExecutor)),
      _analytics(std::move(analytics)) {}

// The action ends the task, which may be in an answer of the SDK. The first answer counts.
template <class T>
Task<T> AdjustWrapper::ExecuteInUpdate(Action<T> action) {
  const TaskCompletionSource<T> done;
  // The action holds the SDK and the source by value, as it runs after this method has returned.
  _mainThreadExecutor->ExecuteInUpdate([sdk = _sdk, action = std::move(action), done] { action(*sdk, done); });
  return done.GetTask();
}

Task<> AdjustWrapper::Init() {
  if (!_init) _init = Start();
  return _init;
}

// An SDK that runs since an earlier start of the services, or is about to, isn't started again; one that has ended is.
Task<> AdjustWrapper::Start() {
  AdjustState& state = engine::App::Current().Static<AdjustState>();
  // Only an SDK that was seen running and no longer is loses its marks. One that is still starting
  // keeps them, or it would be started twice.
  if (state.hasRun && !co_await IsInitialized()) state = {};
  const bool isStartedNow =
      co_await ExecuteInUpdate<bool>([&state, config = _config](IAdjustSdk& sdk, TaskCompletionSource<bool> done) {
        const bool wasStarted = state.isStarted;
        if (!wasStarted) sdk.Start(config);
        state.isStarted = true;  // not before: a reset of the services drops what waits for the update
        done.SetResult(!wasStarted);
      });
  if (isStartedNow) _analytics->SendEvent("triggered_adjust_start");
  while (!co_await IsInitialized()) co_await engine::RealSeconds(0.25);
  // The loop has no limit: with an SDK that is never enabled this isn't reached, and whatever
  // awaits Init goes on waiting.
  state.hasRun = true;
}

// Doesn't await Init, whose own loop calls this: each would wait for the other.
Task<bool> AdjustWrapper::IsInitialized() {
  return ExecuteInUpdate<bool>([](IAdjustSdk& sdk, TaskCompletionSource<bool> done) {
    sdk.IsEnabled([done](bool isEnabled) { done.TrySetResult(isEnabled); });
  });
}

Task<std::string> AdjustWrapper::Ask(void (IAdjustSdk::*question)(std::function<void(std::string)>)) {
  co_await Init();
  co_return co_await ExecuteInUpdate<std::string>([question](IAdjustSdk& sdk, TaskCompletionSource<std::string> done) {
    (sdk.*question)([done](std::string answer) { done.TrySetResult(std::move(answer)); });
  });
}

Task<bool> AdjustWrapper::AddSessionCallbackParameter(std::string key, std::string value) {
  return ExecuteInUpdate<bool>([key, value](IAdjustSdk& sdk, TaskCompletionSource<bool> done) {
    sdk.AddGlobalCallbackParameter(key, value);
    done.TrySetResult(true);
  });
}

Task<> AdjustWrapper::ExecuteWhenStarted(std::function<void(IAdjustSdk&)> call) {
  co_await Init();
  // Queued anew, since the SDK may answer on any thread and the wait may end there. The task ends
  // when the call is queued, not when it is made.
  _mainThreadExecutor->ExecuteInUpdate([sdk = _sdk, call] { call(*sdk); });
}

void AdjustWrapper::RemoveSessionCallbackParameter(std::string key) {
  ExecuteWhenStarted([key](IAdjustSdk& sdk) { sdk.RemoveGlobalCallbackParameter(key); }).Forget();
}
void AdjustWrapper::TrackEvent(AdjustEvent event) {
  ExecuteWhenStarted([event](IAdjustSdk& sdk) { sdk.TrackEvent(event); }).Forget();
}
void AdjustWrapper::TrackAdRevenue(AdjustAdRevenue revenue) {
  ExecuteWhenStarted([revenue](IAdjustSdk& sdk) { sdk.TrackAdRevenue(revenue); }).Forget();
}

}  // namespace vantor
