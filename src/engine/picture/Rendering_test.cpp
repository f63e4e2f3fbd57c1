/*
 * Checks whole frames by the colours of single pixels in a small picture, and by what events and
 * passes report. The fixture sets up a plain orthographic view in which world places map directly
 * to pixels; tests add cubes, cameras, lights or features and call Draw, which asks for a picture
 * and runs a frame. Tests about undrawn frames run the frames without asking. At reads the latest
 * picture, so it needs a Draw after each change.
 */
#include "engine/picture/Rendering.h"

#include <gtest/gtest.h>

#include "engine/base/Allocations.h"
#include "engine/base/Testing.h"
#include "engine/picture/AuthoredMesh.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Graphics.h"
#include "engine/picture/Light.h"
#include "engine/picture/LodGroup.h"
#include "engine/picture/RenderFeature.h"
#include "engine/picture/RenderSettings.h"
#include "engine/picture/SpriteRenderer.h"
#include "engine/picture/Texture.h"
#include "engine/scene/SceneObject.h"
#include "engine/system/Device.h"

namespace engine {
namespace {

constexpr int kSize = 32;
constexpr Color kRed{1, 0, 0, 1}, kGreen{0, 1, 0, 1}, kBlue{0, 0, 1, 1};

// A camera at the origin that looks along z and sees 10 units in each direction, on black.
class RenderingTest : public testing::Test {
 protected:
  RenderingTest() {
    Device::Current().screen.SetSize(kSize, kSize);
    MeshBuilder builder;
    builder.Add({});
    builder.Fill(*cube);
    camera = AddCamera("Eye");
    // Fog begins far behind everything the tests place, so colours can be compared exactly; the
    // test of fog sets its own distances.
    RenderSettings::Current().fogStartDistance = 1000;
    RenderSettings::Current().fogEndDistance = 2000;
  }
  // Every test thus also demands that nothing was logged. The first entry is read only when the
  // check fails, and then there is one.
  ~RenderingTest() override { EXPECT_EQ(test.log.size(), 0u) << test.log[0].text; }

  Ref<Camera> AddCamera(const char* name) {
    Camera& added = SceneObject::Create(name)->Add<Camera>();
    added.SetOrthographic(true);
    added.SetOrthographicSize(10);
    added.SetClearFlags(CameraClear::Color);
    added.SetBackgroundColor(kBlack);
    return Ref<Camera>(&added);
  }
  MeshRenderer& AddCube(Vector3 position, Vector3 size, Color color, const char* shader = "Unlit") {
    const Ref<SceneObject> object = SceneObject::Create("Cube");
    object->Transform().SetPosition(position);
    object->Transform().SetLocalScale(size);
    auto& renderer = object->Add<MeshRenderer>();
    renderer.SetMesh(cube);
    renderer.SetMaterial(New<Material>(shader));
    renderer.GetMaterial()->SetColor("_BaseColor", color);
    return renderer;
  }
  void Draw() {
    // The picture has to be asked for before the frame, which then is drawn and has the result
    // ready at its end.
    const Task<Bitmap> picture = Rendering::Current().TakePicture();
    test.Frames();
    image = picture.Result();
  }
  // At a place as the camera sees it.
  Color At(float x, float y) const {
    // 32 pixels show 20 units: -5 becomes pixel 8 and 5 becomes 24. The place must be below 10, as
    // 10 itself gives 32, beyond the last pixel. Rows count upwards, like y.
    const auto pixel = [](float v) { return static_cast<int>((v + 10) / 20 * kSize); };
    const uint8_t* c = image.At(pixel(x), pixel(y));
    return {static_cast<float>(c[0]) / 255, static_cast<float>(c[1]) / 255, static_cast<float>(c[2]) / 255, 1};
  }

