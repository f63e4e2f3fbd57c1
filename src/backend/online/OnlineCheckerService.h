#pragma once

#include <optional>
#include <vector>

#include "core/services/Service.h"
#include "engine/base/Cancellation.h"
#include "engine/content/DataAsset.h"

namespace vantor {

class AnalyticsObject;
class AnalyticsService;
class MainThreadExecutor;
class PingProxyService;

ENGINE_ENUM(OnlineStatus, ONLINE, OFFLINE);

class OnlineCheckerConfig : public engine::DataAsset {
 public:
  static void Describe(engine::TypeBuilder& type);
  // None, after a word to the log, when the asset is missing.
  static engine::Ptr<OnlineCheckerConfig> Instance();

  float refreshInterval = 5;    // seconds between two checks
  float checkOnFocusDelay = 3;  // seconds from the return of the focus to its check
  bool focusStrategy = true;    // check when the focus returns
  bool refreshStrategy = true;  // check again and again
  bool startupStrategy = true;  // check at the start
};

// Whether the device is online. It is checked at the start, every few seconds while the application has the focus, and
// when the focus returns.
class OnlineCheckerService : public engine::Shared,
                             public IService,
                             public IServiceWithDependencies,
                             public IServiceTimeoutOverride {
 public:
  static constexpr const char* ANALYTICS_USER_PROPERTY_ONLINE_STATE = "is_online";
  using Action = engine::Delegate<void()>;

  static void Describe(engine::TypeBuilder& type);
  OnlineCheckerService();

  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override;
  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;
  int InitTimeoutDelay() const override { return -1; }

  // They check first when nothing is known yet.
  engine::Task<bool> IsOnline();
  engine::Task<OnlineStatus> GetCurrentStatus();
  // These never wait: none, and false, when nothing is known yet.
  std::optional<OnlineStatus> TryGetCurrentStatus() const;
  bool TryIsOnline() const { return TryGetCurrentStatus() == OnlineStatus::ONLINE; }

  // Checks now, or joins the check under way.
  engine::Task<> AsyncOnlineCheck(bool allowProxyCache = false);

  // Runs the action at once, or as soon as the device is online; of equal ones that wait only the last. From any
  // thread; the action runs on the main one.
  void DoWhenOnline(Action action);
  void CancelDoWhenOnline(const Action& action);

  engine::Event<void(OnlineStatus)> OnOnlineStatusChanged;

 private:
  engine::Task<> AsyncOnlineCheckInternal(bool allowProxyCache);
  engine::Task<> CheckOnlineInterval(engine::CancellationToken token);
  engine::Task<> CheckOnFocus();
  engine::Task<> CheckIfOnlineAndProcess(Action action);
  void UpdateStatus(OnlineStatus newStatus);
  void ApplicationOnFocusChanged(bool hasFocus);
  void OnServicesReset();
  void StopInterval();
  void SetEventContext(AnalyticsObject& item);

  engine::Ptr<OnlineCheckerConfig> _onlineCheckerConfig;
  engine::Ref<AnalyticsService> _analytics;
  engine::Ref<MainThreadExecutor> _mainThreadExecutor;
  engine::Ref<PingProxyService> _pingProxy;
  engine::Subscription _focusChanged, _quitting;
  OnlineStatus _currentStatus = OnlineStatus::OFFLINE;
  std::optional<engine::CancellationTokenSource> _cancellationTokenSource;  // of the checks that come by themselves
  engine::Task<> _currentCheckTask;
  bool _isMandatoryCheckNeeded = true;  // the status isn't known
  std::vector<Action> _whenOnlineActions;
};

}  // namespace vantor
