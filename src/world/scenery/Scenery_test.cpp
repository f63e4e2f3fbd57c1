/*
 * Tests the scenery components through what they leave behind: camera settings, shader values,
 * pixels of a rendered picture, entity tags and rotations. The fixture makes a main camera at the
 * origin, which the pausing, silhouette and tap tests rely on. Frames have to run before a
 * component's start or frame code shows an effect. The last test needs no scene and checks how
 * names are looked up.
 */
#include <gtest/gtest.h>

#include "engine/collision/Collider.h"
#include "engine/input/Input.h"
#include "engine/picture/Light.h"
#include "engine/picture/Rendering.h"
#include "engine/picture/ShaderValues.h"
#include "engine/system/Device.h"
#include "engine/types/Records.h"
#include "entities/model/EntityProviders.h"
#include "entities/model/Testing.h"
#include "world/scenery/CustomDirectionalLight.h"
#include "world/scenery/PlayerSilhouetteSO.h"
#include "world/scenery/RenderingService.h"
#include "world/scenery/SceneHelpers.h"
#include "world/scenery/TargetSelectorView.h"

namespace vantor {
namespace {

struct SceneryTest : testing::Test {
  SceneryTest() {
    const auto eye = engine::SceneObject::Create("Eye");
    // The code under test asks for Camera::Main, so the camera needs this tag to be found.
    eye->SetTag("MainCamera");
    camera = engine::Ref(&eye->Add<engine::Camera>());
  }
  TestEntities test;
  engine::Ref<engine::Camera> camera;
};

TEST_F(SceneryTest, TheCameraRestsUntilTheLastTokenGoes) {
  const auto rendering = Serve<RenderingService>(test);
  // A mask of 5 differs from the paused value 0, so the test can tell that the old value came
  // back.
  camera->SetCullingMask(5);
  const auto first = rendering->PauseGameplayRendering(), second = rendering->PauseGameplayRendering();
  EXPECT_EQ(camera->CullingMask(), 0);
  EXPECT_EQ(camera->ClearFlags(), engine::CameraClear::Nothing);
  // One token is still out, so the camera must stay paused.
  first->Dispose();
  EXPECT_EQ(camera->CullingMask(), 0);
  second->Dispose();
  EXPECT_EQ(camera->CullingMask(), 5);
  EXPECT_EQ(camera->ClearFlags(), engine::CameraClear::Sky);
  EXPECT_TRUE(camera->ShowsShadows());

  const auto third = rendering->PauseGameplayRendering();
  // A reset ends the pause even though the third token was not disposed of.
  rendering->ResetService();
  EXPECT_EQ(camera->CullingMask(), 5);
}

TEST_F(SceneryTest, TheGamesShadersKnowTheLight) {
  const auto object = engine::SceneObject::Create("Lamp");
  // Turned by 90 degrees around x, the lamp shines straight down, so the direction towards it has
  // y = 1.
  object->Transform().SetEulerAngles({90, 0, 0});
  auto& lamp = object->Add<CustomDirectionalLight>();
  // The light is there without being added here, because CustomDirectionalLight requires one. A
  // white light at intensity 2 gives (2, 2, 2), with alpha still 1.
  object->Get<engine::Light>()->SetIntensity(2);
  test.Frames();
  const engine::ShaderGlobals& globals = engine::ShaderGlobals::Current();
  EXPECT_EQ(globals.Int("_UseCustomLight"), 1);
  EXPECT_NEAR(globals.Vector("_CustomLightDirection").y, 1, 1e-6f);
  EXPECT_EQ(globals.Vector("_CustomLightColor"), engine::Vector4(2, 2, 2, 1));
  lamp.SetEnabled(false);
  EXPECT_EQ(globals.Int("_UseCustomLight"), 0);
}

// A wall hides a box of the player far behind it, and one that touches it.
TEST_F(SceneryTest, WhatHidesThePlayerShowsHisShape) {
  // The feature draws layer 6 alone, which is the layer of both player boxes; the wall is on layer
  // 0.
  test.Put("PlayerSilhouetteSO.asset.json", R"({"type": "vantor.PlayerSilhouetteSO", "_rendererFeatures": [
    {"type": "vantor.SilhouetteRenderFeature", "_layers": [6], "_color": "#00FF00"}]})");
  test.Put("Box.template.json", R"({"components": [
    {"type": "engine.MeshRenderer", "mesh": {"parts": [{}]}, "material": {"shader": "Unlit"}}]})");
  test.Mount();
  const auto& original = engine::Content::Current().Load<engine::Template>("Box")->Root();
  constexpr int kSize = 64;
  engine::Device::Current().screen.SetSize(kSize, kSize);
  const auto box = [&](engine::Vector3 place, engine::Vector3 size, int layer) {
    const auto object = engine::SceneObject::Instantiate(original, place, {});
    object->SetLayer(layer);
    object->Transform().SetLocalScale(size);
  };
  // The wall fills depths 9.5 to 10.5. The left box at 20 still lies behind it when counted 8
  // nearer, at about 12, and is hatched. The right box at 12 comes out at about 4, before the
  // wall, and is not.
  box({0, 0, 10}, {30, 30, 1}, 0);
  box({-4, 0, 20}, {4, 4, 1}, 6);
  box({4, 0, 12}, {4, 4, 1}, 6);
  // Counts the clearly green pixels in one half of the picture: from 0 the left half, from 32 the
  // right one.
  const auto greenOn = [&](int from) {
    const engine::Bitmap picture = test.Await(engine::Rendering::Current().TakePicture());
    int green = 0;
    for (int y = 0; y < kSize; ++y) {
      for (int x = from; x < from + kSize / 2; ++x) {
        const uint8_t* color = picture.At(x, y);
        green += color[1] > 230 && color[0] < 30 ? 1 : 0;
      }
    }
    return green;
  };
  EXPECT_EQ(greenOn(0), 0);
  // Two tokens, so that switching off the first can show that the second keeps the shape visible.
  auto& first = engine::SceneObject::Create("Token")->Add<PlayerSilhouetteToken>();
  auto& second = engine::SceneObject::Create("Token")->Add<PlayerSilhouetteToken>();
  EXPECT_GT(greenOn(0), 20);
  EXPECT_EQ(greenOn(kSize / 2), 0);
  first.SetEnabled(false);
  EXPECT_GT(greenOn(0), 20);
  second.SetEnabled(false);
  EXPECT_EQ(greenOn(0), 0);
}

