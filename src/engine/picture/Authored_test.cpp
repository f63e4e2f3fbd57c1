/*
 * Loads pictures, materials, a mesh and a whole scene from a folder of test content and checks
 * what comes out, partly by the loaded objects' values and partly by drawn pixels. Tests that need
 * this content share the fixture, which points BuiltPictures and Content at the test folders
 * before each test and expects an empty log after it. The MeshBuilder test needs no content: it
 * builds solids in code and compares their volumes with ones worked out by hand.
 */
#include <gtest/gtest.h>

#include "engine/base/Testing.h"
#include "engine/content/Content.h"
#include "engine/picture/AuthoredMesh.h"
#include "engine/picture/BuiltPictures.h"
#include "engine/picture/Drawing.h"
#include "engine/picture/Material.h"
#include "engine/picture/RenderSettings.h"
#include "engine/picture/Rendering.h"
#include "engine/picture/Sprite.h"
#include "engine/picture/Texture.h"

namespace engine {
namespace {

// Byte 0, red, becomes the lowest byte on a little-endian machine, so opaque red reads 0xff0000ff
// and opaque blue 0xffff0000.
uint32_t PackedAt(const Bitmap& image, int x, int y) {
  uint32_t pixel;
  std::memcpy(&pixel, image.At(x, y), sizeof pixel);
  return pixel;
}

class AuthoredTest : public testing::Test {
 protected:
  AuthoredTest() {
    BuiltPictures::Current().SetFolder(TEST_PICTURES, TEST_CONTENT);
    Content::Current().Mount(TEST_CONTENT);
  }
  // The message is evaluated only when the check fails, so log[0] isn't touched while the log is
  // empty.
  ~AuthoredTest() override { EXPECT_EQ(test.log.size(), 0u) << test.log[0].text; }
  TestApp test;
};

TEST_F(AuthoredTest, SvgsBecomeSpritesOnPages) {
  Content::Current().Mount(TEST_CONTENT "/ground");  // what comes later changes nothing
  const auto coin = Content::Current().Load<Sprite>("Coin"), panel = Content::Current().Load<Sprite>("Panel");
  // Mipmaps are chosen for a whole page: one bordered picture turns them off for all on it. Coin
  // and Panel therefore have to lie on different pages.
  EXPECT_TRUE(coin->GetTexture()->Options().mipmaps);
  EXPECT_FALSE(panel->GetTexture()->Options().mipmaps);
  EXPECT_EQ(coin->Size(), (Vector2{40, 32}));
  EXPECT_FALSE(coin->HasBorder());
  EXPECT_EQ(panel->Border(), (Vector4{8, 9, 10, 11}));

  // The part of the texture that is the coin has nothing else, to its edges: blue below, red above.
  RenderTexture copy(80, 64);
  // The copy is twice the coin's size each way, so columns 0 and 79 and rows 0 and 63 show the
  // outermost parts of its area, where a neighbour on the page would show first.
  CopyRegion(Graphics::Current(), coin->GetTexture(), coin->Uv(), copy);
  const Bitmap image = copy.Read();
  for (const int x : {0, 40, 79}) {
    EXPECT_EQ(PackedAt(image, x, 0), 0xffff0000u);
    EXPECT_EQ(PackedAt(image, x, 63), 0xff0000ffu);
  }
}

TEST_F(AuthoredTest, MaterialsNameTheirShaderAndTextures) {
  const auto material = Content::Current().Load<Material>("Wood");
  EXPECT_EQ(material->GetShader(), Shader::Find("Unlit"));
  EXPECT_EQ(PackColor(material->Color("_BaseColor")), 0xff0080ffu);
  const Ptr<Texture> sand = material->GetTexture("_MainTex");
  EXPECT_EQ(sand->Id(), "ground/Sand");
  EXPECT_EQ(sand->Width(), 16);
  EXPECT_TRUE(sand->Options().repeat);
}

TEST_F(AuthoredTest, MeshesArePutTogetherFromSolids) {
  const auto crate = Content::Current().Load<Mesh>("Crate");
  // The box, and wheels that stick out on both sides.
  EXPECT_NEAR(crate->LocalBounds().extents.x, 1.1f, 1e-4f);
  // The height goes from -0.75 to 0.5, so its middle is at -0.125. Extents alone would give 0.625
  // and not show where the mesh lies.
  EXPECT_NEAR(crate->LocalBounds().Max().y, 0.5f, 1e-4f);
  EXPECT_NEAR(crate->LocalBounds().Min().y, -0.75f, 1e-4f);
  EXPECT_NEAR(crate->LocalBounds().extents.z, 1.5f, 1e-4f);
}

// Draws a whole authored scene, into authored_scene.png for people to look at.
TEST_F(AuthoredTest, ASceneIsSeenAndMoves) {
  EXPECT_TRUE(Content::Current().Validate().empty());
  // The fog's blue of 0.78 is about 199 of 255, which the check at the upper edge expects as 200,
  // give or take 12.
  RenderSettings::Current() = {.fogColor{0.87f, 0.85f, 0.78f, 1}, .fogStartDistance = 30, .fogEndDistance = 90};
  const Ref<SceneObject> journey = Content::Current().Load<Template>("Journey")->Instantiate();
  Transform& row = *journey->Transform().Find("Row");
  // Each call moves the row by half a unit before it asks for a picture, so the two pictures
  // differ by one such step. The picture is asked for first and the frames run afterwards, since
  // its result comes from them.
  const auto draw = [&] {
    row.Translate(kForward * 0.5f);
    const Task<Bitmap> picture = Rendering::Current().TakePicture();
    test.Frames();
    return picture.Result();
  };
  const Bitmap first = draw(), second = draw();
  ASSERT_EQ(first.width, 1080);
  ASSERT_EQ(first.height, 1920);
  SavePng(testing::TempDir() + "authored_scene.png", second);
  // Compares only the red byte of each pixel. Between 1% (20736 pixels) and half of them must
  // differ: fewer would mean that nothing moved, more that the whole view changed.
  int changed = 0;
  for (size_t i = 0; i < first.pixels.size(); i += 4) changed += first.pixels[i] != second.pixels[i];
  EXPECT_GT(changed, 1080 * 1920 / 100);
  EXPECT_LT(changed, 1080 * 1920 / 2);
  // Fog at the upper edge, sand below.
  EXPECT_NEAR(second.At(100, 1900)[2], 200, 12);
  EXPECT_LT(second.At(1000, 100)[2], 150);
}

// The volume between a closed surface and the origin is the solid's when all faces look outwards.
float Volume(const Mesh& mesh) {
  // Adds up the signed volumes of the tetrahedra between the origin and each triangle. Those whose
  // front looks towards the origin count negative, so the sum is right wherever a closed solid
  // lies, even at x = 3.
  float volume = 0;
  for (size_t i = 0; i < mesh.Triangles().size(); i += 3) {
    const auto at = [&](size_t c) { return mesh.Vertices()[static_cast<size_t>(mesh.Triangles()[i + c])]; };
    const Vector3 normal = Cross(at(1) - at(0), at(2) - at(0));
    volume += Dot(at(0), normal) / 6;
    // The corner's stored normal must lie on the side that the winding order gives. A triangle
    // without area fails as well, since its cross product is zero.
    EXPECT_GT(Dot(normal, mesh.Normals()[static_cast<size_t>(mesh.Triangles()[i])]), 0);
  }
  return volume;
}

TEST(MeshBuilder, MakesClosedSolidsThatFaceOutwards) {
  TestApp test;
  // Twelve triangles of 0.5 * 0.5 * sin(30°) / 2 = 0.0625 each.
  constexpr float kCircle = 0.75f;  // the area of a polygon with twelve corners and a radius of 0.5
  // Volumes before scaling. The bevelled box loses a prism along each of 12 edges, 0.5 long
  // between the corners, and 5/6 of a small cube at each of 8 corners, which leaves about 0.708. A
  // taper of 0.5 gives (1 + 0.5 + 0.25) / 3 = 7/12 of the cylinder, a hole of half the radius
  // leaves 1 - 0.25 of the ring, and the L-shaped outline covers 4 - 1 = 3.
  const std::pair<MeshPart, float> cases[] = {
      {{.shape = MeshShape::Box}, 1},
      {{.shape = MeshShape::Box, .bevel = 0.25f},
       1 - 12 * 0.25f * 0.25f / 2 * 0.5f - 8 * 0.25f * 0.25f * 0.25f * 5 / 6},
      {{.shape = MeshShape::Cylinder}, kCircle},
      {{.shape = MeshShape::Cylinder, .taper = 0.5f}, kCircle * 7 / 12},
      {{.shape = MeshShape::Cone}, kCircle / 3},
      {{.shape = MeshShape::Wedge}, 0.5f},
      {{.shape = MeshShape::Ring, .inner = 0.5f}, kCircle * 0.75f},
      {{.shape = MeshShape::Lathe, .outline = {{0, 0}, {0.5f, 0}, {0.5f, 2}, {0, 2}}}, kCircle * 2},
      {{.shape = MeshShape::Extrusion, .outline = {{0, 0}, {0, 2}, {1, 2}, {1, 1}, {2, 1}, {2, 0}}}, 3},
  };
  for (const auto& [given, volume] : cases) {
    MeshPart part = given;
    part.position = {3, 1, 0};
    part.rotation = {20, 30, 40};
    // Doubles the expected volume. A mirrored copy whose triangles kept their winding order would
    // be inside out, take its volume away again and fail the check of the normals.
    part.mirrored = true;
    // Makes the volume six times as large. The bevelled box keeps its unit size, for which its
    // expected value was worked out.
    if (part.bevel == 0) part.size = {1, 2, 3};
    MeshBuilder builder;
    builder.Add(part);
    auto mesh = New<Mesh>();
    builder.Fill(*mesh);
    EXPECT_NEAR(Volume(*mesh), 2 * volume * part.size.x * part.size.y * part.size.z, 1e-3f) << EnumText(part.shape);
  }
  MeshBuilder disc;
  // Without height only the two caps remain, with twelve triangles each. Side walls would add 24
  // triangles without area.
  disc.Add({.shape = MeshShape::Cylinder, .size = {1, 0, 1}});
  auto flat = New<Mesh>();
  disc.Fill(*flat);
  EXPECT_EQ(flat->Triangles().size(), 3u * 2 * 12);
  // The edges from (0, 0) to (1, 1) and from (1, 0) to (0, 1) cross at (0.5, 0.5), so this outline
  // encloses no single area.
  const MeshPart crossed{.shape = MeshShape::Extrusion, .outline = {{0, 0}, {1, 1}, {1, 0}, {0, 1}}};
  EXPECT_THROW(MeshBuilder().Add(crossed), ArgumentError);
  EXPECT_THROW(MeshBuilder().Add({.count = 2000000000}), ArgumentError);
}

}  // namespace
}  // namespace engine
