#include <gtest/gtest.h>

#include "core/services/Testing.h"
#include "engine/base/Allocations.h"
#include "engine/base/Testing.h"
#include "engine/types/Describe.h"
#include "framework/events/ApplicationEvents.h"
#include "framework/events/EventSubscriptions.h"
#include "framework/events/Managers.h"
#include "framework/events/Tokens.h"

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
  std::vector<std::string> Take() { return std::exchange(log, {}); }
  using Names = std::vector<std::string>;
  TestApp test;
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
  dispatcher->Raise<Shot>(big);
  EXPECT_EQ(Take(), (Names{"big"}));
  dispatcher->RemoveListener(a.Get(), &Gunner::OnShot);
  dispatcher->Raise<Shot>();
  EXPECT_EQ(Take(), (Names{"b"}));
  log.reserve(10);
  EXPECT_EQ(CountAllocations([&] { dispatcher->Raise<Shot>(); }), 0u);
}

TEST_F(EventDispatcherTest, ChangesWaitForTheOutermostRaise) {
  dispatcher->AddListener(a.Get(), &Gunner::OnShot);
  dispatcher->AddListener(b.Get(), &Gunner::OnShot);
  dispatcher->AddListener(b.Get(), &Gunner::OnReload);
  a->then = [&] {
    a->then = nullptr;
    dispatcher->AddListener(c.Get(), &Gunner::OnShot);
    dispatcher->RemoveListener(b.Get(), &Gunner::OnShot);
    b = nullptr;  // removed and let go, it still hears this raise
    dispatcher->Raise<Reload>();
    dispatcher->Raise<Shot>();
    throw InvalidOperationError("a fails");
  };
  dispatcher->Raise<Shot>();
  EXPECT_EQ(Take(), (Names{"a", "b reloads", "a", "b", "b"}));
  EXPECT_TRUE(test.Logged("a fails", LogKind::Exception));
  dispatcher->Raise<Shot>();
  EXPECT_EQ(Take(), (Names{"a", "c"}));
  a->then = [&] { dispatcher->Clear(); };
  dispatcher->Raise<Shot>();
  dispatcher->Raise<Shot>();
  EXPECT_EQ(Take(), (Names{"a", "c"}));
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
  EXPECT_TRUE(subscriptions.IsEmpty());
}

TEST(TokensTest, StateIsOnWhileATokenLives) {
  std::vector<bool> states;
  TokenFactory factory([&](bool on) { states.push_back(on); });
  const auto a = factory.RequestToken(), b = factory.RequestToken();
  a->Dispose();
  EXPECT_TRUE(factory.IsStateActive());
  b->Dispose();
  b->Dispose();
  EXPECT_EQ(states, (std::vector{true, false}));

  enum Flags { One = 1, Two = 2 };
  std::vector<int> changes;
  FlagsTokenFactory<Flags> flags([&](const auto& change) {
    changes.insert(changes.end(), {change.currentFlags, change.addedFlags, change.removedFlags});
  });
  const auto one = flags.RequestToken(One);
  TokenContainer container({one, flags.RequestToken(Two)});
  EXPECT_TRUE(flags.HasFlags(Flags(One | Two)));
  container.Dispose();
  EXPECT_TRUE(container.IsEmpty());
  EXPECT_EQ(changes, (std::vector<int>{1, 1, 0, 3, 2, 0, 2, 0, 1, 0, 0, 2}));
}

class PoolManager : public AManager {
 public:
  static void Describe(TypeBuilder& type) { type.Class<PoolManager>().Base<AManager>(); }
};

TEST(ManagersTest, AreFoundInTheActiveSceneWhileEnabled) {
  TestApp test;
  const auto locator = Serve<ManagersLocatorService>(test);
  CachedManager<PoolManager> cached;
  EXPECT_FALSE(cached);
  SceneWorld& world = SceneWorld::Current();
  PoolManager& manager = SceneObject::Create("manager")->Add<PoolManager>();
  EXPECT_EQ(locator->Get<PoolManager>(), &manager);
  EXPECT_TRUE(cached);
  SceneObject::Create("second")->Add<PoolManager>();
  EXPECT_TRUE(test.Logged("Manager of type PoolManager already registered in scene ", LogKind::Error));
  const auto first = world.Active(), other = world.Make("other");
  world.SetActive(other);
  EXPECT_FALSE(locator->TryGet<PoolManager>());
  EXPECT_THROW(locator->Get<PoolManager>(), KeyNotFoundError);
  test.Await(world.Unload(first));
  EXPECT_FALSE(cached);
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
  EXPECT_EQ(heard, "resume GameplayScene quit");
}

}  // namespace

}  // namespace vantor
