/*
 * These tests run the weather manager in a small scene with a sun, a camera and two stages, and
 * read the result from the render settings, the camera and the light. The fixture starts in the
 * forest stage, whose weather differs from that of the ice stage in its light. Weathers come in by
 * the stage, by a config built in the test, by a spell or by a developer's choice of biome. Slow
 * changes are followed by letting test time pass and comparing the fog's end with the expected
 * value.
 */
#include "world/biomes/LevelWeatherManager.h"

#include <gtest/gtest.h>

#include <fstream>

#include "engine/cameras/CameraBrain.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Light.h"
#include "engine/picture/RenderSettings.h"
#include "engine/system/Testing.h"
#include "entities/simulation/SimulationService.h"
#include "progress/chapters/StagesService.h"
#include "progress/missions/Testing.h"
#include "progress/rewards/CurrencyService.h"
#include "progress/rewards/RewardService.h"
#include "world/biomes/BiomeAssetReplacer.h"
#include "world/biomes/BiomeDebugConfigSO.h"
#include "world/biomes/BiomeMeshReplacer.h"
#include "world/biomes/BiomeService.h"

namespace vantor {
namespace {

// The shipped weathers, and a player who is in the woods and goes on to the ice.
struct LevelWeatherManagerTest : testing::Test {
  // The sun and the eye are made before the weather manager, and the frames at the end let it wake
  // and start, so a test begins with its first config already applied.
  LevelWeatherManagerTest() {
    Serve<TestMissions>(test);
    Serve<CurrencyService>(test);
    Serve<RewardService>(test);
    stages = Serve<StagesService>(test);
    simulation = Serve<SimulationService>(test);
    Serve<ManagersLocatorService>(test);
    biomes = Serve<BiomeService>(test);

    const auto sun = engine::SceneObject::Create("Sun");
    sun->SetTag("MainLight");
    light = engine::Ref(&sun->Add<engine::Light>());
    const auto eye = engine::SceneObject::Create("Eye");
    eye->Add<engine::CameraBrain>();
    // Only a CameraBrain was added, so this relies on the brain bringing a Camera to the same
    // object.
    camera = eye->Get<engine::Camera>();
    weather = engine::Ref(&engine::SceneObject::Create("Weather")->Add<LevelWeatherManager>());
    test.Frames();
  }
  static float FogEnd() { return engine::RenderSettings::Current().fogEndDistance; }

  engine::TestFolder folder;
  // Members are built in the order they are declared: the folder must come before the game that
  // takes it, and the game before the reference to its test app.
  ProgressGame game{folder,
                    R"({"level_design": {
    "chapters": [{"id": "morning"}],
    "stages": [{"stageId": "woods", "chapterId": "morning", "biome": "forest", "weatherId": "WeatherForest"},
               {"stageId": "pass", "chapterId": "morning", "biome": "ice", "weatherId": "WeatherIce"}]}})"};
  engine::TestApp& test = game.test;
  engine::Ref<StagesService> stages;
  engine::Ref<SimulationService> simulation;
  engine::Ref<BiomeService> biomes;
  engine::Ref<engine::Light> light;
  engine::Ref<engine::Camera> camera;
  engine::Ref<LevelWeatherManager> weather;
};

TEST_F(LevelWeatherManagerTest, TheStagesWeatherIsShownByAirCameraAndSun) {
  const engine::Color before = engine::RenderSettings::Current().fogColor;
  test.Await(weather->SetConfigAsync("", true));
  EXPECT_EQ(engine::RenderSettings::Current().fogColor, before);

  test.Await(weather->SetStageConfigAsync(true));
  EXPECT_EQ(FogEnd(), 125);
  // The camera sees one unit beyond the fog's end, by the default of
  // _cameraClippingDistanceFromFog: 125 + 1 = 126.
  EXPECT_EQ(camera->FarClipPlane(), 126);
  EXPECT_EQ(camera->BackgroundColor(), engine::RenderSettings::Current().fogColor);
  EXPECT_FLOAT_EQ(light->Intensity(), 1.45f);
  EXPECT_NEAR(light->Transform().Rotation().ToEuler().x, 48, 0.01f);
}

