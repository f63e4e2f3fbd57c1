/*
 * Runs the scene engine inside a test application and checks which hooks come, when and in what
 * order. Probe components write each hook into a list that belongs to the current App; a test
 * builds objects, lets frames pass and compares or counts the entries. TakeCalls empties the list,
 * so a test calls it first to drop what its set-up has caused. Further tests cover routines, poses
 * and rectangles, allocations, and the loading and ending of scenes.
 */
#include "engine/scene/Scene.h"

#include <gtest/gtest.h>

#include "engine/base/Allocations.h"
#include "engine/base/Testing.h"
#include "engine/base/Workers.h"
#include "engine/types/Describe.h"

namespace engine {

// Hangs on the current App instead of being a plain global. The local struct gives the list a type
// of its own for the look-up in Static.
std::vector<std::string>& Calls() {
  struct List {
    std::vector<std::string> calls;
  };
  return App::Current().Static<List>().calls;
}

// Logs its hooks and then lets the test act from inside them through "then". "partner" is a
// described field, by which the tests see whether a copied reference points into the copy.
class Probe : public Component {
 public:
  static void Describe(TypeBuilder& type) {
    type.Class<Probe>().Base<Component>().Field("partner", &Probe::partner).Field("depth", &Probe::depth);
  }
  Ref<SceneObject> partner;
  int depth = 0;
  std::function<void(const std::string&)> then;

  void OnWake() override { Say("wake"); }
  void OnEnable() override { Say("enable"); }
  void OnStart() override { Say("start"); }
  void OnFixedStep() override { Say("fixed"); }
  void OnFrame() override { Say("frame"); }
  void OnLateFrame() override { Say("late"); }
  void OnDisable() override { Say("disable"); }
  void OnDestroy() override { Say("destroy"); }
  void OnParentChanged() override { Say("parent"); }

  // The condition sees 1 at its first call. It may destroy this very component, so IsAlive is
  // asked after it and not before.
  Task<> CountUntil(std::function<bool(int)> enough) {
    co_await Until([this, enough, count = 0]() mutable { return enough(++count) && IsAlive(); });
    Say("counted");
  }
  // Calls atEnd when the coroutine's frame is torn down, which with a wait this long means when it
  // is stopped. The guard may hold a reference, since parameters of a coroutine outlive its local
  // variables.
  Task<> WaitGuarded(std::function<void()> atEnd) {
    struct Guard {
      const std::function<void()>& atEnd;
      ~Guard() { atEnd(); }
    } guard{atEnd};
    co_await engine::Seconds(1000);
  }
  Task<> Blink(int times) {
    for (int i = 0; i < times; ++i) {
      Say("blink");
      co_await engine::Seconds(0);
    }
  }

