/*
 * Plays small clips on an object and checks where they leave it, how they end and which events
 * they send. The fixture builds an app with frames of 0.1 seconds and one object that carries a
 * panel and a player. A test reads a clip from JSON, hands it to the player, runs frames and then
 * looks at the transform, the panel, the task or the log. As the step is fixed, the expected
 * values can be worked out by hand from the curves.
 */
#include "engine/motion/ClipPlayer.h"

#include <gtest/gtest.h>

#include "engine/base/Allocations.h"
#include "engine/base/Testing.h"
#include "engine/scene/Scene.h"
#include "engine/types/Describe.h"

namespace engine {

class Panel : public Component {
 public:
  static void Describe(TypeBuilder& type) {
    type.Class<Panel>("Test.Panel")
        .Base<Component>()
        .Field("color", &Panel::color)
        .Field("pages", &Panel::pages)
        .Property("glow", &Panel::Glow, &Panel::SetGlow)
        .Operation("Say", &Panel::Say)
        .Operation("Close", &Panel::Close)
        .AfterRead(&Panel::Changed);
  }
  float Glow() const { return glow; }
  void SetGlow(float value) { glow = value; }
  void Say(const std::string& word) { said += word + " "; }
  // Switches off the player's own object, so a clip event that names this operation stops the
  // player from within its step.
  void Close() { Owner().SetActive(false); }
  void Changed() { ++changes; }
  Color color;
  int pages = 0;
  float glow = 0;
  std::string said;
  // Raised by the hook given to AfterRead. Comparing it before and after some frames shows whether
  // the panel was written to.
  int changes = 0;
};

namespace {

class ClipPlayerTest : public testing::Test {
 protected:
  // Clips name the panel's type as Test.Panel, so it is registered before use. The player is added
  // without a clip; a test that wants the automatic start has to switch it off and on again after
  // SetClip.
  ClipPlayerTest() {
    TypeRegistry::Current().Add<Panel>();
    panel = Ref<Panel>(&root->Add<Panel>());
    player = Ref<ClipPlayer>(&root->Add<ClipPlayer>());
  }
  static Ptr<AnimationClip> Clip(const std::string& name, const std::string& json) {
    const auto clip = New<AnimationClip>();
    clip->SetName(name);
    RecordFromJson(TypeInfoOf<AnimationClip>(), clip.Get(), json);
    return clip;
  }
  // Rounded to hundredths, so that sums of float steps can be compared with whole numbers by ==.
  float X() const { return std::round(root->Transform().LocalPosition().x * 100) / 100; }
  // Looks after each frame: the first value is the pose 0.1 seconds after the start, not the start
  // itself.
  std::vector<float> Xs(int frames) {
    std::vector<float> seen;
    for (int i = 0; i < frames; ++i) {
      test.Frames();
      seen.push_back(X());
    }
    return seen;
  }

