/*
 * Plays lists of effects read from JSON and checks the order of their calls, the values they show
 * and that properties come back to rest. The fixture has frames of 0.1 seconds and a box with a
 * player; Use fills the player's list. A feedback that writes down what it is told shows the
 * calls, while the built-in effects are judged by the box's position and rotation and by a lamp's
 * color.
 */
#include "engine/motion/FeedbackPlayer.h"

#include <gtest/gtest.h>

#include "engine/base/Allocations.h"
#include "engine/base/Testing.h"
#include "engine/motion/Feedbacks.h"
#include "engine/motion/TransformTweens.h"
#include "engine/scene/Scene.h"
#include "engine/types/Describe.h"
#include "engine/types/Json.h"

namespace engine {

// Something to flash and to call: the color has a rest unlike white, and each call adds its
// intensity, so a second call would show.
class Bulb : public Component {
 public:
  static void Describe(TypeBuilder& type) {
    type.Class<Bulb>("Test.Bulb").Base<Component>().Field("color", &Bulb::color).Operation("Shine", &Bulb::Shine);
  }
  void Shine(float intensity) { shone += intensity; }
  Color color{0.2f, 0.4f, 0, 1};
  float shone = 0;
};

// A kind from another room.
class NoteFeedback : public Feedback {
 public:
  static void Describe(TypeBuilder& type) {
    type.Class<NoteFeedback>("Test.Note").Base<Feedback>().Field("length", &NoteFeedback::length);
  }
  float length = 0;
  std::string heard;
  float Duration() const override { return length; }
  void OnPlay(FeedbackPlayer&) override { heard += "play "; }
  // Progress is noted in whole percent, so that rounding in the time doesn't change the text.
  void OnProgress(FeedbackPlayer&, float progress) override {
    heard += std::to_string(std::lround(progress * 100)) + " ";
  }
  void OnEnd(FeedbackPlayer&) override { heard += "end "; }
};

namespace {

using Values = std::vector<float>;

class FeedbackPlayerTest : public testing::Test {
 protected:
  FeedbackPlayerTest() { TypeRegistry::Current().Add<NoteFeedback, Bulb>(); }
  // Finds targets by the name of an object, and turns a problem in the JSON into a failure of the
  // test.
  class References : public ReadContext {
   public:
    Ptr<Shared> Resolve(const JsonValue& reference, const TypeInfo&) override {
      return SceneWorld::Current().FindByName(*reference.Text()).Get();
    }
    void Problem(const JsonValue&, const std::string& message) override { ADD_FAILURE() << message; }
  };
  void Use(const std::string& json) {
    References references;
    TypeOf<std::vector<Ptr<Feedback>>>().Read(&player->feedbacks, JsonDocument(json).Root(), references);
  }
  // Rounded to thousandths for comparison by ==. Tests that want the rest exactly read the
  // transform itself.
  float X() const { return std::round(box->Transform().LocalPosition().x * 1000) / 1000; }
  Values Xs(int frames) {
    Values seen;
    for (int i = 0; i < frames; ++i) {
      test.Frames();
      seen.push_back(X());
    }
    return seen;
  }

  TestApp test{0.1};
  Ref<SceneObject> box = SceneObject::Create("box");
  // A ref, so that a test can see that the player was destroyed.
  Ref<FeedbackPlayer> player{&box->Add<FeedbackPlayer>()};
};

// Out by 4 and back within four frames. The curve is at 0.625 after a quarter of the time, so the
// frames push by 2.5, 4, 2.5 and 0.
constexpr const char* kJump = R"([{"type": "engine.PropertyFeedback", "property": "position", "amount": [4],
    "curve": [[0, 0], [0.5, 1], [1, 0]], "duration": 0.4}])";

