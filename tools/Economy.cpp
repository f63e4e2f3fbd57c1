/*
 * main gives Live to PlayMany for the player numbers and gets one flat list of Runs back, which
 * PrintTable sorts into lives by Habits and measures. Live goes day by day: each day starts a new
 * AutomaticPlayer on the same device folder, and after each run the station is visited and the Run
 * is stored through Home. A later call with the same folder therefore reads the stored Runs first
 * and goes on after them. The measures turn a Life into a number, and Average leaves out those
 * below 0.
 */
#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <fstream>
#include <map>
#include <numeric>

#include "autoplayer/AutomaticPlayer.h"
#include "autoplayer/ManyPlayers.h"
#include "autoplayer/StationVisitor.h"
#include "core/services/GetService.h"
#include "loadout/equipment/EquipmentService.h"
#include "loadout/road/TrainRoadService.h"
#include "progress/chapters/StagesService.h"

// Players live with the game from the first start to the last station, some without ads, some with. Prints what they
// met beside what it should be.
namespace {

using vantor::GetService;

// players is the number for each of the kHabits, so 3 make 6 lives; runs limits a whole life.
struct Options {
  int players = 3, processes = 3, firstSeed = 1, runs = 60, stages = 10;
  std::filesystem::path home;  // where the lives are kept
  bool printsRuns = false;
};

struct Habits {
  const char* name;
  int runs, revivals, doubles, shopAds;  // a day
};
// Chosen by player number modulo the size: even players see no ads. Another entry would give kept
// players other habits.
constexpr Habits kHabits[] = {{"no ads", 3, 0, 0, 0}, {"with ads", 5, 1, 2, 2}};

// Until a stage is won.
constexpr std::pair<int, const char*> kRuns[] = {{5, "6"}, {10, "13"}, {15, "19"}, {20, "26"}, {25, "36"}};
// Written to and read from disk as raw bytes, so it must hold plain values only, and runs kept
// with another layout can't be read. chapter and stage count from 0.
struct Run {
  int player, day, number;  // from 1 on
  int chapter, stage;
  bool hasArrived, isLast;
  bool endsJourney;  // with a defeat or a delivered chapter: only then shop, workshop and road are open
  bool isInLastChapter;
  float minutes, healthLeft;
  int purchases, news;  // at the station, before the next one
  float health, attack;
  int road;

  // A life ends after so many runs, or once the last stage is won, which is index 9 of 10.
  bool HasReached(const Options& options) const {
    return number >= options.runs || (hasArrived && stage == options.stages - 1);
  }
};
using Life = std::vector<Run>;

// What stays of a player between two calls: his device, his runs, and what he knows.
struct Home {
  std::filesystem::path folder, device = folder / "device";

