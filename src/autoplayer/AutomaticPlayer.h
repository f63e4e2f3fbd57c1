#pragma once

#include <filesystem>
#include <functional>
#include <map>
#include <string>

#include "engine/base/Random.h"
#include "engine/base/Testing.h"
#include "framework/events/EventSubscriptions.h"
#include "progress/rewards/Reward.h"

namespace vantor {

class EntityController;
class EntityEnergy;
struct EndGamePageConfig;
struct LevelTileLoaded;
struct TargetingEvent;

// How a run went.
struct RunReport {
  int stage = 0;            // among all of them
  bool hasArrived = false;  // the stage is won
  bool hasWon = false;      // at the first try, without a revival
  int defeats = 0, kills = 0, levelUps = 0, abilities = 0;
  float seconds = 0;                        // without pauses
  float damage = 0;                         // all that the train lost, as a part of its whole health
  float health = 1;                         // that it had at the end, the same way
  float firstKill = -1, firstLevelUp = -1;  // after so many seconds
  float longestQuiet = 0;                   // without a hit, a kill or a pickup, but for the quiet tiles
  float quietAt = 0;                        // when that ended
};

struct PlayerHabits {
  bool choosesWell = true;  // or anything
  bool usesAbilities = true;
  int revivals = 0;            // that he takes in a run
  bool doublesReward = false;  // of a victory, as an ad does
  bool playsToTheEnd = false;  // a lost train goes on all the same, and the stage counts as won afterwards
  float quitsAfter = 0;        // seconds; 0 is never
};

// The whole game, headless and without its screens, over the data of a device. A player of fixed habits plays it: he
// answers what the screens would ask, and uses the abilities as their buttons do. The same seed on the same data makes
// the same game.
//
//   AutomaticPlayer player(folder, 7);
//   const RunReport report = player.PlayRun({.revivals = 1});
class AutomaticPlayer {
 public:
  // What is prepared happens when the content is there, and before the start.
  AutomaticPlayer(const std::filesystem::path& device, uint64_t seed,
                  std::unique_ptr<engine::Clock> clock = std::make_unique<engine::SteppedClock>(),
                  const std::function<void()>& prepare = {});
  ~AutomaticPlayer();

  // Plays the stage where the player is, from the departure to the page that ends the run.
  RunReport PlayRun(const PlayerHabits& habits = {});
  // The same in steps, for those who look at it in between.
  void Depart(const PlayerHabits& habits = {});
  bool Step();  // one frame; answers whether the run goes on
  const RunReport& Report() const noexcept { return _report; }
  // What the run has brought, as its last page tells.
  const Reward& Earned() const noexcept { return _earned; }
  void GoHome();
  // After a pause: on another day the game begins anew by itself.
  void WaitForStation();
  // The game begins anew without the program's end, as when another player signs in; and once more after so many
  // frames, wherever it is then.
  void Restart(int framesToNext = 0);
  // Errors and exceptions that were logged since the last call.
  std::vector<std::string> TakeErrors();

  engine::TestApp app;

 private:
  void Begin();
  void Until(const std::function<bool()>& condition);
  void OnRunEnded(const EndGamePageConfig& page);
  void ChooseUpgrades(const std::vector<std::string>& boxIds);

  const std::string& Choose(const std::vector<std::string>& offer);
  void UseAbilities(EntityController& train);
  bool WantsAbility(const std::string& id, EntityController& train);
  void WatchTrain(EntityController& train);
  void OnTargetingEvent(const TargetingEvent& event);
  void OnTileLoaded(const LevelTileLoaded& event);
  void NoteEvent();

  PlayerHabits _habits;
  RunReport _report;
  Reward _earned;
  engine::Random _random;
  DefaultEventSubscriptions _subscriptions;
  std::map<float, bool> _quietTiles;  // by their beginning
  float _lastEvent = 0;
  float _nextLook = 0;
  bool _isOver = true, _isAtEndPage = false, _hasQuit = false;
};

}  // namespace vantor
