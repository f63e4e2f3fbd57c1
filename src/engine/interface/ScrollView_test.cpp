/*
 * Drives a ScrollView with simulated fingers, wheel and frames, and checks where its content comes
 * to lie, what its listeners hear and how fast it moves. The fixture's content hangs from the
 * view's upper edge, so its anchored y is the distance scrolled down: 0 at the top, 1000 - 400 =
 * 600 at the end. Most expected numbers follow from that. EndlessList stands for lists that shift
 * their content while it is being dragged.
 */
#include "engine/interface/ScrollView.h"

#include <gtest/gtest.h>

#include "engine/interface/Image.h"
#include "engine/interface/Testing.h"
#include "engine/types/Describe.h"

namespace engine {

// Brings its content back whenever it has moved by 100 units.
class EndlessList : public ScrollView {
 public:
  static void Describe(TypeBuilder& type) { type.Class<EndlessList>().Base<ScrollView>(); }
  void OnWake() override {
    onValueChanged.Add(this, [this](Vector2) {
      const Vector2 position = Content()->AnchoredPosition();
      if (position.y < 100) return;
      Content()->SetAnchoredPosition(position - Vector2{0, 100});
      // The next drag event counts from this position. Left alone, it would undo the shift.
      _dragStartPosition.y -= 100;
      ++shifts;
    });
  }
  int shifts = 0;
};

namespace {

// A view of 400 x 400 units on a content that is 1000 high.
class ScrollViewTest : public testing::Test {
 protected:
  ScrollViewTest() {
    // Gives the view something that a pointer can hit.
    view.Owner().Add<Image>();
    content.SetAnchors({0, 1}, {0, 1});
    content.SetPivot({0, 1});
    content.SetAnchoredPosition({});
    view.SetContent(Ref(&content));
    view.SetHorizontal(false);
    // The first look at the content counts as a change. It passes before the listener is added, so
    // `heard` starts empty.
    screen.Frames();
    view.onValueChanged.Add([&](Vector2 position) { heard.push_back(position.y); });
  }
  float Y() const { return content.AnchoredPosition().y; }

