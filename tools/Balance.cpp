/*
 * main reads the options and gives Play to PlayMany, which runs it for each player and collects
 * the Results it reports, one a stage. Play steps one AutomaticPlayer through the stages frame by
 * frame; before a stage it may put on gear, after it the road may be bought, so that progress
 * carries over to the next. PrintTable then takes the Results of each stage together. The exit
 * code is 0 only if no Result is missing and none has errors.
 */
#include <fmt/format.h>

#include <algorithm>
#include <numeric>

#include "autoplayer/AutomaticPlayer.h"
#include "autoplayer/ManyPlayers.h"
#include "configuration/types/EntityParameters.h"
#include "core/services/GetService.h"
#include "engine/base/WorkedTime.h"
#include "loadout/equipment/EquipmentService.h"
#include "loadout/items/LoadoutService.h"
#include "loadout/road/TrainRoadService.h"
#include "progress/chapters/StagesService.h"

// Plays all stages many times on several processes, and prints what became of the train.
namespace {

struct Options {
  int players = 12, processes = 3, firstSeed = 1, stages = 10, gear = 0;
  bool choosesWell = true;
};

struct Result {
  vantor::RunReport report;
  float frameTime = 0, worstFrameTime = 0;  // milliseconds
  int errors = 0;
};

// What the gear would do, whose levels add 10 % each.
void WearGear(int level) {
  // Level 3 gives 1.3: 1300 health and 130 attack.
  const float factor = 1 + 0.1f * static_cast<float>(level);
  using P = vantor::EntityParameters;
  vantor::ImpactRecalculationRequested gear;
  gear.playerParameters = {{P::MAX_HEALTH, 1000 * factor}, {P::ATTACK, 100 * factor}};
  vantor::GetService<vantor::EventDispatcherService>()->Raise(gear);
}

// What is earned buys the train road, as far as it goes. Players are there before a chapter's first stage, where a
// defeat leads them back to.
void BuyRoad(const vantor::RunReport& run) {
  using vantor::GetService;
  if (run.defeats == 0 && !GetService<vantor::StagesService>()->IsFirstStageInChapter()) return;
  const auto road = GetService<vantor::TrainRoadService>();
  while (road->CanAffordCurrentUpgrade()) road->BuyCurrentUpgrade();
  // Once after all purchases, not after each.
  GetService<vantor::EquipmentService>()->RequestImpactRecalculation();
}

// Somebody who goes on to the next stage whatever happens, so that each stage is seen with what was chosen before.
void Play(const Options& options, int seed, const auto& report) {
  // Named after the process, so that players in parallel processes don't share a folder. The block
  // below ends the player before the folder is removed, and a later player in the same process
  // starts with an empty one.
  const auto folder = std::filesystem::temp_directory_path() / ("balance" + std::to_string(getpid()));
  {
    vantor::AutomaticPlayer player(folder, static_cast<uint64_t>(seed));
    for (int stage = 0; stage < options.stages; ++stage) {
      // Before each departure, so that it comes after the recalculation BuyRoad asked for.
      if (options.gear > 0) WearGear(options.gear);
      player.Depart({.choosesWell = options.choosesWell, .playsToTheEnd = true});
      Result result;
      int frames = 0;
      // The last step, which returns false, is counted too, so frames is at least 1 when it
      // divides below.
      for (bool goesOn = true; goesOn; ++frames) {
        const double begin = engine::WorkedMilliseconds();
        goesOn = player.Step();
        // Subtracted as double, since a float could lose the short time in a large count.
        const auto took = static_cast<float>(engine::WorkedMilliseconds() - begin);
        result.frameTime += took;
        result.worstFrameTime = std::max(result.worstFrameTime, took);
      }
      result.frameTime /= static_cast<float>(frames);
      result.report = player.Report();
      player.GoHome();
      // Taken after GoHome, so that errors on the way home count for this stage too.
      for (const std::string& error : player.TakeErrors()) {
        ++result.errors;
        fmt::print(stderr, "seed {}, stage {}: {}\n", seed, stage + 1, error.substr(0, 300));
      }
      report(result);
      BuyRoad(result.report);
    }
  }
  std::filesystem::remove_all(folder);
}

void PrintTable(const std::vector<Result>& results, int stages) {
  fmt::print(
      "stage runs  won %  below half %  length s  damage  level-ups  kills  abilities  first kill  level-up  quiet s "
      "(at)  "
      "ms/frame (worst)\n");
  for (int stage = 0; stage < stages; ++stage) {
    std::vector<Result> runs;
    std::ranges::copy_if(results, std::back_inserter(runs), [&](const Result& r) { return r.report.stage == stage; });
    // With no runs the averages would divide by zero and max_element would have nothing to point
    // to.
    if (runs.empty()) continue;
    // Truth values count as 0 or 1: 9 wins in 12 runs give 0.75, printed as 75.
    const auto average = [&](auto value) {
      return std::accumulate(runs.begin(), runs.end(), 0.f,
                             [&](float sum, const Result& r) { return sum + static_cast<float>(value(r)); }) /
             static_cast<float>(runs.size());
    };
    // The largest value, such as the latest first kill among the runs of the stage.
    const auto worst = [&](auto value) { return value(*std::ranges::max_element(runs, {}, value)); };
    // The whole report, so that the quiet time and its moment come from the same run.
    const auto& quietest =
        std::ranges::max_element(runs, {}, [](const Result& r) { return r.report.longestQuiet; })->report;
    fmt::print(
        "{:5} {:4} {:6.0f} {:13.0f} {:9.0f} {:7.2f} {:10.1f} {:6.0f} {:10.1f} {:11.1f} {:9.1f} {:8.1f} ({:.0f}) "
        "{:9.2f} "
        "({:.0f})\n",
        stage + 1, runs.size(), 100 * average([](const Result& r) { return r.report.hasWon; }),
        100 * average([](const Result& r) { return r.report.health < 0.5f; }),
        average([](const Result& r) { return r.report.seconds; }),
        average([](const Result& r) { return r.report.damage; }),
        average([](const Result& r) { return r.report.levelUps; }),
        average([](const Result& r) { return r.report.kills; }),
        average([](const Result& r) { return r.report.abilities; }),
        worst([](const Result& r) { return r.report.firstKill; }),
        worst([](const Result& r) { return r.report.firstLevelUp; }), quietest.longestQuiet, quietest.quietAt,
        average([](const Result& r) { return r.frameTime; }), worst([](const Result& r) { return r.worstFrameTime; }));
  }
}

}  // namespace

