/*
 * Checks the meshes that images and their effects make, without drawing them. A test sets up the
 * image, adds its effects and then calls Mesh, which updates the canvas and returns what a catcher
 * at the end of the effects has kept. At then works out which colours the triangles would show at
 * a point, and ExpectColor compares them.
 */
#include "engine/interface/MeshEffects.h"

#include <gtest/gtest.h>

#include "engine/interface/CanvasDrawing.h"
#include "engine/interface/Image.h"
#include "engine/interface/Testing.h"
#include "engine/picture/Sprite.h"
#include "engine/picture/Texture.h"
#include "engine/types/Describe.h"

namespace engine {

// Keeps what the effects before it have made.
class MeshCatcher : public MeshEffect {
 public:
  static void Describe(TypeBuilder& type) { type.Class<MeshCatcher>().Base<MeshEffect>(); }
  void ModifyMesh(GraphicMesh& mesh) override { caught = mesh; }
  GraphicMesh caught;
};

namespace {

constexpr Color kRed{1, 0, 0, 1}, kGreen{0, 1, 0, 1}, kBlue{0, 0, 1, 1};

class MeshEffectsTest : public testing::Test {
 protected:
  // Call it after adding the effects, as the catcher sees only those before it. The reference
  // points into the catcher, and another call adds another one.
  const GraphicMesh& Mesh() {
    auto& catcher = image.Owner().Add<MeshCatcher>();
    CanvasDrawing(*screen.canvas).Update();
    return catcher.caught;
  }
  // The colours that the triangles have at a place, as if they were drawn.
  static std::vector<Color> At(const GraphicMesh& mesh, Vector2 point) {
    std::vector<Color> colors;
    // Colours come in the order of the triangles, so what lies behind comes first.
    for (size_t i = 0; i < mesh.indices.size(); i += 3) {
      const InterfaceVertex* v[3];
      for (size_t k = 0; k < 3; ++k) v[k] = &mesh.vertices[mesh.indices[i + k]];
      const Vector2 a = v[0]->position.XY(), ab = v[1]->position.XY() - a, ac = v[2]->position.XY() - a, ap = point - a;
      const float area = ab.x * ac.y - ab.y * ac.x;
      // A triangle without area covers nothing and would divide by zero.
      if (area == 0) continue;
      const float b = (ap.x * ac.y - ap.y * ac.x) / area, c = (ab.x * ap.y - ab.y * ap.x) / area;
      // Points on a side count as inside, so one on a side that two triangles share gives two
      // colours. The tests pick points off such sides.
      if (b < 0 || c < 0 || b + c > 1) continue;
      colors.push_back(UnpackColor(v[0]->color) * (1 - b - c) + UnpackColor(v[1]->color) * b +
                       UnpackColor(v[2]->color) * c);
    }
    return colors;
  }
  static void ExpectColor(const std::vector<Color>& colors, Color expected) {
    // Exactly one triangle may cover the point: a gap or an overlap fails here.
    ASSERT_EQ(colors.size(), 1u);
    const Color difference = colors[0] - expected;
    EXPECT_LT(std::max({std::abs(difference.r), std::abs(difference.g), std::abs(difference.b)}), 0.02f)
        << colors[0].r << " " << colors[0].g << " " << colors[0].b;
  }

  TestScreen screen;
  Image& image = screen.Add<Image>("image", {0, 0, 100, 100});
};

TEST_F(MeshEffectsTest, GradientsHaveTheirColoursWhereTheyBelong) {
  auto& effect = image.Owner().Add<GradientEffect>();
  effect.SetKind(GradientKind::ComplexLinear);
  effect.SetGradient(Gradient({{0, kRed}, {0.25f, kGreen}, {1, kBlue}}, {}));
  effect.SetAngle(90);  // from the left to the right
  const GraphicMesh& mesh = Mesh();
  // At x = 1 the gradient is at 0.01, which is 0.04 of the way from red at 0 to green at 0.25.
  ExpectColor(At(mesh, {1, 77}), kRed * 0.96f + kGreen * 0.04f);
  // Green shows only if the mesh was cut at 0.25. Corners at the image's edges alone would blend
  // red with blue.
  ExpectColor(At(mesh, {24.9f, 3}), kGreen);
  ExpectColor(At(mesh, {62.5f, 41}), kGreen * 0.5f + kBlue * 0.5f);
}

TEST_F(MeshEffectsTest, ShadowsLieBehindAndFillsEndWhereTheyShould) {
  image.SetFillAmount(0.4f);
  image.SetFillDirection(FillDirection::Left);
  image.SetAlpha(0.5f);
  auto& shadow = image.Owner().Add<Shadow>();
  shadow.SetColor({0, 0, 1, 0.8f});
  shadow.SetOffset({0, -30});
  const GraphicMesh& mesh = Mesh();
  // Filling 0.4 leaves x from 60 to 100.
  EXPECT_TRUE(At(mesh, {59, 50}).empty());
  const auto both = At(mesh, {61, 50});
  ASSERT_EQ(both.size(), 2u);
  // The shadow's alpha is multiplied by the image's: 0.8 * 0.5 = 0.4.
  EXPECT_NEAR(both[0].a, 0.4f, 0.01f);
  EXPECT_EQ(both[0].b, 1);
  EXPECT_EQ(both[1].r, 1);
  // The shadow reaches from -30 to 70, so only it is here.
  EXPECT_EQ(At(mesh, {61, -29}).size(), 1u);
}

TEST_F(MeshEffectsTest, BordersOfSpritesKeepTheirSize) {
  const auto texture = New<Texture>(30, 30);
  image.SetSprite(New<Sprite>(texture, Rect{0, 0, 30, 30}, Vector2{60, 60}, Vector4{20, 10, 20, 10}));
  const GraphicMesh& mesh = Mesh();
  // Nine parts with four corners each, none of them shared.
  ASSERT_EQ(mesh.vertices.size(), 36u);
  const auto uvAt = [&](Vector2 place) {
    for (const InterfaceVertex& vertex : mesh.vertices) {
      if (Distance(vertex.position.XY(), place) < 0.01f) return Vector2{vertex.uv0.x, vertex.uv0.y};
    }
    // Far from any expected place, so a missing vertex fails the test.
    return Vector2{-1, -1};
  };
  // The border is 20 wide and 10 high in a sprite of 60 by 60: 20 / 60 and 10 / 60.
  EXPECT_NEAR(Distance(uvAt({20, 10}), {1.0f / 3, 1.0f / 6}), 0, 1e-5f);
  EXPECT_NEAR(Distance(uvAt({80, 90}), {2.0f / 3, 5.0f / 6}), 0, 1e-5f);
}

}  // namespace
}  // namespace engine
