/*
 * Tests canvases from the outside: a tree is built on a test screen, a picture is taken, and
 * single pixels, counters of the graphics or objects under a point are compared. Fitting to the
 * screen, order, groups, masks, cameras and canvases in the world are covered, and also what
 * unchanged frames cost. Most tests go through Draw and then At or the counters, which hold the
 * values of the last picture.
 */
#include "engine/interface/Canvas.h"

#include <gtest/gtest.h>

#include <cmath>

#include "engine/base/Allocations.h"
#include "engine/interface/Button.h"
#include "engine/interface/CanvasGroup.h"
#include "engine/interface/EventSystem.h"
#include "engine/interface/Image.h"
#include "engine/interface/Label.h"
#include "engine/interface/Mask.h"
#include "engine/interface/RoundedImage.h"
#include "engine/interface/ScreenWatch.h"
#include "engine/interface/ScrollView.h"
#include "engine/interface/Testing.h"
#include "engine/picture/AuthoredMesh.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Graphics.h"
#include "engine/picture/Material.h"
#include "engine/picture/MeshRenderer.h"
#include "engine/picture/Rendering.h"
#include "engine/picture/Sprite.h"
#include "engine/picture/Texture.h"

namespace engine {
namespace {

constexpr Color kRed{1, 0, 0, 1}, kGreen{0, 1, 0, 1}, kBlue{0, 0, 1, 1};
// Covers 100 to 300 both ways; the points probed below are chosen by these edges.
constexpr Rect kSquare{100, 100, 200, 200};
using Rgb = std::vector<int>;

class CanvasTest : public testing::Test {
 protected:
  CanvasTest() { Rendering::Current().SetRough(true); }
  Image& AddImage(std::string name, Rect place, Color color, Transform* parent = nullptr) {
    Image& image = screen.Add<Image>(std::move(name), place, parent);
    image.SetColor(color);
    return image;
  }
  void Draw() {
    // Reset first, so that afterwards they tell of this picture alone.
    Graphics::Current().Counters() = {};
    auto taken = Rendering::Current().TakePicture();
    picture = screen.Await(taken);
  }
  // The colours at a place, from 0 to 10.
  Rgb At(int x, int y) const {
    Rgb result;
    // Steps of 25.5 forgive small errors of rounding: 255 gives 10, and 128, which is half of it,
    // gives 5.
    for (int i = 0; i < 3; ++i) result.push_back(static_cast<int>(std::lround(picture.At(x, y)[i] / 25.5)));
    return result;
  }

