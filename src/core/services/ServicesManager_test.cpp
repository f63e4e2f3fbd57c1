/*
 * Tests how services are initialised, found, waited for and reset, and how start-up events reach
 * their listeners. Each test makes a TestApp, whose Seconds and Await let time pass and whose log
 * can be searched. Slow and Dialog are services with an adjustable duration, error and time limit,
 * and Register puts them into the registry without starting them.
 */
#include "core/services/ServicesManager.h"

#include <gtest/gtest.h>

#include "core/services/ServicesManagerEvents.h"
#include "engine/base/Testing.h"
#include "engine/base/Waits.h"

namespace vantor {
namespace {

using engine::New;
using engine::Ptr;
using engine::Task;
using Response = ServiceInitializationResponse;

// Initialises in so many seconds, and fails with an error when told.
class Slow : public engine::Shared, public IService {
 public:
  Task<Response> AsyncInit() override {
    ++inits;
    // With 0 seconds there is no wait at all, which is what lets the case with a limit of 0
    // succeed.
    if (seconds > 0) co_await engine::Delay(seconds);
    if (broken) throw engine::InvalidOperationError("broken");
    co_return Response::Success;
  }
  void ResetService() override { ++resets; }

  double seconds = 0;
  bool broken = false;
  int inits = 0, resets = 0;
};

// Its limit of 1 second takes the place of the one passed to InitializeService.
class Dialog : public Slow, public IUserInteractiveService, public IServiceTimeoutOverride {
 public:
  int InitTimeoutDelay() const override { return limit; }
  int limit = 1;
};

template <class T>
Ptr<ServiceWrapper> Register(const Ptr<T>& service) {
  auto wrapper = New<ServiceWrapper>(engine::TypeInfoOf<T>(), service);
  ServicesManager::Instance().RegisterService(engine::TypeInfoOf<T>(), wrapper);
  return wrapper;
}

TEST(ServiceWrapperTest, EndsWithTheResponseTheTimeOutOrTheError) {
  struct Case {
    double seconds;
    int limit;
    bool broken;
    ServiceStatus status;
    std::string details;
  };
  // The pairs around a limit of 0 show that only an initialisation without a wait beats it; 20
  // seconds with -1 shows that a negative limit never ends the attempt. The errors thrown at once
  // and after 0.5 seconds must both give details that start with the message, followed by a line
  // break and the stack trace.
  const Case cases[] = {
      {0, 0, false, ServiceStatus::SUCCESS, ""},          {0.05, 0, false, ServiceStatus::FAILURE, "Timeout"},
      {2, 1, false, ServiceStatus::FAILURE, "Timeout"},   {2, 3, false, ServiceStatus::SUCCESS, ""},
      {20, -1, false, ServiceStatus::SUCCESS, ""},        {0, 1, true, ServiceStatus::FAILURE, "broken\n"},
      {0.5, 1, true, ServiceStatus::FAILURE, "broken\n"},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(std::to_string(c.seconds) + " of " + std::to_string(c.limit));
    // Made anew for each case, so that the log checked below holds nothing from the case before.
    engine::TestApp test;
    auto service = New<Slow>();
    service->seconds = c.seconds;
    service->broken = c.broken;
    auto wrapper = New<ServiceWrapper>(engine::TypeInfoOf<Slow>(), service);
    const auto response = test.Await(wrapper->InitializeService(c.limit));
    EXPECT_EQ(response.status, c.status);
    EXPECT_TRUE(response.details.starts_with(c.details)) << response.details;
    EXPECT_EQ(wrapper->Status(), c.status);
    EXPECT_EQ(wrapper->Stats().name, "Slow");
    EXPECT_EQ(test.log.empty(), c.status == ServiceStatus::SUCCESS);
  }
}

TEST(ServiceWrapperTest, OnlyFocusedTimeWithoutThePlayerCounts) {
  engine::TestApp test;
  auto dialog = New<Dialog>();
  dialog->seconds = 60;
  auto wrapper = New<ServiceWrapper>(engine::TypeInfoOf<Dialog>(), dialog);
  // The 1000 seconds are overruled by the dialog's own limit of 1.
  auto init = wrapper->InitializeService(1000);
  test.Seconds(0.5);
  test.app.SetFocus(false);
  test.Seconds(10);
  test.app.SetFocus(true);
  dialog->OnUserInteractionStart.Raise();
  test.Seconds(10);
  dialog->OnUserInteractionEnd.Raise();
  test.Seconds(0.3);
  // So far 0.5 + 0.3 = 0.8 seconds count; the 10 without focus and the 10 with the player don't.
  EXPECT_FALSE(init.IsCompleted());
  test.Seconds(0.5);
  // Now 1.3 seconds would count, which is past the limit of 1, although the initialisation itself
  // would take 60.
  EXPECT_EQ(test.Await(init).details, "Timeout");
  EXPECT_NEAR(wrapper->Stats().InteractionDuration(), 10, 0.1);
  // Time without focus is left out of the limit but not out of this duration: about 1 second that
  // counted plus the 10 without focus.
  EXPECT_NEAR(wrapper->Stats().NonInteractedDuration(), 11.2, 0.3);
  // The attempt's subscriptions are gone once it has ended.
  EXPECT_TRUE(dialog->OnUserInteractionStart.IsEmpty());
  EXPECT_TRUE(test.Logged("timed out for service of type vantor.Dialog after $1 seconds."));
}

TEST(ServicesManagerTest, ThoseWhoWaitLearnTheOutcome) {
  engine::TestApp test;
  auto service = New<Slow>();
  service->seconds = 1;
  auto wrapper = Register(service);
  auto& services = ServicesManager::Instance();
  auto early = services.WaitForService<Slow>();
  wrapper->ResetService();  // before any attempt: the next one still answers
  // The second call joins the first, so AsyncInit runs once, as the count of inits shows below.
  auto attempt = wrapper->InitializeService(5), joined = wrapper->InitializeService(5);
  engine::CancellationTokenSource source;
  auto cancelled = services.WaitForService<Slow>(source.Token());
  // Cancelled long before the service is ready, yet the wait ends as cancelled only when the
  // initialisation has ended, because the token is looked at then.
  source.Cancel();
  test.Seconds(0.9);
  EXPECT_FALSE(early.IsCompleted());
  // The service is registered but still IN_PROGRESS, so only the call that skips the check gets
  // it.
  EXPECT_FALSE(services.GetService<Slow>());
  EXPECT_TRUE(services.GetService<Slow>(true));
  test.Seconds(0.2);
  EXPECT_EQ(early.Result(), ServiceStatus::SUCCESS);
  EXPECT_EQ(joined.Result().status, ServiceStatus::SUCCESS);
  EXPECT_TRUE(cancelled.IsCancelled());
  EXPECT_EQ(service->inits, 1);
  // Answered from the status, with no need to wait.
  EXPECT_EQ(services.WaitForService<Slow>().Result(), ServiceStatus::SUCCESS);

  wrapper->ResetService();
  EXPECT_EQ(wrapper->Status(), ServiceStatus::NOT_STARTED);
  // After a reset the next call makes a new attempt instead of answering the old response.
  EXPECT_EQ(test.Await(wrapper->InitializeService(5)).status, ServiceStatus::SUCCESS);
  EXPECT_EQ(service->inits, 2);
}

TEST(ServicesManagerTest, ResetDuringAnAttemptLeavesNobodyWaiting) {
  engine::TestApp test;
  auto service = New<Slow>();
  service->seconds = 1;
  auto wrapper = Register(service);
  auto first = wrapper->InitializeService(5);
  auto waiting = ServicesManager::Instance().WaitForService<Slow>();
  test.Seconds(0.5);
  wrapper->ResetService();
  auto second = wrapper->InitializeService(5);
  // The first attempt ends at 1 second and the second, begun at 0.5, at 1.5. At 1.1 the first has
  // answered its waiters, but its success must not show in the wrapper's status.
  test.Seconds(0.6);
  EXPECT_TRUE(first.IsCompleted());
  EXPECT_TRUE(waiting.IsCompleted());
  EXPECT_EQ(wrapper->Status(), ServiceStatus::IN_PROGRESS);  // the second attempt's
  EXPECT_EQ(test.Await(second).status, ServiceStatus::SUCCESS);
}

TEST(ServicesManagerTest, TellsOfServicesThatAreNotThere) {
  engine::TestApp test;
  auto& services = ServicesManager::Instance();
  CachedService<Slow> cached;
  // A failed lookup isn't kept, so the same field finds the service further down, once it has been
  // started.
  EXPECT_FALSE(cached);
  EXPECT_TRUE(test.Logged("ServicesManager is not yet ready"));
  auto dialog = Register(New<Dialog>());
  EXPECT_THROW(Register(New<Dialog>()), engine::DuplicateKeyError);
  // The lookup goes by the exact type: Dialog derives from Slow, but registering it doesn't make
  // Slow available.
  EXPECT_EQ(services.WaitForService<Slow>().Result(), ServiceStatus::UNKNOWN);
  EXPECT_TRUE(test.Logged("[ServicesManager] Type 'vantor.Slow' is not a service."));
  EXPECT_TRUE(test.Logged("Available services are : \nvantor.Dialog"));
  // Nothing is cached yet, so the arrow has no object to call.
  EXPECT_THROW(cached->ResetService(), engine::NullReferenceError);

  test.Await(Register(New<Slow>())->InitializeService(1));
  // Resets the service itself and not its wrapper, so its status is still SUCCESS in the check
  // below.
  cached->ResetService();
  EXPECT_EQ(cached->resets, 1);
  // The answers come in the order of the types, and int stands for a type that isn't registered.
  EXPECT_EQ(test.Await(services.WaitForServices(ServiceTypes<Slow, int>())),
            (std::vector{ServiceStatus::SUCCESS, ServiceStatus::UNKNOWN}));
}

class Listener : public engine::Shared {
 public:
  void Count() { ++count; }
  int count = 0;
};

TEST(ServicesManagerEventsTest, LateListenersAreCalledAtOnceAndNotKept) {
  engine::TestApp test;
  auto listener = New<Listener>();
  // Added twice while the status is still NOT_STARTED: it is kept, but only once, and not called
  // yet.
  for (int i = 0; i < 2; ++i) ServicesManagerEvents::OnServicesInitialized().Add(listener.Get(), &Listener::Count);
  EXPECT_EQ(listener->count, 0);
  // Set before the event is raised, because the condition of a late Add reads this status.
  ServicesManager::Instance().SetStatus(ServicesLocatorStatus::INITIALIZED);
  ServicesManagerEvents::InvokeOnServicesInitialized();
  EXPECT_EQ(listener->count, 1);

  auto late = New<Listener>();
  ServicesManagerEvents::OnServicesInitialized().Add(late.Get(), &Listener::Count);
  ServicesManagerEvents::OnServicesInstantiated().Add(late.Get(), &Listener::Count);
  ServicesManagerEvents::OnServicesInitializationFailed().Add(late.Get(), &Listener::Count);
  // Called for initialized and for instantiated, as INITIALIZED lies above INSTANTIATING. The
  // failure doesn't hold, so that listener is merely kept.
  EXPECT_EQ(late->count, 2);
  // Raising again doesn't reach the late listener, since it was called directly and never stored.
  ServicesManagerEvents::InvokeOnServicesInitialized();
  EXPECT_EQ(late->count, 2);

  ServicesManagerEvents::OnForceNewSession().Add(late.Get(), &Listener::Count);
  // With false only the reset event is raised; the default also raises the one for a new session,
  // which brings the count to 3.
  ServicesManagerEvents::InvokeOnServicesReset(false);
  EXPECT_EQ(late->count, 2);
  ServicesManagerEvents::InvokeOnServicesReset();
  EXPECT_EQ(late->count, 3);
}

}  // namespace
}  // namespace vantor