  Life Runs() const {
    Life runs;
    std::ifstream file(folder / "runs", std::ios::binary);
    for (Run run; file.read(reinterpret_cast<char*>(&run), sizeof run);) runs.push_back(run);
    return runs;
  }
  void Recall(vantor::StationVisitor& visitor) const {
    std::ifstream file(folder / "known");
    for (std::string what; std::getline(file, what);) visitor.Meet(what);
    // Called to throw the count away: what was known before must not be news of the next run.
    visitor.TakeNews();
  }
  void Keep(const Run& run, const vantor::StationVisitor& visitor) const {
    std::ofstream(folder / "runs", std::ios::binary | std::ios::app)
        .write(reinterpret_cast<const char*>(&run), sizeof run);
    std::ofstream known(folder / "known");
    for (const std::string& what : visitor.Known()) known << what << '\n';
  }
};

// A fixed start instead of the real clock, so that a life doesn't depend on when the tool is run.
std::unique_ptr<engine::Clock> MorningOf(int day) {
  using namespace std::chrono;
  return std::make_unique<engine::SteppedClock>(sys_days(2025y / June / 15) + days(day) + 8h);  // day 1 is a Monday
}

// What the gear and the road make of the train.
void NoteTrain(Run& run) {
  const auto& gear = GetService<vantor::EquipmentService>()->EquippedParametersGroup();
  using Type = vantor::EquipmentParameterType;
  const auto sum = [&](Type type) { return gear.Train.GetValue(type) + gear.TrainRoad.GetValue(type); };
  run.health = sum(Type::Health);
  run.attack = sum(Type::Attack);
  run.road = GetService<vantor::TrainRoadService>()->GetCurrentUpgradeIndex();
}

void Print(const Run& run) {
  fmt::print(stderr,
             "player {:2}, day {:2}, run {:2}: stage {:2} {}, {:3.0f} % left, {:2} purchases, {} news; "
             "train {:.0f} and {:.0f}, road {}\n",
             run.player, run.day, run.number, run.stage + 1, run.hasArrived ? "won " : "lost", 100 * run.healthLeft,
             run.purchases, run.news, run.health, run.attack, run.road);
}

void Live(const Options& options, int player, const auto& report) {
  const Habits& habits = kHabits[player % std::size(kHabits)];
  const Home home{options.home / fmt::format("player{}", player)};
  std::filesystem::create_directories(home.device);
  vantor::StationVisitor visitor;
  home.Recall(visitor);
  Run run{.player = player};
  // Kept runs are reported again, as the table needs whole lives. isLast is worked out anew
  // because the limits may differ from last time: a life stopped at 30 runs goes on with --runs
  // 60, and with --runs 10 the runs after the tenth are left out. run ends as the last one read,
  // so day and number count on from it.
  for (const Run& earlier : home.Runs()) {
    run = earlier;
    run.isLast = run.HasReached(options);
    report(run);
    if (run.isLast) break;
  }
  while (!run.isLast) {
    ++run.day;
    // Besides --seed it depends on player and day alone, so a resumed life gets the same seed for
    // a day as an unbroken one: seed 1, player 2 and day 5 give 3005. Days below 1000 keep the
    // players apart.
    const auto seed = static_cast<uint64_t>((options.firstSeed + player) * 1000 + run.day);
    vantor::AutomaticPlayer game(home.device, seed, MorningOf(run.day));
    int revivals = habits.revivals, doubles = habits.doubles, ads = habits.shopAds;
    for (int i = 0; i < habits.runs && !run.isLast; ++i) {
      ++run.number;
      // Before the run, so that it shows the train that departs, not what is bought afterwards.
      NoteTrain(run);
      const auto stages = GetService<vantor::StagesService>();
      // Asked before playing, as the current stage may be another one afterwards.
      const vantor::StageInfo stage = stages->GetCurrentStage(vantor::EStageVisibility::Actual);
      visitor.Meet("stage " + std::to_string(stage.totalIndex));
      const vantor::RunReport played =
          game.PlayRun({.choosesWell = false, .revivals = revivals, .doublesReward = doubles > 0});
      // Two defeats with one revival left use up one, so it never goes below 0.
      revivals -= std::min(played.defeats, revivals);
      doubles -= played.hasArrived && doubles > 0 ? 1 : 0;
      run.chapter = stage.chapterIndex;
      run.stage = played.stage;
      run.hasArrived = played.hasArrived;
      // Asked after the run: he stands before a first stage if a defeat led him back or a chapter
      // was delivered.
      run.endsJourney = stages->IsFirstStageInChapter();
      run.isInLastChapter = stage.chapterIndex == stages->ChaptersCount() - 1;
      run.minutes = played.seconds / 60;
      run.healthLeft = played.health;
      run.purchases = visitor.Visit(game.app, ads);
      // After the visit, so that what he met at the station counts for this run.
      run.news = visitor.TakeNews();
      run.isLast = run.HasReached(options);
      for (const std::string& error : game.TakeErrors()) fmt::print(stderr, "player {}: {}\n", player, error);
      if (options.printsRuns) Print(run);
      home.Keep(run, visitor);
      report(run);
    }
  }
}

// --- what is measured; below 0 when a life tells nothing about it ---

// Or all of them when he gave up before.
float RunsUntil(const Life& life, int stage) {
  // Won in run 7 gives 7. A life of 60 runs without a win gives 60, so the average is then a lower
  // bound.
  const auto won = std::ranges::find_if(life, [&](const Run& run) { return run.stage == stage && run.hasArrived; });
  return static_cast<float>(won != life.end() ? won->number : life.back().number);
}

// among and counts may be member pointers or functions, which std::invoke treats alike. 3 of 4
// give 75, and nothing to count among gives -1.
float Percentage(const Life& life, const auto& among, const auto& counts) {
  const auto all = std::ranges::count_if(life, among);
  const auto some =
      std::ranges::count_if(life, [&](const Run& run) { return std::invoke(among, run) && std::invoke(counts, run); });
  return all > 0 ? 100 * static_cast<float>(some) / static_cast<float>(all) : -1;
}

// Of fights alone, without the station.
float MinutesUntilPurchase(const Life& life) {
  float minutes = 0;
  for (const Run& run : life) {
    minutes += run.minutes;
    if (run.purchases > 0) return minutes;
  }
  return -1;
}

// The last chapter may be a wall: nothing waits behind it.
float JourneysLostInARow(const Life& life) {
  int streak = 0, worst = 0;
  for (const Run& run : life) {
    if (run.isInLastChapter) break;
    // Only the end of a journey changes the streak; runs won on the way don't break it. Lost,
    // lost, delivered, lost gives 2.
    if (run.endsJourney) worst = std::max(worst, streak = run.hasArrived ? 0 : streak + 1);
  }
  return static_cast<float>(worst);
}

float OfFirstTenRuns(const Life& life, int Run::* what) {
  return static_cast<float>(std::ranges::count_if(life, [&](const Run& r) { return r.number <= 10 && r.*what > 0; }));
}

// wanted is only printed beside the result, not compared. measure is a plain function pointer, so
// a lambda given for it can't capture.
struct Target {
  const char* name;
  const char* wanted;
  float (*measure)(const Life& life);
};
constexpr Target kTargets[] = {
    {"minutes of fights until the first purchase", "< 4", &MinutesUntilPurchase},
    {"of the first ten runs with a purchase", "> 5",
     [](const Life& life) { return OfFirstTenRuns(life, &Run::purchases); }},
    {"of the first ten runs with something new", "> 8",
     [](const Life& life) { return OfFirstTenRuns(life, &Run::news); }},
    {"journeys that end with a purchase, %", "",
     [](const Life& life) {
       return Percentage(life, &Run::endsJourney, [](const Run& run) { return run.purchases > 0; });
     }},
    {"first runs that leave less than half the health, %", "33",
     [](const Life& life) { return life.front().healthLeft < 0.5f ? 100.f : 0.f; }},
};

// With its standard error.
std::string Average(const std::vector<Life>& lives, const auto& measure) {
  std::vector<float> values;
  for (const Life& life : lives) values.push_back(measure(life));
  std::erase_if(values, [](float value) { return value < 0; });
  const auto count = static_cast<float>(values.size());
  if (values.empty()) return "-";
  const float average = std::accumulate(values.begin(), values.end(), 0.f) / count;
  const float squares = std::transform_reduce(values.begin(), values.end(), 0.f, std::plus(),
                                              [&](float value) { return (value - average) * (value - average); });
  // Values 1, 2 and 3 have squares of 2, divided by 2 and by 3, whose root is 0.58: "2.0 ±0.6". A
  // single value would divide by 0, so max makes it ±0.0.
  return fmt::format("{:.1f} ±{:.1f}", average, std::sqrt(squares / std::max(count - 1, 1.f) / count));
}

// How many lives there are for each value, such as "0:3 1:12 2:5".
std::string Count(const std::vector<Life>& lives, const auto& measure) {
  std::map<int, int> counts;
  for (const Life& life : lives) ++counts[static_cast<int>(measure(life))];
  std::string text;
  for (const auto& [value, count] : counts) text += fmt::format("{}{}:{}", text.empty() ? "" : " ", value, count);
  return text;
}

void PrintTable(const std::vector<Run>& runs, int players, int stages) {
  using Lives = std::array<std::vector<Life>, std::size(kHabits)>;
  Lives lives, single;  // the same runs, each on its own: whoever tried a stage often counts as often
  for (int player = 0; player < players; ++player) {
    Life& life = lives[player % lives.size()].emplace_back();
    // Keeps the order of the list, on which the streaks and the first purchase depend.
    std::ranges::copy_if(runs, std::back_inserter(life), [&](const Run& run) { return run.player == player; });
    // A life of one run makes a percentage of 0, 100 or -1: a stage tried three times and won once
    // averages 33.3.
    for (const Run& run : life) single[player % lives.size()].push_back({run});
  }
  const auto printLine = [](std::string_view name, std::string_view wanted, const Lives& from, const auto& measure) {
    fmt::print("{:52} {:>7}", name, wanted);
    for (const auto& those : from) fmt::print(" {:>12}", Average(those, measure));
    fmt::print("\n");
  };
  fmt::print("{:52} {:>7}", "", "wanted");
  for (const Habits& habits : kHabits) fmt::print(" {:>12}", habits.name);
  fmt::print("\n");
  for (const auto& [stage, wanted] : kRuns) {
    if (stage > stages) break;
    printLine(fmt::format("runs until stage {} is won", stage), wanted, lives,
              [stage](const Life& life) { return RunsUntil(life, stage - 1); });
  }
  for (const Target& target : kTargets) printLine(target.name, target.wanted, lives, target.measure);
  for (size_t i = 0; i < lives.size(); ++i) {
    fmt::print("journeys lost in a row, at most 3, {:25} {}\n", kHabits[i].name, Count(lives[i], &JourneysLostInARow));
  }
  // max needs at least one run. The loop starts at 1, so the first chapter has no line.
  const int chapters = runs.empty() ? 0 : std::ranges::max(runs, {}, &Run::chapter).chapter + 1;
  for (int chapter = 1; chapter < chapters; ++chapter) {
    printLine(fmt::format("runs of chapter {} with something new, %", chapter + 1), "", single, [&](const Life& life) {
      return Percentage(
          life, [&](const Run& run) { return run.chapter == chapter; }, [](const Run& run) { return run.news > 0; });
    });
  }
  for (int stage = 0; stage < stages; ++stage) {
    const auto isIt = [&](const Run& run) { return run.stage == stage; };
    // Learned from the runs: a stage ends its chapter if somebody won it and then stood before a
    // first stage. One that nobody won gets the other target.
    const bool endsChapter =
        std::ranges::any_of(runs, [&](const Run& run) { return isIt(run) && run.hasArrived && run.endsJourney; });
    printLine(fmt::format("runs of stage {} that are won, %", stage + 1), endsChapter ? "60-95" : "> 70", single,
              [&](const Life& life) { return Percentage(life, isIt, &Run::hasArrived); });
  }
}

}  // namespace

