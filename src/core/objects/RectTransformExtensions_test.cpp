/*
 * Checks the helpers for interface elements: edges and centres of rectangles, corners seen by a
 * camera, scrolling to an item, hits under the pointer and a common font size for labels. Each
 * test builds its own TestScreen and places elements on it by x, y, width and height, so the
 * expected numbers can be worked out from those rectangles.
 */
#include "core/objects/RectTransformExtensions.h"

#include <gtest/gtest.h>

#include "core/objects/GameObjectExtensions.h"
#include "core/objects/ScrollRectExtensions.h"
#include "core/objects/UIHelper.h"
#include "engine/interface/Button.h"
#include "engine/interface/Label.h"
#include "engine/interface/ScrollView.h"
#include "engine/interface/Testing.h"
#include "engine/picture/Camera.h"

using namespace engine;

namespace vantor {
namespace {

using engine::Ref, engine::RectTransform, engine::Vector2;

TEST(RectTransformExtensionsTest, KnowsPlaces) {
  engine::TestScreen screen;
  RectTransform& rect = screen.AddRect("rect", {100, 200, 300, 50});
  EXPECT_EQ(MinX(rect), 100);
  EXPECT_EQ(MaxX(rect), 400);
  EXPECT_EQ(MinY(rect), 200);
  EXPECT_EQ(MaxY(rect), 250);
  EXPECT_EQ(GetCenter(rect), engine::Vector3(250, 225));
  // The scale works from the lower left corner, which stays at (100, 200): half the size, 150 by
  // 25, doubles to 300 by 50 and puts the centre at (400, 250).
  rect.SetLocalScale({2, 2, 1});
  EXPECT_EQ(GetCenter(rect), engine::Vector3(400, 250));
  const auto plain = engine::SceneObject::Create("plain");
  try {
    GetCenter(plain->Transform());
    // Reached only when nothing was thrown, so a silent return fails the test too.
    ADD_FAILURE();
  } catch (const engine::InvalidCastError& error) {
    EXPECT_EQ(error.Message(), "MonoBehaviour with name 'plain' doesn't have a RectTransform component");
  }

  // With the anchors in the parent's corners the offsets are distances from its edges. Right and
  // top count inwards, so 10 and 20 are stored as -10 and -20.
  rect.SetAnchors({0, 0}, {1, 1});
  SetLeft(rect, 1);
  SetRight(rect, 10);
  SetTop(rect, 20);
  SetBottom(rect, 2);
  EXPECT_EQ(rect.OffsetMin(), (Vector2{1, 2}));
  EXPECT_EQ(rect.OffsetMax(), (Vector2{-10, -20}));
}

TEST(ShellRectTransformExtensionsTest, CountsVisibleCorners) {
  engine::TestScreen screen;
  const Ref<RectTransform> rect(&screen.AddRect("rect", {500, 0, 100, 100}));
  EXPECT_FALSE(IsVisible(rect));  // without a camera
  const auto object = engine::SceneObject::Create("camera");
  object->SetTag(std::string(engine::Camera::kMainTag));
  const engine::Camera& camera = object->Add<engine::Camera>();
  const float right = static_cast<float>(camera.PixelWidth());
  // The element is 100 wide. At right - 101 its far edge is still inside; at right - 100 it lies
  // exactly on the border, which no longer counts, and two corners remain. The border at 0 does
  // count, so x = 0 gives 4.
  for (const auto& [x, count] : {std::pair{0.0f, 4}, {right - 101, 4}, {right - 100, 2}, {right, 0}, {-1.0f, 2}}) {
    rect->SetAnchoredPosition({x, 0});
    EXPECT_EQ(CountCornersVisibleFrom(rect, camera), count) << x;
    EXPECT_EQ(IsVisible(rect), count > 0);
    EXPECT_EQ(IsFullyVisible(rect), count == 4);
  }
  EXPECT_EQ(CountCornersVisibleFrom({}, camera), 0);
}

TEST(ScrollRectExtensionsTest, BringsItemsToTheMiddle) {
  engine::TestScreen screen;
  // The view shows 200 by 400 of a content of 600 by 2000, which leaves a way of 400 across and
  // 1600 upwards.
  auto& view = screen.Add<engine::ScrollView>("view", {0, 0, 200, 400});
  RectTransform& content = screen.AddRect("content", {0, 0, 600, 2000}, &view.Transform());
  view.SetContent(Ref(&content));
  const auto middle = [&](const RectTransform& item) {
    return TransformBoundsTo(Ref<const RectTransform>(&item), view.Transform()).center.XY();
  };
  RectTransform& item = screen.AddRect("item", {400, 1200, 50, 100}, &content);
  for (int i = 0; i < 2; ++i) {  // the second time it is there already
    ScrollToCenter(view, item);
    ScrollToCenterHorizontal(view, item);
    EXPECT_NEAR(middle(item).y, 200, 0.01);
    EXPECT_NEAR(middle(item).x, 100, 0.01);
  }
  // Centring this one, whose middle is at 50, would take a position of (50 - 200) / 1600, below 0,
  // so it stops at the end.
  ScrollToCenter(view, screen.AddRect("last", {0, 0, 50, 100}, &content));
  EXPECT_NEAR(view.NormalizedPosition().y, 0, 1e-5);
  EXPECT_NEAR(NormalizeScrollDistance(view, Axis::Vertical, 400), 0.25f, 1e-5);
  // Now the content is as high as the view and has no way to go, which must give 0 and not a
  // division by zero.
  content.SetHeight(400);
  EXPECT_EQ(NormalizeScrollDistance(view, Axis::Vertical, 400), 0);
  EXPECT_EQ(TransformBoundsTo({}, view.Transform()), engine::Bounds());
}

TEST(UIHelperTest, FindsWhatLiesUnderThePointer) {
  engine::TestScreen screen;
  screen.Add<engine::Button>("button", {0, 0, 100, 100}).Owner().Add<engine::Graphic>();
  screen.Add<engine::Graphic>("cover", {50, 0, 100, 100});
  const auto touches = [&](Vector2 point) {
    // IsTouchOverUIObject takes no point but reads the current pointer, so the tap has to come
    // first.
    screen.Tap(point);
    return IsTouchOverUIObject();
  };
  // The cover spans x from 50 to 150. At 70 it overlaps the button, which is found all the same;
  // at 120 there is only the cover, which is interface but no button.
  EXPECT_TRUE(IsPointerOverUI({120, 50}) && touches({20, 20}) && touches({70, 20}));
  EXPECT_FALSE(IsPointerOverUI({220, 50}) || touches({120, 20}));
}

TEST(UIHelperTest, LabelsShareTheSizeThatFitsThemAll) {
  engine::TestScreen screen;
  const auto add = [&](const char* text, float maximum) {
    auto& label = screen.Add<engine::Label>(text, {0, 0, 300, 60});
    engine::TextStyle style;
    style.size = 10;
    style.minimumSize = 5;
    style.maximumSize = maximum;
    // On a single line the long text is held back by the width of 300.
    style.wrapping = false;
    label.SetStyle(style);
    label.SetText(text);
    return Ref(&label);
  };
  const auto brief = add("Go", 40), lengthy = add("Upgrade everything at once", 20);
  SyncTextSizes(std::vector{brief});
  EXPECT_EQ(brief->FontSize(), 10);
  const std::vector<Ref<engine::Label>> all{brief, {}, lengthy};
  // The second round starts from labels that already have the common size and must come to the
  // same result.
  for (int i = 0; i < 2; ++i) {
    SyncTextSizes(all);
    EXPECT_EQ(brief->FontSize(), lengthy->FontSize());
    EXPECT_GT(brief->FontSize(), 20);  // more than its own maximum
    EXPECT_LT(lengthy->PreferredSize().x, 301);
    EXPECT_GT(lengthy->PreferredSize().x, 270);
    // The label keeps its own maximum, from which a later call works out the common one again.
    EXPECT_EQ(lengthy->Style().maximumSize, 20);
  }
}

}  // namespace
}  // namespace vantor
