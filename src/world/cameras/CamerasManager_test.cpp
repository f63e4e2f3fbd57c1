/*
 * Runs the manager together with the targeting, the anchors and a camera brain in a small scene,
 * and drives them through simulated pointers and time. The fixture builds the scene from a JSON
 * template with round numbers, so that the expected weights, distances and angles can be worked
 * out by hand. The tests read the outcome from the target group and the current camera, not from
 * private state. Within a test the steps build on each other: a later zoom starts from the
 * distance that an earlier one left.
 */
#include "world/cameras/CamerasManager.h"

#include <gtest/gtest.h>

#include "engine/base/Allocations.h"
#include "engine/base/Format.h"
#include "engine/cameras/CameraBrain.h"
#include "engine/cameras/VirtualCamera.h"
#include "engine/input/Input.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/Image.h"
#include "entities/targeting/Testing.h"
#include "world/cameras/CameraTargeting.h"
#include "world/cameras/UICameraAnchors.h"

namespace vantor {
namespace {

constexpr int kMouse = engine::Pointer::kMouse;

// A camera over a train that stands at (0, 0, 0) and a monster 10 m before it.
struct CamerasManagerTest : testing::Test {
  CamerasManagerTest() {
    Serve<ManagersLocatorService>(test);
    // The camera starts with a pitch of 48 and a yaw of 20 degrees. A pan speed of 6 makes 0.1
    // degrees a pixel, and the short smooth times let the view settle within a few frames. Zoom
    // speed, pan limits and auto pan keep the defaults of the class.
    test.Put("Cameras.template.json", R"({"id": "root", "children": [
      {"name": "Eye", "components": [{"type": "engine.CameraBrain"}]},
      {"name": "Group", "id": "group", "components": [{"type": "engine.TargetGroup"}]},
      {"name": "Middle", "id": "middle"},
      {"name": "Base", "id": "base", "transform": {"rotation": [48, 20, 0]}, "components": [{"type": "engine.VirtualCamera"}]},
      {"name": "Manager", "components": [
        {"type": "vantor.CameraTargeting", "_virtualCamera": "#base", "_targetGroup": "#group", "_trainCenterGroup": "#middle",
         "_trainSearcher": {"_targetBehaviours": [{"type": "vantor.GroupTargetBehaviourSO", "_groups": ["PLAYER"]}]},
         "_otherTargetsSearcher": {"_targetBehaviours": [{"type": "vantor.GroupTargetBehaviourSO", "_groups": ["ENEMY"]}]},
         "_trainWeight": 4, "_otherTargetDistanceWithMaxWeight": 5, "_otherTargetDistanceWithZeroWeight": 15,
         "_otherTargetMaxWeight": 2, "_destroyedTargetsDelay": 1, "_destroyedTargetsParent": "#root"},
        {"type": "vantor.CamerasManager", "_virtualCamera": "#base", "_panSpeed": 6, "_initialZoomFraction": 0.5,
         "_minMaxZoomForSmallTrain": [30, 50], "_minMaxZoomForBigTrain": [40, 80], "_smallTrainSize": 1, "_bigTrainSize": 5,
         "_smoothTime": 0.01},
        {"type": "vantor.UICameraAnchors", "_smoothTime": 0.01}]}]})");
    test.Mount();
    test.Spawn<>("train", EEntityGroup::PLAYER);
    monster = &test.Spawn<>("monster", EEntityGroup::ENEMY, {0, 0, 10});
    root = engine::SceneObject::Instantiate(engine::Content::Current().Load<engine::Template>("Cameras")->Root());
    manager = root->GetInChildren<CamerasManager>();
    group = root->GetInChildren<engine::TargetGroup>();
    test.Frames(2);
  }
  engine::Vector3 Angles() const { return manager->CurrentCamera()->Transform().Rotation().ToEuler(); }
  float Zoom() const { return manager->CurrentCamera()->Distance(); }
  // In the order of the group: the train's middle, living others, then placeholders.
  std::string Weights() const {
    std::string weights;
    for (const engine::GroupTarget& target : group->targets) weights += engine::Format("{0:F2} ", target.weight);
    return weights;
  }

  TestTargets test;
  EntityController* monster;
  engine::Ref<engine::SceneObject> root;
  engine::Ref<CamerasManager> manager;
  engine::Ref<engine::TargetGroup> group;
  engine::Input& input = engine::Input::Current();
};

