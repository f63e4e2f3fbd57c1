/*
 * Checks that replacers dress a tile for the ICE biome and that overlapping or late loads leave
 * nothing extra behind. The fixture writes the assets as JSON, sets the biome through the debug
 * config and instantiates the tile. Loads wait at a gate until a test releases them by name, so
 * the test decides when each one ends.
 */
#include "world/biomes/BiomeAssetReplacer.h"

#include <gtest/gtest.h>

#include "assets/address/Testing.h"
#include "engine/splines/SplineContainer.h"
#include "world/biomes/BiomeService.h"

namespace vantor {
namespace {

struct BiomeAssetReplacerTest : testing::Test {
  BiomeAssetReplacerTest() {
    // ICE differs from DESERT, the fallback, so a tile dressed for ICE proves that this config was
    // read.
    test.Put("BiomeDebugConfig.asset.json",
             R"({"type": "vantor.BiomeDebugConfigSO", "_useCustomBiome": true, "_customBiome": "ICE"})");
    for (const char* name : {"Fir", "Pine", "Cactus"}) {
      test.Put(std::string(name) + ".template.json", R"({"name": ")" + std::string(name) + "\"}");
    }
    // Place has two containers for ICE. A Fir there shows that the last container wins over the
    // one with the Cactus, and that among weights of 0 the first entry is taken.
    test.Put("Tile.template.json", R"({"children": [
      {"name": "Place", "transform": {"position": [0, 0, 7]}, "children": [{"name": "Old"}], "components": [
        {"type": "vantor.BiomeAssetReplacer", "_biomeAssetContainers": [
          {"biome": "ICE", "assetReferences": [{"assetReference": "Cactus"}]},
          {"biome": "ICE", "assetReferences": [{"assetReference": "Fir", "weight": 0}, {"assetReference": "Pine", "weight": 0}]},
          {"biome": "DESERT", "assetReferences": [{"assetReference": "Cactus"}]}]}]},
      {"name": "Bare", "children": [{"name": "Old"}], "components": [{"type": "vantor.BiomeAssetReplacer"}]},
      {"name": "Hedge", "components": [
        {"type": "engine.SplineContainer", "spline": {"knots": [{}, {"position": [0, 0, 3]}]}},
        {"type": "vantor.BiomeSplineAssetReplacer", "_biomeAssetContainers": [
          {"biome": "ICE", "assetReferences": [{"assetReference": "Pine"}]}]}]}]})");
    test.Mount();
    tile = engine::SceneObject::Instantiate(engine::Content::Current().Load<engine::Template>("Tile")->Root());
  }
  std::string ChildrenOf(const char* name) const {
    std::string names;
    for (engine::Transform* child : engine::SceneWorld::Current().FindByName(name)->Transform().Children()) {
      names += child->Name() + " ";
    }
    return names;
  }

  TestAssets test;
  engine::Ref<engine::SceneObject> tile;
};

TEST_F(BiomeAssetReplacerTest, ATileIsDressedForTheBiome) {
  const auto dressing = BiomeHelper::InitBiomeAsync(tile);
  EXPECT_FALSE(dressing.IsCompleted());
  EXPECT_TRUE(test.gate->Release("Fir"));
  EXPECT_TRUE(test.gate->Release("Pine"));
  test.Await(dressing);
  test.Frames(2);
  EXPECT_EQ(ChildrenOf("Place"), "Fir ");
  // The template has no position of its own; (0, 0, 7) is that of the place.
  EXPECT_EQ(engine::SceneWorld::Current().FindByName("Fir")->Transform().Position(), engine::Vector3(0, 0, 7));
  // Without containers the old child still goes, and nothing follows it.
  EXPECT_EQ(ChildrenOf("Bare"), "");
  EXPECT_EQ(ChildrenOf("Hedge"), "Pine Pine Pine Pine ");
}

TEST_F(BiomeAssetReplacerTest, OnlyTheLatestOfOverlappingDressingsStays) {
  const auto replacer = engine::SceneWorld::Current().FindByName("Place")->Get<BiomeAssetReplacer>();
  const auto first = replacer->Init(), second = replacer->Init();
  // Both calls ask for the Fir, so two loads wait at the gate. The first finds the counter raised
  // by the second call.
  for (int load = 0; load < 2; ++load) EXPECT_TRUE(test.gate->Release("Fir"));
  test.Await(first);
  test.Await(second);
  test.Frames(2);
  EXPECT_EQ(ChildrenOf("Place"), "Fir ");

  const auto late = replacer->ReplaceBiomeAssetAsync(EBiome::DESERT);
  // Nothing raises the counter after this load has begun, so it is the check for a dying object
  // that keeps the Cactus out.
  engine::Destroy(tile);
  test.Frames();
  EXPECT_TRUE(test.gate->Release("Cactus"));
  test.Await(late);
  EXPECT_FALSE(engine::SceneWorld::Current().FindByName("Cactus"));
}

}  // namespace
}  // namespace vantor
