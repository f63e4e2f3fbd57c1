#pragma once

#include "analytics/partners/AdjustSdk.h"
#include "engine/base/Task.h"

namespace vantor {

class AnalyticsService;
class MainThreadExecutor;

// The only way to the attribution SDK. It starts the SDK once, and what is tracked or asked before it runs waits.
class AdjustWrapper : public engine::Shared {
 public:
  AdjustWrapper(engine::Ptr<IAdjustSdk> sdk, AdjustSdkConfig config, engine::Ref<MainThreadExecutor> mainThreadExecutor,
                engine::Ref<AnalyticsService> analytics);

  engine::Task<> Init();  // ends when the SDK runs, which may be never
  engine::Task<bool> IsInitialized();
  engine::Task<std::string> GetAdid() { return Ask(&IAdjustSdk::GetAdid); }
  engine::Task<std::string> GetGpsAdid() { return Ask(&IAdjustSdk::GetGoogleAdId); }
  // Doesn't wait for the start, whose first requests are to have it already.
  engine::Task<bool> AddSessionCallbackParameter(std::string key, std::string value);
  void RemoveSessionCallbackParameter(std::string key);
  void TrackEvent(AdjustEvent event);
  void TrackAdRevenue(AdjustAdRevenue revenue);

 private:
  template <class T>
  using Action = std::function<void(IAdjustSdk& sdk, engine::TaskCompletionSource<T> done)>;
  template <class T>
  engine::Task<T> ExecuteInUpdate(Action<T> action);
  engine::Task<> Start();
  engine::Task<std::string> Ask(void (IAdjustSdk::*question)(std::function<void(std::string)>));
  engine::Task<> ExecuteWhenStarted(std::function<void(IAdjustSdk&)> call);

  const engine::Ptr<IAdjustSdk> _sdk;
  const AdjustSdkConfig _config;
  const engine::Ref<MainThreadExecutor> _mainThreadExecutor;
  const engine::Ref<AnalyticsService> _analytics;
  engine::Task<> _init;  // one for all who wait
};

}  // namespace vantor
