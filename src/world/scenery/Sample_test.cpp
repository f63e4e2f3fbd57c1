// A train on its way through every biome, as the player sees it: saved as run_*.png where the tests run.
#include <gtest/gtest.h>

#include "engine/picture/Camera.h"
#include "engine/picture/Rendering.h"
#include "engine/splines/SplineContainer.h"
#include "engine/system/Device.h"
#include "entities/targeting/Testing.h"
#include "world/biomes/BiomeDebugConfigSO.h"
#include "world/biomes/LevelWeatherManager.h"

namespace vantor {
namespace {

// One curve runs from z = -60 to z = 60 and bends 14 units aside. The ground slab is 1 thick with
// its middle at -0.5, so its top lies at height 0. COLOR is a mark that the test replaces for each
// biome.
constexpr const char* kLand = R"({"children": [
  {"template": "track/Track", "components": [{"type": "engine.SplineContainer", "spline": {"knots": [
    {"position": [0, 0, -60], "tangentOut": [0, 0, 40]}, {"position": [14, 0, 60], "tangentIn": [-20, 0, -40]}]}}]},
  {"components": [{"type": "engine.MeshRenderer", "material": "biomes/Wood", "castsShadow": false,
    "mesh": {"parts": [{"position": [0, -0.5, 0], "size": [400, 1, 400], "color": "COLOR"}]}}]}]})";

TEST(RunSample, ATrainIsFollowedThroughEveryBiome) {
  TestTargets test;
  Serve<ManagersLocatorService>(test);
  struct Land {
    EBiome biome;
    const char *weather, *ground;
  };
  const Land lands[] = {{EBiome::FOREST, "WeatherForest", "#B4C266"},
                        {EBiome::DESERT, "WeatherDesertDusk", "#DBA562"},
                        {EBiome::SWAMP, "WeatherSwamp", "#7F9F6E"},
                        {EBiome::ICE, "WeatherIce", "#BCD2E8"},
                        {EBiome::VOLCANO, "WeatherVolcano", "#8F8C8A"}};
  engine::Content& content = engine::Content::Current();
  // Each biome gets a land template of its own, all written before the content is mounted, as they
  // are loaded by name later.
  for (const auto& [biome, weather, ground] : lands) {
    std::string land = kLand;
    // The 5 is the length of the word COLOR; the replacement works on a fresh copy of the text
    // each time.
    test.Put("Land" + engine::EnumText(biome) + ".template.json", land.replace(land.find("COLOR"), 5, ground));
  }
  test.Mount();
  content.Mount(engine::Content::ProjectFolder());
  engine::Device::Current().screen.SetSize(540, 960);

  const auto instantiate = [&](const std::string& id, engine::Transform* parent = nullptr) {
    return engine::SceneObject::Instantiate(content.Load<engine::Template>(id)->Root(), parent);
  };
  std::vector<EntityController*> train;
  // The engine comes first and the wagons follow, so train[1] is the middle one of three.
  for (const char* look : {"train/still/Bluebell", "train/still/Wagon", "train/still/Wagon"}) {
    train.push_back(&test.Spawn<>("wagon", EEntityGroup::VEHICLE));
    instantiate(look, train.back()->Transforms().root.Get());
  }
  const auto view = instantiate("world/View");
  const auto camera = view->GetInChildren<engine::Camera>();
  test.log.clear();

  // The way runs on from biome to biome: 5 biomes with 2 pictures of 50 frames at 0.13 add 65, so
  // the head goes from 30 to about 95. The ends of the track are already more than 120 apart, so
  // the train never reaches the end.
  float way = 30;
  for (const auto& [biome, weather, ground] : lands) {
    const std::string name = engine::EnumText(biome);
    BiomeDebugConfigSO::Instance()->SetCustomBiome(biome);
    // The weather has to be in place before the frames run, or the first picture could show the
    // biome before.
    test.Await(view->Get<LevelWeatherManager>()->SetConfigAsync(weather, true));
    const auto land = instantiate("Land" + name);
    const auto track = land->GetInChildren<engine::SplineContainer>();
    for (int picture = 0; picture < 2; ++picture) {
      for (int frame = 0; frame < 50; ++frame) {
        way += 0.13f;
        for (size_t i = 0; i < train.size(); ++i) {
          // Each car stands 5.4 units behind the one before it. Place gets a share of the track's
          // length, not a distance, hence the division.
          track->Place(*train[i]->Transforms().root, (way - 5.4f * static_cast<float>(i)) / track->Curves()->Length());
        }
        test.Frames();
      }
      // The file name ends in 0 or 1 after the biome, which makes ten pictures in all.
      engine::SavePng(testing::TempDir() + "run_" + name + std::to_string(picture) + ".png",
                      test.Await(engine::Rendering::Current().TakePicture()));
      // The middle car should stay near the centre of the view, where both coordinates are 0.5.
      // Height has more play than width: 0.1 against 0.02.
      const engine::Vector3 seen = camera->WorldToViewportPoint(train[1]->TargetPosition());
      EXPECT_NEAR(seen.x, 0.5f, 0.02f);
      EXPECT_NEAR(seen.y, 0.5f, 0.1f);
    }
    // Without this the next land would lie in the same place as this one.
    engine::Destroy(land);
  }
}

}  // namespace
}  // namespace vantor
