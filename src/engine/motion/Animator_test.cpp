/*
 * Drives an Animator on a single box through graphs written as JSON and compares what can be seen
 * from outside. A frame lasts 0.1 s and the moving clips cover 4 units in 0.4 s, so x changes by 1
 * per frame at speed 1, and the expected lists can be reckoned by hand. The fixture makes the
 * clips itself instead of loading files, and gathers entered and left states in one string, whose
 * order the tests check too.
 */
#include "engine/motion/Animator.h"

#include <gtest/gtest.h>

#include "engine/base/Allocations.h"
#include "engine/base/Testing.h"
#include "engine/scene/Scene.h"
#include "engine/types/Describe.h"
#include "engine/types/Json.h"

namespace engine {

// Leaves its mark in the object's name, so that a test can see both that its authored word was
// read and which state was left.
class Witness : public AnimatorBehaviour {
 public:
  static void Describe(TypeBuilder& type) {
    type.Class<Witness>("Test.Witness").Base<AnimatorBehaviour>().Field("word", &Witness::word);
  }
  std::string word;
  void OnStateExit(Animator& animator, const AnimatorStateInfo& state, int) override {
    animator.SetName(animator.Name() + word + std::string(state.name));
  }
};

namespace {

using Values = std::vector<float>;

class AnimatorTest : public testing::Test {
 protected:
  // The type has to be registered before Use reads a graph that names it. The listeners write "+"
  // for entering and "-" for leaving.
  AnimatorTest() {
    TypeRegistry::Current().Add<Witness>();
    animator->StateEntered.Add([this](const AnimatorStateInfo& state, int) { said += "+" + std::string(state.name); });
    animator->StateExited.Add([this](const AnimatorStateInfo& state, int) { said += "-" + std::string(state.name); });
  }
  // States may name these clips: x goes from 0 to 4, or from 10 to 14, in 0.4 s; turn rotates by 90 degrees.
  class Clips : public ReadContext {
   public:
    Ptr<Shared> Resolve(const JsonValue& reference, const TypeInfo&) override {
      const std::string name = reference.TextOr("");
      auto clip = New<AnimationClip>();
      const float start = name == "far" ? 10 : 0;
      clip->tracks.push_back({"", "", "position.x", AnimationCurve::Linear(0, start, 0.4f, start + 4)});
      if (name == "turn") clip->tracks = {{"", "", "rotation.y", AnimationCurve::Constant(90)}};
      return clip;
    }
    // A value that can't be read fails the test instead of leaving a default behind unnoticed.
    void Problem(const JsonValue&, const std::string& message) override { ADD_FAILURE() << message; }
  };
  // Checks the names itself, since a graph made here doesn't pass through the content system.
  void Use(const std::string& json) {
    Clips clips;
    const auto graph = New<AnimatorGraph>();
    ReadFields(TypeInfoOf<AnimatorGraph>(), graph.Get(), JsonDocument(json).Root(), clips);
    EXPECT_EQ(graph->Mistakes(), std::vector<std::string>());
    animator->SetGraph(graph);
  }
  Values Xs(int frames) {
    Values seen;
    for (int i = 0; i < frames; ++i) {
      test.Frames();
      // Rounded to hundredths, so that the remainders of adding up frame times don't matter.
      seen.push_back(std::round(box->Transform().LocalPosition().x * 100) / 100);
    }
    return seen;
  }

  // Declared first, so that the app exists before the box is created and goes only after the
  // members below it.
  TestApp test{0.1};
  Ref<SceneObject> box = SceneObject::Create("box");
  Ref<Animator> animator{&box->Add<Animator>()};
  std::string said;
};

// Open plays the clip forwards at the speed of a parameter, Close plays it backwards at its own
// fixed speed, and Closed has no clip, so x stays where Close left it.
constexpr const char* kDoor = R"({
  "parameters": [{"name": "open"}, {"name": "close"}, {"name": "speed", "kind": "Float", "value": 1}],
  "layers": [{"states": [
    {"name": "Closed", "transitions": [{"to": "Open", "when": ["open"]}]},
    {"name": "Open", "clip": "near", "speedParameter": "speed",
     "transitions": [{"to": "Close", "when": ["close", "speed > 0"]}]},
    {"name": "Close", "clip": "near", "speed": -1, "behaviours": [{"type": "Test.Witness", "word": "!"}],
     "transitions": [{"to": "Closed", "exitTime": 1}]}]}]})";

