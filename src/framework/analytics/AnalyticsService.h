#pragma once

#include "core/services/Service.h"
#include "core/values/OrderedMap.h"
#include "framework/analytics/AnalyticsContext.h"

namespace vantor {

class AdRevenueEvent;
class AnalyticsObject;
class ConversionEvent;
class IapRevenueEvent;
class UserEvent;
class UserProperties;
struct AdRevenue;
struct IapRevenue;
template <class T>
class EventsController;
class UserEventsController;
class UserPropertiesController;

// The one way to analytics. What is sent here waits until all services have started, gets the context that other
// services add, and goes to the providers: at once, or when the focus has returned. Until then it is stored, so that it
// outlives the program. A user event from before the end of the start-up also leaves early, as a marked copy.
class AnalyticsService : public engine::Shared,
                         public IService,
                         public IServiceWithDependencies,
                         public IInitSensitiveService {
 public:
  static constexpr const char* kEmitter = "AnalyticsService";
  static void Describe(engine::TypeBuilder& type);
  AnalyticsService();
  ~AnalyticsService() override;

  // --- sending: these return at once ---

  void SendEvent(std::string eventName, const AnalyticsContext& context = {}) { SendEvent(eventName, 1, context); }
  void SendEvent(std::string eventName, float value, const AnalyticsContext& context = {});
  void SendIapEvent(IapRevenue purchase, const AnalyticsContext& context = {});
  void SendAdEvent(std::string eventName, AdRevenue ad, const AnalyticsContext& context = {});
  void SendConversionEvent(std::string adjustEventToken, std::string eventName, const AnalyticsContext& context = {});
  void SetUserProperty(std::string propertyName, ParameterValue propertyValue);
  const engine::Ptr<vantor::UserProperties>& UserProperties() const;

  // --- for services that know something about every event ---

  // A setter adds to the parameters of the item that it gets. It replaces the one with the same key, also in the order.
  // Those of events go with a reset of this service.
  //
  //   analytics->AddEventContextSetter("UIService", {this, &UIService::SetEventContext});
  using ContextSetter = engine::Delegate<void(AnalyticsObject&)>;
  void AddEventContextSetter(std::string setterKey, ContextSetter setter);
  void AddUserPropertyContextSetter(std::string setterKey, ContextSetter setter);

  // While a lock is held, what had to wait for the focus waits on. It is for times when the game has the focus back and
  // somebody else has the player: a full-screen advertisement.
  using Lock = engine::TaskCompletionSource<>;
  Lock AddLock();
  void RemoveLock(const Lock& lock);  // once

  // --- for the providers, which decide when and how things travel ---

  template <class T>
  using ProviderEvent = engine::Event<void(const engine::Ptr<T>&)>;
  ProviderEvent<UserEvent> OnEvent;
  ProviderEvent<UserEvent> OnEarlyEvent;
  ProviderEvent<IapRevenueEvent> OnIapRevenue;
  ProviderEvent<AdRevenueEvent> OnAdRevenue;
  ProviderEvent<ConversionEvent> OnConversionEvent;
  ProviderEvent<vantor::UserProperties> OnUserProperty;  // all of them, after each change
  // The early copies since this service started.
  const std::vector<engine::Ptr<UserEvent>>& EarlyUserEvents() const;

  // --- what is the same as long as the program runs ---

  static const std::string& SystemSessionId();
  // Whether nothing had been stored yet when this was first asked.
  static bool IsFreshInstall();

  // --- for the start-up ---

  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override;

  // --- for the controllers ---

  engine::Task<> WaitForServiceInitializationAsync();
  engine::Task<> WaitToBeReadyToProcess();
  void NormalizeEvent(AnalyticsObject& item);
  void NormalizeUserProperty(AnalyticsObject& item);

 private:
  void OnSessionStart(const std::string& reason);
  void OnFocusChanged(bool focusIsOn);
  void OnServicesInitialized();

  engine::Ptr<UserEventsController> _userEventsController;
  engine::Ptr<EventsController<IapRevenueEvent>> _iapRevenueEventsController;
  engine::Ptr<EventsController<AdRevenueEvent>> _adRevenueEventsController;
  engine::Ptr<EventsController<ConversionEvent>> _conversionEventsController;
  engine::Ptr<UserPropertiesController> _userPropertiesController;
  OrderedMap<std::string, ContextSetter> _eventContextSetters, _userPropertyContextSetters;

  std::vector<engine::Task<>> _locks;
  // Completed while the application has the focus, and when all services have started.
  engine::TaskCompletionSource<> _waitForFocusTcs, _waitForServicesManagerInit;
};

}  // namespace vantor
