#include <gtest/gtest.h>

#include "engine/base/Testing.h"
#include "engine/content/ContentScenes.h"
#include "engine/types/Describe.h"

// Plays the scenes of the folder sample/, frame by frame, and compares what happened with the order that
// ARCHITECTURE.md promises.
namespace engine {

struct Script {
  std::vector<std::string> lines;
};

class Actor : public Component {
 public:
  static void Describe(TypeBuilder& type) {
    type.Class<Actor>("Sample.Actor")
        .Base<Component>()
        .Field("lasts", &Actor::lasts)
        .Field("diesInFrame", &Actor::diesInFrame)
        .Field("nextScene", &Actor::nextScene)
        .Field("nextSceneFrame", &Actor::nextSceneFrame);
  }
  bool lasts = false;
  int diesInFrame = 0;
  std::string nextScene;
  int nextSceneFrame = 0;

  void OnWake() override {
    Say("wakes");
    if (lasts) SceneWorld::Current().KeepForever(Owner());
  }
  void OnEnable() override { Say("is enabled"); }
  void OnStart() override {
    Say("starts");
    StartRoutine(&Actor::Breathe).Forget();
  }
  void OnFixedStep() override { Say("steps"); }
  void OnFrame() override {
    Say("frame");
    ++_frames;
    if (_frames == diesInFrame) Destroy(Ref<SceneObject>(&Owner()));
    if (_frames == nextSceneFrame) SceneWorld::Current().Load(nextScene);
  }
  void OnLateFrame() override { Say("late frame"); }
  void OnDisable() override { Say("is disabled"); }
  void OnDestroy() override { Say("ends"); }

 private:
  Task<> Breathe() {
    co_await NextFrame();
    Say("breathes");
  }
  void Say(const std::string& what) { App::Current().Static<Script>().lines.push_back(Name() + " " + what); }
  int _frames = 0;
};

class EarlyActor : public Actor {
 public:
  static void Describe(TypeBuilder& type) { type.Class<EarlyActor>("Sample.EarlyActor").Base<Actor>().Order(-1); }
};

namespace {

using Lines = std::vector<std::string>;

TEST(FramesTest, ObjectsLiveInThePromisedOrder) {
  TestApp test;
  TypeRegistry::Current().Add<Actor, EarlyActor>();
  Content::Current().Mount(Content::ProjectFolder().parent_path() / "src/engine/content/sample");
  SceneWorld& world = SceneWorld::Current();
  world.SetSource(New<ContentScenes>());
  Lines& script = App::Current().Static<Script>().lines;
  const auto frame = [&] {
    test.Frames();
    return std::exchange(script, {});
  };

  const auto loading = world.Load(0);
  EXPECT_TRUE(script.empty());
  // The scene wakes while routines run, so the late frame is the first stage that its objects see.
  EXPECT_EQ(frame(), (Lines{"Child wakes", "Child is enabled", "Keeper wakes", "Keeper is enabled", "Mayfly wakes",
                            "Mayfly is enabled", "Parent wakes", "Parent is enabled", "Child starts", "Keeper starts",
                            "Mayfly starts", "Parent starts", "Child late frame", "Keeper late frame",
                            "Mayfly late frame", "Parent late frame"}));
  EXPECT_TRUE(loading->IsDone());
  // What dies in its frame still has its late frame, then goes.
  EXPECT_EQ(frame(), (Lines{"Child steps", "Keeper steps", "Mayfly steps", "Parent steps", "Child frame",
                            "Keeper frame", "Mayfly frame", "Parent frame", "Child breathes", "Keeper breathes",
                            "Mayfly breathes", "Parent breathes", "Child late frame", "Keeper late frame",
                            "Mayfly late frame", "Parent late frame", "Mayfly is disabled", "Mayfly ends"}));
  frame();
  const Lines last = frame();  // the keeper asks for the other scene
  EXPECT_EQ(last.back(), "Parent late frame");
  // The old scene ends before the new one wakes; what lasts goes on, and what is off sleeps.
  EXPECT_EQ(frame(),
            (Lines{"Child steps", "Keeper steps", "Parent steps", "Child frame", "Keeper frame", "Parent frame",
                   "Parent is disabled", "Child is disabled", "Parent ends", "Child ends", "Newcomer wakes",
                   "Newcomer is enabled", "Newcomer starts", "Keeper late frame", "Newcomer late frame"}));
  EXPECT_EQ(world.Active()->Name(), "Second");
  EXPECT_TRUE(test.log.empty());
}

}  // namespace
}  // namespace engine
