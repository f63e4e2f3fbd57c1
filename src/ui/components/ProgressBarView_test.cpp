/*
 * Drives a percentage bar from the project's own template through jumps, timed moves and stopped
 * game time, and reads the results from its Fill and Text children.
 */
#include "ui/components/ProgressBarView.h"

#include <gtest/gtest.h>

#include "engine/content/Content.h"
#include "engine/interface/Image.h"
#include "engine/interface/Label.h"
#include "engine/interface/Testing.h"

namespace vantor {
namespace {

using namespace engine;

class ProgressBarViewTest : public testing::Test {
 protected:
  ProgressBarViewTest() {
    Content::Current().Mount(Content::ProjectFolder());
    bar = Content::Current().Load<Template>("ui/ProgressBar")->Instantiate()->Get<PercentProgressBarView>();
  }
  float Fill() const { return bar->Transform().Find("Fill")->Get<Image>()->FillAmount(); }
  const std::string& Text() const { return bar->Transform().Find("Text")->Get<Label>()->Text(); }

  TestScreen test;
  Ref<PercentProgressBarView> bar;
};

TEST_F(ProgressBarViewTest, MovesOrJumps) {
  bar->SetProgress(0, 0);
  EXPECT_EQ(Fill(), 0);
  EXPECT_TRUE(bar->WaitForAnimationEnd().IsCompleted());
  bar->SetProgress(0.5f, 1);
  const Task<> first = bar->WaitForAnimationEnd();
  test.Seconds(0.5);
  EXPECT_GT(Fill(), 0.1f);
  EXPECT_LT(Fill(), 0.5f);
  EXPECT_EQ(Text(), "50%");
  bar->SetProgress(1, 0);
  // The jump cuts off the move to 0.5, and a task handed out for that move must still complete, so
  // that whoever waits for it goes on.
  EXPECT_TRUE(first.IsCompletedSuccessfully());
  test.Seconds(1);
  EXPECT_EQ(Fill(), 1);

  // With game time stopped, a move of 0.1 seconds has gone nowhere after 0.2. The same move with
  // ignoreTimeScale replaces it and arrives.
  test.app.Time().timeScale = 0;
  bar->SetProgress(0, 0.1f);
  test.Seconds(0.2);
  EXPECT_EQ(Fill(), 1);
  bar->SetProgress(0, 0.1f, true);
  test.Await(bar->WaitForAnimationEnd());
  EXPECT_EQ(Fill(), 0);
}

TEST_F(ProgressBarViewTest, ShowsWholePercentages) {
  // 12.5 lies halfway and goes down to the even 12, while 13.5 goes up to 14.
  for (const auto& [progress, text] : {std::pair(0.125f, "12%"), {0.135f, "14%"}, {0.0f, "0%"}, {1.0f, "100%"}}) {
    bar->SetProgress(progress, 0);
    EXPECT_EQ(Text(), text);
  }
}

}  // namespace
}  // namespace vantor