TEST_F(FeedbackPlayerTest, PlaysEachAfterItsDelayInBothDirections) {
  Use(R"([{"type": "Test.Note", "length": 0.2}, {"type": "Test.Note", "delay": 0.2}, {"type": "Test.Note", "active": false},
          {"type": "Test.Note", "delay": 0.1, "length": 0.2}])");
  const auto notes = player->Find<NoteFeedback>();
  // Empties the note as it returns it, so each check sees the calls since the last one.
  const auto heard = [&](size_t index) { return std::exchange(notes[index]->heard, ""); };
  EXPECT_FLOAT_EQ(player->TotalDuration(), 0.3f);
  const Task<> done = player->PlayAsync({1, 2, 3}, 2);
  EXPECT_EQ(player->PlayPosition(), (Vector3{1, 2, 3}));
  test.Frames(3);
  EXPECT_TRUE(done.IsCompletedSuccessfully());
  EXPECT_FALSE(player->IsPlaying());
  // The first note is half done at 0.1 and ends at 0.2. The second has no length and gets its
  // calls in one frame; the last begins at 0.1 and ends at 0.3, together with the player.
  EXPECT_EQ(heard(0), "play 50 100 end ");
  EXPECT_EQ(heard(1), "play 100 end ");
  EXPECT_EQ(heard(2), "");
  EXPECT_EQ(heard(3), "play 0 50 100 end ");
  player->SetDirection(FeedbackDirection::BottomToTop);
  player->Play();
  test.Frames(3);
  // Backwards the frames stand at 0.2, 0.1 and 0. The first note is at its end in the first of
  // them, while the last one is already halfway and never shows 100.
  EXPECT_EQ(heard(0), "play 100 50 0 end ");
  EXPECT_EQ(heard(1), "play 0 end ");
  EXPECT_EQ(heard(3), "play 50 0 end ");
  // Turned against BottomToTop, so it runs forwards. After one frame the first note is stopped
  // halfway and still gets its end; the second hadn't begun and hears nothing.
  const Task<> cut = player->PlayAsync({}, 1, true);
  test.Frames();
  player->Stop();
  EXPECT_TRUE(cut.IsCancelled());
  EXPECT_EQ(heard(0), "play 50 end ");
  EXPECT_EQ(heard(1), "");
}

TEST_F(FeedbackPlayerTest, WhoWasCutOffMayPlayAgain) {
  Use(kJump);
  Task<> last;
  // The listener starts a third play while the second is being started, so the second comes back
  // cancelled and only the third runs to its end.
  player->PlayAsync({}).OnDone([&] { last = player->PlayAsync({}); });
  EXPECT_TRUE(player->PlayAsync({}).IsCancelled());
  EXPECT_FALSE(last.IsCompleted());
  test.Frames(4);
  EXPECT_TRUE(last.IsCompletedSuccessfully());
  // Here the listener destroys the box within PlayAsync, which has to return all the same.
  player->PlayAsync({}).OnDone([&] { DestroyNow(box); });
  player->PlayAsync({}).Forget();
  EXPECT_FALSE(player);
}

TEST_F(FeedbackPlayerTest, EffectsReturnToRestHoweverTheyEnd) {
  Use(kJump);
  box->Transform().SetLocalPosition({0.1f, 0, 0});
  player->Play();
  // The rest of 0.1 plus the pushes 2.5, 4, 2.5 and 0.
  EXPECT_EQ(Xs(4), (Values{2.6f, 4.1f, 2.6f, 0.1f}));
  player->Play({}, 0.5f);
  // Half the intensity halves the pushes: 0.1 + 1.25 and 0.1 + 2.
  EXPECT_EQ(Xs(2), (Values{1.35f, 2.1f}));
  player->Play();  // in the middle
  // Play stops the running effect, which gives up its push at once, without waiting for a frame.
  EXPECT_EQ(X(), 0.1f);
  test.Frames(2);
  player->Stop();
  EXPECT_EQ(box->Transform().LocalPosition(), (Vector3{0.1f, 0, 0}));  // exactly
  player->Play();
  test.Frames();
  box->SetActive(false);
  EXPECT_EQ(X(), 0.1f);
  player->Play();
  EXPECT_FALSE(player->IsPlaying());
}

TEST_F(FeedbackPlayerTest, EffectsOnOnePropertyAddUpWhileOthersMoveIt) {
  Use(kJump);
  FeedbackPlayer& second = box->Add<FeedbackPlayer>();
  // Use writes to the first player, so its list is handed to the second and then read anew.
  std::swap(player->feedbacks, second.feedbacks);
  Use(kJump);
  player->Play();
  test.Frames();
  second.Play();
  test.Frames();
  EXPECT_EQ(X(), 6.5f);  // 4 and 2.5
  // Whether others set a place or go on from the present one, they work with the true one.
  TweenLocalPosition(box->Transform(), {10, 0, 0}, 0);
  // The place set to 10 counts as the new rest. The pushes are now 2.5, on the way back, and 4.
  EXPECT_EQ(Xs(1), (Values{16.5f}));
  test.app.On(Stage::Updates, [this] { box->Transform().Translate({1, 0, 0}); });
  // The rest grows by 1 in each frame: 11 + 2.5, then 12 and 13 once both effects are over. If the
  // shown value were moved on instead, the pushes would pile up.
  EXPECT_EQ(Xs(3), (Values{13.5f, 12, 13}));
}

