/*
 * Plays the game frame by frame without its screens, and writes down how each run went. The
 * constructor prepares content, seeds and the answers to the screens, then starts the game and
 * waits for the station. Depart resets the report, subscribes to events and loads the run. Step
 * advances one frame, watches the train and uses abilities, until OnRunEnded sets _isOver, and
 * GoHome loads the station again. Events and upgrade offers come in through callbacks meanwhile
 * and add to the same _report.
 */
#include "autoplayer/AutomaticPlayer.h"

#include <algorithm>

#include "app/Start.h"
#include "autoplayer/Screens.h"
#include "configuration/game/GameConfigDTO.h"
#include "core/services/GetService.h"
#include "core/values/ListExtension.h"
#include "engine/content/Content.h"
#include "engine/content/ContentScenes.h"
#include "engine/picture/Rendering.h"
#include "engine/scene/SceneObject.h"
#include "engine/system/Application.h"
#include "engine/system/Device.h"
#include "entities/model/EntityService.h"
#include "entities/model/TargetingEvent.h"
#include "entities/simulation/RunEvents.h"
#include "framework/scenes/ScenesCommands.h"
#include "framework/scenes/ScenesService.h"
#include "loadout/upgrades/UpgradeService.h"
#include "progress/chapters/StagesService.h"
#include "run/completion/EndGamePageConfig.h"
#include "run/train/EntityAbility.h"
#include "run/train/EntityEnergy.h"
#include "ui/context/GameContextService.h"
#include "ui/loading/ALoadingScreenView.h"
#include "ui/views/UIService.h"
#include "world/gameplay/GameplayService.h"
#include "world/gameplay/PlayerStateService.h"
#include "world/level/LevelEvents.h"
#include "world/level/TileView.h"

