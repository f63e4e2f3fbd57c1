/*
 * Checks that waits end with their event, on cancellation, or at once when there is nothing to
 * wait for, and that copied tweens are independent of their originals.
 */
#include "ui/views/ViewWaits.h"

#include <gtest/gtest.h>

#include "engine/base/Testing.h"
#include "engine/scene/SceneObject.h"
#include "ui/components/ButtonView.h"
#include "ui/components/ZelTweenHelper.h"
#include "ui/views/AAssetConfig.h"

namespace vantor {
namespace {

TEST(ViewWaitsTest, EndAtTheNextClickAndAtTheEndOfThePage) {
  engine::TestApp test;
  EXPECT_TRUE(WaitClick({}).IsCompleted());
  EXPECT_TRUE(WaitForPageCloseAsync({}).IsCompleted());

  auto& button = engine::SceneObject::CreateRect("button")->Add<ButtonView>();
  const engine::CancellationTokenSource cancellation;
  // Two waits on the same button, one with a token: cancelling the first must leave the second
  // waiting.
  const auto cancelled = WaitClick(&button, cancellation.Token()), clicked = WaitClick(&button);
  cancellation.Cancel();
  EXPECT_TRUE(cancelled.IsCancelled());
  EXPECT_FALSE(clicked.IsCompleted());
  button.OnClick.Raise();
  EXPECT_TRUE(clicked.IsCompletedSuccessfully());
  // Both waits have taken their handlers off the event, the cancelled one as well as the one that
  // ended by the click.
  EXPECT_TRUE(button.OnClick.IsEmpty());

  const auto config = engine::New<GenericAssetConfig>("page");
  const auto closed = WaitForPageCloseAsync(config);
  config->OnHideEnded.Raise();
  EXPECT_TRUE(closed.IsCompletedSuccessfully());
}

TEST(ZelTweenHelperTest, CopiesRaiseTheOriginalsCallbackOnlyWhenAsked) {
  engine::TestApp test;
  std::vector<ZelTweenData> steps(1);
  steps[0].Duration = 2;
  steps[0].Loop = true;
  int finished = 0;
  steps[0].OnFinishedCallback.Add([&] { ++finished; });
  // Without the second argument the copy doesn't pass its finish on to the original: raising it
  // leaves the counter at 0, and raising the telling copy brings it to 1.
  const auto silent = Clone(steps);
  auto telling = Clone(steps, true);
  // Changes the copy in place: its duration goes from 2 to 0 and its loop is off, while the silent
  // copy keeps its 2.
  MadeInstant(telling);
  silent[0].OnFinishedCallback.Raise();
  telling[0].OnFinishedCallback.Raise();
  EXPECT_EQ(finished, 1);
  EXPECT_EQ(silent[0].Duration, 2);
  EXPECT_EQ(telling[0].Duration, 0);
  EXPECT_FALSE(telling[0].Loop);
}

}  // namespace
}  // namespace vantor