 private:
  // The entry is written before "then" runs, so it is there even when "then" destroys the object.
  // Nothing of the component is touched afterwards.
  void Say(const std::string& what) {
    Calls().push_back(Name() + " " + what);
    if (then) then(what);
  }
};

// The lower order lets its hooks come before those of a plain Probe when a tree wakes, even if it
// sits deeper.
class EarlyProbe : public Probe {
 public:
  static void Describe(TypeBuilder& type) { type.Class<EarlyProbe>().Base<Probe>().Order(-10); }
};

namespace {

using Names = std::vector<std::string>;

Names TakeCalls() { return std::exchange(Calls(), {}); }

class SceneTest : public testing::Test {
 protected:
  // The member "test" is constructed before this body runs, so the world is asked for with the
  // test's application already there.
  SceneTest() { SceneWorld::Current(); }
  // Under an awake parent, or with none, Add wakes and enables the component at once: "wake" and
  // "enable" are in the list before the caller gets the reference.
  template <class T = Probe>
  T& Make(std::string name, Component* parent = nullptr) {
    return SceneObject::Create(std::move(name), parent != nullptr ? &parent->Transform() : nullptr)->Add<T>();
  }
  TestApp test;
};

// Wake and enable come from Make, the other four from the one frame. Switching off tells the
// component at once, and the frame after it adds nothing.
TEST_F(SceneTest, HooksComeInTheirOrder) {
  Make("a");
  test.Frames();
  EXPECT_EQ(TakeCalls(), (Names{"a wake", "a enable", "a start", "a fixed", "a frame", "a late"}));
  SceneWorld::Current().FindByName("a")->SetActive(false);
  test.Frames();
  EXPECT_EQ(TakeCalls(), (Names{"a disable"}));
}

TEST_F(SceneTest, TreesWakeByOrderThenParentFirst) {
  const Ref<SceneObject> root = SceneObject::CreateAsleep("root");
  root->Add<Probe>();
  const Ref<SceneObject> child = SceneObject::Create("child", &root->Transform());
  child->Add<EarlyProbe>().partner = root;
  child->Add<Probe>().SetEnabled(false);
  EXPECT_TRUE(TakeCalls().empty());
  const Ref<SceneObject> copy = SceneObject::Instantiate(*root);
  // The child's EarlyProbe has order -10 and precedes the root. The child's second Probe is
  // disabled, so it wakes last and has no enable.
  EXPECT_EQ(TakeCalls(), (Names{"child wake", "child enable", "root wake", "root enable", "child wake"}));
  // References inside the tree point to the copy.
  EXPECT_EQ(copy->GetInChildren<EarlyProbe>()->partner, copy);
  // Destroy only marks the object: the reference holds until the destruction step of the frame,
  // but look-ups pass over it from now on. The sleeping original isn't found either.
  Destroy(copy);
  EXPECT_TRUE(copy);
  EXPECT_TRUE(copy->IsDying());
  EXPECT_FALSE(SceneWorld::Current().FindFirst<Probe>());
  test.Frames();
  EXPECT_FALSE(copy);
}

// Nine hooks and two ways to destroy make 18 rounds. An object must bear its own end in each of
// them, also in the hooks that its end itself brings about.
TEST_F(SceneTest, ObjectsCanDestroyThemselvesInEveryHook) {
  for (const char* hook : {"wake", "enable", "start", "fixed", "frame", "late", "disable", "destroy", "parent"}) {
    for (const bool now : {false, true}) {
      const Ref<SceneObject> object = SceneObject::CreateAsleep("x");
      Probe& probe = object->Add<Probe>();
      Make("other", &probe);
      probe.then = [&, hook](const std::string& what) {
        if (what == hook) now ? DestroyNow(object) : Destroy(object);
      };
      // The object was asleep until here. Going under an awake parent brings wake, enable and the
      // parent hook within this call.
      object->Transform().SetParent(&Make("parent").Transform());
      test.Frames(2);
      // Some hooks come only now: disable needs the switching off, and destroy the end of an
      // object that has lived until here.
      if (object) object->SetActive(false);
      if (object) DestroyNow(object);
      EXPECT_FALSE(object) << hook;
    }
  }
  EXPECT_TRUE(test.log.empty());
}

class Refusing : public Component {
 public:
  static void Describe(TypeBuilder& type) { type.Class<Refusing>().Base<Component>(); }
  // Asks for the count anew in each round, since DestroyNow takes the child out of the list within
  // the call.
  void OnChildrenChanged() override {
    while (Transform().ChildCount() > 0) DestroyNow(Ref(&Transform().Child(0).Owner()));
  }
};

// The parent destroys the newcomer while it is still being put in place, so the functions have to
// notice this and give back an empty reference.
TEST_F(SceneTest, AParentMayRefuseWhatIsPutUnderIt) {
  Transform& parent = SceneObject::CreateRect("parent")->Add<Refusing>().Transform();
  const auto row = SceneObject::CreateRect("row");
  row->RectTransform()->SetAnchors({0, 0}, {1, 1});
  EXPECT_FALSE(SceneObject::Instantiate(*row, &parent));
  EXPECT_FALSE(SceneObject::Instantiate(*row, {1, 2, 3}, {}, &parent));
  EXPECT_FALSE(SceneObject::CreateRect("new", &parent));
  EXPECT_FALSE(SceneObject::Create("new", &parent));
}

// The anchors span the whole parent and the size delta is zero, so the copy measures 300 by 200
// whatever position it is sent to. The position is in world space and must hold as well.
TEST_F(SceneTest, CopiesFillTheirParentWhereverTheyAreSentTo) {
  const auto parent = SceneObject::CreateRect("parent")->RectTransform();
  parent->SetSizeDelta({300, 200});
  const auto row = SceneObject::CreateRect("row")->RectTransform();
  row->SetAnchors({0, 0}, {1, 1});
  row->SetSizeDelta({});
  const Ref<SceneObject> copy = SceneObject::Instantiate(row->Owner(), {1, 2, 3}, {}, parent.Get());
  EXPECT_EQ(copy->RectTransform()->Rect().Size(), Vector2(300, 200));
  EXPECT_EQ(copy->Transform().Position(), Vector3(1, 2, 3));
}

TEST_F(SceneTest, ATransformGoesOnlyWithItsObject) {
  const auto object = SceneObject::Create("x");
  EXPECT_THROW(Destroy(Ref<Component>(&object->Transform())), InvalidOperationError);
  EXPECT_THROW(DestroyNow(Ref<Component>(&object->Transform())), InvalidOperationError);
}

// Until the disable hooks have run, a child can still be moved out and saved. By the destroy hook
// the fate of the tree is settled.
TEST_F(SceneTest, WhatLeavesADyingTreeInTimeLives) {
  Probe& parent = Make("parent");
  // Both hang directly below the parent, so the moment of leaving is what sets them apart.
  const Ref<SceneObject> child(&Make("child", &parent).Owner()), grandchild(&Make("grandchild", &parent).Owner());
  parent.then = [&](const std::string& what) {
    if (what == "disable") child->Transform().SetParent(nullptr);
    if (what == "destroy") grandchild->Transform().SetParent(nullptr);  // too late
  };
  DestroyNow(Ref<SceneObject>(&parent.Owner()));
  EXPECT_FALSE(grandchild);
  TakeCalls();
  test.Frames();
  // The child has not yet had a frame, so its start comes now. Its earlier entries were dropped by
  // TakeCalls.
  EXPECT_EQ(TakeCalls(), (Names{"child start", "child fixed", "child frame", "child late"}));
}

// A routine is cancelled when its object is switched off, and one begun on an inactive object
// comes back cancelled already. None of this counts as an error, so the log stays empty.
TEST_F(SceneTest, RoutinesEndWithTheirObject) {
  Probe& probe = Make("p");
  auto routine = probe.StartRoutine(&Probe::Blink, 5);
  TakeCalls();
  test.Frames(2);
  EXPECT_EQ(std::count(Calls().begin(), Calls().end(), "p blink"), 2);
  probe.Owner().SetActive(false);
  EXPECT_TRUE(routine.IsCancelled());
  EXPECT_TRUE(probe.StartRoutine(&Probe::Blink, 5).IsCancelled());
  probe.Owner().SetActive(true);
  auto stopped = probe.StartRoutine(&Probe::Blink, 5);
  probe.StopRoutine(stopped);
  EXPECT_TRUE(stopped.IsCancelled());
  EXPECT_TRUE(test.log.empty());
}

// Stopping a routine destroys its guard, and the guard stops, switches off or destroys the same
// component again. The second stop comes in the middle of the first and must not end the routine
// twice.
TEST_F(SceneTest, WhatARoutineHoldsMayStopItOnceMore) {
  const std::vector<std::function<void(Probe&)>> ways{
      [](Probe& probe) { probe.StopAllRoutines(); },
      [](Probe& probe) { probe.Owner().SetActive(false); },
      [](Probe& probe) { DestroyNow(Ref(&probe.Owner())); },
  };
  for (const auto& way : ways) {
    Probe& probe = SceneObject::Create("guarded")->Add<Probe>();
    int ends = 0;
    const auto routine = probe.StartRoutine(&Probe::WaitGuarded, [&, pin = Ptr(&probe)] {
      ++ends;
      way(*pin);
    });
    probe.StopRoutine(routine);
    EXPECT_TRUE(routine.IsCancelled());
    EXPECT_EQ(ends, 1);
  }
}

// Three tasks start here, each long enough not to end by itself. StopRoutine cancels the returned
// one and switching off cancels the one begun by StartRoutine. "before" was called plainly and
// belongs to no object, so it goes on and gives the single blink at the end.
TEST_F(SceneTest, ARoutineIsWhatTheFunctionReturned) {
  Probe& probe = Make("p");
  Task<> before;
  const auto routine = probe.StartRoutine([&]() -> Task<> {
    before = probe.Blink(1000);
    probe.StartRoutine(&Probe::Blink, 1000).Forget();
    return probe.Blink(1000);
  });
  probe.StopRoutine(routine);
  EXPECT_TRUE(routine.IsCancelled());
  probe.Owner().SetActive(false);
  EXPECT_FALSE(before.IsCompleted());
  TakeCalls();
  test.Frames();
  EXPECT_EQ(TakeCalls(), (Names{"p blink"}));
}

TEST_F(SceneTest, AnEndingComponentStartsNoRoutine) {
  Probe& probe = Make("p");
  Task<> late;
  probe.then = [&](const std::string& what) {
    if (what == "destroy") late = probe.StartRoutine(&Probe::Blink, 5);
  };
  DestroyNow(Ref<Component>(&probe));
  EXPECT_TRUE(late.IsCancelled());
}

TEST_F(SceneTest, TheLogTellsWhichCoroutineOfWhichObjectFailed) {
  Probe& probe = SceneObject::Create("Bat", &SceneObject::Create("Cave")->Transform())->Add<Probe>();
  // The count is 1 at first and gives false; at 2 the condition throws. Nobody awaits the
  // forgotten task, so the error goes to the log, with the coroutine's name and the object's path.
  probe.CountUntil([](int count) { return count > 1 ? throw InvalidOperationError("Lost count.") : false; }).Forget();
  test.Frames(3);
  ASSERT_EQ(test.log.size(), 1u);
  EXPECT_NE(test.log[0].stackTrace.find("Probe::CountUntil"), std::string::npos) << test.log[0].stackTrace;
  EXPECT_TRUE(test.log[0].stackTrace.ends_with("\n  in Cave/Bat (" + probe.Type().FullName() + ")"));
  test.log.clear();
}

// The conditions give false in the very call that stops or destroys, and the coroutine must not go
// on from its wait after that. Hence no "counted" may appear.
TEST_F(SceneTest, RoutinesCanBeStoppedByWhatTheyWaitFor) {
  Probe& probe = Make("p");
  const auto stopped = probe.StartRoutine(&Probe::CountUntil, [&](int count) {
    if (count == 2) probe.StopAllRoutines();
    return count > 2;
  });
  const auto destroyed = probe.StartRoutine(&Probe::CountUntil, [&](int count) {
    if (count == 3) DestroyNow(Ref<SceneObject>(&probe.Owner()));
    return count > 3;
  });
  TakeCalls();
  test.Frames(4);
  EXPECT_TRUE(stopped.IsCancelled());
  EXPECT_TRUE(destroyed.IsCancelled());
  const Names calls = TakeCalls();
  EXPECT_EQ(std::count(calls.begin(), calls.end(), "p counted"), 0);
}

// While "a" wakes, "b" leaves the tree, "c" goes below "b" and "d" is added. Wherever they end up,
// each must wake and be enabled exactly once.
TEST_F(SceneTest, TreesCanChangeWhileTheyWake) {
  const Ref<SceneObject> root = SceneObject::CreateAsleep("root");
  std::vector<Probe*> probes;
  for (const char* name : {"a", "b", "c"}) {
    probes.push_back(&SceneObject::Create(name, &root->Transform())->Add<Probe>());
  }
  probes[0]->then = [&](const std::string& what) {
    if (what != "wake") return;
    probes[1]->Transform().SetParent(nullptr);
    probes[2]->Transform().SetParent(&probes[1]->Transform());
    SceneObject::Create("d", &root->Transform())->Add<Probe>();
  };
  // The parent is none before and after, but a sleeping root belongs to no scene, so this call
  // isn't skipped: it puts the tree into the active scene and wakes it.
  root->Transform().SetParent(nullptr);
  const Names calls = TakeCalls();
  for (const char* name : {"a", "b", "c", "d"}) {
    EXPECT_EQ(std::count(calls.begin(), calls.end(), std::string(name) + " wake"), 1) << name;
    EXPECT_EQ(std::count(calls.begin(), calls.end(), std::string(name) + " enable"), 1) << name;
  }
  EXPECT_TRUE(test.log.empty());
}

TEST_F(SceneTest, ReparentingKeepsTheWorldPose) {
  Probe& a = Make("a");
  a.Transform().SetPosition({1, 2, 3});
  a.Transform().SetLocalEulerAngles({10, 90, 0});
  a.Transform().SetLocalScale({2, 2, 2});
  Probe& b = Make("b");
  b.Transform().SetPosition({5, 0, 0});
  b.Transform().SetParent(&a.Transform());
  EXPECT_NEAR(Distance(b.Transform().Position(), {5, 0, 0}), 0, 1e-5);
  EXPECT_NEAR(Angle(b.Transform().Rotation(), {}), 0, 0.1);
  EXPECT_THROW(a.Transform().SetParent(&b.Transform()), InvalidOperationError);
  // Without keeping the world pose, the local values that were meant relative to "a" now count
  // from the world's origin, so the place changes.
  b.Transform().SetParent(nullptr, false);
  EXPECT_NE(b.Transform().Position(), (Vector3{5, 0, 0}));
}

TEST_F(SceneTest, RectanglesFollowTheirParents) {
  const Ref<SceneObject> panel = SceneObject::CreateRect("panel");
  panel->RectTransform()->SetSizeDelta({200, 100});
  const Ref<RectTransform> child = SceneObject::CreateRect("child", &panel->Transform())->RectTransform();
  child->SetAnchors({0, 0}, {1, 0.5f});
  child->SetSizeDelta({-20, 0});
  // Width 200 * 1 - 20 = 180, height 100 * 0.5 + 0 = 50. The pivot lies halfway between the
  // anchors, at a quarter of the panel's height: -50 + 25 = -25.
  EXPECT_EQ(child->Size(), (Vector2{180, 50}));
  EXPECT_EQ(child->LocalPosition(), (Vector3{0, -25}));
  panel->RectTransform()->SetSizeDelta({300, 100});
  EXPECT_EQ(child->Size(), (Vector2{280, 50}));
  child->SetLocalPosition({10, 0});
  // The anchor point is still (0, -25), so the local position (10, 0) is (10, 25) away from it.
  EXPECT_EQ(child->AnchoredPosition(), (Vector2{10, 25}));
  // The upper offset was (0, 25), so it changes by (-50, -25). The size delta becomes (-70, -25)
  // and the anchored position (-15, 12.5), which leaves the lower offset at (20, 25).
  child->SetOffsetMax({-50, 0});
  EXPECT_EQ(child->OffsetMax(), (Vector2{-50, 0}));
  EXPECT_EQ(child->OffsetMin(), (Vector2{20, 25}));
}

class Counter : public Component {
 public:
  static void Describe(TypeBuilder& type) { type.Class<Counter>().Base<Component>(); }
  int frames = 0;
  Event<void(int)> counted;
  void OnFrame() override { counted.Raise(++frames); }
  void Listen(int) { ++heard; }
  int heard = 0;
};

// The first wait begins with the call and the count goes up after each wait, so it equals the
// number of frames passed.
Task<> Tick(int* ticks) {
  for (;; ++*ticks) co_await NextFrame();
}

TEST_F(SceneTest, AFrameThatCreatesNothingAllocatesNothing) {
  Counter& counter = Make<Counter>("counter");
  for (int i = 0; i < 10; ++i) counter.counted.Add(&Make<Counter>("listener"), &Counter::Listen);
  int ticks = 0;
  Tick(&ticks).Forget();
  // These frames let the lists grow to their size before allocations are counted. With the ten
  // measured ones they make the 13 below.
  test.Frames(3);
  EXPECT_EQ(CountAllocations([&] { test.Frames(10); }), 0u);
  EXPECT_EQ(counter.frames, 13);
  EXPECT_EQ(ticks, 13);
}

TEST_F(SceneTest, MovingAndSwitchingATreeAllocatesNothing) {
  Counter &one = Make<Counter>("one"), &two = Make<Counter>("two"), &tree = Make<Counter>("tree", &one);
  Make<Counter>("branch", &tree);
  // Ends as it began, with the tree active below "one", so it can be repeated. The first round may
  // allocate; the second must manage with what is there.
  const auto round = [&] {
    tree.Transform().SetParent(&two.Transform());
    tree.Owner().SetActive(false);
    tree.Transform().SetParent(&one.Transform());
    tree.Owner().SetActive(true);
  };
  test.Frames();
  round();
  test.Frames();
  EXPECT_EQ(CountAllocations(round), 0u);
}

// Gives its roots asleep, so no hook runs while a scene is loading; they wake when the scene is
// activated.
class TwoScenes : public SceneSource {
 public:
  std::vector<std::string> Names() override { return {"one", "two"}; }
  Task<std::vector<Ref<SceneObject>>> Load(std::string name) override {
    const Ref<SceneObject> root = SceneObject::CreateAsleep(name);
    root->Add<Probe>();
    co_return std::vector{root};
  }
};

TEST_F(SceneTest, ScenesSwitchAroundWhatLasts) {
  SceneWorld& world = SceneWorld::Current();
  world.SetSource(New<TwoScenes>());
  Probe& lasting = Make("lasting");
  world.KeepForever(lasting.Owner());
  auto one = world.Load("one");
  EXPECT_FALSE(one->IsDone());
  test.Await(one->Done());
  EXPECT_EQ(world.Active(), one->Scene());
  // Index 1 is "two" in the list of the source, and true adds the scene to those that are there.
  // While activation is held back it doesn't count among the scenes.
  auto two = world.Load(1, true);
  two->SetActivationAllowed(false);
  test.Frames(5);
  EXPECT_EQ(world.Scenes().size(), 1u);
  two->SetActivationAllowed(true);
  test.Await(two->Done());
  EXPECT_EQ(world.Active(), one->Scene());
  TakeCalls();
  test.Await(world.Unload("one"));
  EXPECT_EQ(world.Active(), two->Scene());
  EXPECT_FALSE(world.FindByName("one"));
  EXPECT_TRUE(world.FindByName("lasting"));
  EXPECT_THROW(test.Await(world.Load("three")->Done()), ArgumentError);

  // One always stays, for what is made anew.
  const auto last = world.Make("last");
  // Both are asked for before either is awaited. The first leaves "last" as the only scene, so the
  // second has to fail.
  const Task<> both[] = {world.Unload(two->Scene()), world.Unload(last)};
  test.Await(both[0]);
  EXPECT_THROW(test.Await(both[1]), InvalidOperationError);
  EXPECT_EQ(world.Active(), last);
}

TEST_F(SceneTest, ANewBeginningLeavesOnlyWhatLasts) {
  SceneWorld& world = SceneWorld::Current();
  world.SetSource(New<TwoScenes>());
  Make("old");
  world.KeepForever(Make("lasting").Owner());
  // One load is on its way and the other is held before activation. A new beginning cancels both,
  // and their roots must not wake.
  const auto late = world.Load("two"), held = world.Load("two", true);
  held->SetActivationAllowed(false);
  const auto first = world.BeginAnew();
  test.Frames();
  EXPECT_FALSE(world.FindByName("old"));
  test.Await(first->Done());
  test.Frames(2);
  EXPECT_EQ(late->Done().Status(), TaskStatus::Cancelled);
  EXPECT_EQ(held->Done().Status(), TaskStatus::Cancelled);
  EXPECT_EQ(world.Scenes(), std::vector{first->Scene()});
  EXPECT_TRUE(world.FindByName("lasting"));
  const Names calls = TakeCalls();
  EXPECT_EQ(std::ranges::count(calls, "two wake"), 0);
}

// The destroy hook makes an object while every old scene is ending. It would land in a scene
// without a future, so it stays asleep.
TEST_F(SceneTest, WhatAnEndingSceneMakesNeverWakes) {
  SceneWorld& world = SceneWorld::Current();
  world.SetSource(New<TwoScenes>());
  Probe& last = Make("last");
  last.then = [this](const std::string& what) {
    if (what == "destroy") Make("more");
  };
  world.Move(last.Owner(), world.Make("behind the active one"));
  test.Await(world.Load("one")->Done());
  const Names calls = TakeCalls();
  EXPECT_EQ(std::count(calls.begin(), calls.end(), "last destroy"), 1);
  EXPECT_EQ(std::count(calls.begin(), calls.end(), "more wake"), 0);
  // The same goes for the end of the application, whose workers are waited for after the scenes.
  const auto late = []() -> Task<> {
    // The sleep keeps the worker busy beyond the end of the test body, so the object is asked for
    // while the application is closing.
    co_await RunOnWorker([] { std::this_thread::sleep_for(std::chrono::milliseconds(20)); });
    SceneObject::Create("too late");
  };
  late().Forget();
}

}  // namespace
}  // namespace engine
