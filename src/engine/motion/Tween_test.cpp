/*
 * Runs tweens in a test app with frames of 0.1 s and compares the values of a lamp after each
 * frame with those worked out by hand. The fixture gives the app, the lamp and a string in which
 * callbacks leave their words, so that order and number of calls can be read from it. Tweens made
 * between frames take their first step in the next one, which is why most lists begin with a moved
 * value.
 */
#include "engine/motion/Tween.h"

#include <gtest/gtest.h>

#include "engine/base/Allocations.h"
#include "engine/base/Testing.h"
#include "engine/base/Waits.h"
#include "engine/motion/AnimationCurve.h"
#include "engine/motion/TransformTweens.h"
#include "engine/scene/Scene.h"

namespace engine {
namespace {

class Lamp : public Shared {
 public:
  float Light() const { return light; }
  void SetLight(float value) { light = value; }
  int Coins() const { return coins; }
  void SetCoins(int value) { coins = value; }
  float light = 0;
  int coins = 0;
};

auto TweenLight(Lamp& lamp, float to, float seconds) {
  return TweenTo<&Lamp::Light, &Lamp::SetLight>(lamp, to, seconds);
}

class TweenTest : public testing::Test {
 protected:
  // Frames last 0.1 s.
  std::vector<float> Lights(int frames) {
    std::vector<float> seen;
    for (int i = 0; i < frames; ++i) {
      test.Frames();
      // Thousandths are enough here and take away the small errors of the steps, so that whole
      // lists can be compared for equality.
      seen.push_back(std::round(lamp->light * 1000) / 1000);
    }
    return seen;
  }
  std::function<void()> Say(std::string word) {
    return [this, word] { said += word + " "; };
  }
  // Stands before the lamp, so that it is made first and goes last: the tweens live in the app,
  // and the lamp must not outlive it.
  TestApp test{0.1};
  Ptr<Lamp> lamp = New<Lamp>();
  std::string said;
};

using Values = std::vector<float>;

// The way is 0 to 4 in 0.4 s, so a linear step is 1. InQuad gives 4 * 0.25 * 0.25 = 0.25 in the
// first frame. With two restarting loops the fourth frame shows 0 and not 4, because 0.4 s already
// belongs to the second loop; the eighth shows the end.
TEST_F(TweenTest, OptionsShapeTheWay) {
  const auto tween = [&] { return TweenLight(*lamp, 4, 0.4f); };
  struct Case {
    const char* name;
    std::function<void()> start;
    Values seen;
  };
  const Case cases[] = {
      {"linear", [&] { tween().SetEase(Ease::Linear); }, {1, 2, 3, 4, 4}},
      {"delay", [&] { tween().SetEase(Ease::Linear).SetDelay(0.2f); }, {0, 0, 1, 2, 3, 4}},
      {"relative", [&] { lamp->light = 1, tween().SetRelative().SetEase(Ease::Linear); }, {2, 3, 4, 5}},
      {"ease", [&] { tween().SetEase(Ease::InQuad); }, {0.25f, 1, 2.25f, 4}},
      {"curve", [&] { tween().SetEase(AnimationCurve::EaseInOut()); }, {0.625f, 2, 3.375f, 4}},
      {"restart", [&] { tween().SetEase(Ease::Linear).SetLoops(2); }, {1, 2, 3, 0, 1, 2, 3, 4, 4}},
      {"back and forth",
       [&] { tween().SetEase(Ease::Linear).SetLoops(-1, LoopMode::PingPong); },
       {1, 2, 3, 4, 3, 2, 1, 0, 1}},
      {"there and back",
       [&] { tween().SetEase(Ease::Linear).SetLoops(2, LoopMode::PingPong); },
       {1, 2, 3, 4, 3, 2, 1, 0, 0}},
      {"at once", [&] { TweenLight(*lamp, 4, 0); }, {4}},
  };
  for (const Case& each : cases) {
    lamp->light = 0;
    each.start();
    EXPECT_EQ(Lights(static_cast<int>(each.seen.size())), each.seen) << each.name;
    // The endless case would otherwise go on writing to the lamp during the next one.
    KillTweens(*lamp);
  }
}

TEST_F(TweenTest, EveryEaseRunsFromStartToEnd) {
  for (const EnumInfo::Entry& entry : EnumOf<Ease>().Entries()) {
    const auto ease = static_cast<Ease>(entry.value);
    EXPECT_EQ(Evaluate(ease, 0), 0) << entry.name;
    EXPECT_EQ(Evaluate(ease, 1), 1) << entry.name;
    // Without jumps, and for the mirrored ones through the middle.
    for (float t = 0; t < 1; t += 0.001f) {
      EXPECT_NEAR(Evaluate(ease, t), Evaluate(ease, t + 0.001f), 0.05) << entry.name << t;
    }
    if (entry.name.starts_with("InOut")) EXPECT_NEAR(Evaluate(ease, 0.5f), 0.5, 1e-3) << entry.name;
  }
  EXPECT_NEAR(Evaluate(Ease::OutBack, 0.5f), 1.0877, 1e-4);
  EXPECT_GT(Evaluate(Ease::OutBack, 0.5f, 3), Evaluate(Ease::OutBack, 0.5f));
  EXPECT_NEAR(Evaluate(Ease::OutBounce, 1 / 2.75f), 1, 1e-4);
}

TEST_F(TweenTest, WholeNumbersRotationsAndFunctions) {
  TweenTo<&Lamp::Coins, &Lamp::SetCoins>(*lamp, 1'000'000'001, 0.2f).SetEase(Ease::Linear);
  const Ref<SceneObject> box = SceneObject::Create("box");
  TweenTurn(box->Transform(), {0, 0, -720}, 0.4f).SetEase(Ease::Linear);
  std::vector<int> counted;
  TweenBetween(*lamp, 0, 10, 0.2f, [&](int value) { counted.push_back(value); }).SetEase(Ease::Linear);
  test.Frames();
  // Half the way is 500'000'000.5, rounded up. Floats of this size are 32 or more apart, so the
  // last digit shows that whole numbers aren't mixed as floats.
  EXPECT_EQ(lamp->coins, 500'000'001);
  // A quarter of -720 degrees is -180, the same as 180. After two frames one full turn is done,
  // which a tween on the shortest way would not make.
  EXPECT_NEAR(box->Transform().LocalEulerAngles().z, 180, 1e-3);
  test.Frames();
  EXPECT_EQ(lamp->coins, 1'000'000'001);
  EXPECT_NEAR(Angle(box->Transform().LocalRotation(), {}), 0, 0.1);
  EXPECT_EQ(counted, (std::vector{5, 10}));
  // The turn has 0.2 s left and would write the same rotation as the next tween.
  KillTweens(box->Transform());
  TweenRotation(box->Transform(), Quaternion::FromEuler({0, 90, 0}), 0.2f).SetEase([](float t) { return t * 2; });
  test.Frames(2);
  EXPECT_NEAR(box->Transform().LocalEulerAngles().y, 180, 0.1);  // an overshoot turns on
}

TEST_F(TweenTest, BeginsInTheFrameInWhichItIsMade) {
  test.app.On(Stage::Updates, [&] {
    // Made during a frame, the tween is shown at its start in that frame and moves from the next
    // one on, hence the 0 in front.
    if (Time().frame == 1) TweenLight(*lamp, 4, 0.4f).SetEase(Ease::Linear);
  });
  EXPECT_EQ(Lights(5), (Values{0, 1, 2, 3, 4}));
}

TEST_F(TweenTest, EndsInAllWays) {
  const auto begin = [&] { return TweenLight(*lamp, 4, 1).OnComplete(Say("complete")); };
  const Tween killed = begin();
  const Task<> done = killed.Done();
  test.Frames();
  killed.Kill();
  EXPECT_TRUE(done.IsCancelled());
  EXPECT_FALSE(killed.IsRunning());
  EXPECT_TRUE(killed.Done().IsCancelled());
  EXPECT_EQ(said, "");

  const Tween completed = begin();
  completed.Complete();
  EXPECT_EQ(lamp->light, 4);
  EXPECT_TRUE(completed.Done().IsCompletedSuccessfully());
  EXPECT_EQ(said, "complete ");

  // The lamp dies at the end of this statement, before the tween has begun. The next frame finds
  // the owner gone and cancels the task.
  const Task<> orphan = TweenLight(*New<Lamp>(), 1, 1).Done();
  test.Frames();
  EXPECT_TRUE(orphan.IsCancelled());

  Tween none;
  none.Kill();
  EXPECT_TRUE(none.Done().IsCompleted());
  EXPECT_TRUE(test.log.empty());
}

TEST_F(TweenTest, FollowsTheRightClock) {
  TweenLight(*lamp, 4, 0.4f).SetEase(Ease::Linear);
  const Ptr<Lamp> real = New<Lamp>();
  TweenLight(*real, 4, 0.4f).SetEase(Ease::Linear).SetUnscaled();
  Time().timeScale = 0;
  test.Frames(2);
  EXPECT_EQ(lamp->light, 0);
  EXPECT_EQ(real->light, 2);
  Time().timeScale = 1;
  EXPECT_EQ(Lights(2), (Values{1, 2}));
}

TEST_F(TweenTest, AnErrorEndsOnlyItsOwnTween) {
  const Tween bad = TweenBetween(*lamp, 0.0f, 1, 1, [](float) { throw InvalidOperationError("broken"); });
  const Tween good = TweenLight(*lamp, 1, 0.2f).OnComplete([] { throw InvalidOperationError("worse"); });
  test.Frames(3);
  EXPECT_FALSE(bad.IsRunning());
  EXPECT_TRUE(good.Done().IsCompletedSuccessfully());
  // One entry for the setter and one for the callback. Three frames have passed, so a failing
  // tween that was tried again would have left more.
  EXPECT_EQ(test.log.size(), 2u);
}

TEST_F(TweenTest, SequencesPlaceTheirTweens) {
  const Ptr<Lamp> second = New<Lamp>();
  const Tween sequence = TweenSequence()
                             .Append(TweenLight(*lamp, 2, 0.2f).SetEase(Ease::Linear).OnComplete(Say("first")))
                             .Join(TweenLight(*second, 3, 0.3f).SetEase(Ease::Linear))
                             .AppendInterval(0.1f)
                             .AppendCallback(Say("call"))
                             .Append(TweenLight(*lamp, 0, 0.2f).SetEase(Ease::Linear).SetDelay(0.1f))
                             .InsertCallback(0, Say("zero"))
                             .Append(Tween())
                             .OnComplete(Say("end"));
  // The lamp goes up until 0.2, the second one until 0.3, and the interval lasts until 0.4, where
  // the callback comes. The delay puts the way down at 0.5 to 0.7. The callback at 0 is added late
  // but comes first.
  EXPECT_EQ(Lights(8), (Values{1, 2, 2, 2, 2, 1, 0, 0}));
  EXPECT_EQ(second->light, 3);
  EXPECT_EQ(said, "zero first call end ");
  EXPECT_FALSE(sequence.IsRunning());
}

TEST_F(TweenTest, SequencesRepeatAndTurnBack) {
  const auto sequence = [&] {
    lamp->light = 0;
    return TweenSequence()
        .Append(TweenLight(*lamp, 2, 0.2f).SetEase(Ease::Linear))
        .AppendCallback(Say("call"))
        .Append(TweenLight(*lamp, 4, 0.1f).SetEase(Ease::Linear));
  };
  sequence().SetLoops(2);
  // A loop lasts 0.3 s. The third frame ends the first loop and winds back, so the 4 isn't seen
  // there, yet the callback has been called.
  EXPECT_EQ(Lights(7), (Values{1, 2, 0, 1, 2, 4, 4}));
  EXPECT_EQ(said, "call call ");
  const Tween endless = sequence().SetLoops(-1, LoopMode::PingPong);
  // On the way back the later part is wound to its start, 2, before the earlier one goes down to
  // 0.
  EXPECT_EQ(Lights(8), (Values{1, 2, 4, 2, 1, 0, 1, 2}));
  endless.Kill();
  // An endless part keeps its sequence going.
  lamp->light = 0;
  TweenSequence()
      .Append(TweenLight(*lamp, 2, 0))
      .Append(TweenLight(*lamp, 4, 0.2f).SetEase(Ease::Linear).SetLoops(-1, LoopMode::PingPong).SetDelay(0.1f));
  // The first part jumps to 2 at once. The second begins at 0.1 and therefore reads 2 as its
  // start, then swings between 2 and 4.
  EXPECT_EQ(Lights(7), (Values{2, 3, 4, 3, 2, 3, 4}));
}

TEST_F(TweenTest, SequencesGoOnWithoutALostPart) {
  Ptr<Lamp> gone = New<Lamp>();
  const Ptr<Lamp> killed = New<Lamp>();
  const Tween lost = TweenLight(*gone, 1, 0.2f).OnComplete(Say("gone"));
  const Task<> lostDone = lost.Done();
  const Tween sequence = TweenSequence()
                             .Append(lost)
                             .Join(TweenLight(*killed, 1, 0.2f).OnComplete(Say("killed")))
                             .Append(TweenLight(*lamp, 1, 0.1f));
  test.Frames();
  gone = nullptr;
  KillTweens(*killed);
  const float left = killed->light;
  // Both lost parts would have lasted until 0.2. The sequence keeps their time and then moves the
  // last part until 0.3.
  test.Await(sequence.Done());
  EXPECT_EQ(killed->light, left);
  EXPECT_EQ(lamp->light, 1);
  EXPECT_EQ(said, "");
  EXPECT_TRUE(lostDone.IsCancelled());
  const Tween part = TweenLight(*lamp, 1, 1);
  TweenSequence owner;
  owner.Append(part);
  EXPECT_THROW(TweenSequence().Append(part), InvalidOperationError);
  test.Frames();
  EXPECT_THROW(owner.Append(TweenLight(*lamp, 1, 1)), InvalidOperationError);
}

TEST_F(TweenTest, EndlessSequencesEndWhenNothingIsLeft) {
  Ptr<Lamp> gone = New<Lamp>();
  const Tween idle = TweenSequence().Append(TweenLight(*gone, 1, 0.2f)).Append(TweenLight(*gone, 0, 0.2f)).SetLoops(-1);
  const Tween clock = TweenSequence().AppendInterval(0.2f).AppendCallback(Say("tick")).SetLoops(-1);
  test.Frames(10);
  // Asks IsRunning and not for a task, because Done would make extras and so keep the sequence
  // from ending when the lamp is gone.
  EXPECT_TRUE(idle.IsRunning());
  gone = nullptr;
  test.Frames(10);
  EXPECT_FALSE(idle.IsRunning());
  EXPECT_TRUE(clock.IsRunning());
  clock.Kill();
}

TEST_F(TweenTest, CompletingASequenceRunsAllThatIsLeft) {
  const Tween part = TweenLight(*lamp, 2, 1).OnComplete(Say("part"));
  const Task<> done = part.Done();
  const Tween sequence = TweenSequence().Append(part).AppendCallback(Say("call")).SetDelay(5).OnComplete(Say("end"));
  // Still in its delay of 5 s, the sequence begins and ends within this call. The part tells its
  // end before the callback behind it, and the sequence comes last.
  sequence.Complete();
  EXPECT_EQ(lamp->light, 2);
  EXPECT_EQ(said, "part call end ");
  EXPECT_TRUE(done.IsCompletedSuccessfully());
  const Task<> cut = TweenLight(*lamp, 2, 1).Done();
  KillTweens(*lamp);
  EXPECT_TRUE(cut.IsCancelled());
}

TEST_F(TweenTest, CallbacksMayStartAndEndTweens) {
  Tween first = TweenLight(*lamp, 1, 0.1f);
  const Tween second = TweenLight(*lamp, 2, 1);
  first.OnComplete([this, first] {  // it may hold its own tween
    KillTweens(*lamp);
    // So many new tweens make the list grow while a pass goes through it. They are left for the
    // next frame, so the light is still 1 after this one.
    for (int i = 0; i < 100; ++i) {
      TweenBetween(*lamp, 1.0f, 3, 0.2f, [this](float light) { lamp->light = light; }).SetEase(Ease::Linear);
    }
  });
  TweenSequence sequence;
  // The callback holds its own sequence and kills it, after which the walk through the parts stops
  // before the second callback.
  sequence.AppendCallback([sequence] { sequence.Kill(); }).AppendCallback(Say("never"));
  test.Frames();
  EXPECT_FALSE(second.IsRunning());
  EXPECT_EQ(lamp->light, 1);
  EXPECT_EQ(Lights(2), (Values{2, 3}));
  EXPECT_EQ(said, "");
}

TEST_F(TweenTest, RunningAllocatesNothing) {
  TweenLight(*lamp, 1, 0.5f).SetLoops(-1, LoopMode::PingPong);
  TweenSequence().Append(TweenScale(SceneObject::Create("box")->Transform(), kOne * 2, 0.3f)).SetLoops(-1);
  // Two frames first, so that the tweens have begun and the part has left the list. The 20 counted
  // ones take 2 s and cross the ends of several loops.
  test.Frames(2);
  EXPECT_EQ(CountAllocations([&] { test.Frames(20); }), 0u);
}

}  // namespace
}  // namespace engine