TEST_F(AnimatorTest, FollowsItsTransitions) {
  constexpr AnimatorId kOpen = "open";
  Use(kDoor);
  EXPECT_TRUE(animator->State().IsName("Closed"));
  EXPECT_EQ(Xs(2), (Values{0, 0}));
  animator->SetTrigger(kOpen);
  // The frame that takes the transition shows the start of Open, hence 0 before 1 and 2. Taking it
  // has also set the trigger back.
  EXPECT_EQ(Xs(3), (Values{0, 1, 2}));
  EXPECT_FALSE(animator->Bool(kOpen));
  EXPECT_FLOAT_EQ(animator->State().normalizedTime, 0.5f);
  animator->SetFloat("speed", 0);
  animator->SetTrigger("close");
  // At speed 0 Open holds at 2, and the trigger "close" waits, because its transition also asks
  // for a speed above 0.
  EXPECT_EQ(Xs(2), (Values{2, 2}));
  animator->SetFloat("speed", 2);
  // Close begins at the end of the clip, at 4, and goes back by 1 per frame: the doubled speed
  // belongs to Open alone. The last 0 is Closed.
  EXPECT_EQ(Xs(6), (Values{4, 3, 2, 1, 0, 0}));
  EXPECT_EQ(said, "+Closed-Closed+Open-Open+Close-Close+Closed");
  EXPECT_EQ(box->Name(), "box!Close");
}

TEST_F(AnimatorTest, BeginsAnewWhenItsObjectIsSwitchedOn) {
  Use(kDoor);
  animator->SetTrigger("open");
  animator->SetFloat("speed", 3);
  test.Frames(2);
  animator->SetEnabled(false);
  animator->SetEnabled(true);
  // Switching off only the component keeps the state; switching off the object below puts state
  // and parameters back to their beginnings.
  EXPECT_TRUE(animator->State().IsName("Open"));
  box->SetActive(false);
  animator->SetTrigger("open");  // it holds what is set meanwhile
  box->SetActive(true);
  EXPECT_EQ(animator->Float("speed"), 1);
  EXPECT_TRUE(animator->State().IsName("Closed"));
  test.Frames();
  EXPECT_TRUE(animator->State().IsName("Open"));
  animator->SetTrigger("fly");
  EXPECT_TRUE(test.Logged("has no parameter", LogKind::Warning));
  EXPECT_FALSE(animator->Play("Fly"));
  EXPECT_TRUE(test.Logged("has no state", LogKind::Warning));
}

TEST_F(AnimatorTest, FadesFromPoseToPose) {
  Use(R"({"parameters": [{"name": "go", "kind": "Bool"}], "layers": [{"states": [
      {"name": "Near", "clip": "near", "loop": true, "transitions": [{"to": "Far", "when": ["go"], "duration": 0.2}]},
      {"name": "Far", "clip": "far"}, {"name": "Turn", "clip": "turn"}]}]})");
  animator->SetBool("go", true);
  // The next clip begins at 10 while the first goes on from 1; it has half of the weight after half of the time.
  EXPECT_EQ(Xs(1), (Values{1}));
  EXPECT_TRUE(animator->IsInTransition());
  EXPECT_TRUE(animator->State().IsName("Near"));
  // Near has come to 2 and Far to 11, which gives 6.5 at half weight each; a frame later Far
  // stands alone at 12.
  EXPECT_EQ(Xs(2), (Values{6.5f, 12}));
  EXPECT_EQ(said, "+Near+Far-Near");
  // What the next state doesn't move stays, what the last one didn't move comes from where it is.
  animator->CrossFade("Turn", 0.2f);
  EXPECT_EQ(Xs(1), (Values{13}));
  EXPECT_NEAR(box->Transform().LocalEulerAngles().y, 45, 0.1);
  animator->CrossFade("Near", 0.2f);  // in the middle of it
  // The fade starts from the pose as it was cut, x at 13 and y at 45. Near has come to 1 after a
  // frame, so x is (13 + 1) / 2 = 7, then 2. Near doesn't turn the box, so y stays.
  EXPECT_EQ(Xs(2), (Values{7, 2}));
  EXPECT_NEAR(box->Transform().LocalEulerAngles().y, 45, 0.1);
  EXPECT_FALSE(animator->IsInTransition());
}

