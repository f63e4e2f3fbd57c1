/*
 * Runs frames of a test application with a train, a brain and virtual cameras, and compares what
 * the real camera shows with the settings: framing, groups, blends, shaking, and a rig read from
 * JSON. Frames take a fixed 0.05 s, so that blends and knocks can be counted in frames. A changed
 * setting shows only after the next frame, since the brain moves the camera late in each.
 */
#include <gtest/gtest.h>

#include <fstream>

#include "engine/base/Testing.h"
#include "engine/cameras/CameraBrain.h"
#include "engine/cameras/CameraImpulse.h"
#include "engine/cameras/TargetGroup.h"
#include "engine/cameras/VirtualCamera.h"
#include "engine/content/Content.h"
#include "engine/motion/FeedbackPlayer.h"
#include "engine/picture/Camera.h"
#include "engine/scene/SceneObject.h"
#include "engine/system/Testing.h"

namespace engine {
namespace {

class CamerasTest : public testing::Test {
 protected:
  static Transform& Place(Vector3 position) {
    Transform& place = SceneObject::Create("place")->Transform();
    place.SetPosition(position);
    return place;
  }
  VirtualCamera& Eye(int priority, Vector3 degrees = {30, 45, 0}) {
    VirtualCamera& eye = SceneObject::Create("eye")->Add<VirtualCamera>();
    eye.SetPriority(priority);
    eye.SetFollowTarget(Ref(&train));
    eye.Transform().SetEulerAngles(degrees);
    return eye;
  }
  Vector3 Seen(Vector3 point) { return brain.Get<Camera>()->WorldToViewportPoint(point); }
  Vector3 At() { return brain.Transform().Position(); }