TEST_F(LevelWeatherManagerTest, AChangeGoesOnFromWhatIsSeenAndWaitsWhileTheRunStandsStill) {
  LevelWeatherConfig far;
  far.fogEndDistance = 100;
  // An immediate change gives the blend below a known start of 100.
  weather->SetConfig(far, true);
  far.fogEndDistance = 200;
  engine::Time().maximumDelta = 1;
  const auto pause = simulation->Pause();
  weather->SetConfig(far, false);
  // Two seconds are twice the default blending duration, so without the pause the fog would
  // already have come to 200.
  test.Seconds(2);
  EXPECT_EQ(FogEnd(), 100);
  pause->Dispose();
  test.Seconds(0.5);
  // Half of the one-second blend has passed, and the ease is symmetric: 100 + (200 - 100) * 0.5 =
  // 150. The tolerance leaves room for the curve's sampling.
  EXPECT_NEAR(FogEnd(), 150, 1);

  far.fogEndDistance = 0;
  // This replaces a blend that is only halfway. Had it gone on from the old target, the next value
  // would lie near 200 instead of just under 150.
  weather->SetConfig(far, false);
  EXPECT_NEAR(FogEnd(), 146, 3);  // the first step comes at once, and is a slow one
  test.Seconds(1);
  EXPECT_EQ(FogEnd(), 0);
}

TEST_F(LevelWeatherManagerTest, ASpellLastsAsLongAsItIsSwitchedOnAndLeavesTheSunInItsPlace) {
  test.Await(weather->SetStageConfigAsync(true));
  // The stream is a temporary and closes at the end of this statement, so the template is complete
  // on disk before the folder is mounted. Its config gives no rotation for the sun, which makes
  // the check of 48 degrees below meaningful.
  std::ofstream(folder / "Spell.template.json") << R"({"name": "Spell", "components": [
      {"type": "vantor.WeatherSpell", "_config": {"type": "vantor.LevelWeatherConfigSO", "_config": {"fogEndDistance": 90}}}]})";
  engine::Content::Current().Mount(folder);
  const auto spell =
      engine::SceneObject::Instantiate(engine::Content::Current().Load<engine::Template>("Spell")->Root());
  engine::Time().maximumDelta = 1;
  test.Seconds(2);
  EXPECT_EQ(FogEnd(), 90);
  EXPECT_NEAR(light->Transform().Rotation().ToEuler().x, 48, 0.01f);
  // Switching the spell off has to bring back the stage's fog, 125, and not just stop at the
  // spell's 90.
  spell->SetActive(false);
  test.Seconds(2);
  EXPECT_EQ(FogEnd(), 125);
}

TEST_F(LevelWeatherManagerTest, DevelopersSeeEveryStageInTheBiomeOfTheirChoice) {
  EXPECT_EQ(biomes->GetCurrentBiome(), EBiome::FOREST);
  BiomeDebugConfigSO& debug = *BiomeDebugConfigSO::Instance();
  // The log is emptied so that the next check sees only what the choice of a biome already in
  // effect writes, which is nothing.
  test.log.clear();
  debug.SetCustomBiome(EBiome::FOREST);
  EXPECT_TRUE(test.log.empty());

  engine::SceneObject::Create("Place")->Add<BiomeAssetReplacer>();
  auto& track = engine::SceneObject::Create("Track")->Add<BiomeMeshReplacer>();
  int rebuilt = 0;
  track.OnBiomeChanged.Add([&] { ++rebuilt; });
  debug.SetCustomBiome(EBiome::ICE);
  test.Frames(3);
  EXPECT_EQ(biomes->GetCurrentBiome(), EBiome::ICE);
  EXPECT_EQ(rebuilt, 1);
  // The sun now has the ice weather's 1.15 instead of the forest's 1.45, so the chosen biome also
  // brings its weather.
  EXPECT_FLOAT_EQ(light->Intensity(), 1.15f);
  EXPECT_TRUE(test.Logged("Replaced assets on 1 BiomeAssetReplacer instance(s) with biome: ICE"));

  // Without a choice the biome is again that of the current stage, woods, and this counts as a
  // second change for the track.
  debug.SetCustomBiome(std::nullopt);
  EXPECT_EQ(biomes->GetCurrentBiome(), EBiome::FOREST);
  EXPECT_EQ(rebuilt, 2);
  stages->SetNextStage();
  EXPECT_EQ(biomes->GetCurrentBiome(), EBiome::ICE);
}

}  // namespace
}  // namespace vantor