TEST_F(AnimatorTest, LoopsLeaveWhenTheyComeByTheirExit) {
  Use(R"({"parameters": [{"name": "count", "kind": "Int"}, {"name": "offset", "kind": "Float", "value": 0.25}],
      "layers": [{"states": [
        {"name": "Run", "clip": "near", "loop": true, "offsetParameter": "offset",
         "transitions": [{"to": "End", "exitTime": 0.75, "when": ["count >= 2"]}]}, {"name": "End"}],
        "anyTransitions": [{"to": "Run", "when": ["count == 7"]}]}]})");
  // The offset puts the clip a quarter ahead: after one frame it is at 0.25 + 0.25 = 0.5 of its
  // length, which is 2. The third frame wraps to 0.
  EXPECT_EQ(Xs(4), (Values{2, 3, 0, 1}));
  animator->SetInt("count", 2);
  // Exit times leave the offset out. The first pass came by 0.75 in the third frame, when count
  // was still 0; after six frames the state is at 1.5 passes, and the seventh brings it to 1.75.
  test.Frames(2);
  EXPECT_TRUE(animator->State().IsName("Run"));
  test.Frames();
  EXPECT_TRUE(animator->State().IsName("End"));
  // End has no transitions of its own, so only the one from any state can lead back to Run.
  animator->SetInt("count", 7);
  test.Frames();
  EXPECT_TRUE(animator->State().IsName("Run"));
}

TEST_F(AnimatorTest, StandsStillAndMovesOnDemand) {
  Use(R"({"layers": [{"states": [{"name": "Near", "clip": "near"}]}, {"states": [{"name": "Turn", "clip": "turn"}]}]})");
  animator->speed = 0;
  EXPECT_EQ(Xs(2), (Values{0, 0}));
  // Called by hand, Update takes the seconds as they are; speed is multiplied in only for the
  // steps of frames.
  animator->Update(0.3f);
  EXPECT_EQ(box->Transform().LocalPosition().x, 3);
  EXPECT_TRUE(animator->State(1).IsName("Turn"));
  EXPECT_FALSE(animator->State(2).IsName("Turn"));
  Time().timeScale = 0;
  animator->speed = 1;
  EXPECT_EQ(Xs(1), (Values{3}));
  animator->unscaled = true;
  EXPECT_EQ(Xs(1), (Values{4}));
  // Once the graph runs, playing both layers must not allocate.
  EXPECT_EQ(CountAllocations([&] { test.Frames(5); }), 0u);
}

// The graph is dropped, and later the box destroyed, from within the animator's own notices, so it
// must not rely on its layers or itself after telling one.
TEST_F(AnimatorTest, ListenersMayChangeEverything) {
  Use(kDoor);
  animator->StateEntered.Add([this](const AnimatorStateInfo& state, int) {
    if (state.IsName("Open")) animator->SetGraph(nullptr);
    if (state.IsName("Closed")) animator->SetTrigger("open");
  });
  test.Frames(3);
  EXPECT_EQ(animator->LayerCount(), 0);
  Use(kDoor);
  animator->StateEntered.Add([this](const AnimatorStateInfo&, int) { DestroyNow(box); });
  test.Frames(3);
  EXPECT_FALSE(box);
}

TEST(AnimatorGraphTest, TellsMistakes) {
  TestApp test;
  AnimatorGraph graph;
  RecordFromJson(TypeInfoOf<AnimatorGraph>(), &graph, R"({"parameters": [{"name": "a"}], "layers": [{"states": [
      {"name": "A", "speedParameter": "b", "transitions": [{"to": "B", "when": ["a", "c < 1"]}]}]}]})");
  // The sentences come in the order of the checks: a state's transitions before its speed
  // parameter.
  EXPECT_EQ(graph.Mistakes(),
            (std::vector<std::string>{"There is no state B.", "There is no parameter c.", "There is no parameter b."}));
  // In turn these lack everything, the number, the name, a readable number, and a name after the
  // "!".
  for (const char* text : {"", "a >", "> 1", "a > b", "!"}) {
    AnimatorCondition condition;
    EXPECT_FALSE(TypeOf<AnimatorCondition>().FromText(&condition, text)) << text;
  }
}

}  // namespace
}  // namespace engine