int main(int argc, char** argv) {
  Options options;
  for (int i = 1; i < argc; ++i) {
    const std::string_view option = argv[i];
    // Only looked at here, since --random takes no number; ++i below steps over it once an option
    // has used it.
    const int value = i + 1 < argc ? atoi(argv[i + 1]) : 0;
    if (option == "--random") {
      options.choosesWell = false;
      continue;
    }
    int* const number = option == "--players"     ? &options.players
                        : option == "--processes" ? &options.processes
                        : option == "--seed"      ? &options.firstSeed
                        : option == "--stages"    ? &options.stages
                        : option == "--gear"      ? &options.gear
                                                  : nullptr;
    // 0 is allowed, as --gear 0 means no gear.
    if (number == nullptr || value < 0) {
      fmt::print(stderr, "balance [--players N] [--processes N] [--seed N] [--stages N] [--gear LEVEL] [--random]\n");
      return 2;
    }
    *number = value;
    ++i;
  }
  const std::vector<Result> results = vantor::PlayMany<Result>(
      options.players, options.processes,
      [&](int player, const auto& report) { Play(options, options.firstSeed + player, report); });
  PrintTable(results, options.stages);
  // Each player owes one Result a stage, so 12 players and 10 stages make 120. The wide type keeps
  // the product from overflowing an int.
  const bool isWhole = std::ssize(results) == ptrdiff_t{options.players} * options.stages;
  if (!isWhole) fmt::print(stderr, "Some players didn't come to the end.\n");
  return isWhole && std::ranges::all_of(results, [](const Result& r) { return r.errors == 0; }) ? 0 : 1;
}
