/*
 * Drives a plate made from its template through rises, falls, a modifier change and switching off,
 * and compares label texts and running feedbacks along the way. The steps build on one another: an
 * expected sum is the last base count plus the amount of the test's own modifier. A second test
 * checks which feedback a transition table picks.
 */
#include "ui/images/CountableResourcePlate.h"

#include <gtest/gtest.h>

#include "engine/content/Content.h"
#include "engine/interface/Label.h"
#include "engine/interface/Testing.h"
#include "engine/motion/FeedbackPlayer.h"
#include "engine/types/Describe.h"
#include "ui/images/FeedbackTransitions.h"

namespace vantor {

using namespace engine;

class PendingAmount : public ACountableResourcePlateModifier {
 public:
  static void Describe(TypeBuilder& type) {
    type.Class<PendingAmount>("Test.PendingAmount").Base<ACountableResourcePlateModifier>();
  }
  int AdditionalAmount() const override { return amount; }
  int amount = 3;
};

namespace {

TEST(CountableResourcePlate, CountsUpWhenItsFeedbackSaysSo) {
  TestScreen test;
  Content::Current().Mount(Content::ProjectFolder());
  const auto object = Content::Current().Load<Template>("ui/ResourcePlate")->Instantiate(&test.canvas->Transform());
  // Added before the first frame, so that the plate's OnStart finds it.
  auto& pending = object->Add<PendingAmount>();
  CountableResourcePlate& plate = *object->Get<CountableResourcePlate>();
  const auto text = [&](const char* part) { return object->Transform().Find(part)->Get<Label>()->Text(); };
  const auto plays = [&](const char* part) {
    return object->Transform().Find(part)->Get<FeedbackPlayer>()->IsPlaying();
  };
  plate.SetCount(7, false);
  test.Frames();
  EXPECT_EQ(text("Count"), "10");
  // 12 + 3 = 15 against 10 before: the old number stays beside +5 until the feedback reveals 15.
  plate.SetCount(12, true);
  EXPECT_EQ(text("Count") + text("Added"), "10+5");
  test.Seconds(0.4);
  EXPECT_EQ(text("Count") + text("Added"), "15+5");

  // 10 + 3 = 13 is less than 15, so the number changes at once and the other feedback plays.
  plate.SetCount(10, true);
  EXPECT_EQ(text("Count") + text("Added"), "13");
  EXPECT_TRUE(plays("Changed"));
  plate.SetCount(11, false);
  EXPECT_FALSE(plays("Changed"));
  pending.amount = 0;
  pending.OnChanged.Raise();
  EXPECT_EQ(text("Count"), "11");

  // The feedback ends with the use, and doesn't begin while nobody sees it.
  plate.SetCount(20, true);
  // Enabling shows the sum again without feedback, which clears the +9.
  object->SetActive(false);
  object->SetActive(true);
  EXPECT_EQ(text("Count") + text("Added"), "20");
  object->SetActive(false);
  plate.SetCount(25, true);
  object->SetActive(true);
  test.Seconds(1);
  EXPECT_EQ(text("Count") + text("Added"), "25");
}

TEST(FeedbackTransitions, FallBackToTheNewState) {
  TestScreen test;
  FeedbackPlayer& first = test.Add<FeedbackPlayer>("first", {});
  FeedbackPlayer& second = test.Add<FeedbackPlayer>("second", {});
  FeedbackTransitions<int> table;
  EXPECT_FALSE(table.GetFeedback(1));
  table.instantFeedbacks = {{1, &first}, {1, &second}};
  table.transitionFeedbacks = {{2, 1, &second}, {1, 1, &second}};
  // The pair (2, 1) has an entry of its own; (3, 1) has none and takes the first of the two
  // entries for state 1.
  EXPECT_EQ(table.GetFeedback(2, 1), &second);
  EXPECT_EQ(table.GetFeedback(3, 1), &first);
  EXPECT_EQ(table.GetFeedback(1), &first);
}

}  // namespace
}  // namespace vantor
