/*
 * Checks where groups, fitters and elements put their children, mostly by comparing rectangles
 * after a frame has run the layout stage. The fixture supplies a group of fixed size, and each
 * test adds components and children to it, lets frames pass and reads the result through Places.
 * Besides plain arithmetic, the tests cover nesting, destruction in the middle of a layout, and a
 * failing element. One long random test compares the partial layout of a frame with a full
 * rebuild.
 */
#include "engine/interface/LayoutGroup.h"

#include <gtest/gtest.h>

#include "engine/base/Random.h"
#include "engine/base/Testing.h"
#include "engine/interface/Image.h"
#include "engine/interface/Label.h"
#include "engine/interface/LayoutElement.h"
#include "engine/interface/Testing.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"

namespace engine {
namespace {

class LayoutTest : public testing::Test {
 protected:
  // The expected numbers below rest on this size of 200 by 100.
  LayoutTest() { group->SetSizeDelta({200, 100}); }

  RectTransform& Add(Transform& parent, Vector2 size) {
    RectTransform& rect = *SceneObject::CreateRect("x", &parent)->RectTransform();
    rect.SetSizeDelta(size);
    return rect;
  }
  // The element's priority of 1 puts these wishes above those of other components with the default
  // priority.
  LayoutElement& Wants(RectTransform& rect, LayoutSize width) {
    auto& element = rect.Owner().Add<LayoutElement>();
    element.SetWidth(width);
    return element;
  }
  // Left edge, width, upper edge and height of each child, from the group's upper left corner.
  std::vector<Rect> Places() const {
    std::vector<Rect> places;
    const Rect outer = group->Rect();
    for (const Transform* child : group->Children()) {
      const auto& rect = static_cast<const RectTransform&>(*child);
      // The local position is that of the pivot, and the rectangle is relative to it, so adding
      // its left and top edges gives the upper left corner. Below, y is turned to count downwards
      // from the group's top.
      const Vector2 corner = rect.LocalPosition().XY() + Vector2{rect.Rect().x, rect.Rect().MaxY()};
      places.push_back({corner.x - outer.x, outer.MaxY() - corner.y, rect.Size().x, rect.Size().y});
    }
    return places;
  }

