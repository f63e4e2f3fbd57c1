/*
 * Checks how a camera turns world points into screen points and rays and back, and which camera
 * counts as the main one. Each test makes its own TestApp before the objects and cameras in it.
 */
#include "engine/picture/Camera.h"

#include <gtest/gtest.h>

#include "engine/base/Testing.h"
#include "engine/scene/SceneObject.h"
#include "engine/system/Device.h"

namespace engine {
namespace {

// A hundredth of a unit or pixel is tolerated, as the matrices work with rounded floats.
void ExpectNear(Vector3 a, Vector3 b) { EXPECT_LT(Distance(a, b), 1e-2f) << a.x << " " << a.y << " " << a.z; }

TEST(Camera, TakesPointsToTheScreenAndBack) {
  TestApp test;
  Device::Current().screen.SetSize(200, 400);
  Camera& camera = SceneObject::Create("Eye")->Add<Camera>();
  camera.Transform().SetPosition({10, 0, 0});
  camera.Transform().SetEulerAngles({0, 90, 0});  // looks along x
  camera.SetFieldOfView(90);
  for (const bool orthographic : {false, true}) {
    camera.SetOrthographic(orthographic);
    camera.SetOrthographicSize(8);
    // At a distance of 8 both see as much upwards; to the right is -z.
    ExpectNear(camera.WorldToScreenPoint({18, 0, 0}), {100, 200, 8});
    // At 8 units a field of view of 90 degrees reaches 8 up and, with an aspect of 200 / 400, 4 to
    // the right. So 2 to the right is 0.5 of the half width, pixel 150, and 4 up is pixel 300.
    ExpectNear(camera.WorldToScreenPoint({18, 4, -2}), {150, 300, 8});
    ExpectNear(camera.ScreenToWorldPoint({150, 300, 8}), {18, 4, -2});
    ExpectNear(camera.ViewProjection().Point({18, 4, -2}).XY(), Vector2{0.5f, 0.5f});
    const Ray ray = camera.ScreenPointToRay({150, 300});
    // The ray begins on the near plane, so the distance is taken from its origin and not from the
    // camera.
    ExpectNear(ray.At(Distance(ray.origin, {18, 4, -2})), {18, 4, -2});
  }
}

TEST(Camera, TheMainOneIsFoundByItsTag) {
  TestApp test;
  EXPECT_FALSE(Camera::Main());
  Camera& other = SceneObject::Create("Other")->Add<Camera>();
  Camera& main = SceneObject::Create("Main")->Add<Camera>();
  EXPECT_FALSE(Camera::Main());
  main.Owner().SetTag("MainCamera");
  EXPECT_EQ(Camera::Main(), &main);
  main.SetEnabled(false);
  EXPECT_FALSE(Camera::Main());
  other.Owner().SetTag("MainCamera");
  main.SetEnabled(true);
  // Both are tagged and enabled now. The one created first wins, though it got its tag last.
  EXPECT_EQ(Camera::Main(), &other);
}

}  // namespace
}  // namespace engine