TEST_F(CamerasManagerTest, TheTrainIsFramedWithWhatIsNearAndLostOnesFade) {
  // The monster at 10 m is halfway between 5 and 15 and has half of the greatest weight, 2. The
  // zoom is halfway between 30 and 50.
  EXPECT_EQ(Weights(), "4.00 1.00 ");
  EXPECT_FLOAT_EQ(Zoom(), 40);
  monster->Transforms().root->SetPosition({0, 0, 5});
  test.Frames(2);
  EXPECT_EQ(Weights(), "4.00 2.00 ");
  // The lists are cleared and refilled each frame, and have to get by with the memory they already
  // hold.
  EXPECT_EQ(engine::CountAllocations([&] { test.Frames(20); }), 0u);
  // The weighted middle: (4 * 0 + 2 * 5) / (4 + 2) = 5/3.
  EXPECT_NEAR(group->Transform().Position().z, 5.0f / 3, 1e-3f);

  // Just beyond 15 m, the monster stops being a target. Its placeholder stays at z = 5, where it
  // was last framed, and has 1 of its weight of 2 left after half of its second.
  monster->Transforms().root->SetPosition({0, 0, 15.1f});
  test.Seconds(0.5);
  ASSERT_EQ(group->targets.size(), 2u);
  EXPECT_NEAR(group->targets[1].weight, 1, 0.1f);
  EXPECT_EQ(group->targets[1].target->Position().z, 5);
  const auto pause = test.simulation->Pause();
  // The pause is longer than the whole fading, which would be over if it went on meanwhile.
  test.Seconds(2);
  EXPECT_EQ(group->targets.size(), 2u);
  pause->Dispose();
  test.Seconds(0.6);
  EXPECT_EQ(Weights(), "4.00 ");
}

TEST_F(CamerasManagerTest, ALongerTrainIsSeenFromFartherAway) {
  test.Spawn<>("wagon", EEntityGroup::PLAYER);
  test.Spawn<>("wagon", EEntityGroup::PLAYER, {0, 0, -9});
  test.Frames();
  EXPECT_EQ(root->GetInChildren<CameraTargeting>()->TrainItemsCount(), 3);
  // Three parts are halfway between the sizes 1 and 5, so both ends of the range are halfway too:
  // 30 to 40 and 50 to 80.
  EXPECT_EQ(manager->GetZoomRange(), engine::Vector2(35, 65));
  // Far more than there is room for, so the zoom stops at the near end.
  manager->ZoomCamera(100);
  EXPECT_FLOAT_EQ(Zoom(), 35);
}

TEST_F(CamerasManagerTest, ThePlayerTurnsAndZooms) {
  input.PressPointer(kMouse, {500, 500});
  test.Frames();
  // 100 pixels to the right add 10 degrees to the yaw of 20; 100 down add 10 to the pitch of 48.
  input.MovePointer(kMouse, {600, 400});
  test.Frames(10);
  EXPECT_NEAR(Angles().x, 58, 0.1f);
  EXPECT_NEAR(Angles().y, 30, 0.1f);

  const auto pause = manager->PauseCamera();
  input.MovePointer(kMouse, {700, 400});
  test.Frames();
  pause->Dispose();
  input.MovePointer(kMouse, {800, 400});
  test.Frames(10);
  EXPECT_NEAR(Angles().y, 30, 0.1f) << "the drag has ended with the pause";
  input.ReleasePointer(kMouse, {800, 400});
  input.TurnWheel({0, 2});
  test.Frames();
  // Two steps of 10 m at a speed of 0.1 are 2 m: from 40 to 38.
  EXPECT_FLOAT_EQ(Zoom(), 38);
  // Three seconds of delay, then about one of auto pan at 10 degrees a second.
  test.Seconds(4);
  EXPECT_NEAR(Angles().y, 40, 1);

  input.PressPointer(0, {100, 100});
  input.PressPointer(1, {200, 100});
  test.Frames();
  input.MovePointer(1, {240, 100});
  test.Frames();
  // The gap grows from 100 to 140 pixels, which is 4 m at a speed of 0.1.
  EXPECT_FLOAT_EQ(Zoom(), 34);
  input.ReleasePointer(1, {240, 100});
  test.Frames();
  const float yaw = Angles().y;
  // Too short for the auto pan to set in.
  test.Frames(5);
  EXPECT_NEAR(Angles().y, yaw, 0.5f) << "the first finger hasn't moved";
}