  TestScreen screen;
  ScrollView& view = screen.Add<ScrollView>("view", {0, 0, 400, 400});
  RectTransform& content = screen.AddRect("content", {0, 0, 400, 1000}, &view.Transform());
  std::vector<float> heard;
};

TEST_F(ScrollViewTest, TellsOfEveryMovement) {
  content.SetAnchoredPosition({0, 300});
  screen.Frames(3);
  // 300 of 600 hidden units is the middle. Three frames bring one call, since the content moved in
  // only one of them.
  EXPECT_EQ(heard, (std::vector<float>{0.5f}));
  view.SetVerticalNormalizedPosition(0);
  EXPECT_FLOAT_EQ(Y(), 600);
  screen.Frames(3);
  EXPECT_EQ(heard, (std::vector<float>{0.5f, 0}));
  // Nothing moves, but the hidden height grows from 600 to 900, which listeners hear too.
  content.SetHeight(1300);
  screen.Frames(3);
  EXPECT_EQ(heard.size(), 3u);
}

TEST_F(ScrollViewTest, GlidesOnAfterADrag) {
  screen.Press({200, 100});
  for (int i = 1; i <= 10; ++i) screen.Move({200, 100 + static_cast<float>(i) * 20});
  // The finger has gone 200 units, but the first 40 pass before the drag begins and don't count.
  EXPECT_FLOAT_EQ(Y(), 160);  // from where the drag began
  screen.Release({200, 300});
  EXPECT_GT(view.Velocity().y, 100);
  screen.Seconds(5);
  EXPECT_EQ(view.Velocity(), Vector2{});
  EXPECT_GT(Y(), 250);
  EXPECT_LE(Y(), 600);
  // Once at rest, further frames bring no calls.
  const size_t calls = heard.size();
  screen.Frames(10);
  EXPECT_EQ(heard.size(), calls);
  EXPECT_EQ(content.AnchoredPosition().x, 0);
}

TEST_F(ScrollViewTest, ComesBackFromBeyondItsEnds) {
  screen.Press({200, 300});
  screen.Move({200, 200});
  screen.Move({200, 0});
  EXPECT_LT(Y(), -20);
  // The finger pulls 200 units beyond the end, of which the content follows about 86.
  EXPECT_GT(Y(), -200);  // it resists
  screen.Release({200, 0});
  screen.Seconds(2);
  EXPECT_NEAR(Y(), 0, 0.01f);
}

TEST_F(ScrollViewTest, FollowsOneFinger) {
  content.SetAnchoredPosition({0, 300});
  screen.Press({200, 100});
  screen.Move({200, 150});
  screen.Press({200, 300}, 1);
  screen.Move({200, 390}, 1);
  screen.Move({200, 160});
  // The drag began at 150, so the first finger has moved it by 10. The 90 units of the second
  // finger leave no trace, and its release doesn't end the drag.
  EXPECT_FLOAT_EQ(Y(), 310);
  screen.Release({200, 390}, 1);
  screen.Move({200, 170});
  EXPECT_FLOAT_EQ(Y(), 320);
}

// As in a list that goes to an entry while somebody holds it.
TEST_F(ScrollViewTest, AFingerGoesOnFromWhereTheContentWasTaken) {
  screen.Press({200, 100});
  screen.Move({200, 150});
  view.SetVertical(false);
  for (int i = 1; i <= 10; ++i) {
    // Code takes the content to 400 while the finger wanders from 150 to 159.
    content.SetAnchoredPosition({0, static_cast<float>(i) * 40});
    i % 2 == 0 ? screen.Frames() : screen.Move({200, 150 + static_cast<float>(i)});
  }
  view.SetVertical(true);
  screen.Frames(3);
  EXPECT_FLOAT_EQ(Y(), 400);
  screen.Move({200, 169});
  // Counted from 159, where the finger was when the direction was opened again: 10 units on from
  // 400.
  EXPECT_FLOAT_EQ(Y(), 410);
}

TEST_F(ScrollViewTest, KeepsItsPlaceInAPopupThatGrowsFromNothing) {
  view.Transform().SetLocalScale({0, 0, 1});
  screen.Frames(3);
  // Takes effect although the view's scale is 0, as places are measured below the view. Growing to
  // full size then brings no second call.
  view.SetVerticalNormalizedPosition(0.5f);
  screen.Frames(3);
  view.Transform().SetLocalScale(kOne);
  screen.Frames(3);
  EXPECT_FLOAT_EQ(Y(), 300);
  EXPECT_EQ(heard, (std::vector<float>{0.5f}));
}

TEST_F(ScrollViewTest, ListsCanShiftTheContentUnderTheFinger) {
  auto& list = screen.Add<EndlessList>("list", {500, 0, 400, 400});
  list.Owner().Add<Image>();
  RectTransform& endless = screen.AddRect("endless", {0, 0, 400, 1000}, &list.Transform());
  endless.SetAnchors({0, 1}, {0, 1});
  endless.SetPivot({0, 1});
  endless.SetAnchoredPosition({});
  list.SetContent(Ref(&endless));
  screen.Press({700, 50});
  for (int i = 1; i <= 30; ++i) screen.Move({700, 50 + static_cast<float>(i) * 10});
  EXPECT_EQ(list.shifts, 2);
  // 270 units of dragging less two shifts of 100.
  EXPECT_NEAR(endless.AnchoredPosition().y, 270 - 200, 1);
  // The shifts must not count as movement: one of them taken for a jump of -100 in a single frame
  // would throw the velocity far off.
  EXPECT_NEAR(list.Velocity().y, 500, 25);
}

TEST_F(ScrollViewTest, FollowsTheWheel) {
  Input::Current().MovePointer(Pointer::kMouse, {200, 200});
  content.SetHeight(1000);
  content.SetAnchoredPosition({});
  screen.Frames();
  Input::Current().TurnWheel({0, -2});
  screen.Frames();
  // A turn downward moves the content up. The check leaves the exact step open.
  EXPECT_GT(Y(), 100);
}

}  // namespace
}  // namespace engine
