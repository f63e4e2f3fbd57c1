/*
 * Checks the numbers that mesh effects and corner modifiers produce. The fixture adds a component
 * to a new rectangle, 200 by 50 unless told otherwise; Corners runs a skew over a plain rectangle
 * mesh and answers how far two opposite corners moved.
 */
#include "ui/styles/UISkew.h"

#include <gtest/gtest.h>

#include "engine/interface/Testing.h"
#include "ui/styles/FractionModifiers.h"
#include "ui/styles/UIUberParameters.h"

namespace vantor {
namespace {

using namespace engine;

struct MeshEffectTest : testing::Test {
  template <class T>
  T& Add(Vector2 size = {200, 50}) {
    auto& rect = test.AddRect("part", {0, 0, size.x, size.y});
    // With the pivot in the middle the rectangle runs from (-100, -25) to (100, 25), so opposite
    // edges move by opposite amounts.
    rect.SetPivot({0.5f, 0.5f});
    return rect.Owner().Add<T>();
  }
  // Upper right and lower left corner.
  static std::pair<Vector2, Vector2> Corners(UISkew& skew) {
    GraphicMesh mesh;
    mesh.AddRect(skew.RectTransform()->Rect(), kWhite);
    const Rect rect = skew.RectTransform()->Rect();
    // The two vertices are found before the mesh is changed, as their positions no longer match
    // the corners afterwards.
    size_t top = 0, bottom = 0;
    for (size_t i = 0; i < mesh.vertices.size(); ++i) {
      if (mesh.vertices[i].position.XY() == rect.Max()) top = i;
      if (mesh.vertices[i].position.XY() == rect.Min()) bottom = i;
    }
    skew.ModifyMesh(mesh);
    return {mesh.vertices[top].position.XY() - rect.Max(), mesh.vertices[bottom].position.XY() - rect.Min()};
  }
  TestScreen test;
};

TEST_F(MeshEffectTest, SkewsMoveTheEdges) {
  const struct {
    SkewType type;
    SkewMode mode;
    float skew;
    Vector2 top;
  } cases[] = {{SkewType::Horisontal, SkewMode::Absolute, 8, {8, 0}},
               {SkewType::Horisontal, SkewMode::Relative, 0.5f, {25, 0}},
               {SkewType::Horisontal, SkewMode::Angle, 45, {25, 0}},
               {SkewType::Vertical, SkewMode::Absolute, 8, {0, 8}},
               {SkewType::Vertical, SkewMode::Relative, 3, {0, 200}}};  // taken to 1
  for (const auto& [type, mode, amount, expected] : cases) {
    auto& skew = Add<UISkew>();
    skew.SetType(type);
    skew.SetMode(mode);
    // Comes after the mode, which decides whether the amount is limited.
    skew.SetSkew(amount);
    const auto [top, bottom] = Corners(skew);
    EXPECT_NEAR(top.x, expected.x, 0.01f) << static_cast<int>(type) << static_cast<int>(mode);
    EXPECT_NEAR(top.y, expected.y, 0.01f) << static_cast<int>(type) << static_cast<int>(mode);
    EXPECT_NEAR(bottom.x, -expected.x, 0.01f);
    EXPECT_NEAR(bottom.y, -expected.y, 0.01f);
  }
  auto& corners = Add<UISkew>();
  corners.SetType(SkewType::FourCorners);
  corners.SetSkewCorners({.topRight = {10, 3}});
  EXPECT_EQ(Corners(corners), std::pair(Vector2(10, 3), Vector2()));
  // Without a height there is no slope to work out, and the mesh stays as it was.
  auto& flat = Add<UISkew>({200, 0});
  flat.SetSkew(10);
  EXPECT_EQ(Corners(flat).first, Vector2());
}

TEST_F(MeshEffectTest, ParametersGoToTheShader) {
  auto& parameters = Add<UIUberParameters>();
  parameters.SetGrayscale(1);
  parameters.SetDodge(0.5f);
  parameters.SetDodgeColor({1, 0, 0, 0.5f});
  GraphicMesh mesh;
  mesh.AddRect({0, 0, 1, 1}, kWhite);
  parameters.ModifyMesh(mesh);
  EXPECT_EQ(mesh.vertices[0].uv0.z, 1);
  // White has full alpha, but the tint amount is 0, so their product is 0.
  EXPECT_EQ(mesh.vertices[0].uv1.w, 0);
  // The amount 0.5 times the colour's alpha 0.5 gives 0.25.
  EXPECT_EQ(mesh.vertices[0].uv2, (Vector4{1, 0, 0, 0.25f}));
}

TEST_F(MeshEffectTest, FractionsOfTheShorterSideRoundCorners) {
  UniformFractionModifier all;
  all.SetRadius(0.7f);
  // 0.7 of the shorter side, 50, would be 35; a corner gets at most half that side, 25.
  EXPECT_EQ(all.CalculateRadius({0, 0, 200, 50}), (Vector4{25, 25, 25, 25}));
  FreeFractionModifier each;
  each.SetTopLeftRadius(-0.1f);
  each.SetBottomRightRadius(0.2f);
  // A negative fraction counts as 0, and 0.2 of 50 is 10. The bottom right corner is the third
  // component.
  EXPECT_EQ(each.CalculateRadius({0, 0, 200, 50}), (Vector4{0, 0, 10, 0}));
}

}  // namespace
}  // namespace vantor
