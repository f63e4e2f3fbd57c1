/*
 * Plays sequences read from JSON on a single card and checks where the card is, how long the task
 * takes and which listeners are called. The fixture runs a test app whose clock moves on while a
 * test waits. Times are compared with some tolerance, since steps advance frame by frame.
 */
#include "ui/components/ZelTweenSequence.h"

#include <gtest/gtest.h>

#include "engine/base/Testing.h"
#include "engine/interface/CanvasGroup.h"
#include "engine/types/Records.h"

namespace vantor {
namespace {

using namespace engine;

class ZelTweenSequenceTest : public testing::Test {
 protected:
  // The JSON is laid over the same sequence, so listeners added before stay in place. Its steps
  // name no target; FillTargets has to follow so that they move the card.
  void Read(const char* json) {
    FromJsonOver(json, sequence);
    sequence.FillTargets(card);
  }
  Vector3 Place() const { return card->Transform().LocalPosition(); }
  // Seconds until the task ends.
  double TimeOf(const Task<>& task) {
    const double start = test.app.Clock().RealTime();
    test.Await(task);
    return test.app.Clock().RealTime() - start;
  }

  TestApp test;
  Ref<SceneObject> card = SceneObject::CreateRect("Card");
  ZelTweenSequence sequence;
};

TEST_F(ZelTweenSequenceTest, PlaysItsStepsInTurnOrTogether) {
  int finished = 0;
  sequence.OnFinishedCallback.Add([&] { ++finished; });
  Read(R"({"tweenDatas": [{"Duration": 0.3, "From": [1, 0, 0], "To": [2, 0, 0]},
                          {"Duration": 0.3, "From": [3, 0, 0], "To": [4, 0, 0]}]})");
  const Task<> inTurn = sequence.Play();
  // After 0.28 of 0.3 s the first step is at 1 + 0.93 = 1.93. At 0.34 s the second has run for
  // 0.04 s and is at 3 + 0.13 = 3.13, having jumped to its own From when its turn came.
  test.Seconds(0.28);
  EXPECT_NEAR(Place().x, 1.9f, 0.1f);
  test.Seconds(0.06);
  EXPECT_NEAR(Place().x, 3.1f, 0.1f);
  EXPECT_EQ(finished, 0);
  // 0.34 s have passed before the waiting starts, so they are added to reach the 0.6 s of both
  // steps.
  EXPECT_NEAR(TimeOf(inTurn) + 0.34, 0.6, 0.041);
  EXPECT_EQ(Place().x, 4);
  EXPECT_EQ(finished, 1);

  Read(R"({"method": "Parallel", "tweenDatas": [
      {"Duration": 0.3, "Delay": 0.2}, {"AnimationType": "Scale", "Duration": 0.4, "To": [3, 3, 3]},
      {"AnimationType": "Rotate", "Duration": 0.1, "Loop": true}]})");
  // The longest step takes 0.2 + 0.3 = 0.5 s; the endless rotation doesn't hold up the end.
  EXPECT_NEAR(TimeOf(sequence.Play()), 0.5, 0.041);
  // The move names no To, so it ends at the default of one on each axis.
  EXPECT_EQ(Place(), kOne);
  EXPECT_EQ(card->Transform().LocalScale(), kOne * 3);
  EXPECT_EQ(finished, 2);
}

TEST_F(ZelTweenSequenceTest, JumpsToTheStartBeforeTheDelay) {
  Read(R"({"tweenDatas": [{"Duration": 1, "Delay": 1, "From": [5, 0, 0], "To": [6, 0, 0]}]})");
  sequence.Play().Forget();
  test.Seconds(0.9);
  // Still within the delay of 1 s, yet the card is already at From. At 1.5 s half of the movement
  // is done, which gives 5.5, and there Stop leaves it.
  EXPECT_EQ(Place().x, 5);
  test.Seconds(0.6);
  EXPECT_NEAR(Place().x, 5.5f, 0.05f);
  sequence.Stop();
  test.Seconds(1);
  EXPECT_NEAR(Place().x, 5.5f, 0.05f);
}

TEST_F(ZelTweenSequenceTest, GoesToAValueOrByOne) {
  struct Case {
    const char* step;
    Vector3 place, angles;
    float alpha;
  };
  // Each case starts at (10, 20), 90 degrees and alpha 0.5, and changes one of the three. By adds
  // to the start: 20 + 100 = 120, 90 + 45 = 135, 0.5 + 0.25 = 0.75. The other two values must stay
  // as they were.
  for (const Case& c : {
           Case{R"("AnimationMethod": "By", "To": [0, 100, 0])", {10, 120, 0}, {0, 0, 90}, 0.5f},
           Case{R"("To": [0, 100, 0])", {0, 100, 0}, {0, 0, 90}, 0.5f},
           Case{R"("AnimationType": "Rotate", "AnimationMethod": "By", "To": [0, 0, 45])", {10, 20}, {0, 0, 135}, 0.5f},
           Case{R"("AnimationType": "Fade", "To": [1, 0, 0])", {10, 20}, {0, 0, 90}, 1},
           Case{R"("AnimationType": "Fade", "AnimationMethod": "By", "To": [0.25, 0, 0])", {10, 20}, {0, 0, 90}, 0.75f},
       }) {
    card = SceneObject::CreateRect("Card");
    card->Add<CanvasGroup>().SetAlpha(0.5f);
    card->Transform().SetLocalPosition({10, 20, 0});
    card->Transform().SetLocalEulerAngles({0, 0, 90});
    // Without StartOffset the step sets out from the values above instead of From.
    Read((R"({"tweenDatas": [{"StartOffset": false, "Duration": 0.1, )" + std::string(c.step) + "}]}").c_str());
    test.Await(sequence.Play());
    EXPECT_LT(Distance(Place(), c.place), 1e-3f) << c.step;
    EXPECT_LT(Distance(card->Transform().LocalEulerAngles(), c.angles), 1e-2f) << c.step;
    EXPECT_FLOAT_EQ(card->Get<CanvasGroup>()->Alpha(), c.alpha) << c.step;
  }
}

TEST_F(ZelTweenSequenceTest, FadesWhatHadNoGroup) {
  // The card has no CanvasGroup here; building the tween adds one.
  Read(R"({"tweenDatas": [{"AnimationType": "Fade", "Duration": 0.1, "To": [0.5, 0, 0]}]})");
  test.Await(sequence.Play());
  EXPECT_EQ(card->Get<CanvasGroup>()->Alpha(), 0.5f);
}

TEST_F(ZelTweenSequenceTest, EndsWithoutAnybodyToMove) {
  int finished = 0;
  sequence.tweenDatas.resize(1);
  // A step without a target raises its event directly, so this listener does hear of it.
  sequence.tweenDatas[0].OnFinishedCallback.Add([&] { ++finished; });
  test.Await(sequence.Play());
  EXPECT_EQ(finished, 1);
  EXPECT_TRUE(test.Logged("Tried to animate an object with no target", LogKind::Error));
  sequence.FillTargets(card);
  sequence.tweenDatas[0].Duration = 1;
  const Task<> play = sequence.Play();
  test.Frames();
  // The target goes in the middle of a step of 1 s; the task must end all the same.
  DestroyNow(card);
  test.Await(play);
  EXPECT_EQ(finished, 1);  // listeners of code alone don't hear of a finished step
}

}  // namespace
}  // namespace vantor