// Finger 1 comes second and doesn't become the pan finger. Finger 0 returns while the other is
// still down, so its new press starts no pan either. Taking the 500 pixels between them for a drag
// would turn the camera by 50 degrees.
TEST_F(CamerasManagerTest, FingersThatChangePlacesDontTurnTheCamera) {
  input.PressPointer(0, {100, 100});
  test.Frames();
  input.PressPointer(1, {600, 100});
  test.Frames();
  input.ReleasePointer(0, {100, 100});
  test.Frames(2);
  input.PressPointer(0, {100, 100});
  test.Frames(2);
  input.ReleasePointer(1, {600, 100});
  test.Frames(10);
  EXPECT_NEAR(Angles().y, 20, 0.1f);
}

TEST_F(CamerasManagerTest, WhatBeginsOnTheInterfaceLeavesTheCameraAlone) {
  const auto canvas = engine::SceneObject::CreateRect("Canvas");
  canvas->Add<engine::Canvas>();
  canvas->Add<engine::Image>();
  test.Frames();
  input.PressPointer(0, {100, 100});
  test.Frames();
  // With the canvas gone, what counts is where the press began. The finger neither pans nor lets a
  // second one pinch with it.
  engine::Destroy(canvas);
  input.MovePointer(0, {300, 100});
  test.Frames(5);
  EXPECT_NEAR(Angles().y, 20, 0.1f);
  input.PressPointer(1, {500, 100});
  test.Frames();
  input.MovePointer(1, {400, 100});
  test.Frames();
  EXPECT_FLOAT_EQ(Zoom(), 40);
}

TEST_F(CamerasManagerTest, AnotherCameraTakesOverAndGivesTheViewBack) {
  const engine::Ref<engine::VirtualCamera> base = manager->CurrentCamera();
  // A single camera isn't popped.
  manager->PopAndDestroyCamera();
  EXPECT_EQ(manager->CurrentCamera(), base);

  const auto closer = manager->CreateAndPushNewCamera();
  test.Frames();
  EXPECT_EQ(root->GetInChildren<engine::CameraBrain>()->LiveCamera(), closer);
  EXPECT_FLOAT_EQ(Zoom(), 40);
  manager->SetZoom(32, true);
  manager->PopAndDestroyCamera();
  EXPECT_EQ(manager->CurrentCamera(), base);
  // The camera below has taken over the distance set on the popped one.
  EXPECT_FLOAT_EQ(Zoom(), 32);
  test.Seconds(2.1);
  // The popped camera is destroyed 2 s after the pop.
  EXPECT_FALSE(closer);

  // One from outside stays as long as it is switched on.
  auto& other = engine::SceneObject::Create("Other")->Add<engine::VirtualCamera>();
  // The priority makes it the brain's live camera, which the manager adopts.
  other.SetPriority(99);
  test.Frames(2);
  EXPECT_EQ(manager->CurrentCamera(), engine::Ref(&other));
  other.SetEnabled(false);
  test.Frames(2);
  EXPECT_EQ(manager->CurrentCamera(), base);
}

TEST_F(CamerasManagerTest, TheTrainIsShownWhereTheInterfaceLeavesRoom) {
  const auto canvas = engine::SceneObject::CreateRect("Canvas");
  canvas->Add<engine::Canvas>();
  const auto anchor = engine::SceneObject::CreateRect("Anchor", &canvas->Transform());
  anchor->Add<UICameraAnchor>();
  test.Frames();
  const engine::Vector2 size = canvas->RectTransform()->Rect().Size();
  // A quarter of the height above the middle is 0.75 from below, and 0.25 from above, as the
  // camera counts.
  anchor->Transform().SetLocalPosition({0, size.y / 4, 0});
  test.Frames(20);
  EXPECT_NEAR(manager->CurrentCamera()->ScreenPosition().x, 0.5f, 1e-3f);
  EXPECT_NEAR(manager->CurrentCamera()->ScreenPosition().y, 0.25f, 1e-3f);
  // Without an active anchor the default offset holds again.
  anchor->SetActive(false);
  test.Frames(20);
  EXPECT_NEAR(manager->CurrentCamera()->ScreenPosition().y, 0.5f, 1e-3f);
}

}  // namespace
}  // namespace vantor
