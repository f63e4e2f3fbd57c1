/*
 * Drives the scene through random changes made from within hooks. Each hook of Wild compares its
 * own flags with what may come now, sets them, and calls Chaos::Strike, which changes random
 * objects and so sets off further hooks inside the first. Breaches aren't reported on the spot but
 * noted by name in `broken`, which the test reads after its frames. A budget of changes and a
 * limit on depth keep a run finite.
 */
#include "engine/scene/Component.h"

#include <gtest/gtest.h>

#include "engine/base/Random.h"
#include "engine/base/Testing.h"
#include "engine/scene/Scene.h"
#include "engine/types/Describe.h"

// Components that do anything to the tree from inside any of their hooks, at random, and look whether their own hooks
// keep to the promised order all the same.
namespace engine {

// The state that all Wild components of one app share. It belongs to the app, so each seed begins
// with a new one.
struct Chaos {
  Random random{1};
  int changes = 0, depth = 0, components = 0;
  std::vector<Ref<SceneObject>> objects;
  std::vector<std::string> broken;

  static Chaos& Current() { return App::Current().Static<Chaos>(); }
  SceneObject* Any() {
    // Objects that ended meanwhile compare equal to null and are dropped here, so the list needs
    // no care elsewhere.
    std::erase(objects, nullptr);
    return objects.empty() ? nullptr
                           : objects[static_cast<size_t>(random.Range(0, static_cast<int>(objects.size())))].Get();
  }
  void Strike();
  void Change(SceneObject& object, Transform* place);
};

template <int kOrder>
class Wild : public Component {
 public:
  static void Describe(TypeBuilder& type) { type.Class<Wild>().template Base<Component>().Order(kOrder); }
  Wild() { ++Chaos::Current().components; }
  ~Wild() override {
    // One that woke must have heard OnDestroy, and one that never woke must not have.
    Check(!_on && _woken == _destroyed, "freed");
    --Chaos::Current().components;
  }

  void OnWake() override {
    Hook(!_woken && !_destroyed, "wake", [this] { _woken = true; });
  }
  void OnEnable() override {
    Hook(_woken && !_on && !_destroyed, "enable", [this] { _on = true; });
  }
  void OnStart() override {
    Hook(_on && !_started, "start", [this] { _started = true; });
  }
  void OnFixedStep() override { Hook(_on && _started, "fixed step"); }
  void OnFrame() override { Hook(_on && _started, "frame"); }
  void OnLateFrame() override { Hook(_on && _started, "late frame"); }
  void OnDisable() override {
    Hook(_on, "disable", [this] { _on = false; });
  }
  void OnDestroy() override {
    Hook(_woken && !_on && !_destroyed, "destroy", [this] { _destroyed = true; });
  }
  void OnParentChanged() override { Hook(_woken, "parent changed"); }
  void OnChildrenChanged() override { Hook(_on, "children changed"); }
  void OnRectChanged() override { Hook(_on, "rectangle changed"); }
  void OnFocus(bool) override { Hook(_on, "focus"); }

  // Strikes from inside a routine and waits after each, so that its component can be ended or
  // switched off both while it runs and while it waits.
  Task<> Blink() {
    for (int i = 0; i < 3; ++i) {
      Chaos::Current().Strike();
      co_await Seconds(0.03);
    }
  }
  // Holds only when nothing is pending: an enabled component of an active object must have been
  // started by then, which takes a frame after the last change.
  void CheckBetweenFrames() {
    Check(_on == (Owner().IsActive() && IsEnabled()) && _on == IsActiveAndEnabled() && (_started || !_on),
          "between frames");
  }

