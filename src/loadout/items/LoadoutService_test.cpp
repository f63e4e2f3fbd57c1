/*
 * Checks that a restart drops companions taken from the earlier configuration: an impact raised on
 * the bus leaves one spawnable in the service, and after a reset and both initialisations there
 * must be none.
 */
#include "loadout/items/LoadoutService.h"

#include <gtest/gtest.h>

#include "core/services/GetService.h"
#include "engine/system/Testing.h"
#include "player/saves/GameProgressionService.h"
#include "progress/missions/Testing.h"

namespace vantor {
namespace {

// The services begin anew, and the maker has changed the settings meanwhile.
TEST(LoadoutServiceTest, ARestartForgetsTheCompanionsOfTheLastSettings) {
  const engine::TestFolder folder;
  ProgressGame game(folder, R"({"combat": {"spawnables": [{"id": "a dog whose name needs memory of its own"}]}})");
  Serve<GameProgressionService>(game.test);
  const auto loadout = Serve<LoadoutService>(game.test);
  ImpactRecalculationRequested impact;
  // The entry points into the configuration's own vector instead of copying the record, so it must
  // not outlive that vector.
  impact.spawnables.push_back({&game.config->combat.spawnables.at(0), {}});
  game.bus->Raise(impact);
  ASSERT_EQ(loadout->GetSpawnables().size(), 1u);

  const auto config = GetService<GameConfigService>();
  loadout->ResetService();
  game.test.Await(config->AsyncInit());
  game.test.Await(loadout->AsyncInit());
  EXPECT_TRUE(loadout->GetSpawnables().empty());
}

}  // namespace
}  // namespace vantor
