/*
 * These tests put camera handles into a running test app and let them register themselves, then
 * ask the service who is stacked, found by name or current. The last test follows zooms and shakes
 * through time to their end. Put builds each camera: the name Main makes it the main one, and a
 * priority of 0 or more adds a virtual camera.
 */
#include "world/cameras/CameraService.h"

#include <gtest/gtest.h>

#include "core/services/Testing.h"
#include "engine/cameras/VirtualCamera.h"
#include "engine/picture/Camera.h"
#include "engine/types/Records.h"
#include "world/cameras/CameraHandle.h"

namespace vantor {
namespace {

struct CameraServiceTest : testing::Test {
  // The fields are as content writes them; with a priority it is a virtual camera too.
  engine::Ref<CameraHandle> Put(const std::string& name, const std::string& fields = "", int priority = -1) {
    // The object sleeps while it is put together, so that the tag, the cameras and the fields are
    // there when the handle wakes and registers.
    const auto object = engine::SceneObject::CreateAsleep(name);
    object->Add<engine::Camera>();
    if (name == "Main") object->SetTag("MainCamera");
    if (priority >= 0) object->Add<engine::VirtualCamera>().SetPriority(priority);
    CameraHandle& handle = object->Add<CameraHandle>();
    engine::FromJsonOver("{" + fields + "}", handle);
    object->Transform().SetParent(nullptr);
    test.Frames();
    return engine::Ref(&handle);
  }

  engine::TestApp test{0.1};
  engine::Ref<CameraService> service = Serve<CameraService>(test);
};

TEST_F(CameraServiceTest, AdditiveCamerasLieOverTheMainOneByTheirPriority) {
  const auto upper = Put("Upper", R"("_isAdditive": true, "_additivePriority": 5)");
  const auto lower = Put("Lower", R"("_isAdditive": true, "_additivePriority": 1)");
  // The main camera comes last and the higher priority came first, so the stack is right only if
  // early additive cameras are kept and sorted.
  const engine::Camera& camera = *Put("Main")->Camera();
  using Stack = std::vector<engine::Ref<engine::Camera>>;
  EXPECT_EQ(camera.Stack(), (Stack{lower->Camera(), upper->Camera()}));
  const auto middle = Put("Middle", R"("_isAdditive": true, "_additivePriority": 3)");
  // Middle is already additive through its field; asking again must not put it in twice.
  service->SetCameraAdditive("Middle");
  EXPECT_EQ(camera.Stack(), (Stack{lower->Camera(), middle->Camera(), upper->Camera()}));
  service->RemoveCameraAdditive("Lower");
  // Disabling the handle unregisters it, which takes its camera off the stack as the explicit
  // removal does for Lower.
  middle->SetEnabled(false);
  EXPECT_EQ(camera.Stack(), (Stack{upper->Camera()}));

  service->SetCameraAdditive("Main");
  EXPECT_TRUE(test.Logged("Can not set main camera as additive.", engine::LogKind::Error));
  service->SetCameraAdditive("Nobody");
  EXPECT_TRUE(test.Logged("Camera with name Nobody not found.", engine::LogKind::Error));
}

TEST_F(CameraServiceTest, AnOldCameraLeavesTheNewOneOfItsNameAlone) {
  const auto old = Put("Eye"), next = Put("Eye");
  EXPECT_EQ(service->GetCamera("Eye"), next);
  engine::Destroy(engine::Ref(&old->Owner()));
  // The old handle unregisters under a name that now leads to the new one, whose entry must
  // survive.
  test.Frames();
  EXPECT_EQ(service->GetCamera("Eye"), next);
}

TEST_F(CameraServiceTest, TheHighestPriorityIsCurrentAndTheMainCameraWinsTies) {
  const auto plain = Put("Plain");
  // A plain camera has priority -1, and there is no main camera to fall back on.
  EXPECT_FALSE(service->GetCurrentCamera());
  const auto main = Put("Main", "", 10);
  const auto other = Put("Other", "", 10);
  EXPECT_EQ(service->GetCurrentCamera(), main);
  other->SetPriority(11);
  EXPECT_EQ(service->GetCurrentCamera(), other);
}

TEST_F(CameraServiceTest, ZoomsAndShakesEndWhereTheyShould) {
  const auto eye = Put("Eye", "", 0);
  bool finished = false;
  eye->Zoom(2, 0, [&] { finished = true; });
  // No frame has passed: a zoom of no duration finishes within the call.
  EXPECT_TRUE(finished);
  EXPECT_EQ(eye->ZoomValue(), 2);
  eye->Zoom(1, 1);
  test.Seconds(0.5);
  // Halfway from 2 to 1 is 1.5, and the tolerance covers about a tenth of a second of zooming.
  EXPECT_NEAR(eye->ZoomValue(), 1.5f, 0.11f);
  // The shake begins during the zoom. They change different values, so both can reach their ends.
  eye->Shake(1, 3, 4);
  EXPECT_EQ(eye->VirtualCamera()->NoiseAmplitude(), 3);
  test.Seconds(1.2);
  EXPECT_EQ(eye->VirtualCamera()->NoiseAmplitude(), 0);
  EXPECT_EQ(eye->ZoomValue(), 1);

  const auto plain = Put("Plain");
  // Without a virtual camera the 0.25 is the pause between jolts. The first jolt comes within the
  // call, so the position differs at once.
  plain->Shake(1, 1, 0.25f);
  EXPECT_NE(plain->Transform().LocalPosition(), engine::Vector3());
  test.Seconds(1.5);
  EXPECT_EQ(plain->Transform().LocalPosition(), engine::Vector3());
}

}  // namespace
}  // namespace vantor