TEST_F(FeedbackPlayerTest, LastingEffectsSwitchBetweenTwoLooks) {
  Use(R"([{"type": "engine.PropertyFeedback", "property": "position", "amount": [4], "curve": "Linear",
           "delay": 0.1, "duration": 0.2, "lasting": true}])");
  // Stops before a frame runs, so what it returns is the look given by Play itself.
  const auto show = [&](FeedbackDirection direction) {
    player->SetDirection(direction);
    player->Play();
    player->Stop();
    return X();
  };
  EXPECT_EQ(show(FeedbackDirection::BottomToTop), 4);
  EXPECT_EQ(show(FeedbackDirection::TopToBottom), 0);
  player->Play();
  // The delay takes the first frame, then half and all of the way follow, and the look stays after
  // the end.
  EXPECT_EQ(Xs(4), (Values{0, 2, 4, 4}));
  player->Play({}, 1, true);
  // From 0.3 backwards: at 0.2 it is halfway, at 0.1 at its beginning, and the delay is what
  // remains.
  EXPECT_EQ(Xs(4), (Values{2, 0, 0, 0}));
  show(FeedbackDirection::BottomToTop);
  // Stop would leave the box at 4; Reset also takes back what lasts.
  player->Reset();
  EXPECT_EQ(X(), 0);
}

TEST_F(FeedbackPlayerTest, ShakesFlashesAndCalls) {
  const Ref<SceneObject> lamp = SceneObject::Create("lamp");
  const Ref<Bulb> bulb(&lamp->Add<Bulb>());
  Use(R"([{"type": "engine.ShakeFeedback", "property": "rotation", "amount": [0, 0, 10], "duration": 0.5},
          {"type": "engine.ColorFeedback", "target": "lamp", "duration": 0.2, "delay": 0.1},
          {"type": "engine.EventFeedback", "played": {"target": "lamp", "operation": "Shine"}}])");
  player->Play({}, 1);
  float widest = 0;
  for (int i = 0; i < 5; ++i) {
    test.Frames();
    widest = std::max(widest, Angle(box->Transform().LocalRotation(), {}));
    // The flash begins at 0.1 seconds, in the first frame, with full white. A frame later it is
    // halfway between 1 and 0.2, so red is 0.6.
    if (i == 0) EXPECT_EQ(bulb->color, kWhite);
    if (i == 1) EXPECT_NEAR(bulb->color.r, 0.6, 1e-3);
  }
  EXPECT_GT(widest, 1);
  EXPECT_LE(widest, 10);
  EXPECT_EQ(box->Transform().LocalRotation(), Quaternion());
  EXPECT_EQ(bulb->color, (Color{0.2f, 0.4f, 0, 1}));
  EXPECT_EQ(bulb->shone, 1);
  player->Play();
  // The target vanishes during the play. The effects aimed at it have to go quiet, without a line
  // in the log.
  DestroyNow(lamp);
  test.Frames(5);
  EXPECT_TRUE(test.log.empty());
}

TEST_F(FeedbackPlayerTest, AWrongPropertyIsToldOnce) {
  Use(R"([{"type": "engine.PropertyFeedback", "property": "weight"}, {"type": "Test.Note", "length": 0.1}])");
  player->Play();
  test.Frames(3);
  // One message for three frames, and the note after the faulty effect plays as usual.
  EXPECT_EQ(test.log.size(), 1u);
  EXPECT_EQ(player->Find<NoteFeedback>()[0]->heard, "play 100 end ");
}

TEST_F(FeedbackPlayerTest, CopiesOfATreePlayTheirOwnEffects) {
  Use(kJump);
  // The copy needs effects that push its own transform. If they were shared with the original, the
  // box would move too.
  const Ref<FeedbackPlayer> copy = SceneObject::Instantiate(*player);
  copy->Play();
  test.Frames(2);
  EXPECT_EQ(X(), 0);
  EXPECT_EQ(copy->Transform().LocalPosition().x, 4);
  DestroyNow(Ref<SceneObject>(&copy->Owner()));
  player->Play();
  // The first frame may allocate while the effect takes hold of its property; the frames after it
  // must not.
  test.Frames();
  EXPECT_EQ(CountAllocations([&] { test.Frames(2); }), 0u);
}

}  // namespace
}  // namespace engine
