/*
 * Checks the order and timing of steps by writing words with the frames since setup into notes and
 * comparing the text. The tests move time on through the TestApp, so the frame numbers are exact.
 */
#include "framework/scenes/Sequence.h"

#include <gtest/gtest.h>

#include "core/async/MainThreadExecutor.h"
#include "core/services/Testing.h"
#include "engine/base/Waits.h"

namespace vantor {
namespace {

class SequenceTest : public testing::Test {
 protected:
  std::function<void()> Note(std::string word) {
    return [this, word] { notes += word + std::to_string(engine::Time().frame - begin) + " "; };
  }

  // Declared first, because the executor and the starting frame below need it.
  engine::TestApp test;
  MainThreadExecutor& executor = *Serve<MainThreadExecutor>(test);
  int begin = engine::Time().frame;
  std::string notes;
};

TEST_F(SequenceTest, StepsFollowEachOther) {
  const auto other = Sequence::Create();
  other->AddAction(Note("b"));
  const auto sequence = Sequence::Create();
  sequence->AddFrameDelay(1).AddAction(Note("a")).AddAction(nullptr).AddSequence(*other);
  other->AddAction(Note("never"));
  sequence->AddDelay(0.09f).AddAction([] { return engine::Delay(0.09); }).AddAction(Note("c"));
  sequence->WaitUntil([this] { return engine::Time().frame - begin == 20; }).AddAction(Note("d"));
  sequence->Run(0);
  // The second call is ignored while the first runs, or the words would appear twice.
  sequence->Run(0);
  EXPECT_TRUE(sequence->IsRunning());
  test.Frames(30);
  // The delay of one frame gives a1; then a's own frame and that of the empty action give b3.
  EXPECT_EQ(notes, "a1 b3 c14 d20 ");
  EXPECT_FALSE(sequence->IsRunning());
}

TEST_F(SequenceTest, AFrameIsAWholeOneAlsoFromAHook) {
  executor.ExecuteInUpdate([this] { Sequence::Create()->AddFrameDelay(1).AddAction(Note("a")).Run(0); });
  test.Frames(3);
  // The hook runs in frame 1 and the delay ends one whole frame later.
  EXPECT_EQ(notes, "a2 ");
}

TEST_F(SequenceTest, RepeatsUntilItIsStopped) {
  const auto three = Sequence::RunRepeat(Note("a"), 3, 0, 0.49f);
  test.Seconds(3);
  // Each round takes the action's own frame and 25 frames of delay, 26 together.
  EXPECT_EQ(notes, "a0 a26 a52 ");

  for (const bool now : {false, true}) {
    notes.clear();
    const auto sequence = Sequence::Create();
    sequence->AddAction(Note("a")).AddAction([&] { now ? sequence->StopNow() : sequence->Stop(); });
    sequence->AddAction([&] { notes += "end"; });
    sequence->RunRepeat(-1, 0, 0);
    test.Frames(10);
    // Stop lets the last step of the pass write its word, StopNow does not.
    EXPECT_EQ(notes.ends_with("end"), !now);
    EXPECT_EQ(std::ranges::count(notes, 'a'), 1);
    EXPECT_FALSE(sequence->IsRunning());
  }
}

TEST_F(SequenceTest, NothingToDoForEverDoesNotBlock) {
  const auto sequence = Sequence::Create();
  // An empty pass takes no time, so it is the wait for the next frame in RunSteps that lets Frames
  // return.
  sequence->RunRepeat(-1, 0, 0);
  test.Frames(3);
  EXPECT_TRUE(sequence->IsRunning());
  executor.StopAllCoroutines();
  EXPECT_FALSE(sequence->IsRunning());
}

}  // namespace
}  // namespace vantor
