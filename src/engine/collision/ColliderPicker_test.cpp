/*
 * Taps on a test screen at points projected from the world and counts the clicks that reach the
 * parent of the object hit. The wall and the panel then get in the way, one after the other.
 */
#include "engine/collision/ColliderPicker.h"

#include <gtest/gtest.h>

#include "engine/collision/Collider.h"
#include "engine/interface/Image.h"
#include "engine/interface/PointerEvents.h"
#include "engine/interface/Testing.h"
#include "engine/picture/Camera.h"

namespace engine {
namespace {

TEST(ColliderPicker, TapsReachWhatTheCameraShows) {
  TestScreen screen;
  Camera& camera = SceneObject::Create("Eye")->Add<Camera>();
  ColliderPicker& picker = camera.Owner().Add<ColliderPicker>();

  int taps = 0;
  const Ref<SceneObject> target = SceneObject::Create("Target");
  target->Add<PointerTrigger>().On(PointerEventKind::Click).Add([&](PointerEvent& event) {
    ++taps;
    EXPECT_EQ(event.hit->Name(), "Head");
    EXPECT_EQ(event.pressCamera, &camera);
  });
  SceneObject& head = *SceneObject::Create("Head", &target->Transform());
  head.Transform().SetPosition({1, 2, 10});
  head.Add<SphereCollider>().SetTrigger(true);
  SceneObject& wall = *SceneObject::Create("Wall");
  wall.Transform().SetPosition({1, 2, 20});
  wall.Add<BoxCollider>().SetSize({9, 9, 1});

  const Vector2 point = camera.WorldToScreenPoint({1, 2, 10}).XY();
  screen.Tap(point);
  EXPECT_EQ(taps, 1);
  // The ball spans x from 0.5 to 1.5, so a tap at 2 passes it and falls on the wall behind.
  screen.Tap(camera.WorldToScreenPoint({2, 2, 10}).XY());
  EXPECT_EQ(taps, 1) << "beside it";

  // Halfway from the origin to the head, so the ray to the head meets the wall first.
  wall.Transform().SetPosition({0.5f, 1, 5});
  screen.Tap(point);
  EXPECT_EQ(taps, 1) << "hidden";
  wall.SetLayer(4);
  picker.SetLayers({~(1u << 4)});
  screen.Tap(point);
  EXPECT_EQ(taps, 2);

  screen.Add<Image>("Panel", {0, 0, 1080, 1920});
  screen.Tap(point);
  EXPECT_EQ(taps, 2) << "the interface lies over it";
}

}  // namespace
}  // namespace engine