 private:
  static void Check(bool right, const char* when) {
    if (!right) Chaos::Current().broken.push_back(when);
  }
  void Hook(bool right, const char* name, const std::function<void()>& then = [] {}) {
    Check(right, name);
    // The flag is set before striking, because the strike may call other hooks of this same
    // component, and these check it.
    then();
    Chaos::Current().Strike();
    Check(_woken, name);  // the memory stays until the hook is over
  }
  bool _woken = false, _on = false, _started = false, _destroyed = false;
};

void Chaos::Strike() {
  // Hooks cause strikes and strikes cause hooks. From the tenth level on a strike does nothing,
  // which bounds the stack.
  if (++depth < 10) {
    // Range leaves out its upper end, so each round goes on with a chance of one in three, as long
    // as the budget lasts.
    while (changes > 0 && random.Range(0, 3) == 0) {
      --changes;
      SceneObject* object = Any();
      // In one case of three there is no other object, and the change gets no parent.
      SceneObject* other = random.Range(0, 3) != 0 ? Any() : nullptr;
      try {
        if (object != nullptr) Change(*object, other != nullptr ? &other->Transform() : nullptr);
      } catch (const InvalidOperationError&) {  // below itself
      } catch (const NullReferenceError&) {     // ended by a hook meanwhile
      }
    }
  }
  --depth;
}

void Chaos::Change(SceneObject& object, Transform* place) {
  const Ref<SceneObject> self(&object);
  Component& component =
      *object.Components()[static_cast<size_t>(random.Range(0, static_cast<int>(object.Components().size())))];
  const bool any = random.Range(0, 2) != 0;
  // Gives 0 to 11. Both 10 and 11 fall to the default, so making objects is twice as likely as any
  // other single change.
  switch (random.Range(0, 12)) {
    case 0:
      return object.SetActive(any);
    case 1:
      return component.SetEnabled(any);
    case 2:
      return object.Transform().SetParent(place, any);
    case 3:
      return any ? Destroy(self) : DestroyNow(self);
    case 4:
      // A transform can't be destroyed apart from its object.
      if (&component == &object.Transform()) return;
      return any ? Destroy(Ref(&component), 0.03f) : DestroyNow(Ref(&component));
    case 5:
      return object.Transform().SetSiblingIndex(random.Range(0, 4));
    case 6:
      // A copy takes the whole tree below it along, so without a limit the number could grow out
      // of hand.
      if (objects.size() < 100) objects.push_back(SceneObject::Instantiate(object, place));
      return;
    case 7:
      if (const auto wild = object.Get<Wild<0>>()) wild->StartRoutine(&Wild<0>::Blink).Forget();
      return;
    case 8:
      if (const auto rect = object.RectTransform()) rect->SetSizeDelta({random.Value(), random.Value()});
      return;
    case 9:
      return any ? SceneWorld::Current().KeepForever(object) : App::Current().SetFocus(!App::Current().HasFocus());
    default: {
      const Ref<SceneObject> made = any ? SceneObject::Create("3D", place) : SceneObject::CreateRect("UI", place);
      objects.push_back(made);
      made->Add<Wild<0>>();
      // The numbers -5 and 5 put the second component before or after the Wild<0> wherever hooks
      // go by order.
      random.Range(0, 2) != 0 ? static_cast<void>(made->Add<Wild<-5>>()) : static_cast<void>(made->Add<Wild<5>>());
    }
  }
}

namespace {

TEST(ComponentTest, HooksKeepTheirOrderWhateverHooksDo) {
  for (uint64_t seed = 1; seed <= 40; ++seed) {
    TestApp test;
    SceneWorld& world = SceneWorld::Current();
    Chaos& chaos = Chaos::Current();
    chaos.random.SetSeed(seed);
    const auto check = [&] {
      ASSERT_EQ(chaos.broken, std::vector<std::string>()) << "seed " << seed;
      ASSERT_TRUE(test.log.empty()) << test.log.front().text;
    };
    // Each turn runs once with 50 changes to spend and once with none, so that everything is
    // settled before the check between frames.
    for (int frame = 0; frame < 20; ++frame) {
      chaos.objects.push_back(SceneObject::Create("root"));
      chaos.objects.back()->Add<Wild<0>>();
      chaos.changes = 50;
      test.Frames();
      // Turns 4, 9, 14 and 19 bring a new active scene; by turn 15 the first one, with the empty
      // name, is no longer active and is unloaded.
      if (frame % 5 == 4) world.SetActive(world.Make("scene " + std::to_string(frame)));
      if (frame == 15) world.Unload("").Forget();
      chaos.changes = 0;
      test.Frames();
      for (const auto& wild : world.FindAll<Wild<0>>(true)) wild->CheckBetweenFrames();
      check();
      // An ASSERT inside the lambda leaves only the lambda, so the test itself has to ask.
      if (HasFatalFailure()) return;
    }
    chaos.changes = 50;
    // Hooks still have 50 changes and may add roots while these go. The loop below ends because
    // the budget does.
    for (const Ptr<Scene>& scene : std::vector(world.Scenes())) {
      while (!scene->Roots().empty()) DestroyNow(Ref(scene->Roots().front()));
    }
    check();
  }
}

}  // namespace
}  // namespace engine