  // Declared before the group, so the app is there when the group is created and outlasts it.
  TestApp test;
  Ref<RectTransform> group = SceneObject::CreateRect("group")->RectTransform();
};

TEST_F(LayoutTest, PlacesChildrenOnceAFrame) {
  auto& row = group->Owner().Add<HorizontalLayout>();
  row.SetSpacing(10);
  row.SetPadding({5, 0, 7, 0});
  Add(*group, {20, 30});
  Add(*group, {40, 10});
  test.Frames();
  // The second child starts at 5 of padding + 20 + 10 of spacing = 35.
  EXPECT_EQ(Places(), (std::vector<Rect>{{5, 7, 20, 30}, {35, 7, 40, 10}}));
  row.SetReversed(true);
  row.SetAlignment(Alignment::LowerRight);
  test.Frames();
  // The list keeps the order of the children, not that on screen. The row needs 75 of 200, so it
  // starts at 5 + 125 = 130 with the last child, and the first follows at 130 + 40 + 10 = 180.
  // Each child is aligned to the bottom by itself: 100 - 30 = 70 and 100 - 10 = 90.
  EXPECT_EQ(Places(), (std::vector<Rect>{{180, 70, 20, 30}, {130, 90, 40, 10}}));
}

TEST_F(LayoutTest, SharesTheRoomByWhatChildrenWant) {
  // Fields that a case leaves out stay at -1, unsaid. When all expand, the 120 left over from 50
  // and 30 is halved, giving 110 and 90. Minimums of 150 and 100 don't fit into 200 and are kept,
  // so the second child runs over the edge.
  const struct {
    const char* what;
    LayoutSize first, second;
    bool expand;
    std::vector<Rect> expected;
  } cases[] = {
      {"preferred", {.preferred = 50}, {.preferred = 20}, false, {{0, 0, 50, 10}, {50, 0, 20, 10}}},
      {"flexible ones share the rest",
       {.preferred = 50, .flexible = 3},
       {.preferred = 30, .flexible = 1},
       false,
       {{0, 0, 140, 10}, {140, 0, 60, 10}}},
      {"all expand", {.preferred = 50}, {.preferred = 30}, true, {{0, 0, 110, 10}, {110, 0, 90, 10}}},
      {"too little room: between minimum and preferred",
       {.minimum = 100, .preferred = 200},
       {.minimum = 50, .preferred = 50},
       false,
       {{0, 0, 150, 10}, {150, 0, 50, 10}}},
      {"less than the minimum", {.minimum = 150}, {.minimum = 100}, false, {{0, 0, 150, 10}, {150, 0, 100, 10}}},
  };
  auto& row = group->Owner().Add<HorizontalLayout>();
  row.SetControlsSize(true, false);
  // The width of 1 must not show in a result, since the row controls widths; the height of 10 must
  // stay.
  RectTransform &first = Add(*group, {1, 10}), &second = Add(*group, {1, 10});
  LayoutElement &firstWants = Wants(first, {}), &secondWants = Wants(second, {});
  for (const auto& c : cases) {
    firstWants.SetWidth(c.first);
    secondWants.SetWidth(c.second);
    row.SetExpands(c.expand, false);
    test.Frames();
    EXPECT_EQ(Places(), c.expected) << c.what;
  }
}

TEST_F(LayoutTest, ReplacedChildrenLeaveNoTrace) {
  group->Owner().Add<VerticalLayout>();
  group->Owner().Add<ContentFitter>().SetFit(Fit::Free, Fit::Preferred);
  for (int i = 0; i < 3; ++i) Add(*group, {10, 50});
  test.Frames();
  EXPECT_EQ(group->Size().y, 150);

  // Goes through a copy, so the loop doesn't depend on what destroying does to the group's own
  // list.
  for (Transform* child : std::vector(group->Children())) Destroy(Ref<SceneObject>(&child->Owner()));
  Add(*group, {10, 20});
  Add(*group, {10, 30});
  // Arranges at once, without a frame in between, so the destroyed children must already be left
  // out of the sum: 20 + 30 = 50.
  RebuildLayout(*group);
  EXPECT_EQ(group->Size().y, 50);
  const auto places = Places();
  // Only the last two places are compared, because the destroyed children may still be listed
  // until the frame has passed.
  EXPECT_EQ(std::vector<Rect>(places.end() - 2, places.end()), (std::vector<Rect>{{0, 0, 10, 20}, {0, 20, 10, 30}}));
  test.Frames();
  EXPECT_EQ(Places(), (std::vector<Rect>{{0, 0, 10, 20}, {0, 20, 10, 30}}));

  // What is off or ignores layouts takes no room.
  group->Child(0).Owner().SetActive(false);
  test.Frames();
  EXPECT_EQ(group->Size().y, 30);
  Wants(static_cast<RectTransform&>(group->Child(1)), {}).SetIgnoresLayout(true);
  test.Frames();
  // The one active child ignores layouts, so the group wants nothing and the fitter sets 0.
  EXPECT_EQ(group->Size().y, 0);
}

TEST_F(LayoutTest, GroupsAndFittersNest) {
  auto& column = group->Owner().Add<VerticalLayout>();
  column.SetControlsSize(true, true);
  RectTransform& inner = Add(*group, {});
  inner.Owner().Add<HorizontalLayout>().SetSpacing(5);
  Add(inner, {30, 40});
  RectTransform& last = Add(inner, {30, 20});
  RectTransform& below = Add(*group, {});
  below.Owner().Add<LayoutElement>().SetHeight({.preferred = 15});
  test.Frames();
  // The inner row wants 30 + 5 + 30 = 65 by the larger height of 40, and the column gives it that.
  // The object below states only a height, so its width becomes 0.
  EXPECT_EQ(Places(), (std::vector<Rect>{{0, 0, 65, 40}, {0, 40, 0, 15}}));
  last.Owner().Add<Image>();
  last.SetSizeDelta({30, 70});
  test.Frames();
  // The inner row only moves its children, so the new height of 70 counts as it is, with or
  // without an image, and pushes the object below down.
  EXPECT_EQ(Places(), (std::vector<Rect>{{0, 0, 65, 70}, {0, 70, 0, 15}}));
}

TEST_F(LayoutTest, FollowsChildrenThatChangeTheirSize) {
  group->Owner().Add<VerticalLayout>();
  RectTransform& plain = Add(*group, {10, 20});
  RectTransform& fitting = Add(*group, {10, 20});
  fitting.Owner().Add<VerticalLayout>();
  fitting.Owner().Add<ContentFitter>().SetFit(Fit::Free, Fit::Preferred);
  RectTransform& content = Add(fitting, {10, 30});
  Add(*group, {10, 10});
  test.Frames();
  // The fitter has made its object as high as the content, 30 instead of 20, so the third child
  // starts at 20 + 30.
  EXPECT_EQ(Places()[2], (Rect{0, 50, 10, 10}));
  content.SetHeight(70);
  test.Frames();
  // The change starts two levels down: the content grows, the fitter follows, and the outer column
  // moves the third child to 20 + 70.
  EXPECT_EQ(Places()[2], (Rect{0, 90, 10, 10}));
  plain.SetHeight(40);
  test.Frames();
  EXPECT_EQ(Places()[2], (Rect{0, 110, 10, 10}));
}

// Only what changed and what depends on it is laid out; that must look as if everything were.
TEST_F(LayoutTest, ChangesReachAllThatDependsOnThem) {
  // A fixed seed, so that the step named by a failure can be met again.
  Random random(5);
  const auto number = [&](int most) { return static_cast<float>(random.Range(0, most)); };
  std::vector<Ref<RectTransform>> rects{group};
  group->Owner().Add<VerticalLayout>().SetControlsSize(true, true);
  const auto places = [&] {
    std::vector<Rect> result;
    for (const auto& rect : rects) {
      const Vector3 at = rect->LocalPosition();
      result.push_back({at.x, at.y, rect->Size().x, rect->Size().y});
    }
    return result;
  };
  for (int step = 0; step < 2000; ++step) {
    RectTransform& rect = *rects[static_cast<size_t>(random.Range(0, static_cast<int>(rects.size())))];
    const int what = random.Range(0, 8);
    // New objects go only below linear layouts, which keeps labels as leaves; the limit of 30
    // keeps the tree small. When this doesn't apply, the same number may still change a label's
    // text in the next branch.
    if (what < 2 && rects.size() < 30 && rect.Owner().Get<LinearLayout>()) {
      RectTransform& added = Add(rect, {number(50), number(50)});
      rects.emplace_back(&added);
      if (what == 0) {
        LinearLayout* layout = &added.Owner().Add<HorizontalLayout>();
        layout->SetControlsSize(random.Range(0, 2) == 0, random.Range(0, 2) == 0);
        layout->SetExpands(random.Range(0, 2) == 0, false);
      } else {
        Label& label = added.Owner().Add<Label>();
        label.SetText("some words that need lines");
      }
    } else if (const auto label = rect.Owner().Get<Label>(); what < 4 && label) {
      // Words of varying length change both the width that the label wants and the lines it breaks
      // into, so its height can depend on its width.
      label->SetText(std::string(static_cast<size_t>(random.Range(1, 20)), 'w') + " and more");
    } else if (what == 4 && &rect != group) {
      // The group itself stays active, as it is the root that is rebuilt and compared.
      rect.Owner().SetActive(!rect.Owner().IsActiveSelf());
    } else if (what == 5) {
      rect.SetSizeDelta({number(300), number(300)});
    } else if (const auto layout = rect.Owner().Get<LinearLayout>(); what == 6 && layout) {
      layout->SetSpacing(number(20));
    } else if (what == 7 && &rect != group) {
      rect.SetSiblingIndex(random.Range(0, 3));
    }
    if (random.Range(0, 3) == 0) continue;  // sometimes several changes come together
    test.Frames();
    // The frame's result has to be recorded before the rebuild, which arranges everything below
    // the group and overwrites it. A difference means that the frame left something out of date.
    const auto found = places();
    RebuildLayout(*group);
    // Stops at the first difference, since the later steps build on this state.
    ASSERT_EQ(found, places()) << "step " << step << ", change " << what;
  }
}

TEST_F(LayoutTest, AnObjectWithoutARectangleArrangesNothing) {
  const auto plain = SceneObject::Create("plain");
  plain->Add<HorizontalLayout>();
  auto& row = Add(plain->Transform(), {20, 30});
  row.Owner().Add<HorizontalLayout>();
  Add(row, {10, 10});
  test.Frames(2);
  // The search for the topmost layout goes from the row to its parent, which arranges children but
  // has no rectangle, so nothing is queued and the row keeps its size.
  EXPECT_EQ(row.Size(), Vector2(20, 30));
}

// Destroys its victim from within the callback for a changed rectangle, which is in the middle of
// the group's placing.
class Jealous : public Component {
 public:
  static void Describe(TypeBuilder& type) { type.Class<Jealous>().Base<Component>(); }
  void OnRectChanged() override {
    // The reference turns false once the object is gone, so later calls do nothing.
    if (victim) DestroyNow(victim);
  }
  Ref<SceneObject> victim;
};

// The victim is first the sibling still to be placed, then the column that is being arranged,
// together with the child whose callback is running.
TEST_F(LayoutTest, WhoIsPlacedMayDestroyTheOthers) {
  for (const bool all : {false, true}) {
    RectTransform& column = Add(*group, {100, 100});
    column.Owner().Add<VerticalLayout>().SetControlsSize(true, true);
    RectTransform& first = Add(column, {20, 30});
    Add(column, {20, 30});
    // Settles the layout before the trap is set; the first child wants nothing yet and gets a
    // width of 0.
    test.Frames();
    const Ref<SceneObject> victim(all ? &column.Owner() : &column.Child(1).Owner());
    first.Owner().Add<Jealous>().victim = victim;
    // Raises the width from 0 to 50, so the next layout changes the rectangle and sets off the
    // callback.
    Wants(first, {.preferred = 50});
    test.Frames();
    EXPECT_FALSE(victim);
  }
  // Exceptions in a layout are logged, so an empty log also shows that none was swallowed on the
  // way.
  EXPECT_TRUE(test.log.empty());
}

TEST_F(LayoutTest, GridsFillRowByRow) {
  auto& grid = group->Owner().Add<GridLayout>();
  grid.SetCellSize({60, 20});
  grid.SetSpacing({10, 5});
  group->Owner().Add<ContentFitter>().SetFit(Fit::Free, Fit::Preferred);
  for (int i = 0; i < 4; ++i) Add(*group, {});
  test.Frames();
  // 200 holds 3 columns of 60 with gaps of 10, so the fourth child opens a second row at 20 + 5 =
  // 25.
  EXPECT_EQ(Places(), (std::vector<Rect>{{0, 0, 60, 20}, {70, 0, 60, 20}, {140, 0, 60, 20}, {0, 25, 60, 20}}));
  EXPECT_EQ(group->Size().y, 45);
  grid.SetColumns(2);
  test.Frames();
  // Two columns also need two rows, so the height is unchanged while the third child moves to the
  // second row.
  EXPECT_EQ(group->Size().y, 45);
  EXPECT_EQ(Places()[2], (Rect{0, 25, 60, 20}));
  grid.SetColumns(3);
  grid.SetAlignment(Alignment::UpperCenter);
  test.Frames();
  const float start = Places()[0].x;
  EXPECT_EQ(Places()[3].x, start);
  grid.SetAlignsLastRow(true);
  test.Frames();
  EXPECT_EQ(Places()[0].x, start);
  // Three columns fill the 200 exactly, while the single cell of the last row is centred by
  // itself: (200 - 60) / 2 = 70.
  EXPECT_EQ(Places()[3].x, start + 70);
}

// Such as a text whose font can't be had.
class FailsOnce : public Component, public ILayoutElement {
 public:
  static void Describe(TypeBuilder& type) { type.Class<FailsOnce>("Test.FailsOnce").Base<Component>(); }
  void CalculateLayout(Axis) override {
    // The flag is cleared before the throw, so only the first call fails, the one for the
    // horizontal axis; the vertical one already succeeds.
    if (std::exchange(_fails, false)) throw InvalidOperationError("No font.");
  }
  LayoutSize GetLayoutSize(Axis) const override { return {.preferred = 50}; }

 private:
  bool _fails = true;
};

TEST(Layout, GoesOnAfterAFailure) {
  TestScreen test;
  TypeRegistry::Current().Add<FailsOnce>();
  auto& column = test.Add<VerticalLayout>("Column", {0, 0, 100, 400});
  const RectTransform& first = test.AddRect("First", {0, 0, 100, 100}, &column.Transform());
  const RectTransform& second = *test.Add<FailsOnce>("Second", {0, 0, 100, 100}, &column.Transform()).RectTransform();
  test.Frames();
  EXPECT_TRUE(test.Logged("No font."));
  // A spacing of 0 changes nothing, so the first round checks what the failing layout left behind;
  // 7 then asks for a new one.
  for (const float spacing : {0.0f, 7.0f}) {
    column.SetSpacing(spacing);
    test.Frames();
    // Y grows upwards and both children are 100 high, so their positions differ by that height
    // plus the spacing.
    EXPECT_NEAR(first.LocalPosition().y - second.LocalPosition().y, 100 + spacing, 1);
  }
}

}  // namespace
}  // namespace engine
