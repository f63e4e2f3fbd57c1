/*
 * Runs the pooled scroller on a test list, with rows that write their model and index into a text.
 * Seen joins the texts of the active rows in child order, so one string shows which items have
 * views, how they are drawn over each other and which index each was initialized with. The
 * expected positions rest on a viewport 400 high. Statics of LetterRow let a test count
 * initializations, hold them back or run code inside one.
 */
#include "ui/lists/VerticalPooledScroller.h"

#include <gtest/gtest.h>

#include "engine/types/Describe.h"
#include "ui/lists/Testing.h"

namespace vantor {

using namespace engine;

class LetterRow : public AItemView<std::string> {
 public:
  static void Describe(TypeBuilder& type) { type.Class<LetterRow>().Base<Component>(); }
  Task<> Initialize(std::string model, int index) override {
    ++initializations;
    shown = model + std::to_string(index);
    // Taken out before the call, so that rows initialized by the call itself don't run it again.
    if (const auto call = std::exchange(onInitialize, nullptr)) call();
    // While the gate has no result, this task stays unfinished, and with it the update that awaits
    // it.
    if (gate) co_await gate->GetTask();
  }
  static inline int initializations = 0;
  static inline std::optional<TaskCompletionSource<>> gate;
  static inline std::function<void()> onInitialize;  // the next time
  std::string shown;
};

class LetterList : public VerticalPooledScroller<std::string, LetterRow> {
 public:
  static void Describe(TypeBuilder& type) { type.Class<LetterList>().Base<AVerticalPooledScroller>(); }
};

namespace {

struct VerticalPooledScrollerTest : testing::Test {
  // Statics outlive a test, so the count and the gate are reset here; onInitialize empties itself
  // when it runs.
  VerticalPooledScrollerTest() {
    LetterRow::initializations = 0;
    LetterRow::gate.reset();
  }
  Ref<LetterRow> MakeRow(float height) {
    const auto card = test.MakeCard({300, height});
    return Ref(&card->Add<LetterRow>());
  }
  static std::vector<std::string> Letters(int count) {
    std::vector<std::string> letters;
    for (int i = 0; i < count; ++i) letters.emplace_back(1, static_cast<char>('a' + i % 26));
    return letters;
  }
  // In the order of drawing.
  std::string Seen() const {
    std::string text;
    for (const Transform* row : test.content->Children()) {
      if (row->Owner().IsActive()) text += row->Get<LetterRow>()->shown + " ";
    }
    return text;
  }
  float Y() const { return test.content->AnchoredPosition().y; }
  TestList test;
};

TEST_F(VerticalPooledScrollerTest, ShowsTheItemsAroundTheView) {
  // With a margin of 49 the range at the start ends at 449, so e at 400 is in and f at 500 is out.
  LetterList& list = test.AddList<LetterList>(R"({"_sizeMargin": 49})");
  const Ref<LetterRow> row = MakeRow(100);
  test.Await(list.SetData(Letters(26), row));
  EXPECT_EQ(test.content->Size().y, 2600);
  EXPECT_EQ(Seen(), "a0 b1 c2 d3 e4 ");
  test.Await(list.SetData(Letters(26), row, 10));
  EXPECT_EQ(Y(), 850);  // its middle lies in that of the view
  EXPECT_EQ(Seen(), "i8 j9 k10 l11 m12 ");
  EXPECT_EQ(test.content->ChildCount(), 10u);

  const int before = LetterRow::initializations;
  test.Await(list.UpdateView());
  EXPECT_EQ(LetterRow::initializations, before);
  test.Await(list.UpdateView(true));
  EXPECT_EQ(LetterRow::initializations, before + 5);

  list.RemoveItem(list.GetItem(9));
  test.Frames();
  EXPECT_EQ(test.content->Size().y, 2500);
  EXPECT_EQ(list.GetItem(9)->Model(), "k");
  EXPECT_EQ(list.GetItem(9)->Position().y, -900);
  EXPECT_EQ(Seen(), "i8 k10 l11 m12 n12 ");  // what is on the screen isn't told its new index

  // A row without height joins as item 25 and leaves the length at 2500. Index 99 is clamped to
  // it, and its target of 2300 to 2500 - 400 = 2100.
  list.AddItem("z", MakeRow(0), 0);
  test.Await(list.GoToItem(99, false));
  EXPECT_EQ(Y(), 2100);
  EXPECT_EQ(Seen().find("z25"), std::string::npos);  // without a height it has no view
  const Ref<LetterRow> other = MakeRow(50);
  test.Await(list.SetData({"x", "y"}, other));
  test.Seconds(2);  // the content comes back to its start
  EXPECT_EQ(Seen(), "x0 y1 ");
  EXPECT_EQ(test.content->ChildCount(), 10u);  // those of the other template are gone
}

TEST_F(VerticalPooledScrollerTest, GoesToItemsAtASteadySpeed) {
  LetterList& list = test.AddList<LetterList>(R"({"_reverse": true, "_reverseZIndex": true, "_sizeMargin": 0})");
  test.content->SetPivot({0, 0});
  test.content->SetAnchors({0, 0}, {0, 0});
  list.SetData(Letters(100), MakeRow(100)).Forget();
  test.Frames();
  // The 9600 units to the end are cut to 1.6 seconds, so this scroll is still under way after 0.5.
  const Task<> far = list.GoToItem(99, true, 0, 0);
  test.Seconds(0.5);
  EXPECT_FALSE(test.view->IsVertical());
  const Task<> near = list.GoToItem(0, true, 0, 0);
  EXPECT_TRUE(far.IsCompletedSuccessfully());  // the other one has taken over
  test.Seconds(1.7);
  EXPECT_TRUE(near.IsCompletedSuccessfully());
  EXPECT_TRUE(test.view->IsVertical());
  EXPECT_EQ(Y(), 0);
  // 1000 units at 2000 a second take 0.5 seconds, which lies between the checks at 0.45 and 0.55.
  const Task<> thousand = list.GoToItem(10, true, 0, 0);
  test.Seconds(0.45);
  EXPECT_FALSE(thousand.IsCompleted());
  test.Seconds(0.1);
  EXPECT_TRUE(thousand.IsCompletedSuccessfully());
  EXPECT_EQ(Y(), -1000);
  list.SetScrollLock(true);
  EXPECT_FALSE(test.view->IsVertical());
  test.Await(list.SetData({}, MakeRow(100)));
  EXPECT_TRUE(list.GoToItem(3, true).IsCompletedSuccessfully());
  EXPECT_FALSE(list.GetItem(0));
}

TEST_F(VerticalPooledScrollerTest, AViewMayFillTheListAnew) {
  LetterList& list = test.AddList<LetterList>();
  const Ref<LetterRow> row = MakeRow(100);
  // The first row to be initialized replaces 26 items with 2 while the outer update is still
  // looping over the old range.
  LetterRow::onInitialize = [&] { list.SetData({"x", "y"}, row).Forget(); };
  test.Await(list.SetData(Letters(26), row));
  EXPECT_EQ(Seen(), "x0 y1 ");
}

TEST_F(VerticalPooledScrollerTest, AnUpdateEndsWithItsViews) {
  LetterList& list = test.AddList<LetterList>();
  LetterRow::gate.emplace();
  int scrolls = 0;
  list.OnScrolled.Add([&] { ++scrolls; });
  const Task<> data = list.SetData(Letters(3), MakeRow(100));
  // Finds the rows in place but still initializing, so it has to wait for them too.
  const Task<> update = list.UpdateView();
  test.Frames();
  EXPECT_FALSE(data.IsCompleted() || update.IsCompleted());
  EXPECT_EQ(scrolls, 0);
  LetterRow::gate->SetResult();
  test.Frames();
  EXPECT_TRUE(data.IsCompletedSuccessfully() && update.IsCompletedSuccessfully());
  EXPECT_GE(scrolls, 2);
}

}  // namespace
}  // namespace vantor