int main(int argc, char** argv) {
  Options options;
  for (int i = 1; i < argc; ++i) {
    const std::string_view option = argv[i];
    if (option == "--print") {
      options.printsRuns = true;
      continue;
    }
    // Without a folder behind it, --home falls through to the usage text.
    if (option == "--home" && i + 1 < argc) {
      options.home = argv[++i];
      continue;
    }
    const int value = i + 1 < argc ? atoi(argv[++i]) : 0;
    int* const number = option == "--players"     ? &options.players
                        : option == "--processes" ? &options.processes
                        : option == "--seed"      ? &options.firstSeed
                        : option == "--runs"      ? &options.runs
                        : option == "--stages"    ? &options.stages
                                                  : nullptr;
    if (number == nullptr || value < 1) {
      fmt::print(stderr,
                 "economy [--players N] [--processes N] [--seed N] [--runs N] [--stages N] [--home FOLDER] "
                 "[--print]\n");
      return 2;
    }
    *number = value;
  }
  const auto temporary = std::filesystem::temp_directory_path() / fmt::format("economy{}", getpid());
  if (options.home.empty()) options.home = temporary;
  const int players = options.players * static_cast<int>(std::size(kHabits));
  const std::vector<Run> runs = vantor::PlayMany<Run>(
      players, options.processes, [&](int player, const auto& report) { Live(options, player, report); });
  // Only the temporary folder; one given with --home stays for the next call.
  std::filesystem::remove_all(temporary);
  PrintTable(runs, players, options.stages);
  // A finished life reports exactly one Run with isLast, as Live stops there.
  if (std::ranges::count(runs, true, &Run::isLast) == players) return 0;
  fmt::print(stderr, "Some players didn't come to the end.\n");
  return 1;
}
