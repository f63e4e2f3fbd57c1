/*
 * Takes events and user properties from the game and passes each to the controller for its kind,
 * without making the caller wait. AsyncInit starts the controllers and then listens to focus,
 * session and services events, which in turn send events of their own; ResetService takes the
 * listeners off again. Before an item leaves, the registered context setters may add to it and its
 * names are normalized. Two completion sources, one for focus and one for the services' start, are
 * replaced by new ones when their state has to begin again.
 */
#include "framework/analytics/AnalyticsService.h"

#include <filesystem>

#include "core/log/ZelLog.h"
#include "core/services/ServicesManagerEvents.h"
#include "engine/base/App.h"
#include "engine/base/Uuid.h"
#include "engine/base/Waits.h"
#include "engine/types/Describe.h"
#include "framework/analytics/EventsController.h"
#include "framework/analytics/UserPropertiesController.h"
#include "framework/time/SessionEvents.h"

namespace vantor {

using engine::New;
using engine::Task;

void AnalyticsService::Describe(engine::TypeBuilder& type) {
  type.Class<AnalyticsService>("Zelkor.Analytics.AnalyticsService").Base<IService>();
}

AnalyticsService::AnalyticsService()
    : _userEventsController(
          New<UserEventsController>(*this, "AnalyticsCenter.PendingUserEvents", &AnalyticsService::OnEvent)),
      _iapRevenueEventsController(New<EventsController<IapRevenueEvent>>(*this, "AnalyticsCenter.PendingIapEvents",
                                                                         &AnalyticsService::OnIapRevenue)),
      _adRevenueEventsController(New<EventsController<AdRevenueEvent>>(*this, "AnalyticsCenter.PendingAdEvents",
                                                                       &AnalyticsService::OnAdRevenue)),
      _conversionEventsController(New<EventsController<ConversionEvent>>(
          *this, "AnalyticsCenter.PendingConversionEvents", &AnalyticsService::OnConversionEvent)),
      _userPropertiesController(New<UserPropertiesController>(*this, "AnalyticsCenter.UserProperties")) {
  // Starts out as completed, so focus counts as present until a loss of it is reported.
  _waitForFocusTcs.SetResult();
}
AnalyticsService::~AnalyticsService() = default;

// --- start and reset ---

std::vector<const engine::TypeInfo*> AnalyticsService::GetDependencyClasses() const {
  return ServiceTypes<DataCacheLocal>();
}

Task<ServiceInitializationResponse> AnalyticsService::AsyncInit() {
  _userEventsController->Start();
  _iapRevenueEventsController->Start();
  _adRevenueEventsController->Start();
  _conversionEventsController->Start();
  _userPropertiesController->Start();
  SessionEvents::OnFocusChanged().Add(this, &AnalyticsService::OnFocusChanged);
  SessionEvents::OnSessionRestart().Add(this, &AnalyticsService::OnSessionStart);
  ServicesManagerEvents::OnServicesInitialized().Add(this, &AnalyticsService::OnServicesInitialized);
  // Failure ends in the same handler as success, so whoever waits for the services goes on in both
  // cases.
  ServicesManagerEvents::OnServicesInitializationFailed().Add(this, &AnalyticsService::OnServicesInitialized);
  if (engine::App::Current().HasFocus()) _waitForFocusTcs.TrySetResult();  // it may have come back since a reset
  // Sent last, when the controllers have been started.
  OnSessionStart("game launched");
  co_return ServiceInitializationResponse::Success;
}

void AnalyticsService::ResetService() {
  // Each listener added in AsyncInit has its counterpart here. A new one must be entered in both
  // places, or it would be added again at the next start.
  SessionEvents::OnFocusChanged().Remove(this, &AnalyticsService::OnFocusChanged);
  SessionEvents::OnSessionRestart().Remove(this, &AnalyticsService::OnSessionStart);
  ServicesManagerEvents::OnServicesInitialized().Remove(this, &AnalyticsService::OnServicesInitialized);
  ServicesManagerEvents::OnServicesInitializationFailed().Remove(this, &AnalyticsService::OnServicesInitialized);
  _eventContextSetters.clear();
  _locks.clear();
  // A source that is still open is kept, so that tasks already waiting on it are released by the
  // next start. Replacing it would leave them waiting on one that nobody completes.
  if (_waitForServicesManagerInit.IsCompleted()) _waitForServicesManagerInit = {};
}

// May be called when the source is already completed, which TrySetResult allows.
void AnalyticsService::OnServicesInitialized() { _waitForServicesManagerInit.TrySetResult(); }

void AnalyticsService::OnSessionStart(const std::string& reason) {
  SendEvent("session_start", {{"session_start_reason", reason}});
}

// --- sending ---

void AnalyticsService::SendEvent(std::string eventName, float value, const AnalyticsContext& context) {
  // Send returns a task that nobody awaits here; Forget lets it run on by itself. The same holds
  // for the other senders below.
  _userEventsController->Send(New<UserEvent>(std::move(eventName), value, context)).Forget();
}
void AnalyticsService::SendIapEvent(IapRevenue purchase, const AnalyticsContext& context) {
  _iapRevenueEventsController->Send(New<IapRevenueEvent>(std::move(purchase), context)).Forget();
}
void AnalyticsService::SendAdEvent(std::string eventName, AdRevenue ad, const AnalyticsContext& context) {
  _adRevenueEventsController->Send(New<AdRevenueEvent>(std::move(eventName), std::move(ad), context)).Forget();
}
void AnalyticsService::SendConversionEvent(std::string adjustEventToken, std::string eventName,
                                           const AnalyticsContext& context) {
  _conversionEventsController->Send(New<ConversionEvent>(std::move(adjustEventToken), std::move(eventName), context))
      .Forget();
}
void AnalyticsService::SetUserProperty(std::string propertyName, ParameterValue propertyValue) {
  _userPropertiesController->Send(std::move(propertyName), std::move(propertyValue)).Forget();
}

const engine::Ptr<UserProperties>& AnalyticsService::UserProperties() const {
  return _userPropertiesController->Properties();
}
const std::vector<engine::Ptr<UserEvent>>& AnalyticsService::EarlyUserEvents() const {
  return _userEventsController->EarlyAnalyticItems();
}

// --- context ---

void AnalyticsService::AddEventContextSetter(std::string setterKey, ContextSetter setter) {
  // A second setter under the same key replaces the first, so registering again does not apply it
  // twice.
  _eventContextSetters.insert_or_assign(std::move(setterKey), std::move(setter));
}
void AnalyticsService::AddUserPropertyContextSetter(std::string setterKey, ContextSetter setter) {
  _userPropertyContextSetters.insert_or_assign(std::move(setterKey), std::move(setter));
}

void AnalyticsService::NormalizeEvent(AnalyticsObject& item) {
  for (const auto& [key, setter] : _eventContextSetters) {
    // Each setter has its own try, so one that throws is logged and the others still run. What it
    // added before it threw stays in the event.
    try {
      setter(item);
    } catch (...) {
      const std::exception_ptr error = std::current_exception();
      ZelLog::Error(kEmitter, "Failed to apply context from setter " + key + " to event " + item.Key() +
                                  ". Error: " + engine::MessageOf(error));
      ZelLog::Exception(kEmitter, error);
    }
  }
  // Comes after the setters, so that the names they add are brought into lower snake case too.
  item.Normalize(true);
}

void AnalyticsService::NormalizeUserProperty(AnalyticsObject& item) {
  for (const auto& [key, setter] : _userPropertyContextSetters) setter(item);
  // Properties do not get their id as a parameter, unlike events.
  item.Normalize(false);
}

// --- when things may leave ---

Task<> AnalyticsService::WaitForServiceInitializationAsync() { return _waitForServicesManagerInit.GetTask(); }

Task<> AnalyticsService::WaitToBeReadyToProcess() {
  while (!_waitForFocusTcs.IsCompleted()) {
    co_await _waitForFocusTcs.GetTask();
    if (_locks.empty()) co_return;
    co_await engine::WhenAll({_locks.begin(), _locks.end()});
  }
}

void AnalyticsService::OnFocusChanged(bool focusIsOn) {
  if (focusIsOn) {
    // Does nothing when the source is already completed, as when focus is reported twice in a row.
    _waitForFocusTcs.TrySetResult();
  } else if (_waitForFocusTcs.IsCompleted()) {
    // Only a completed source is replaced. At a second loss in a row the open one stays, and those
    // who wait on it are released when focus returns.
    _waitForFocusTcs = {};
  }
  SendEvent(focusIsOn ? "gain_focus" : "lose_focus");
}

AnalyticsService::Lock AnalyticsService::AddLock() {
  Lock lock;
  // The list holds the lock's task; the caller keeps the lock itself and hands it to RemoveLock to
  // complete that task.
  _locks.push_back(lock.GetTask());
  return lock;
}

void AnalyticsService::RemoveLock(const Lock& lock) {
  // Taken off the list before it is completed, so code that resumes on the result no longer finds
  // it there.
  std::erase(_locks, lock.GetTask());
  lock.SetResult();
}

// --- what is the same as long as the program runs ---

const std::string& AnalyticsService::SystemSessionId() {
  struct Kept {
    // Whole seconds since 1970, an underscore and a uuid, as in "1700000000_" followed by the
    // uuid. It is made at the first call and stays the same for this App.
    std::string id = std::to_string(std::chrono::floor<std::chrono::seconds>(engine::App::Current().Clock().UtcNow())
                                        .time_since_epoch()
                                        .count()) +
                     "_" + engine::NewUuid();
  };
  return engine::App::Current().Static<Kept>().id;
}

bool AnalyticsService::IsFreshInstall() {
  struct Kept {
    // Fresh means that there is neither a storage folder nor any stored key. The answer of the
    // first call is kept, so it still holds after the game has written its first files, but that
    // call has to come before them.
    bool isFresh = !std::filesystem::exists(FileStorage::StoragePath()) && FileStorage::GetKeys().empty();
  };
  return engine::App::Current().Static<Kept>().isFresh;
}

}  // namespace vantor
