#include "engine/interface/LayoutGroup.h"

#include <gtest/gtest.h>

#include "engine/base/Testing.h"
#include "engine/interface/LayoutElement.h"
#include "engine/scene/SceneObject.h"

namespace engine {
namespace {

class LayoutTest : public testing::Test {
 protected:
  LayoutTest() { group->SetSizeDelta({200, 100}); }

  RectTransform& Add(Transform& parent, Vector2 size) {
    RectTransform& rect = *SceneObject::CreateRect("x", &parent)->RectTransform();
    rect.SetSizeDelta(size);
    return rect;
  }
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
      const Vector2 corner = rect.LocalPosition().XY() + Vector2{rect.Rect().x, rect.Rect().MaxY()};
      places.push_back({corner.x - outer.x, outer.MaxY() - corner.y, rect.Size().x, rect.Size().y});
    }
    return places;
  }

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
  EXPECT_EQ(Places(), (std::vector<Rect>{{5, 7, 20, 30}, {35, 7, 40, 10}}));
  row.SetReversed(true);
  row.SetAlignment(Alignment::LowerRight);
  test.Frames();
  EXPECT_EQ(Places(), (std::vector<Rect>{{180, 70, 20, 30}, {130, 90, 40, 10}}));
}

}  // namespace
}  // namespace engine
