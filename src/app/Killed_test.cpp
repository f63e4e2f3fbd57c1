/*
 * Kills the running game at random moments and checks that nothing it had reported as saved is
 * lost. The test starts one process for each of four data folders; in it Play boots the game,
 * compares three stores with the count known from before, and then saves ever higher counts,
 * reporting each one after it is written. The count that Kill returns becomes what the next
 * process on that folder must find. Thus the folders have to survive from round to round and are
 * removed only at the end.
 */
#include <gtest/gtest.h>

#include <deque>
#include <iostream>

#include "app/Start.h"
#include "app/Types.h"
#include "engine/base/Random.h"
#include "engine/base/Testing.h"
#include "engine/content/Content.h"
#include "engine/content/ContentScenes.h"
#include "engine/launcher/Launcher.h"
#include "engine/system/Application.h"
#include "framework/storage/KilledProcess.h"
#include "inventory/resources/PlayerInventoryService.h"
#include "loadout/items/LoadoutProgression.h"
#include "player/saves/GameProgressionService.h"
#include "player/store/DataCache.h"

namespace vantor {
namespace {

template <class T>
T& Get() {
  return *ServicesManager::Instance().GetService<T>();
}

// Starts the whole game, which must know all that it had stored, and then counts up in each of its stores.
void Play(const std::filesystem::path& folder, const KilledProcess::Report& report, int stored) {
  engine::TestApp test;
  engine::RegisterEngineTypes();
  RegisterTypes();
  engine::Application::Current().SetDataFolder(folder);
  engine::Content::Current().Mount(engine::Content::ProjectFolder());
  engine::SceneWorld::Current().SetSource(engine::New<engine::ContentScenes>());
  Start();
  for (int frames = 0; !ServicesManager::Instance().IsInitialized(); ++frames) {
    // Returning without a report is how this process fails: outside the rounds that report at the
    // start, the test then misses the higher count it asks for.
    if (frames == 2000) return;
    test.Frames();
  }
  auto& inventory = Get<PlayerInventoryService>();
  auto& store = Get<DataCache>();
  const auto loadout = Get<GameProgressionService>().GetProgression<LoadoutProgression>();
  for (const int count :
       {inventory.GetQuantity("coal"), store.GetInt("count"), loadout->GetItem("wagon").persistentLevel}) {
    // One more is allowed, since the kill can fall between the writing and the report. With 7
    // reported and 8 just written, a store may hold either, and the three needn't agree.
    if (count != stored && count != stored + 1) {
      std::cerr << count << " instead of " << stored << "\n";
      return;
    }
  }
  // Has no end of its own; only the kill stops it.
  for (int count = stored + 1;; ++count) {
    inventory.SetQuantity("coal", count);
    store.SetInt("count", count, true);
    LoadoutItem wagon = loadout->GetItem("wagon");
    wagon.id = "wagon";
    wagon.persistentLevel = count;
    loadout->SetItem(wagon);
    test.Frames(count % 3 * 40);  // some are written in the background before
    // Losing the focus makes the game save, so the report has to come after it. The other way
    // round it would promise a count that may not be on the disk yet.
    test.app.SetFocus(false);
    report(count);
    test.app.SetFocus(true);
  }
}

// More of them with KILLS=500 in the environment.
TEST(KilledTest, TheGameGoesOnWhereItWas) {
  const char* asked = getenv("KILLS");
  const int kills = asked != nullptr ? atoi(asked) : 8;
  engine::Random random(kills);
  const std::filesystem::path folder = std::filesystem::temp_directory_path() / ("killed" + std::to_string(getpid()));
  std::map<std::filesystem::path, int> counts;  // of several devices, so that their starts take less time
  for (const char* name : {"a", "b", "c", "d"}) counts[folder / name] = 0;
  for (int done = 0; done < kills; done += static_cast<int>(counts.size())) {
    // Every second round: with four devices done is 0, 4, 8, 12, and 4 and 12 match.
    const bool maybeAtStart = done % 8 == 4;
    std::deque<KilledProcess> games;
    for (const auto& [device, count] : counts) {
      games.emplace_back([&](const KilledProcess::Report& report) {
        // Reports the old count before the game boots, so that the kill can also hit the start. No
        // progress is demanded in such a round.
        if (maybeAtStart) report(count);
        Play(device, report, count);
      });
    }
    // Goes through the map in the same order as the loop that started the games, so the front of
    // the queue belongs to this device.
    for (auto& [device, count] : counts) {
      const int saved = static_cast<int>(games.front().Kill(random.Range(0, 500'000)));
      games.pop_front();
      ASSERT_GE(saved, maybeAtStart ? count : count + 1) << device << " after " << done;
      count = saved;
    }
  }
  std::filesystem::remove_all(folder);
}

}  // namespace
}  // namespace vantor
