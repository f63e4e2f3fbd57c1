/*
 * Checks the dispatcher, the subscription sets and the application events by comparing a log of
 * names with the expected order. Each Gunner writes its name when it is called and may then run an
 * action, which lets the tests change listeners, raise again or throw in the middle of a raise.
 * The last test goes through a real application instead, from pause to quit.
 */
#include <gtest/gtest.h>

#include "core/services/Testing.h"
#include "engine/base/Allocations.h"
#include "engine/base/Testing.h"
#include "engine/types/Describe.h"
#include "framework/events/ApplicationEvents.h"
#include "framework/events/EventSubscriptions.h"

namespace vantor {

namespace {

using namespace engine;

struct Shot {
  virtual ~Shot() = default;
  int damage = 1;
};
struct BigShot : Shot {};
struct Reload {};

class Gunner : public Shared {
 public:
  explicit Gunner(std::string name, std::vector<std::string>& log) : name(std::move(name)), log(log) {}
  void OnShot(const Shot& shot) {
    // The name is written before the action runs, so a call whose action throws still shows in the
    // log.
    log.push_back(name);
    if (then) then();
  }
  void OnReload(const Reload&) { log.push_back(name + " reloads"); }
  std::string name;
  std::vector<std::string>& log;
  std::function<void()> then;
};

class EventDispatcherTest : public testing::Test {
 protected:
  // Leaves an empty log behind, so each expectation covers only what was raised since the last
  // one.
  std::vector<std::string> Take() { return std::exchange(log, {}); }
  using Names = std::vector<std::string>;
  TestApp test;
  // Declared before the gunners, which hold a reference to it and so must be destroyed first.
  Names log;
  Ptr<EventDispatcher> dispatcher = New<EventDispatcher>();
  Ptr<Gunner> a = New<Gunner>("a", log), b = New<Gunner>("b", log), c = New<Gunner>("c", log);
};

TEST_F(EventDispatcherTest, ReachesTheExactClassInOrderWithoutAllocating) {
  dispatcher->AddListener(a.Get(), &Gunner::OnShot);
  dispatcher->AddListener(b.Get(), &Gunner::OnShot);
  dispatcher->AddListener(a.Get(), &Gunner::OnShot);
  dispatcher->Raise<Shot>();
  dispatcher->Raise<BigShot>();
  EXPECT_EQ(Take(), (Names{"a", "b", "a"}));
  dispatcher->AddListener<BigShot>([this](const BigShot&) { log.push_back("big"); });
  const BigShot big;
  // T is Shot, but the class is polymorphic, so the object's own class, BigShot, picks the list.
  dispatcher->Raise<Shot>(big);
  EXPECT_EQ(Take(), (Names{"big"}));
  // One removal takes out both registrations of a, which leaves only b.
  dispatcher->RemoveListener(a.Get(), &Gunner::OnShot);
  dispatcher->Raise<Shot>();
  EXPECT_EQ(Take(), (Names{"b"}));
  // Take left a log without capacity; room is made here so that the count covers the raise and not
  // the growth of the log.
  log.reserve(10);
  EXPECT_EQ(CountAllocations([&] { dispatcher->Raise<Shot>(); }), 0u);
}

TEST_F(EventDispatcherTest, ChangesWaitForTheOutermostRaise) {
  dispatcher->AddListener(a.Get(), &Gunner::OnShot);
  dispatcher->AddListener(b.Get(), &Gunner::OnShot);
  dispatcher->AddListener(b.Get(), &Gunner::OnReload);
  a->then = [&] {
    // The nested raise below calls a again, which must not run this action a second time.
    a->then = nullptr;
    dispatcher->AddListener(c.Get(), &Gunner::OnShot);
    dispatcher->RemoveListener(a.Get(), &Gunner::OnShot);
    dispatcher->AddListener(a.Get(), &Gunner::OnShot);  // it stays
    dispatcher->RemoveListener(b.Get(), &Gunner::OnShot);
    b = nullptr;  // removed and let go, it still hears this raise
    dispatcher->Raise<Reload>();
    dispatcher->Raise<Shot>();
    throw InvalidOperationError("a fails");
  };
  dispatcher->Raise<Shot>();
  // The outer raise logs a, whose action raises Reload and then Shot to the unchanged list of a
  // and b; the last b is the outer raise going on after the exception.
  EXPECT_EQ(Take(), (Names{"a", "b reloads", "a", "b", "b"}));
  EXPECT_TRUE(test.Logged("a fails", LogKind::Exception));
  dispatcher->Raise<Shot>();
  // The waiting changes turn a, b into a, b, c, then b, c, then b, c, a, and at last c, a.
  EXPECT_EQ(Take(), (Names{"c", "a"}));
  a->then = [&] { dispatcher->Clear(); };
  dispatcher->Raise<Shot>();
  dispatcher->Raise<Shot>();
  // The first raise reaches c and then a, whose action clears the table; the second finds nobody.
  EXPECT_EQ(Take(), (Names{"c", "a"}));
}

TEST_F(EventDispatcherTest, SubscriptionsEndTogether) {
  const auto bus = Serve<EventDispatcherService>(test);
  DefaultEventSubscriptions subscriptions;
  subscriptions.Subscribe(a.Get(), &Gunner::OnShot);
  subscriptions.Subscribe(a.Get(), &Gunner::OnReload);
  bus->Raise<Shot>();
  subscriptions.Clear();
  EXPECT_TRUE(subscriptions.IsEmpty());
  bus->Raise<Shot>();
  EXPECT_EQ(Take(), (Names{"a"}));
  bus->ResetService();
  bus->Raise<Shot>();
  subscriptions.Subscribe(a.Get(), &Gunner::OnShot);
  // After the reset the service hands out a null dispatcher, so nothing was stored.
  EXPECT_TRUE(subscriptions.IsEmpty());
}

TEST(ApplicationEventsTest, ReachTheBus) {
  TestApp test;
  SceneObject::Create("controller")->Add<ApplicationEventsController>();
  test.Frames();
  test.app.SetPaused(true);  // without a bus nobody hears it
  const auto bus = Serve<EventDispatcherService>(test);
  std::string heard;
  bus->AddListener<OnApplicationPauseEvent>([&](const auto& event) { heard += event.isPaused ? "pause " : "resume "; });
  bus->AddListener<OnApplicationActiveSceneChangedEvent>([&](const auto& event) { heard += event.sceneName + " "; });
  bus->AddListener<OnApplicationQuitEvent>([&](const auto&) { heard += "quit"; });
  test.app.SetPaused(false);
  SceneWorld::Current().SetActive(SceneWorld::Current().Make("GameplayScene"));
  test.app.Quit();
  // The first pause came before the bus existed and is missing here.
  EXPECT_EQ(heard, "resume GameplayScene quit");
}

}  // namespace

}  // namespace vantor
