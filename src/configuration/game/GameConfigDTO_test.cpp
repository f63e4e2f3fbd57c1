/*
 * Checks the configuration rows by themselves, without the service: small JSON texts are read into
 * one section or row, and the look-ups and conversions are called on the result. Where a miss
 * should be told, a TestApp gathers the log, and the test looks for the message there. The cases
 * settle which row wins among several, which texts count as which kind, and what stands in for an
 * unknown one.
 */
#include "configuration/game/GameConfigDTO.h"

#include <gtest/gtest.h>

#include "engine/base/Testing.h"
#include "engine/types/Records.h"

namespace vantor {
namespace {

using engine::FromJson;
using engine::LogKind;

TEST(CombatConfigTest, SearchesTellWhatIsMissing) {
  engine::TestApp test;
  const auto combat = FromJson<CombatConfigDTO>(R"({
    "wagons": [{"id": "both", "name": "wagon"}], "perks": [{"id": "both", "name": "perk"}, {"id": "oil"}],
    "entityLevelUpgrades": [{"entityId": "van", "level": 2, "description": "first"},
                            {"entityId": "van", "level": 2, "description": "second"}],
    "entityExponentialUpgrades": [{"upgradeId": "nib", "parameterId": "DAMAGE"}, {"upgradeId": "clod"},
                                  {"upgradeId": "nib", "parameterId": "RANGE"}]})");
  // The id is in two tables, and the wagon is found before the perk.
  EXPECT_EQ(combat.GetLoadoutById("both")->name, "wagon");
  EXPECT_EQ(combat.GetLoadoutById("oil"), combat.GetPerkById("oil"));
  EXPECT_EQ(combat.GetLoadoutById(""), nullptr);
  // Two rows share entity and level, and here the first one counts.
  EXPECT_EQ(combat.GetUpgradeByEntityLevel("van", 2)->description, "first");
  const auto growth = combat.GetExponentialUpgrades("nib");
  // Stops the test when the count is wrong, because the next lines index into the list. The two
  // rows of "nib" come in the document's order, with "clod" between them left out.
  ASSERT_EQ(growth.size(), 2u);
  EXPECT_EQ(growth[0].parameterId, "DAMAGE");
  EXPECT_EQ(growth[1].parameterId, "RANGE");

  // A missing level 1 is no error, while a missing level 3 is. The check for an empty log has to
  // come before the look-ups that write to it.
  EXPECT_EQ(combat.GetUpgradeByEntityLevel("van", 1), nullptr);
  EXPECT_TRUE(test.log.empty());
  EXPECT_EQ(combat.GetUpgradeByEntityLevel("van", 3), nullptr);
  EXPECT_TRUE(test.Logged("EntityLevelUpgarde with entityId van and level 3 not found", LogKind::Error));
  EXPECT_EQ(combat.GetEntityParameterByEntityId("van"), nullptr);
  EXPECT_TRUE(test.Logged("EntityParameter with entityId van not found", LogKind::Error));
  EXPECT_TRUE(combat.GetExponentialUpgrades("van").empty());
  EXPECT_TRUE(test.Logged("EntityExponentialUpgrade with upgradeId van not found", LogKind::Error));
}

TEST(CombatConfigTest, TextsStandForKinds) {
  // The first pair is spelled out because the braces after it take their type from it. Letter case
  // matters here: "High" gives 4, but "high" falls back to 2, as does an empty text.
  for (const auto& [text, quality] : {std::pair("None", 0), {"High", 4}, {"high", 2}, {"", 2}}) {
    EXPECT_EQ(CommonConfigDTO{.agentsObstacleAvoidanceQuality = text}.ObstacleAvoidanceQuality(), quality) << text;
  }
  using enum GameplayInitialCondition;
  // Here letter case doesn't matter, and a number in the text works too: "4" is InitialEnergy,
  // while "9" belongs to no kind and gives Unknown.
  for (const auto& [text, kind] : {std::pair("maxrespawns", MaxRespawns), {"4", InitialEnergy}, {"9", Unknown}}) {
    const auto row = FromJson<GameplayInitialConditionsConfigDTO>(std::string(R"({"enumValue": ")") + text + "\"}");
    EXPECT_EQ(row.GameplayInitialCondition(), kind) << text;
  }
}

TEST(LevelDesignConfigTest, AnUnknownBiomeIsTheDesert) {
  engine::TestApp test;
  // Lower case is understood and nothing is logged, so the errors below come from the unknown
  // names alone.
  EXPECT_EQ(FromJson<StageConfigDTO>(R"({"biome": "volcano"})").Biome(), EBiome::VOLCANO);
  EXPECT_TRUE(test.log.empty());
  for (const std::string biome : {"MOON", ""}) {
    // Each pass must find its own message and not the one that an earlier pass left.
    test.log.clear();
    EXPECT_EQ(FromJson<StageConfigDTO>(R"({"biome": ")" + biome + "\"}").Biome(), EBiome::DESERT);
    EXPECT_TRUE(test.Logged("Failed to parse biome: " + biome, LogKind::Error));
  }
}

TEST(EquipmentConfigTest, RowsAreFoundByTheirOwnKeys) {
  const auto equipment = FromJson<EquipmentConfigDTO>(R"({
    "rarities": [{"id": "rare", "order": 2}, {"id": "common", "order": 1}],
    "sellPrices": [{"categoryId": "a", "rarityId": "b", "priceUpgradeMaterial": 3}],
    "upgradePrices": [{"categoryId": "a", "prices": [{"trainParts": 15}]}],
    "items": [{"id": "hat", "rarities": [{"rarityId": "rare", "name": "R"}, {"rarityId": "common", "name": "C"}]}]})");
  EXPECT_EQ(equipment.GetSellPriceByCategoryAndRarity("a", "b")->priceUpgradeMaterial, 3);
  // The same two ids the wrong way round find nothing, so each is compared with its own field.
  EXPECT_EQ(equipment.GetSellPriceByCategoryAndRarity("b", "a"), nullptr);
  EXPECT_EQ(equipment.GetUpgradePriceByCategoryId("a")->prices[0].trainParts, 15);
  const EquipmentItemConfigDTO& hat = equipment.items[0];
  // The document lists rare first, with order 2; reading has moved common, with order 1, ahead of
  // it.
  EXPECT_EQ(hat.rarities[0].rarityId, "common");
  EXPECT_EQ(hat.GetRarityById("rare")->name, "R");
  EXPECT_FALSE(hat.HasRarity("epic"));
}

// Two calls with the same arguments must still give different ids, or the rewards couldn't be told
// apart. With the last two arguments empty, the group reads "unknown" and the weight is 1.
TEST(EconomyConfigTest, DebugRewardsHaveIdsOfTheirOwn) {
  const auto first = RewardsConfigDTO::CreateDebug("gems", "5", "", ""),
             second = first.CreateDebug("gems", "5", "", "");
  EXPECT_NE(first.id, second.id);
  EXPECT_EQ(first.id.size(), 36u);
  EXPECT_EQ(first.group, "unknown");
  EXPECT_EQ(first.parameter2, "5");
  EXPECT_EQ(first.weight, 1);
}

}  // namespace
}  // namespace vantor