  // Declared before the object and the refs, so it is constructed before them and destroyed after
  // them.
  TestApp test{0.1};
  Ref<SceneObject> root = SceneObject::Create("root");
  Ref<Panel> panel;
  Ref<ClipPlayer> player;
};

using Values = std::vector<float>;
// Ten units a second: at speed 1 a frame moves x by 1, and the end is reached in the fourth frame.
constexpr const char* kWay = R"({"tracks": [{"property": "position.x", "curve": [[0, 0], [0.4, 4]]}]})";

TEST_F(ClipPlayerTest, BeginsByItselfWhereItWasTold) {
  player->SetClip(Clip("way", kWay));
  player->startTime = 0.2f;
  player->SetEnabled(false);
  player->SetEnabled(true);
  // It starts at 0.2 seconds, where x is 2. The first frame takes it to 0.3 and so to 3, the
  // second to the end, and the third finds the pose left there.
  EXPECT_EQ(Xs(3), (Values{3, 4, 4}));
}

TEST_F(ClipPlayerTest, MovesWhatItsTracksName) {
  const Ref<SceneObject> title =
      SceneObject::CreateRect("Title", &SceneObject::Create("Body", &root->Transform())->Transform());
  player->SetClip(Clip("all", R"({"tracks": [
      {"property": "position.x", "curve": [[0, 0], [0.2, 2]]},
      {"property": "position.y", "curve": 3},
      {"property": "scale", "curve": [[0, 1], [0.2, 3]]},
      {"property": "rotation.z", "curve": [[0, 0], [0.2, 180]]},
      {"component": "Test.Panel", "property": "color.a", "curve": [[0, 1], [0.2, 0]]},
      {"component": "Test.Panel", "property": "pages", "curve": [[0, 0], [0.2, 5]]},
      {"component": "Test.Panel", "property": "glow", "curve": [[0, 0], [0.2, 1]]},
      {"path": "Body/Title", "property": "active", "curve": [[0, 1, null], [0.1, 0]]},
      {"path": "Body/Title", "property": "position.x", "curve": 20},
      {"path": "Body/Subtitle", "property": "scale", "curve": 20},
      {"property": "colour", "curve": 20}]})"));
  EXPECT_TRUE(player->Play());
  // Tracks without a target are reported as warnings by Play, which still returns true and plays
  // the others.
  EXPECT_TRUE(test.Logged("finds no  scale in root/Body/Subtitle", LogKind::Warning));
  EXPECT_TRUE(test.Logged("finds no  colour", LogKind::Warning));
  // Written after Play, to show that tracks for x and y leave z alone.
  root->Transform().SetLocalPosition({0, 0, 7});
  // One frame is half of the 0.2 seconds, so x is 1, the scale 2, the angle 90 degrees and alpha
  // 0.5. The 2.5 pages become 3 in the whole number.
  test.Frames();
  const Transform& transform = root->Transform();
  EXPECT_NEAR(Distance(transform.LocalPosition(), {1, 3, 7}), 0, 1e-5);
  EXPECT_NEAR(Distance(transform.LocalScale(), {2, 2, 2}), 0, 1e-5);
  EXPECT_NEAR(transform.LocalEulerAngles().z, 90, 1e-3);
  EXPECT_EQ(panel->color, (Color{0, 0, 0, 0.5f}));
  EXPECT_EQ(panel->pages, 3);
  EXPECT_EQ(panel->glow, 0.5f);
  EXPECT_EQ(title->RectTransform()->AnchoredPosition().x, 20);
  EXPECT_FALSE(title->IsActiveSelf());
}

TEST_F(ClipPlayerTest, PlaysForwardsBackwardsAndInLoops) {
  player->SetClip(Clip("way", kWay));
  const Task<> done = player->PlayAsync();
  EXPECT_EQ(Xs(4), (Values{1, 2, 3, 4}));
  EXPECT_TRUE(done.IsCompletedSuccessfully());
  EXPECT_FALSE(player->IsPlaying());
  // The end of the first play put the time back to 0, from where a backwards play would have
  // nothing left. It has to be set to the end first.
  player->State()->SetNormalizedTime(1);
  player->State()->speed = -1;
  player->Play();
  EXPECT_EQ(Xs(5), (Values{3, 2, 1, 0, 0}));
  EXPECT_FALSE(player->IsPlaying());

  const Ptr<AnimationClip> loop = Clip("loop", kWay);
  loop->wrap = WrapMode::Loop;
  player->AddClip(loop);
  const Task<> endless = player->PlayAsync("loop");
  // Changed while the clip plays and effective from the next frame. Steps of 0.2 seconds reach
  // 0.2, then 0.4, which wraps to 0, hence 2 and 0 in turn.
  player->State("loop")->speed = 2;
  EXPECT_EQ(Xs(5), (Values{2, 0, 2, 0, 2}));
  player->Stop();
  EXPECT_TRUE(endless.IsCancelled());
  EXPECT_EQ(Xs(1), (Values{2}));
  EXPECT_FALSE(player->Play("other"));
  // A name without a clip gives a completed task, not a cancelled one, so a caller that waits
  // simply goes on.
  EXPECT_TRUE(player->PlayAsync("other").IsCompletedSuccessfully());
}

TEST_F(ClipPlayerTest, WhoWasCutOffMayPlaySomethingElse) {
  for (const char* name : {"first", "second", "third"}) player->AddClip(Clip(name, kWay));
  Task<> third;
  // Starting the second clip cancels the first, whose callback starts the third before the call
  // for the second has returned. The second is thus cut off at once: its task comes back cancelled
  // and its time stays 0.
  player->PlayAsync("first").OnDone([&] { third = player->PlayAsync("third"); });
  EXPECT_TRUE(player->PlayAsync("second").IsCancelled());
  test.Frames(2);
  EXPECT_EQ(player->State("second")->time, 0);
  EXPECT_FALSE(third.IsCompleted());
  test.Frames(2);
  EXPECT_TRUE(third.IsCompletedSuccessfully());
  // The same path, but the callback destroys the object while PlayAsync is still running. The call
  // has to survive that, and the ref must be empty afterwards.
  player->PlayAsync("first").OnDone([&] { DestroyNow(root); });
  player->PlayAsync("second").Forget();
  EXPECT_FALSE(player);
}

TEST_F(ClipPlayerTest, ShowsAPoseWhileTheGameStandsStill) {
  Time().timeScale = 0;
  player->SetClip(Clip("way", kWay));
  // 0.75 of 0.4 seconds is 0.3, where x is 3. Sample writes that pose although no frame ran, and
  // Stop leaves it.
  player->State()->SetNormalizedTime(0.75f);
  player->Play();
  player->Sample();
  player->Stop();
  EXPECT_EQ(X(), 3);
  // Stop put the clip back to its beginning, so the next frames write x = 0 and stay there, as
  // scaled time doesn't advance.
  player->Play();
  EXPECT_EQ(Xs(2), (Values{0, 0}));
  player->unscaled = true;
  EXPECT_EQ(Xs(2), (Values{1, 2}));
}

TEST_F(ClipPlayerTest, FollowsTheSwitchOfItsObject) {
  player->SetClip(Clip("way", kWay));
  root->SetActive(false);
  root->SetActive(true);
  EXPECT_EQ(Xs(2), (Values{1, 2}));
  // The clip plays already, so this doesn't begin it anew; it gives a task for the running play,
  // which switching the object off cancels.
  const Task<> cut = player->PlayAsync();
  root->SetActive(false);
  EXPECT_TRUE(cut.IsCancelled());
  player->playAutomatically = false;
  EXPECT_TRUE(player->PlayAsync().IsCompletedSuccessfully());  // nobody waits for what doesn't move
  EXPECT_EQ(Xs(2), (Values{2, 2}));
  // Automatic play is off, so what begins here is the clip asked for while the object was
  // inactive. It starts from 0, since switching off had reset its time.
  root->SetActive(true);
  EXPECT_EQ(Xs(2), (Values{1, 2}));
}

TEST_F(ClipPlayerTest, EventsComeOnceInEachDirection) {
  const auto talk = [](WrapMode wrap) {
    const auto clip = Clip("talk", R"({"length": 0.4, "events": [
        {"time": 0, "operation": "Say", "argument": "a"}, {"time": 0.15, "operation": "Say", "argument": "b"},
        {"time": 0.4, "operation": "Say", "argument": "c"}]})");
    clip->wrap = wrap;
    return clip;
  };
  player->AddClip(talk(WrapMode::Once), "once");
  player->AddClip(talk(WrapMode::Loop), "loop");
  player->AddClip(talk(WrapMode::PingPong), "pingpong");
  // Plays one clip for some frames and returns what its events said. Stop resets the time for the
  // next call, but the speed stays in the state and is therefore set each time. A backwards play
  // is put at the end first.
  const auto said = [&](const char* clip, int frames, float speed = 1) {
    panel->said.clear();
    player->State(clip)->speed = speed;
    if (speed < 0) player->State(clip)->SetNormalizedTime(1);
    player->Play(clip);
    test.Frames(frames);
    player->Stop();
    return panel->said;
  };
  EXPECT_EQ(said("once", 1), "a ");
  EXPECT_EQ(said("once", 6), "a b c ");
  EXPECT_EQ(said("once", 6, -1), "c b a ");
  // 0.7 seconds are one round of 0.4 and 0.3 of the next. At the seam both c at the end and a at
  // the beginning are due.
  EXPECT_EQ(said("loop", 7), "a b c a b ");
  // A single step of one second covers two and a half rounds, and no event in between may be lost.
  EXPECT_EQ(said("loop", 1, 10), "a b c a b c a b ");
  // The turn at 0.4 says c once, not once for each direction. On the way back b is due at 0.65
  // seconds.
  EXPECT_EQ(said("pingpong", 7), "a b c b ");
}

