/*
 * Plays random runs in a process that is killed at random moments, and checks that what was saved
 * still fits together. The test starts one process after another on the same device folder and
 * hands each the number of parts that the last one reported. Within a process, PlayOnAndOn loops
 * without end: it checks the parts, reports them, plays a run with pauses and losses of focus, and
 * compares the stage before and after. A broken rule throws.
 */
#include <gtest/gtest.h>

#include <iostream>

#include "autoplayer/AutomaticPlayer.h"
#include "configuration/game/GameConfigDTO.h"
#include "configuration/game/GameConfigService.h"
#include "core/services/GetService.h"
#include "engine/system/Testing.h"
#include "entities/simulation/SimulationService.h"
#include "framework/storage/KilledProcess.h"
#include "loadout/items/LoadoutProgression.h"
#include "player/saves/GameProgressionService.h"
#include "progress/chapters/StagesService.h"
#include "progress/rewards/CurrencyService.h"

namespace vantor {
namespace {

// The throw is what leaves the endless loop of PlayOnAndOn, which has no return of its own.
void Require(bool condition, const std::string& what) {
  if (!condition) throw engine::InvalidOperationError(what);
}

// When a run begins: whoever is on his way through a chapter has what he chose there, and nobody else has any of it.
void RequireSoundSaves() {
  int chosen = 0;
  const auto loadout = GetService<GameProgressionService>()->GetProgression<LoadoutProgression>();
  for (const auto& [id, item] : loadout->Items()) {
    Require(item.roguelikeIngameLevel == 0, id + " has levels of a run");
    chosen += item.roguelikeChapterLevel;
  }
  const int stage = GetService<StagesService>()->GetCurrentStageLocalIndex(EStageVisibility::Actual);
  // Both must be zero or both above it: stage 2 with 3 chosen levels passes, stage 0 with 3 fails,
  // and so does stage 2 with none.
  Require((stage > 0) == (chosen > 0), std::to_string(chosen) + " levels in stage " + std::to_string(stage));
}

// Runs of all kinds, one after another, with interruptions. Reports the parts after each.
void PlayOnAndOn(const std::filesystem::path& device, uint64_t seed, int parts, const KilledProcess::Report& report) {
  AutomaticPlayer player(device, seed);
  engine::Random random(seed);
  const auto stages = GetService<StagesService>();
  const int last = static_cast<int>(GetService<GameConfigService>()->GameConfig().level_design.stages.size()) - 1;
  while (true) {
    const int owned = GetService<CurrencyService>()->Get(CurrencyKeys::trainParts);
    // More than was reported is fine, since a kill may fall between earning parts and the next
    // report; fewer means that reported parts were lost.
    Require(owned >= parts, std::to_string(owned) + " parts instead of " + std::to_string(parts));
    player.app.app.SetFocus(false);
    report(parts = owned);
    player.app.app.SetFocus(true);

    const StageInfo before = stages->GetCurrentStage(EStageVisibility::Actual);
    player.Depart({.choosesWell = random.Range(0, 3) > 0,
                   .revivals = random.Range(0, 3),
                   .quitsAfter = random.Range(0, 2) == 0 ? 0 : random.Range(0.1f, 150.f)});
    RequireSoundSaves();
    while (player.Step()) {
      const int chance = random.Range(0, 600);
      if (chance == 0) {
        // The token lives until the end of this block, so the simulation is paused for just these
        // frames.
        const TokenHold pause(GetService<SimulationService>()->Pause());
        player.app.Frames(random.Range(1, 60));
      } else if (chance == 1) {
        player.app.app.SetFocus(false);
        player.app.Frames(random.Range(1, 10));
        player.app.app.SetFocus(true);
      }
    }
    player.GoHome();
    std::cerr << '.';
    const StageInfo after = stages->GetCurrentStage(EStageVisibility::Actual);
    // An arrival leads one stage on, but not past the last: with ten stages, 4 becomes 5 and 9
    // stays 9. A run without arrival must end at the first stage of the same chapter.
    const bool hasAdvanced = after.totalIndex == std::min(before.totalIndex + 1, last);
    const bool isAtBegin = after.isFirst() && after.chapterIndex == before.chapterIndex;
    Require(player.Report().hasArrived ? hasAdvanced : isAtBegin,
            "stage " + std::to_string(after.totalIndex) + " after " + std::to_string(before.totalIndex));
    for (const std::string& error : player.TakeErrors()) Require(false, error);
  }
}

// Players whose phones go off at any moment. More of them with KILLS=100 in the environment; it shows a dot for each
// run.
TEST(RandomRunsTest, SavesInventoryAndStageStayRight) {
  const int kills = engine::Asked("KILLS", 2);
  const engine::TestFolder device;
  engine::Random random(static_cast<uint64_t>(kills));
  int parts = 0;
  for (int kill = 0; kill < kills; ++kill) {
    // Seeds differ from kill to kill: with KILLS=2 they are 2000 and 2001.
    KilledProcess game([&](const KilledProcess::Report& report) {
      PlayOnAndOn(device, static_cast<uint64_t>(kills * 1000 + kill), parts, report);
    });
    parts = static_cast<int>(game.Kill(random.Range(0, 12'000'000)));
    // A negative count ends the test here, before it could become the lower bound for the next
    // process.
    ASSERT_GE(parts, 0) << "after " << kill << " kills";
  }
}

}  // namespace
}  // namespace vantor