  TestApp test;
  Ptr<Mesh> cube = New<Mesh>();
  Ref<Camera> camera;
  Bitmap image;
};

TEST_F(RenderingTest, CamerasShowTheirLayersOnTopOfEachOther) {
  // Red fills the left half. Green is nearer and hides its upper part; blue shows at the lower
  // right, where nothing is before it.
  AddCube({-5, 0, 10}, {10, 20, 1}, kRed);
  AddCube({0, 5, 5}, {20, 10, 1}, kGreen).Owner().SetLayer(3);
  AddCube({5, -5, 20}, {10, 10, 1}, kBlue).Owner().SetLayer(4);
  Draw();
  EXPECT_EQ(At(-5, -5), kRed);
  EXPECT_EQ(At(-5, 5), kGreen);
  EXPECT_EQ(At(5, -5), kBlue);

  // Leaves out layer 3, so green goes and red appears behind it. The overlay camera isn't in a
  // stack yet and must draw nothing.
  camera->SetCullingMask(1 << 0 | 1 << 4);
  const Ref<Camera> top = AddCamera("Top");
  top->SetKind(CameraKind::Overlay);
  top->SetCullingMask(1 << 4);
  Draw();
  EXPECT_EQ(At(-5, 5), kRed);
  // Farther away, but drawn on top.
  AddCube({-5, -5, 20}, {10, 10, 1}, kGreen).Owner().SetLayer(4);
  Draw();
  EXPECT_EQ(At(-5, -5), kRed);
  // In the stack, the overlay clears the depth first, so its green cube shows although the red one
  // is nearer.
  camera->Stack() = {top};
  Draw();
  EXPECT_EQ(At(-5, -5), kGreen);
  top->SetEnabled(false);
  Draw();
  EXPECT_EQ(At(-5, -5), kRed);

  // A later base camera that clears hides all before it.
  const Ref<Camera> last = AddCamera("Last");
  // The other base camera has order 0, so this one draws after it. It sees no layer, and its blue
  // is all that remains.
  last->SetOrder(1);
  last->SetCullingMask(0);
  last->SetBackgroundColor(kBlue);
  Draw();
  EXPECT_EQ(At(-5, -5), kBlue);
}

TEST_F(RenderingTest, RenderersOfOneMeshAreDrawnInOneCall) {
  const Ptr<Material> shared = New<Material>("Unlit");
  for (int i = 0; i < 100; ++i) {
    // Ten columns and ten rows, 2 units apart from -9 to 9: i = 0 is at (-9, -9) and i = 1 at (-7,
    // -9).
    MeshRenderer& renderer =
        AddCube({static_cast<float>(i % 10) * 2 - 9, static_cast<float>(i / 10) * 2 - 9, 10}, kOne, kRed);
    renderer.SetMaterial(shared);
    // Even ones change only their copy; odd ones go on showing the shared material, which stays
    // white.
    if (i % 2 == 0) renderer.OwnMaterial().SetColor("_BaseColor", kGreen);
  }
  Draw();
  // The first frame does what is done only once, so only the second is counted. Own colours must
  // not split the hundred cubes into more calls.
  Graphics::Current().Counters() = {};
  Draw();
  EXPECT_EQ(Graphics::Current().Counters().draws, 1);
  EXPECT_EQ(At(-9, -9), kGreen);
  EXPECT_EQ(At(-7, -9), kWhite);
  EXPECT_EQ(shared->Color("_BaseColor"), kWhite);
}

TEST_F(RenderingTest, RenderersKeepTheirOwnMaterialUntilTheyGetAnother) {
  MeshRenderer& renderer = AddCube({0, 0, 10}, kOne, kRed);
  const Ptr<Material> given = renderer.GetMaterial();
  EXPECT_EQ(renderer.SharedMaterial(), given);
  renderer.OwnMaterial().SetColor("_BaseColor", kGreen);
  const Ptr<Material> own = renderer.GetMaterial();
  EXPECT_NE(own, given);
  // A second call must not copy again.
  EXPECT_EQ(&renderer.OwnMaterial(), own.Get());
  EXPECT_EQ(renderer.SharedMaterial(), given);

  // A copy looks the same, and changes alone.
  const Ref<MeshRenderer> copy = SceneObject::Instantiate(renderer);
  EXPECT_EQ(copy->GetMaterial()->Color("_BaseColor"), kGreen);
  // The instance changes its own material, not that of the renderer it was copied from.
  copy->OwnMaterial().SetColor("_BaseColor", kBlue);
  EXPECT_EQ(own->Color("_BaseColor"), kGreen);

  // Setting a material drops the own copy, even when it is the one given before.
  renderer.SetMaterial(given);
  EXPECT_EQ(renderer.GetMaterial(), given);
}

TEST_F(RenderingTest, FogHidesWhatIsFarAndLightMakesShadows) {
  RenderSettings& settings = RenderSettings::Current();
  settings.fogColor = kBlue;
  settings.fogStartDistance = 20;
  settings.fogEndDistance = 40;
  Light& light = SceneObject::Create("Sun")->Add<Light>();  // shines along z
  light.SetShadowDistance(100);
  // A wall that faces camera and light. Its front is at 17.5, before the fog begins at 20.
  AddCube({0, 0, 18}, {20, 20, 1}, kWhite, "Lit");
  // The camera can't see it, but the light, shining along z, throws its shadow on the wall around
  // (6, 6). Casters must therefore be chosen by the light's view.
  MeshRenderer& blocker = AddCube({6, 6, -4}, {4, 4, 1}, kWhite, "Lit");  // behind the camera
  Draw();
  EXPECT_GT(At(-6, -6).g, 0.9f);
  EXPECT_LT(At(6, 6).g, At(-6, -6).g - 0.1f);
  camera->SetShowsShadows(false);
  Draw();
  EXPECT_NEAR(At(6, 6).g, At(-6, -6).g, 0.02f);
  camera->SetShowsShadows(true);
  blocker.SetCastsShadow(false);
  Draw();
  EXPECT_NEAR(At(6, 6).g, At(-6, -6).g, 0.02f);

  // Now the wall is 47.5 away, past the end of the fog at 40, so only the fog's colour is left.
  camera->Transform().SetPosition({0, 0, -30});
  Draw();
  EXPECT_EQ(At(-6, -6), kBlue);
}

TEST_F(RenderingTest, SpritesStandInTheWorld) {
  Bitmap pixels(2, 1);
  // Two pixels, red and green; without smoothing no red can bleed into the green half.
  const uint8_t bytes[] = {255, 0, 0, 255, 0, 255, 0, 255};
  std::copy(std::begin(bytes), std::end(bytes), pixels.At(0, 0));
  const auto picture = New<Texture>(std::move(pixels), TextureOptions{.smooth = false});
  SpriteRenderer& sprite = SceneObject::Create("Sign")->Add<SpriteRenderer>();
  sprite.Transform().SetPosition({5, 0, 20});
  sprite.SetSprite(New<Sprite>(picture, Rect{1, 0, 1, 1}, Vector2{400, 200}));  // the green half
  AddCube({0, 0, 30}, {20, 20, 1}, kBlue);
  Draw();
  // Two places inside the sprite, 1.5 units to either side of its middle, and then two outside: 3
  // units to the left and 1.5 above.
  EXPECT_EQ(At(3.5f, 0.5f), kGreen);
  EXPECT_EQ(At(6.5f, -0.5f), kGreen);
  EXPECT_EQ(At(2, 0), kBlue);
  EXPECT_EQ(At(5, 1.5f), kBlue);

  sprite.SetColor({1, 1, 1, 0.5f});
  Draw();
  // Half green over full blue gives half of each, so what lies behind was drawn first.
  EXPECT_NEAR(At(5, 0).g, 0.5f, 0.01f);
  EXPECT_NEAR(At(5, 0).b, 0.5f, 0.01f);
  // An opaque cube in front hides the sprite, although translucent things are drawn later.
  AddCube({0, 0, 10}, {20, 20, 1}, kRed);
  Draw();
  EXPECT_EQ(At(5, 0), kRed);
}

TEST_F(RenderingTest, LevelsOfDetailFollowTheSize) {
  camera->SetOrthographic(false);
  MeshRenderer& fine = AddCube({0, 0, 10}, kOne, kRed);
  MeshRenderer& coarse = AddCube({0, 0, 10}, kOne, kGreen);
  LodGroup& group = SceneObject::Create("Group")->Add<LodGroup>();
  group.Transform().SetPosition({0, 0, 10});
  group.SetLevels({{0.1f, {Ref(&fine)}}, {0.03f, {Ref(&coarse)}}});
  // The object is at z = 10, so the distances are 5, 25 and 90. The size falls from above the
  // first limit to between the two, and then below both, where nothing is shown.
  const std::pair<float, Color> cases[] = {{5, kRed}, {-15, kGreen}, {-80, kBlack}};
  for (const auto& [z, color] : cases) {
    camera->Transform().SetPosition({0, 0, z});
    Draw();
    const uint8_t* middle = image.At(kSize / 2, kSize / 2);
    // The channel that the shown level lights up; the other must stay dark, so never both levels
    // are seen. For black both are zero.
    const int part = color == kRed ? 0 : 1;
    EXPECT_EQ(middle[part] > 0, color != kBlack) << z;
    EXPECT_EQ(middle[1 - part], 0) << z;
  }
  group.SetEnabled(false);
  // The two levels are 0 and 1, so 2 is past the last.
  EXPECT_EQ(group.LevelFor(*camera), 2);
}

// Copies the upper half of the picture and blurs it.
class Grab : public RenderFeature {
 public:
  void AddPasses(const Camera& camera, RenderPasses& passes) override {
    // The pass may use this feature because Rendering holds it by Ptr.
    passes.Add(RenderPassEvent::AfterRendering, [this](RenderContext& context) {
      drawn.push_back(context.IsDrawn());
      // The upper half has 32 by 16 pixels, so each of the 8 by 4 pixels of the copy stands for 4
      // by 4.
      context.CopyTarget({0, 0.5f, 1, 0.5f}, *copy);
      // The two passes of the shader go back and forth between two textures, so none is read while
      // it is drawn into, and the result ends in the copy.
      for (int i = 0; i < blurs; ++i) {
        context.Draw(material, 0, copy, *other);
        context.Draw(material, 1, other, *copy);
      }
    });
  }
  bool WantsPicture() const override { return wanted; }

