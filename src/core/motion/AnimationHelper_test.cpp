/*
 * Runs the animation and feedback helpers on one object and reads the result from its height.
 * Frames have a fixed length of 0.1 s, so the expected heights can be worked out by counting them.
 * The tests cover posing and playing a clip, waiting for an animator state, and feedbacks in both
 * directions, each with the ways in which a wait can end.
 */
#include "core/motion/AnimationHelper.h"

#include <gtest/gtest.h>

#include "core/motion/FeelHelper.h"
#include "engine/base/Testing.h"
#include "engine/motion/Animator.h"
#include "engine/motion/ClipPlayer.h"
#include "engine/motion/Feedbacks.h"

namespace vantor {
namespace {

using engine::New, engine::Ref, engine::Task;

class AnimationHelperTest : public testing::Test {
 protected:
  // The height goes from 0 to 4 in 0.4 s.
  static engine::Ptr<engine::AnimationClip> Rise() {
    auto clip = New<engine::AnimationClip>();
    // Ten units a second, so one frame at speed 1 moves the object by 1.
    clip->tracks.push_back({"", "", "position.y", engine::AnimationCurve::Linear(0, 0, 0.4f, 4)});
    return clip;
  }
  // Rounded to hundredths, so that sums of float steps can be compared exactly.
  float Height() const { return std::round(object->Transform().LocalPosition().y * 100) / 100; }

  // Declared before the object, so that the app exists when the object is created and goes after
  // it.
  engine::TestApp test{0.1};
  Ref<engine::SceneObject> object = engine::SceneObject::Create("object");
};

TEST_F(AnimationHelperTest, PosesAndPlaysTheCurrentClip) {
  const engine::Ref<engine::ClipPlayer> player(&object->Add<engine::ClipPlayer>());
  EXPECT_EQ(SampleFrame(SetNormalizedTime(SetSpeed(player, 3), 0.5f)), player);  // without a clip
  EXPECT_TRUE(PlayAsync(player).IsCompleted());
  EXPECT_EQ(Height(), 0);

  // Half of 0.4 s is 0.2 s, where the height is 2. The two frames that follow must not move it.
  SetNormalizedTime(SetClip(player, Rise()), 0.5f);
  EXPECT_EQ(Height(), 2);
  test.Frames(2);
  EXPECT_EQ(Height(), 2);
  // Starts at the 0.2 s set above and runs backwards: the height is 1 after one frame and 0 after
  // the next. Had the time been lost on stopping, there would be nothing to play back.
  const Task<> back = PlayAsync(SetSpeed(player, -1));
  test.Frames();
  EXPECT_EQ(Height(), 1);
  EXPECT_FALSE(back.IsCompleted());
  test.Frames(2);
  EXPECT_EQ(Height(), 0);
  EXPECT_TRUE(back.IsCompletedSuccessfully());

  // Setting the same clip again is enough to bring the speed from -1 back to 1.
  SetClip(player, player->Clip());
  EXPECT_EQ(player->State()->speed, 1);
  const engine::CancellationTokenSource source;
  const Task<> cancelled = PlayAsync(player, source.Token());
  source.Cancel();
  test.Frames();
  EXPECT_TRUE(cancelled.IsCancelled() && player->IsPlaying());
}

TEST_F(AnimationHelperTest, WaitsForTheEndOfAState) {
  const auto graph = New<engine::AnimatorGraph>();
  graph->layers.resize(1);
  for (const char* name : {"Idle", "Wave"}) {
    engine::AnimatorState& state = graph->layers[0].states.emplace_back();
    state.name = name;
    state.clip = Rise();
  }
  const Ref<engine::Animator> animator(&object->Add<engine::Animator>());
  animator->SetGraph(graph);
  // After three frames the state is at most at 0.3 of its 0.4 s, so the wait goes on; six frames
  // are more than enough.
  const Task<> whole = PlayAndWaitAnimationEnd(animator, "Wave");
  test.Frames(3);
  EXPECT_FALSE(whole.IsCompleted());
  test.Frames(3);
  EXPECT_TRUE(whole.IsCompletedSuccessfully());
  const Task<> replaced = PlayAndWaitAnimationEnd(animator, "Wave");
  // Comes before the wait has first looked at the state, which then has another name.
  animator->Play("Idle");
  test.Frames(1);
  EXPECT_TRUE(replaced.IsCompletedSuccessfully());
}

TEST_F(AnimationHelperTest, FeedbacksPlayInBothDirections) {
  const Ref<engine::FeedbackPlayer> player(&object->Add<engine::FeedbackPlayer>());
  const auto rise = New<engine::PropertyFeedback>();
  rise->property = "position";
  rise->amount = {0, 4, 0};
  rise->curve = engine::AnimationCurve::Linear();
  rise->lasting = true;
  player->feedbacks.push_back(rise);

  // The opposite is BottomToTop, whose play begins at the far end of the curve, hence a height of
  // 4 before anything plays. The play below keeps that direction and brings the object down to 0.
  SetInitialState(player, GetOppositeDirection(engine::FeedbackDirection::TopToBottom));
  test.Frames();
  EXPECT_EQ(Height(), 4);
  const engine::CancellationTokenSource source;
  const Task<> down = PlayFeedbacksTask(player, source.Token(), {1, 2, 3}, 1);
  EXPECT_EQ(player->PlayPosition(), engine::Vector3(1, 2, 3));
  test.Frames(2);
  EXPECT_FALSE(down.IsCompleted());
  test.Frames(3);
  EXPECT_EQ(Height(), 0);
  EXPECT_TRUE(down.IsCompletedSuccessfully());

  const Task<> stopped = PlayFeedbacksTask(TopToBottom(player), source.Token());
  source.Cancel();
  test.Frames();
  // Here a cancelled token ends the task as a success, whereas PlayAsync ends as cancelled.
  EXPECT_TRUE(stopped.IsCompletedSuccessfully() && player->IsPlaying());
  // Needed for the last check: only with the player stopped does it show that a cancelled token
  // starts no play.
  player->Stop();
  EXPECT_TRUE(PlayFeedbacksTask(player, source.Token()).IsCompleted());
  EXPECT_FALSE(player->IsPlaying());
}

}  // namespace
}  // namespace vantor