  // Stands first, since the initialisers of the members below create scene objects and need a
  // running application.
  TestApp test{0.05};
  Transform& train = Place({5, 0, 100});
  CameraBrain& brain = SceneObject::Create("camera")->Add<CameraBrain>();
};

TEST_F(CamerasTest, TheTargetIsFramedWhereItShouldBe) {
  VirtualCamera& eye = Eye(1);
  eye.SetDistance(20);
  eye.SetScreenPosition({0.25f, 0.2f});
  eye.SetZoomScale(0.5f);
  test.Frames();
  const Vector3 seen = Seen(train.Position());
  EXPECT_NEAR(seen.x, 0.25f, 1e-4f);
  // Screen positions count from the top and viewport points from the bottom, so 0.2 becomes 1 -
  // 0.2 = 0.8.
  EXPECT_NEAR(seen.y, 0.8f, 1e-4f);
  EXPECT_NEAR(seen.z, 20, 1e-3f);
  EXPECT_FLOAT_EQ(brain.Get<Camera>()->FieldOfView(), 30);
  eye.SetLeastDistance(30);
  test.Frames();
  EXPECT_NEAR(Seen(train.Position()).z, 30, 1e-3f);
}

TEST_F(CamerasTest, GroupsStandInTheMiddleOfWhatHasWeight) {
  TargetGroup& group = Place({1, 2, 3}).Owner().Add<TargetGroup>();
  VirtualCamera& eye = Eye(1);
  eye.SetFollowTarget(Ref(&group.Transform()));
  test.Frames();
  // Without targets the group stays where it was put.
  EXPECT_EQ(group.Transform().Position(), Vector3(1, 2, 3));

  Transform& gone = Place({0, 900, 0});
  // Weight, then radius. The middle is (3 * 0 + 1 * 8) / (3 + 1) = 2 along x. The group's radius
  // reaches the farthest edge: 2 + 1 = 3 for the first target, 6 + 2 = 8 for the second. A weight
  // of 0 and a destroyed target don't count.
  group.targets = {{Ref(&Place({0, 0, 0})), 3, 1},
                   {Ref(&Place({8, 0, 0})), 1, 2},
                   {Ref(&Place({0, 50, 0})), 0, 1},
                   {Ref(&gone), 5, 1}};
  DestroyNow(Ref(&gone.Owner()));
  eye.SetFitsGroup(true);
  test.Frames();
  EXPECT_EQ(group.Transform().Position(), Vector3(2, 0, 0));
  EXPECT_FLOAT_EQ(group.Radius(), 8);
  for (const Vector3 side : {kRight, kUp, kForward}) {
    for (const float end : {-8.0f, 8.0f}) {
      const Vector3 seen = Seen(Vector3{2, 0, 0} + side * end);
      EXPECT_TRUE(seen.x >= 0 && seen.x <= 1 && seen.y >= 0 && seen.y <= 1);
    }
  }
}

TEST_F(CamerasTest, TheHighestPriorityTakesOverSmoothly) {
  VirtualCamera& base = Eye(10);
  test.Frames(2);
  EXPECT_EQ(brain.LiveCamera(), &base);
  EXPECT_FALSE(brain.IsBlending());
  Eye(5);
  // A copy with all settings, above the first.
  base.SetDistance(15);
  VirtualCamera& copy = *SceneObject::Instantiate(base);
  EXPECT_EQ(copy.Distance(), 15);
  EXPECT_EQ(copy.FollowTarget(), &train);
  copy.SetPriority(11);
  copy.SetDistance(40);

  // The train runs on meanwhile; the view changes by little in each frame, seen from there.
  Vector3 offset = At() - train.Position();
  // 25 frames are 1.25 s, more than the blend of 1 s. Its curve is at most 1.5 times as steep as
  // an even one, so a frame changes up to 1.5 * 0.05 = 0.075 of the difference, which keeps below
  // the limit where a jump would not.
  for (int i = 0; i < 25; ++i) {
    train.SetPosition(train.Position() + kForward);
    test.Frames();
    EXPECT_EQ(brain.LiveCamera(), &copy);
    const Vector3 next = At() - train.Position();
    EXPECT_LT(Distance(next, offset), 3);
    offset = next;
  }
  EXPECT_FALSE(brain.IsBlending());
  EXPECT_NEAR(offset.Length(), 40, 1e-3f);

  DestroyNow(Ref(&copy.Owner()));
  test.Frames();
  EXPECT_EQ(brain.LiveCamera(), &base);
  // A new blend begins with the view shown last, so in its first frame the distance is still 40
  // and not 15.
  EXPECT_NEAR(Distance(At(), train.Position()), 40, 0.5f);
  test.Seconds(1.1);
  EXPECT_NEAR(Distance(At(), train.Position()), 15, 1e-3f);

  base.SetEnabled(false);
  test.Frames();
  EXPECT_EQ(brain.LiveCamera()->Priority(), 5);
}

TEST_F(CamerasTest, ImpulsesAndNoiseShakeItAndPass) {
  VirtualCamera& eye = Eye(1);
  test.Frames();
  const Vector3 still = At();
  const Quaternion steady = brain.Transform().Rotation();
  FeedbackPlayer& player = train.Owner().Add<FeedbackPlayer>();
  const Ptr<CameraImpulse> impulse = New<CameraImpulse>();
  impulse->velocity = {0, 10, 0};
  impulse->duration = 0.5f;
  player.feedbacks = {impulse};
  // With an intensity of 2 it begins at 20 units a second. Two frames are a fifth of its 0.5 s: 20
  // * 0.5 / 4π * sin(0.8π) * 0.64 is about 0.3, less what the distance to the train takes away.
  player.Play(train.Position(), 2);
  test.Frames(2);
  EXPECT_GT(At().y, still.y + 0.1f);
  test.Seconds(0.6);
  EXPECT_EQ(At(), still);
  // Some 800 units away with a reach of 100, so nothing of it is felt.
  player.Play({0, 0, 900});
  test.Frames(2);
  EXPECT_EQ(At(), still);

  eye.SetNoiseAmplitude(4);
  eye.SetNoiseFrequency(2);
  float most = 0;
  for (int i = 0; i < 40; ++i) {
    test.Frames();
    // The noise varies, so only the largest turn within 40 frames, or 2 s, is compared, and with a
    // wide range around the amplitude.
    most = std::max(most, Angle(brain.Transform().Rotation(), steady));
  }
  EXPECT_TRUE(most > 2 && most < 8);
  eye.SetNoiseAmplitude(0);
  test.Frames();
  EXPECT_LT(Angle(brain.Transform().Rotation(), steady), 0.1f);
}

TEST_F(CamerasTest, CamerasAreAuthored) {
  const TestFolder folder;
  // The stream is a temporary, so the file is written and closed before Mount. The group refers to
  // `#train`, which comes after it in the file.
  std::ofstream(folder / "Rig.template.json") << R"({"name": "Rig", "children": [
      {"name": "Group", "id": "group", "components": [
        {"type": "engine.TargetGroup", "targets": [{"target": "#train", "weight": 2, "radius": 3}]}]},
      {"name": "Train", "id": "train", "transform": {"position": [7, 0, 0]}, "components": [
        {"type": "engine.FeedbackPlayer", "feedbacks": [{"type": "engine.CameraImpulse", "velocity": [0, 3, 0]}]}]},
      {"name": "Eye", "components": [
        {"type": "engine.VirtualCamera", "followTarget": "#group", "distance": 12, "screenPosition": [0.5, 0.6]}]},
      {"name": "Camera", "components": [{"type": "engine.CameraBrain", "blendTime": 0.5}]}]})";
  Content::Current().Mount(folder);
  for (const ContentProblem& problem : Content::Current().Validate()) ADD_FAILURE() << problem.Text();
  const Ref<SceneObject> rig = Content::Current().Load<Template>("Rig")->Instantiate();
  test.Frames();
  // The train is the only target, so the group's middle is the train's place.
  EXPECT_EQ(rig->GetInChildren<TargetGroup>()->Transform().Position(), Vector3(7, 0, 0));
  EXPECT_NEAR(Distance(At(), {7, 0, 0}), 12, 0.2f);
}

}  // namespace
}  // namespace engine