namespace vantor {

namespace {

using P = EntityParameters;

bool IsIn(std::string_view scene) {
  const engine::SceneWorld& world = engine::SceneWorld::Current();
  return world.Active()->Name() == scene && !world.FindFirst<ALoadingScreenView>(true);
}
// Where players choose what to do next.
bool IsAtStation() {
  const auto ui = TryGetService<UIService>();  // gone while the game begins anew
  return ui && IsIn("MetaScene") && ui->GetCurrentPage();
}
bool IsInRun() {
  const auto context = TryGetService<GameContextService>();
  return context && IsIn("GameplayScene") && context->GetContext() == EGameContext::GAMEPLAY;
}

// Distance is measured on the ground, without height, and compared in squares: within 8, an enemy
// 6 aside and 5 ahead counts, as 61 is less than 64.
size_t EnemiesWithin(float distance, const EntityController& train) {
  size_t count = 0;
  for (const EntityController& enemy : GetService<EntityService>()->GetControllers(EEntityGroup::ENEMY)) {
    const engine::Vector3 way = enemy.TargetPosition() - train.TargetPosition();
    count += way.x * way.x + way.z * way.z < distance * distance ? 1u : 0u;
  }
  return count;
}

}  // namespace

AutomaticPlayer::AutomaticPlayer(const std::filesystem::path& device, uint64_t seed,
                                 std::unique_ptr<engine::Clock> clock, const std::function<void()>& prepare)
    : app(1.0 / 30, std::move(clock)), _random(seed) {
  // The same seed goes to the game's random numbers, the device's ids and the player's own
  // choices, since one of them left to chance could make two games differ.
  app.app.Random().SetSeed(seed);
  engine::Application::Current().SetDataFolder(device);
  engine::Device::Current().idSeed = seed;
  engine::Rendering::Current().SetDrawsForFeatures(false);
  engine::Content::Current().Mount(engine::Content::ProjectFolder());
  engine::SceneWorld::Current().SetSource(engine::New<engine::ContentScenes>());
  // Who plays without screens needs nobody to explain them.
  engine::Content::Current().Load<GameConfigDTO>("ZelkorServices/Data/GameConfigDTO")->economy.tutorialRequirements =
      {};
  AnswerScreens({.onLevelUp = [this](const auto& boxIds) { ChooseUpgrades(boxIds); },
                 .onRunEnded = [this](const EndGamePageConfig& page) { OnRunEnded(page); }});
  // The content is mounted and nothing has started yet, so a caller can still change loaded
  // configs here.
  if (prepare) prepare();
  Start();
  Begin();
}

void AutomaticPlayer::Begin() {
  Until([] { return IsAtStation() || IsInRun(); });
  if (!IsAtStation()) GoHome();  // a newcomer is led into his first run, which begins anew when he departs
}

// The handlers write to members of this object, and _quietTiles, declared after the subscriptions,
// would be destroyed before them.
AutomaticPlayer::~AutomaticPlayer() { _subscriptions.Clear(); }

void AutomaticPlayer::Restart(int framesToNext) {
  // The run that is cut off counts as over, so its late hits and kills no longer reach the report.
  _isOver = true;
  if (framesToNext > 0) {
    ScenesCommands::RestartGame();
    app.Frames(framesToNext);
  }
  ScenesCommands::RestartGame();
  // Begin is content with a station that is already there, so the restart gets a few frames to get
  // under way first.
  app.Frames(3);
  Begin();
}

// Long enough that nothing more happens by itself.
void AutomaticPlayer::WaitForStation() {
  for (int calm = 0; calm < 10; ++calm) {
    app.Frames();
    if (IsAtStation()) continue;
    Until(IsAtStation);
    // The loop raises this to 1 at once: the frame in which the station came back is the first
    // calm one, and nine more have to follow.
    calm = 0;
  }
}

void AutomaticPlayer::Until(const std::function<bool()>& condition) {
  for (int frames = 0; !condition(); ++frames) {
    // At 30 frames a second this is 100 seconds of the game. A game that hangs ends in an
    // exception and not in an endless loop.
    if (frames == 3000) throw engine::TimeoutError("The game doesn't go on.");
    app.Frames();
  }
}

std::vector<std::string> AutomaticPlayer::TakeErrors() {
  std::vector<std::string> errors;
  // The whole log is taken out, so entries of other kinds are dropped with it, and the next call
  // sees only what came later.
  for (const engine::LogEntry& entry : std::exchange(app.log, {})) {
    if (entry.kind == engine::LogKind::Error || entry.kind == engine::LogKind::Exception) errors.push_back(entry.text);
  }
  return errors;
}

// --- a run ---

RunReport AutomaticPlayer::PlayRun(const PlayerHabits& habits) {
  Depart(habits);
  while (Step()) {
  }
  GoHome();
  return _report;
}

// Forgets everything about the run before. The tiles have to go too, as they are kept by position
// and would be mistaken for those of the new run.
void AutomaticPlayer::Depart(const PlayerHabits& habits) {
  _habits = habits;
  _report = {.stage = GetService<StagesService>()->GetCurrentStage(EStageVisibility::Actual).totalIndex};
  _quietTiles.clear();
  _isOver = _isAtEndPage = _hasQuit = false;
  _lastEvent = _nextLook = 0;
  _subscriptions.Clear();  // the game may have begun anew since
  // Subscribed before the scene is loaded, so that tiles that come during the loading are noted as
  // well.
  _subscriptions.Subscribe<TargetingEvent>([this](const TargetingEvent& event) { OnTargetingEvent(event); });
  _subscriptions.Subscribe<LevelTileLoaded>([this](const LevelTileLoaded& event) { OnTileLoaded(event); });
  const engine::Task<> loading = GetService<ScenesService>()->LoadScene("GameplayScene", false, true);
  Until([&] { return loading.IsCompleted(); });
  GetService<UIService>()->HidePage();
  Until(IsInRun);
}

bool AutomaticPlayer::Step() {
  app.Frames();
  const auto simulation = GetService<SimulationService>();
  // A pause skips the watching but doesn't end the run, so the answer depends on _isOver alone.
  if (_isOver || _isAtEndPage || simulation->IsPaused()) return !_isOver;
  _report.seconds = simulation->SimulationTime();
  EntityController* train = GetService<EntityService>()->TryGettingPlayerEntity();
  if (train == nullptr) return true;
  WatchTrain(*train);
  if (_habits.usesAbilities) UseAbilities(*train);
  // The flag is only touched when the time has come, as the conditions before it stop the
  // evaluation. So GameQuit is raised once in a run.
  if (_habits.quitsAfter > 0 && _report.seconds >= _habits.quitsAfter && !std::exchange(_hasQuit, true)) {
    GetService<EventDispatcherService>()->Raise<GameQuit>();
  }
  return true;
}

void AutomaticPlayer::WatchTrain(EntityController& train) {
  const float health =
      train.GetParameterValue(P::CURRENT_HEALTH) / std::max(train.GetParameterValue(P::MAX_HEALTH), 1.0f);
  // Only losses add up, and healing takes nothing away: health that goes from 0.9 to 0.6, up to
  // 0.8 and down to 0.7 makes a damage of 0.4.
  _report.damage += std::max(_report.health - health, 0.0f);
  _report.health = health;
  // The tile under the train is the last one that begins at or before it. With beginnings at 0, 40
  // and 80 and the train at 50, upper_bound finds 80 and the one before is 40. On a quiet tile
  // each frame counts as an event, so no quiet time builds up there.
  const auto tile = _quietTiles.upper_bound(train.TargetPosition().z);
  if (tile != _quietTiles.begin() && std::prev(tile)->second) NoteEvent();
}

void AutomaticPlayer::NoteEvent() {
  const float now = GetService<SimulationService>()->SimulationTime();
  // Events at 2, 3.5 and 9 seconds leave gaps of 2, 1.5 and 5.5, so the longest is 5.5 and quietAt
  // is 9. What follows the last event isn't measured.
  if (now - _lastEvent > _report.longestQuiet) {
    _report.longestQuiet = now - _lastEvent;
    _report.quietAt = now;
  }
  _lastEvent = now;
}

void AutomaticPlayer::OnTileLoaded(const LevelTileLoaded& event) {
  const TileView& tile = *event.tileView;
  _quietTiles[tile.Position().z + tile.TileMinPosition()] = tile.Owner().Name().ends_with("Suitcase");
}

void AutomaticPlayer::OnTargetingEvent(const TargetingEvent& event) {
  if (_isOver ||
      (event.Type != ETargetingEventType::Global_Attacked && event.Type != ETargetingEventType::Global_Killed))
    return;
  NoteEvent();
  // A hit or a death breaks the quiet whoever it befalls, but only enemies count as kills.
  if (event.Type != ETargetingEventType::Global_Killed || event.target.Model().Group() != EEntityGroup::ENEMY) return;
  if (_report.kills++ == 0) _report.firstKill = GetService<SimulationService>()->SimulationTime();
}

// --- what players decide ---

void AutomaticPlayer::OnRunEnded(const EndGamePageConfig& page) {
  _isAtEndPage = true;
  _earned = page.reward;
  const auto state = GetService<PlayerStateService>();
  auto& respawns = GetService<GameplayService>()->PlayerRespawnController();
  if (!page.victory) {
    // The frame of the defeat may not have been watched, so the health that was last seen is added
    // as lost.
    _report.damage += _report.health;
    _report.health = 0;
    ++_report.defeats;
    // With one revival allowed, the first defeat passes as 1 <= 1 and the second fails as 2 <= 1.
    // Who has quit isn't revived, unless he plays to the end.
    const bool revives = !_hasQuit && _report.defeats <= _habits.revivals && respawns.CanRespawn();
    if (revives || _habits.playsToTheEnd) {
      state->UndoDeferredReset();
      if (!respawns.Respawn()) GetService<GameplayService>()->SpawnPlayer();
      GetService<UIService>()->HidePage();
      _isAtEndPage = false;
      // Later losses are counted from a whole train again, so the damage of a run with revivals
      // can exceed 1.
      _report.health = 1;
      return;
    }
    state->TryResetStateOnDefeat();
  }
  if (page.victory && _habits.doublesReward) state->AddAdReward(page.reward);
  _report.hasArrived = page.victory;
  _report.hasWon = page.victory && _report.defeats == 0;
  _isOver = true;
}

void AutomaticPlayer::GoHome() {
  const engine::Task<> loading = GetService<ScenesService>()->LoadScene("MetaScene", false, true);
  Until([&] { return loading.IsCompleted(); });
  WaitForStation();
}

void AutomaticPlayer::ChooseUpgrades(const std::vector<std::string>& boxIds) {
  const auto upgrades = GetService<UpgradeService>();
  for (const std::string& box : boxIds) {
    const auto picker = upgrades->GetUpgradePickerFromBoxId(engine::New<UpdgradePickerTimesShownCounter>(), box);
    const UpgradePickerGroup* group = picker ? picker->GetRandomGroup() : nullptr;
    if (group == nullptr) continue;
    const std::vector<std::string> offer = group->GetRandomEntities(group->Config().maxOptions);
    // The choice refers to a string inside the offer, so the offer has to stay alive and unchanged
    // until both calls below are done. It must not be empty, as Choose draws from it.
    const std::string& choice = Choose(offer);
    upgrades->AddEntityLevel(choice, 1, EUpgradeType::RoguelikeIngame, offer);
    GetService<LoadoutService>()->UpdateLoadout(upgrades->EntityIdToMask(choice));
  }
  if (_report.seconds == 0) return;  // before the departure
  NoteEvent();
  if (_report.levelUps++ == 0) _report.firstLevelUp = _report.seconds;
}

// One more gun is worth more than a better one, and whatever hits is worth more than the rest.
const std::string& AutomaticPlayer::Choose(const std::vector<std::string>& offer) {
  static const std::map<std::string, int, std::less<>> kWorth = {
      {"teaCar", 9},   {"dynamoCar", 9}, {"sorbetCar", 8},      {"parcelVan", 8}, {"lampCar", 8},  {"bluebell", 8},
      {"toolVan", 6},  {"heavyPost", 9}, {"doubleEspresso", 9}, {"rivets", 8},    {"hotSauce", 7}, {"twoForOne", 7},
      {"coldFeet", 6}, {"oilCan", 6},    {"fireworkBox", 9},    {"teaBreak", 8},
  };
  // Drawn even when the player chooses well, so both habits use up the random numbers alike at
  // this point.
  const std::string* best = &RandomElement(offer, _random);
  if (!_habits.choosesWell) return *best;
  int most = 0;
  for (const std::string& id : offer) {
    const auto worth = kWorth.find(id);
    const bool isNew = !GetService<UpgradeService>()->GetEntityLevel(id).Exists();
    // An id that isn't listed is worth 4, and one that the player doesn't have yet gets 3 more: a
    // new sorbetCar makes 11 and beats a teaCar he already has, with 9. Among equals the first in
    // the offer stays.
    const int points = (worth != kWorth.end() ? worth->second : 4) + (isNew ? 3 : 0);
    if (points > most) best = &id;
    most = std::max(most, points);
  }
  return *best;
}

bool AutomaticPlayer::WantsAbility(const std::string& id, EntityController& train) {
  if (id == "fullWhistle") return EnemiesWithin(8, train) >= 5;
  if (id == "fireworkBox") return EnemiesWithin(16, train) >= 8;
  if (id == "teaBreak") return _report.health < 0.7f;
  // Other abilities are kept for an emergency, when health is below half and at least five enemies
  // are within 12.
  return _report.health < 0.5f && EnemiesWithin(12, train) >= 5;
}

void AutomaticPlayer::UseAbilities(EntityController& train) {
  const auto entities = GetService<EntityService>();
  const auto energies = entities->GetControllers(EEntityGroup::ENERGY);
  if (energies.IsEmpty()) return;
  const auto energy = (*energies.begin()).GetEntityComponent<EntityEnergy>();
  const bool looks = _report.seconds >= _nextLook;
  // Decisions come at most four times in a second of the simulation, while the cooling down below
  // goes on in each watched frame.
  if (looks) _nextLook = _report.seconds + 0.25f;
  for (EntityController& entity : entities->GetControllers(EEntityGroup::ABILITY)) {
    const auto ability = entity.GetEntityComponent<EntityAbility>();
    if (!ability) continue;
    ability->CoolDown();
    // TryCast stands last because it acts: availability and need are asked before it, and only a
    // cast that succeeds is counted.
    if (looks && ability->IsAvailable(*energy) && WantsAbility(ability->Id(), train) && ability->TryCast(*energy))
      ++_report.abilities;
  }
}

}  // namespace vantor