TEST_F(ClipPlayerTest, EventsMayEndThePlayer) {
  player->SetClip(
      Clip("last", R"({"events": [{"time": 0.1, "operation": "Close"}, {"time": 0.1, "operation": "Fly"}]})"));
  // Both events are due at 0.1. The first switches the object off, yet the unknown operation of
  // the second is still reported.
  player->Play();
  test.Frames(3);
  EXPECT_FALSE(root->IsActive());
  EXPECT_TRUE(test.Logged("root has no operation Fly", LogKind::Exception));
}

TEST_F(ClipPlayerTest, AStillPoseCostsNoChange) {
  const auto clip = Clip("still", R"({"tracks": [{"component": "Test.Panel", "property": "color.a", "curve": 0.5}]})");
  // Clamp keeps the player playing past the end, so there are still steps to measure.
  clip->wrap = WrapMode::Clamp;
  player->SetClip(clip);
  player->Play();
  // The first frames may write the pose and allocate; what counts is that the later ones do
  // neither.
  test.Frames(2);
  const int changes = panel->changes;
  EXPECT_EQ(CountAllocations([&] { test.Frames(5); }), 0u);
  EXPECT_EQ(panel->changes, changes);
  EXPECT_TRUE(player->IsPlaying());
}

}  // namespace
}  // namespace engine
