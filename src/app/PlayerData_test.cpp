/*
 * Checks that what a player has got outlives kills, a defeat and a full disk. Each test starts the
 * whole game over a data folder, writes to it, ends the game in some way and starts another one
 * over the same folder to compare. The killed games run in processes of their own and report how
 * far they have come; what was reported has to be found again.
 */
#include <gtest/gtest.h>

#include <array>
#include <deque>
#include <iostream>

#include "analytics/consent/GdprRemoteConfig.h"
#include "app/Start.h"
#include "configuration/game/GameConfigDTO.h"
#include "core/services/GetService.h"
#include "engine/base/Random.h"
#include "engine/base/Testing.h"
#include "engine/content/Content.h"
#include "engine/content/ContentScenes.h"
#include "engine/system/Application.h"
#include "engine/system/Testing.h"
#include "framework/storage/KilledProcess.h"
#include "inventory/resources/PlayerInventoryService.h"
#include "loadout/items/LoadoutProgression.h"
#include "player/saves/GameProgressionService.h"
#include "player/store/DataCache.h"
#include "progress/rewards/CurrencyService.h"
#include "progress/rewards/RewardHelper.h"
#include "world/gameplay/PlayerStateService.h"

namespace vantor {
namespace {

// The whole game, started over the data of a device. It counts up in each of its stores.
struct Game {
  explicit Game(const std::filesystem::path& device) {
    RemoteSettingsHandler::SetConfig({.consentTestFlow = 1});
    // The folder has to be set before Start(), or the stores would open somewhere else.
    engine::Application::Current().SetDataFolder(device);
    engine::Content::Current().Mount(engine::Content::ProjectFolder());
    engine::SceneWorld::Current().SetSource(engine::New<engine::ContentScenes>());
    // A lesson holds saves back until it is over.
    engine::Content::Current().Load<GameConfigDTO>("ZelkorServices/Data/GameConfigDTO")->economy.tutorialRequirements =
        {};
    Start();
    // Gives up after 2000 frames, so a start that never finishes can't hang the process.
    for (int frames = 0; !ServicesManager::Instance().IsInitialized() && frames < 2000; ++frames) test.Frames();
    inventory = GetService<PlayerInventoryService>();
    store = GetService<DataCache>();
    loadout = GetService<GameProgressionService>()->GetProgression<LoadoutProgression>();
  }
  // The same number goes into all three stores, so a store that has lost a write stands out when
  // they are read together.
  void SetCounts(int count) {
    inventory->SetQuantity("coal", count);
    store->SetInt("count", count, true);
    loadout->SetItem({.id = "wagon", .persistentLevel = count});
  }
  std::array<int, 3> Counts() {
    return {inventory->GetQuantity("coal"), store->GetInt("count"), loadout->GetItem("wagon").persistentLevel};
  }

  // Declared first and therefore destroyed last: the references below are let go while the engine
  // is still there.
  engine::TestApp test;
  engine::Ref<PlayerInventoryService> inventory;
  engine::Ref<DataCache> store;
  engine::Ref<LoadoutProgression> loadout;
};

// Goes on until the process is killed, and returns only if a store holds a wrong number.
void Play(const std::filesystem::path& device, const KilledProcess::Report& report, int stored) {
  Game game(device);
  for (const int count : game.Counts()) {
    // The kill may come after a write and before its report. With 4 reported, each store may hold
    // 4 or already 5, and they needn't agree.
    if (count == stored || count == stored + 1) continue;
    std::cerr << count << " instead of " << stored << "\n";
    return;
  }
  for (int count = stored + 1;; ++count) {
    game.SetCounts(count);
    // Waits 0, 40 or 80 frames in turn, so the kill meets saves at different stages.
    game.test.Frames(count % 3 * 40);  // some are written in the background before
    game.test.app.SetFocus(false);
    // Reported only after the focus is lost, when the game has to have saved. From here on this
    // count must not be lost.
    report(count);
    game.test.app.SetFocus(true);
  }
}

// More of them with KILLS=500 in the environment.
TEST(PlayerDataTest, OutlivesAKillAtAnyMoment) {
  const int kills = engine::Asked("KILLS", 6);
  // Seeded with the number of kills, so the same KILLS draws the same moments again.
  engine::Random random(kills);
  const engine::TestFolder folder;
  std::map<std::filesystem::path, int> counts;  // of several devices, so that their starts take less time
  for (const char* name : {"a", "b"}) counts[folder / name] = 0;
  for (int done = 0; done < kills; done += static_cast<int>(counts.size())) {
    // True in every second round: with six kills and two devices done is 0, 2 and 4, and only 2
    // qualifies. The old count is then reported before the game starts, so the kill may hit the
    // start itself.
    const bool maybeAtStart = done % 4 == 2;
    std::deque<KilledProcess> games;
    for (const auto& [device, count] : counts) {
      games.emplace_back([&](const KilledProcess::Report& report) {
        if (maybeAtStart) report(count);
        Play(device, report, count);
      });
    }
    for (auto& [device, count] : counts) {
      // The games were added in the order of the map, so the front one belongs to this device.
      const int saved = static_cast<int>(games.front().Kill(random.Range(0, 500'000)));
      games.pop_front();
      // Outside those rounds at least one new count has to have been saved, or the game wouldn't
      // get on at all.
      ASSERT_GE(saved, maybeAtStart ? count : count + 1) << device << " after " << done;
      count = saved;
    }
  }
}

TEST(PlayerDataTest, KeepsWhatARunHasEarnedWhateverComesNext) {
  const engine::TestFolder folder;
  KilledProcess process([&](const KilledProcess::Report& report) {
    const Game game(folder);
    const auto state = GetService<PlayerStateService>();
    const Reward reward = Reward().Add(RewardHelper::Currency(CurrencyKeys::trainParts, 24));
    state->MarkForDeferredReset();
    state->HandleDefeat(reward);
    state->AddAdReward(reward);
    state->UndoDeferredReset();
    report(1);
    // Keeps the process here until it is killed, so no orderly end of the game can save anything
    // later.
    pause();
  });
  EXPECT_EQ(process.Kill(0), 1);
  {
    const Game game(folder);
    // The reward of 24 for the defeat and the same again for the ad.
    EXPECT_EQ(GetService<CurrencyService>()->Get(CurrencyKeys::trainParts), 48);
  }
}

TEST(PlayerDataTest, OutlivesAFullDisk) {
  const engine::TestFolder folder;
  {
    // Full before the game starts, so its first saves fail as well.
    std::optional<engine::FullDisk> full(std::in_place);
    Game game(folder);
    game.SetCounts(7);
    game.test.app.SetFocus(false);
    full.reset();
    // There is room again, and the counts that couldn't be written have to be saved from memory
    // before the game quits.
    game.test.app.SetFocus(true);
    game.test.Seconds(1);
    game.test.app.Quit();
    EXPECT_TRUE(game.test.Logged("Will retry later."));
  }
  EXPECT_EQ(Game(folder).Counts(), (std::array{7, 7, 7}));
}

}  // namespace
}  // namespace vantor