TEST_F(SceneryTest, ATapMarksTheNearestEnemy) {
  const auto floor = engine::SceneObject::Create("Floor");
  floor->Add<engine::BoxCollider>().SetSize({100, 100, 1});
  floor->Transform().SetPosition({0, 0, 20});
  engine::SceneObject::Create("View")->Add<TargetSelectorView>();
  engine::Input& input = engine::Input::Current();
  const engine::Vector3 middle = camera->ViewportToScreenPoint({0.5f, 0.5f, 0});
  // The press needs a frame of its own to be seen as begun, and the release lets the next tap
  // begin anew.
  const auto tap = [&] {
    input.PressPointer(0, {middle.x, middle.y});
    test.Frames();
    input.ReleasePointer(0, {middle.x, middle.y});
    test.Frames();
  };
  // A tap with no enemy about must pass without harm.
  tap();
  EntityController* enemies[3];
  for (int i = 0; i < 3; ++i) {
    enemies[i] = &test.Spawn<>(TestEntities::Config("enemy", EEntityGroup::ENEMY));
    // The tap meets the front of the floor at (0, 0, 19.5). The squared distances are 16, 9 and 9,
    // so the last two enemies tie and the one found first keeps the mark.
    enemies[i]->Transforms().root->SetPosition({i == 0 ? 4.0f : i == 1 ? 3.0f : -3.0f, 0, 19.5f});
  }
  tap();
  EXPECT_FALSE(enemies[0]->Tags().Contains(EntityTags::target_override));
  EXPECT_TRUE(enemies[1]->Tags().Contains(EntityTags::target_override));
  EXPECT_FALSE(enemies[2]->Tags().Contains(EntityTags::target_override));
}

TEST_F(SceneryTest, DecorationTurnsByWholeSteps) {
  std::set<int> angles;
  // Five angles are possible, so with even chances a hundred draws miss one of them only about
  // once in a billion runs.
  for (int i = 0; i < 100; ++i) {
    const auto object = engine::SceneObject::Create("Plant");
    // The angle of 77 around the vertical must be replaced, while the tilt of 10 must survive.
    object->Transform().SetEulerAngles({10, 77, 0});
    engine::FromJsonOver(R"({"rotationStep": 45})", object->Add<RandomizeRotation>());
    test.Frames();
    const engine::Vector3 turned = object->Transform().Rotation().ToEuler();
    EXPECT_NEAR(turned.x, 10, 0.1f);
    angles.insert(static_cast<int>(std::lround(turned.y)));
  }
  EXPECT_EQ(angles, (std::set<int>{0, 45, 90, 135, 180}));
}

TEST(EntityProvidersTest, HandwrittenNamesFindWhatTheGameHas) {
  // Spaces around a name and the case of its letters do not matter.
  EXPECT_EQ(*EntityParameterProvider::GetParameter(" max_health "), EntityParameters::MAX_HEALTH);
  for (const char* name : {"", "  ", "MAX_HELTH"}) EXPECT_EQ(EntityParameterProvider::GetParameter(name), nullptr);
  // Unknown and empty names are left out, "BOSS " counts as the boss that is already there, and
  // the order of the rest is kept.
  const EntityTagList tags = EntityTagProvider::GetTags({"boss", "nosuchtag", "", "BOSS ", "friendly"});
  EXPECT_EQ(std::vector<EntityTag>(tags.begin(), tags.end()),
            (std::vector<EntityTag>{EntityTags::boss, EntityTags::FRIENDLY}));
}

}  // namespace
}  // namespace vantor