  TestScreen screen;
  Bitmap picture;
};

TEST_F(CanvasTest, FitsItsReferenceOnEveryScreen) {
  const struct {
    int width, height;
    // The smaller ratio to 1080 x 1920 sets the scale. For 540 x 1200 the ratios are 0.5 and
    // 0.625, so a unit has 0.5 pixels and the canvas is 1080 x 2400; for 2160 x 1920 they are 2
    // and 1, which gives 2160 x 1920.
    Vector2 size;
  } cases[] = {{1080, 1920, {1080, 1920}}, {540, 1200, {1080, 2400}}, {2160, 1920, {2160, 1920}}};
  Vector2 told;
  ScreenWatch::Current().Changed.Add(
      [&](const Screen& now) { told = {static_cast<float>(now.width), static_cast<float>(now.height)}; });
  for (const auto& c : cases) {
    Device::Current().screen.SetSize(c.width, c.height);
    screen.Frames();
    const RectTransform& rect = *screen.canvas->RectTransform();
    EXPECT_NEAR(rect.Size().x, c.size.x, 0.1f);
    EXPECT_NEAR(rect.Size().y, c.size.y, 0.1f);
    // A unit of the world is a pixel.
    Vector3 corners[4];
    rect.WorldCorners(corners);
    EXPECT_NEAR(Distance(corners[0], {0, 0}), 0, 0.01f);
    EXPECT_NEAR(Distance(corners[2], screen.canvas->PixelSize()), 0, 0.01f);
  }
  // The listener has heard of the last size, too.
  EXPECT_EQ(told, (Vector2{2160, 1920}));
}

TEST_F(CanvasTest, DrawsByOrderThenByTree) {
  AddImage("first", kSquare, kRed);
  // Overlaps the first from 200 to 300, so x = 250 lies in both and x = 150 in the first alone.
  Image& second = AddImage("second", {200, 100, 200, 200}, kGreen);
  Draw();
  EXPECT_EQ(At(150, 200), (Rgb{10, 0, 0}));
  EXPECT_EQ(At(250, 200), (Rgb{0, 10, 0}));
  second.Transform().MoveFirst();
  Draw();
  EXPECT_EQ(At(250, 200), (Rgb{10, 0, 0}));

  const Ref<SceneObject> other = SceneObject::CreateRect("other");
  // The canvas of the screen has the order 0, so -1 puts this one below it and 1 above, whatever
  // the trees look like.
  other->Add<Canvas>().SetSortingOrder(-1);
  AddImage("third", kSquare, kBlue, &other->Transform());
  Draw();
  EXPECT_EQ(At(150, 200), (Rgb{10, 0, 0}));
  other->Get<Canvas>()->SetSortingOrder(1);
  Draw();
  EXPECT_EQ(At(150, 200), (Rgb{0, 0, 10}));
}

TEST_F(CanvasTest, GroupsFadeAndMasksHide) {
  RectTransform& outer = screen.AddRect("outer", {0, 0, 400, 400});
  auto& group = outer.Owner().Add<CanvasGroup>();
  Image& image = AddImage("image", kSquare, kRed, &outer);
  image.Owner().Add<CanvasGroup>().SetAlpha(0.5f);
  group.SetAlpha(0.6f);
  Draw();
  // 0.5 * 0.6 = 0.3 of red over black.
  EXPECT_EQ(At(200, 200), (Rgb{3, 0, 0}));
  group.SetAlpha(0);
  Draw();
  EXPECT_EQ(At(200, 200), (Rgb{0, 0, 0}));
  // The group above is still at 0, but no longer counts, so the image's own 0.5 remains.
  image.Get<CanvasGroup>()->SetIgnoresParents(true);
  Draw();
  EXPECT_EQ(At(200, 200), (Rgb{5, 0, 0}));

  image.Get<CanvasGroup>()->SetAlpha(1);
  // Ends at x = 200, in the middle of the image: 150 stays visible and 250 is cut off, until the
  // image is no longer maskable.
  auto& frame = screen.Add<RectMask>("frame", {0, 0, 200, 400});
  image.Transform().SetParent(&frame.Transform());
  Draw();
  EXPECT_EQ(At(150, 200), (Rgb{10, 0, 0}));
  EXPECT_EQ(At(250, 200), (Rgb{0, 0, 0}));
  image.SetMaskable(false);
  Draw();
  EXPECT_EQ(At(250, 200), (Rgb{10, 0, 0}));
}

TEST_F(CanvasTest, UploadsOnlyWhatChanged) {
  std::vector<Label*> labels;
  for (int i = 0; i < 100; ++i) {
    const auto x = static_cast<float>(i % 10 * 100), y = static_cast<float>(i / 10 * 100);
    AddImage("image", {x, y, 80, 80}, kRed);
    labels.push_back(&screen.Add<Label>("label", {x, y, 80, 80}));
    labels.back()->SetText(std::to_string(i));
  }
  Draw();
  // Images and labels alternate in the tree and still go out in a single draw.
  EXPECT_EQ(Graphics::Current().Counters().draws, 1);
  Draw();
  // Nothing has changed since the last picture, so not a byte may be sent.
  EXPECT_EQ(Graphics::Current().Counters().uploadedBytes, 0u);

  labels[50]->SetText("1234");
  Draw();
  const size_t letters = Graphics::Current().Counters().uploadedBytes;
  EXPECT_GT(letters, 0u);
  EXPECT_LT(letters, 4000u);
  labels[50]->Transform().Translate({10, 0});
  Draw();
  // Moving writes the label's vertices again and nothing else, hence as many bytes as for its new
  // text.
  EXPECT_EQ(Graphics::Current().Counters().uploadedBytes, letters);
}

TEST_F(CanvasTest, AnIdleScreenAllocatesNothing) {
  auto& camera = SceneObject::Create("camera")->Add<Camera>();
  const Ref<SceneObject> sign = SceneObject::CreateRect("sign");
  sign->Add<Canvas>().SetMode(CanvasMode::World);
  screen.Add<Label>("label", kSquare, &sign->Transform()).SetText("Sign");
  auto& view = screen.Add<ScrollView>("view", kSquare);
  view.SetContent(Ref(&screen.AddRect("content", kSquare, &view.Transform())));
  screen.Add<Button>("button", kSquare).Owner().Add<Image>();
  // Lies within the view and the button, so the frames also have something under the pointer.
  Input::Current().MovePointer(Pointer::kMouse, {150, 150});
  camera.SetOrder(1);
  // The first frames may allocate, for layout, meshes and lists; only those after them are
  // counted.
  screen.Frames(5);
  EXPECT_EQ(CountAllocations([&] { screen.Frames(10); }), 0u);
}

TEST_F(CanvasTest, CamerasCarryTheirCanvases) {
  auto& camera = SceneObject::Create("camera")->Add<Camera>();
  camera.SetClearFlags(CameraClear::Color);
  camera.SetBackgroundColor(kBlack);
  // A crooked pose, so that the canvas passes only if it really follows the camera.
  camera.Transform().SetPose({5, 6, 7}, Quaternion::FromEuler({10, 20, 0}));
  screen.canvas->SetMode(CanvasMode::Camera);
  screen.canvas->SetCamera(Ref(&camera));
  screen.canvas->SetPlaneDistance(20);
  Image& image = AddImage("image", kSquare, kRed);
  Draw();
  // Two pixels inside opposite corners, then two outside the left edge.
  EXPECT_EQ(At(102, 102), (Rgb{10, 0, 0}));
  EXPECT_EQ(At(298, 298), (Rgb{10, 0, 0}));
  EXPECT_EQ(At(98, 200), (Rgb{0, 0, 0}));
  // The image's position is its lower corner in x and y, so it has to land on the minimum of the
  // square.
  EXPECT_NEAR(Distance(screen.canvas->ToScreen(image.Transform().Position()), kSquare.Min()), 0, 0.1f);
  EXPECT_TRUE(ContainsScreenPoint(*image.RectTransform(), {110, 290}, &camera));
  EXPECT_FALSE(ContainsScreenPoint(*image.RectTransform(), {90, 290}, &camera));

  // In the world it's as large as it is near.
  screen.canvas->SetMode(CanvasMode::World);
  screen.canvas->Transform().SetPose(camera.Transform().Position() + camera.Transform().Forward() * 10,
                                     camera.Transform().Rotation());
  // The 200 units of the image become 0.2 of the world, so it is small and no longer where it was
  // on the screen.
  screen.canvas->Transform().SetLocalScale(kOne * 0.001f);
  Draw();
  EXPECT_EQ(At(540, 960), (Rgb{0, 0, 0}));
  // The middle of the image, counted from its corner. ToScreen says where to look, so this tests
  // it together with the drawing.
  const Vector2 middle = screen.canvas->ToScreen(image.Transform().TransformPoint({100, 100}));
  EXPECT_EQ(At(static_cast<int>(middle.x), static_cast<int>(middle.y)), (Rgb{10, 0, 0}));
}

TEST_F(CanvasTest, TheNearerOfTwoIsSeenAndTouched) {
  auto& camera = SceneObject::Create("camera")->Add<Camera>();
  const Ref<SceneObject> far = SceneObject::CreateRect("far");
  for (Canvas* canvas : {screen.canvas.Get(), &far->Add<Canvas>()}) {
    canvas->SetMode(CanvasMode::Camera);
    canvas->SetCamera(Ref(&camera));
    // Both have the same sorting order, so the distance decides, 10 against 20, although the
    // farther canvas was enabled later.
    canvas->SetPlaneDistance(canvas == screen.canvas ? 10 : 20);
  }
  const Image& near = AddImage("near", kSquare, kRed);
  AddImage("covered", kSquare, kGreen, &far->Transform());
  Draw();
  EXPECT_EQ(At(200, 200), (Rgb{10, 0, 0}));
  EXPECT_EQ(EventSystem::Current().FindAt({200, 200})[0].object, &near.Owner());

  // What a camera in the stack shows is nearer still.
  auto& top = SceneObject::Create("top")->Add<Camera>();
  top.SetKind(CameraKind::Overlay);
  camera.Stack() = {Ref(&top)};
  // Its plane distance is still 20; that it now wins comes from the camera alone.
  far->Get<Canvas>()->SetCamera(Ref(&top));
  Draw();
  EXPECT_EQ(At(200, 200), (Rgb{0, 10, 0}));
  EXPECT_EQ(EventSystem::Current().FindAt({200, 200})[0].object->Name(), "covered");
  // Without an enabled camera nothing of these canvases can be touched, though they are still
  // enabled themselves.
  for (Camera* each : {&top, &camera}) each->SetEnabled(false);
  EXPECT_TRUE(EventSystem::Current().FindAt({200, 200}).empty());
}

// As bars over the heads of monsters.
TEST_F(CanvasTest, CanvasesInTheWorldAreDrawnTogether) {
  auto& camera = SceneObject::Create("camera")->Add<Camera>();
  camera.SetClearFlags(CameraClear::Color);
  camera.SetBackgroundColor(kBlack);
  const auto addBar = [&](Vector3 position, Color color) {
    const Ref<SceneObject> bar = SceneObject::CreateRect("bar");
    bar->Add<Canvas>().SetMode(CanvasMode::World);
    bar->SetLayer(5);
    bar->Transform().SetPosition(position);
    // Anchored to the middle of the canvas, the image reaches from there to 1. With the bar at
    // -0.5 it covers -0.5 to 0.5, and so the middle of the screen.
    AddImage("image", {0, 0, 1, 1}, color, &bar->Transform()).RectTransform()->SetAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
    return bar;
  };
  addBar({-0.5f, -0.5f, 9}, kRed);  // over those behind it, though it was there before
  for (int i = 0; i < 10; ++i) addBar({-0.5f, -0.5f, 10.0f + static_cast<float>(i)}, kGreen);
  const auto drawn = [&] {
    Draw();
    return std::pair(Graphics::Current().Counters().draws, Graphics::Current().Counters().triangles);
  };
  // 11 bars of two triangles each, in one draw.
  EXPECT_EQ(drawn(), std::pair(1, 22));
  EXPECT_EQ(At(540, 960), (Rgb{10, 0, 0}));
  // One is behind the camera and one far to its side; neither may add triangles.
  addBar({0, 0, -5}, kBlue);
  addBar({50, 0, 10}, kBlue);
  EXPECT_EQ(drawn(), std::pair(1, 22));

  // What stands before them hides them, unless a camera on top shows their layer.
  MeshBuilder wall;
  // Stands at z = 5 and is 1 thick, so it ends at 5.5, before the nearest bar at 9.
  wall.Add({.shape = MeshShape::Box, .size = {9, 9, 1}});
  auto& renderer = SceneObject::Create("wall")->Add<MeshRenderer>();
  renderer.SetMesh(New<Mesh>());
  wall.Fill(*renderer.GetMesh());
  renderer.SetMaterial(New<Material>("Unlit"));
  renderer.Transform().SetPosition({0, 0, 5});
  Draw();
  EXPECT_EQ(At(540, 960), (Rgb{10, 10, 10}));
  auto& top = SceneObject::Create("top", &camera.Transform())->Add<Camera>();
  top.SetKind(CameraKind::Overlay);
  // Layer 5 is that of the bars. The main camera leaves it out, so the bars are shown by the upper
  // camera alone, over the wall.
  top.SetCullingMask(1 << 5);
  camera.SetCullingMask(~(1 << 5));
  camera.Stack() = {Ref(&top)};
  Draw();
  EXPECT_EQ(At(540, 960), (Rgb{10, 0, 0}));
}

TEST_F(CanvasTest, TellsOfRenderingAlsoWhenNothingIsDrawn) {
  int told = 0;
  Canvases::Current().BeforeRendering.Add([&] { ++told; });
  // No picture is taken here, and the event still has to come once for each frame.
  screen.Frames(3);
  EXPECT_EQ(told, 3);
}

}  // namespace
}  // namespace engine