  std::vector<bool> drawn;
  bool wanted = false;
  int blurs = 0;
  Material material{"Blur"};
  Ptr<RenderTexture> copy = New<RenderTexture>(8, 4), other = New<RenderTexture>(8, 4);
};

TEST_F(RenderingTest, FeaturesCopyAndBlurTheCamerasPicture) {
  // Covers the upper left quarter, which is the left half of the copied region: columns 0 to 3 are
  // white, 4 to 7 black.
  AddCube({-5, 5, 10}, {10, 10, 1}, kWhite);
  const auto grab = New<Grab>();
  Rendering::Current().AddFeature(grab);
  Draw();
  Bitmap copy = grab->copy->Read();
  for (int y = 0; y < 4; ++y) {
    for (int x = 0; x < 8; ++x) EXPECT_EQ(copy.At(x, y)[0], x < 4 ? 255 : 0);
  }
  // Copying leaves the camera's picture as it was.
  EXPECT_EQ(At(-5, 5), kWhite);

  grab->blurs = 2;
  Draw();
  copy = grab->copy->Read();
  // Blurred, the hard edge becomes a slope that falls from each column to the next.
  for (int x = 1; x < 8; ++x) EXPECT_LT(copy.At(x, 2)[0], copy.At(x - 1, 2)[0]);
  // The slope is symmetric about the edge between columns 3 and 4, so the two add up to full
  // white, apart from rounding.
  EXPECT_NEAR(copy.At(3, 2)[0] + copy.At(4, 2)[0], 255, 3);
  EXPECT_EQ(At(-5, 5), kWhite);
}

// Tells how wide cameras are drawn, and what lies over them.
struct Widths : RenderFeature {
  void AddPasses(const Camera&, RenderPasses& passes) override {
    passes.Add(RenderPassEvent::AfterOpaques, [this](RenderContext&) { Note(); });
  }
  void DrawOverScreen(RenderContext&) override { Note(); }
  void Note() { widths.push_back(Graphics::Current().TargetWidth()); }
  std::vector<int> widths;
};

TEST_F(RenderingTest, WideScreensShowTheWorldWithFewerPixels) {
  Rendering::Current().SetRough(true);
  // The shorter side is above 1080, so the world gets a smaller texture than the screen.
  Device::Current().screen.SetSize(1440, 1500);
  AddCube({-5, 5, 10}, {10, 10, 1}, kRed);
  const auto widths = New<Widths>();
  Rendering::Current().AddFeature(widths);
  for (int i = 0; i < 2; ++i) Draw();
  // Each frame notes the world's width in the pass, then the screen's. The second frame shows that
  // the target goes back to the world.
  EXPECT_EQ(widths->widths, (std::vector{1080, 1440, 1080, 1440}));
  EXPECT_EQ(image.width, 1440);
  // The middle of the picture is at (720, 750), so this is in the upper left, on the cube, and the
  // next below it.
  EXPECT_EQ(image.At(300, 1200)[0], 255);
  EXPECT_EQ(image.At(300, 300)[0], 0);
}

TEST_F(RenderingTest, FramesThatNobodyLooksAtAreNotDrawnButAnnounced) {
  const auto grab = New<Grab>();
  Rendering& rendering = Rendering::Current();
  rendering.AddFeature(grab);
  std::string order;
  rendering.BeforeFrame.Add([&] { order += "f"; });
  rendering.BeforeCamera.Add([&](Camera&) { order += "c"; });
  test.Frames(2);
  // Nobody asks for a picture, yet both events come in each of the two frames, and the pass runs
  // with a context that isn't drawn.
  EXPECT_EQ(order, "fcfc");
  EXPECT_EQ(grab->drawn, (std::vector<bool>{false, false}));

  grab->wanted = true;
  test.Frames();
  // The feature still wants its picture, but that no longer counts, so the pass runs undrawn
  // again.
  rendering.SetDrawsForFeatures(false);
  test.Frames();
  EXPECT_EQ(grab->drawn, (std::vector<bool>{false, false, true, false}));
  grab->SetActive(false);
  test.Frames();
  // A feature that is switched off isn't asked for passes, so nothing was added.
  EXPECT_EQ(grab->drawn.size(), 4u);
}

TEST_F(RenderingTest, FramesAskForNoMemory) {
  MeshRenderer& renderer = AddCube({0, 0, 10}, kOne, kRed);
  AddCamera("Top")->SetKind(CameraKind::Overlay);
  // The first frames let the kept lists grow; later ones reuse that memory. No picture is asked
  // for, so this counts undrawn frames.
  test.Frames(2);
  EXPECT_EQ(CountAllocations([&] {
              renderer.Transform().Translate(kRight);
              test.Frames(3);
            }),
            0u);
}

TEST_F(RenderingTest, CamerasMayGoBeforeTheyRender) {
  AddCamera("Second");
  Rendering::Current().BeforeCamera.Add([&](Camera& rendered) {
    // Goes through a copy, since each destroyed camera leaves the list. The one about to render
    // goes too, and the second must be skipped when its turn comes.
    for (Camera* each : std::vector(Rendering::Current().Cameras())) DestroyNow(Ref<SceneObject>(&each->Owner()));
  });
  Draw();
  // The target was cleared before the cameras, so the picture is black rather than missing.
  EXPECT_EQ(At(0, 0), kBlack);
}

TEST_F(RenderingTest, TheTimeOfDrawingIsTold) {
  AddCube({0, 0, 10}, {20, 20, 1}, kRed);
  // The first question has no answer, but starts the measuring.
  EXPECT_FALSE(Rendering::Current().DrawingMilliseconds());
  // Several frames, as the time of a frame may be known only some frames later.
  for (int i = 0; i < 10; ++i) Draw();
  EXPECT_GT(Rendering::Current().DrawingMilliseconds().value(), 0);
  EXPECT_LT(Rendering::Current().DrawingMilliseconds().value(), 1000);
}

}  // namespace
}  // namespace engine
