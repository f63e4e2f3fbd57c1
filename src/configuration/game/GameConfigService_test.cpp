/*
 * Runs the service from start to end against a small asset written to a test folder and a settings
 * document given as text. A test first ships the asset, then starts the service with a document,
 * and reads the merged result. Together the cases show what a document replaces, what it leaves
 * alone, and which troubles make the start fail.
 */
#include "configuration/game/GameConfigService.h"

#include <gtest/gtest.h>

#include <fstream>

#include "configuration/game/GameConfigDTO.h"
#include "configuration/remote/Testing.h"
#include "core/services/Testing.h"
#include "engine/content/Content.h"
#include "engine/system/Testing.h"
#include "engine/types/Describe.h"

namespace vantor {
namespace {

class GameConfigServiceTest : public testing::Test {
 protected:
  // Takes the sections without the braces around them, since the type is written in front. Folder
  // and file name must match the path that GameConfigDTO::Instance asks for.
  void Ship(const std::string& sections) {
    const std::filesystem::path data = folder / "ZelkorServices/Data";
    std::filesystem::create_directories(data);
    // The stream is a temporary and closes at the end of this statement, so the file is complete
    // before the folder is mounted.
    std::ofstream(data / "GameConfigDTO.asset.json") << R"({"type": "Game.Data.GameConfigDTO", )" << sections << "}";
    engine::Content::Current().Mount(folder);
  }
  // Can be called again within a test to try another document. Take the configuration from the
  // latest call, because each start makes a new object.
  const GameConfigDTO& Start(const std::string& document) {
    ServeDocument(test, document);
    const auto service = Serve<GameConfigService>(test);
    test.Await(service->AsyncInit());  // anew, when it was there
    return service->GameConfig();
  }

  engine::TestApp test;
  const engine::TestFolder folder;
};

constexpr const char* kShipped = R"("combat": {
  "wagons": [{"id": "van", "name": "Van"}],
  "weapons": [{"id": "old", "description": "Rusty"}],
  "common": {"energyPerAd": 5, "energyMaxAmount": 10}})";

// Objects are merged and lists are replaced. "common" gets 7 for energyPerAd and keeps its 10,
// while the two new weapons push out "old". The wagons aren't named and stay, and the unknown
// "ads" does no harm. A weapon without a name goes by its id.
TEST_F(GameConfigServiceTest, ADocumentChangesOnlyWhatItNames) {
  Ship(kShipped);
  const GameConfigDTO& config = Start(R"({"ads": {}, "combat": {
      "weapons": [{"id": "new"}, {"id": "newer"}], "common": {"energyPerAd": 7}}})");
  EXPECT_EQ(config.combat.weapons.size(), 2u);
  EXPECT_EQ(config.combat.GetWeaponById("old"), nullptr);
  EXPECT_EQ(config.combat.GetWeaponById("newer")->name, "newer");
  EXPECT_EQ(config.combat.GetWagonById("van")->name, "Van");
  EXPECT_EQ(config.combat.common.energyPerAd, 7);
  EXPECT_EQ(config.combat.common.energyMaxAmount, 10);
}

// The first start sets 7 and the second, with an empty document, gives 5 again. That fails if the
// settings are ever written into the shipped asset itself.
TEST_F(GameConfigServiceTest, WhatADocumentNoLongerChangesIsAsItWasShipped) {
  Ship(kShipped);
  Start(R"({"combat": {"common": {"energyPerAd": 7}}})");
  EXPECT_EQ(Start("{}").combat.common.energyPerAd, 5);
}

TEST_F(GameConfigServiceTest, ShippedChaptersStandInForThoseThatCantBePlayed) {
  Ship(R"("level_design": {"chapters": [{"id": "own"}], "stages": [{"stageId": "1", "chapterId": "own"}]})");
  // No chapters at all, a number where the list should be, and a chapter "b" without a stage: each
  // is enough to bring back the shipped design, chapters and stages together.
  for (const char* chapters : {R"("chapters": [])", R"("chapters": 7, "stages": [])",
                               R"("chapters": [{"id": "a"}, {"id": "b"}], "stages": [{"chapterId": "a"}])"}) {
    const Level_designConfigDTO& design = Start(R"({"level_design": {)" + std::string(chapters) + "}}").level_design;
    ASSERT_EQ(design.chapters.size(), 1u) << chapters;
    EXPECT_EQ(design.chapters[0].id, "own") << chapters;
    EXPECT_EQ(design.stages.size(), 1u) << chapters;
  }
}

// No document is served at all here, unlike the empty one above.
TEST_F(GameConfigServiceTest, WithoutADocumentTheGamesOwnNumbersHold) {
  Ship(kShipped);
  EXPECT_EQ(Serve<GameConfigService>(test)->GameConfig().combat.common.energyPerAd, 5);
}

TEST_F(GameConfigServiceTest, WaitsForTheDocument) {
  ServeDocument(test, "{}");
  EXPECT_EQ(engine::New<GameConfigService>()->GetDependencyClasses(), ServiceTypes<TestRemoteSettings>());
}

// The document breaks off in the middle. The asset is shipped all the same, so that a missing one
// can't be the cause of the failure.
TEST_F(GameConfigServiceTest, ABrokenDocumentIsAFailure) {
  Ship(kShipped);
  ServeDocument(test, R"({"combat": )");
  Serve<GameConfigService>(test);
  EXPECT_EQ(ServicesManager::Instance().GetServiceStatus<GameConfigService>(), ServiceStatus::FAILURE);
}

// Nothing is shipped, so the service gives up before it looks at any settings.
TEST_F(GameConfigServiceTest, AMissingAssetIsAFailure) {
  Serve<GameConfigService>(test);
  EXPECT_EQ(ServicesManager::Instance().GetServiceStatus<GameConfigService>(), ServiceStatus::FAILURE);
  EXPECT_TRUE(test.Logged("Config not found at ZelkorServices/Data/GameConfigDTO"));
}

TEST_F(GameConfigServiceTest, ARepeatedIdIsToldAndTheLaterRowCounts) {
  Ship(kShipped);
  const GameConfigDTO& config = Start(R"({"combat": {"wagons": [
      {"id": "van", "name": "First"}, {"id": "van", "name": "Second"}, {"id": "car"}]}})");
  EXPECT_EQ(config.combat.GetWagonById("van")->name, "Second");
  EXPECT_NE(config.combat.GetWagonById("car"), nullptr);
  // Rows are counted from 0, so the message points at the second "van", the one that repeats the
  // id and whose name is found.
  EXPECT_TRUE(test.Logged("combat.wagons[1].id", engine::LogKind::Error));
}

}  // namespace
}  // namespace vantor
