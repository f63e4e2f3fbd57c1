/*
 * Watches a run and carries it to its end page. The last tile gives the target position, OnUpdate
 * compares the train with it, and arrival starts the victory sequence, while the loss of the train
 * or a quit starts the defeat sequence. Both check _gameState first and change it before they
 * wait, so that only one ending runs at a time. Progress and rewards are handled before the
 * visible sequence plays, and the page comes last.
 */
#include "run/completion/GameplayCompletionController.h"

#include "configuration/game/GameConfigDTO.h"
#include "core/async/TasksExtensions.h"
#include "core/log/ZelLog.h"
#include "core/services/GetService.h"
#include "engine/base/Format.h"
#include "engine/base/TimeScaleHold.h"
#include "engine/base/Waits.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"
#include "entities/model/EntityService.h"
#include "entities/model/EntityView.h"
#include "entities/simulation/RunEvents.h"
#include "framework/storage/SavedTogether.h"
#include "inventory/requirements/GamePlayCountersService.h"
#include "progress/chapters/StagesService.h"
#include "progress/rewards/RewardService.h"
#include "run/completion/EndGamePageConfig.h"
#include "ui/context/ContextualPopupService.h"
#include "ui/views/UIService.h"
#include "world/gameplay/GameplayService.h"
#include "world/gameplay/PlayerStateService.h"
#include "world/level/LevelEvents.h"
#include "world/level/TileView.h"

namespace vantor {

namespace {

constexpr const char* kEmitter = "GameplayCompletionController";

void CountGame(bool hasWon) {
  // The counters are optional here; without them the run ends all the same.
  if (const auto counters = TryGetService<GamePlayCountersService>()) {
    counters->FinishGame(hasWon);
  }
}

// Its failure must not keep the player in a run that is over.
engine::Task<> WaitForSequence(engine::Task<> sequence) {
  // Waiting and the result are kept apart: the caller goes on after a failure as after a success,
  // and the exception ends up in the log.
  co_await engine::Settled(sequence);
  sequence.Forget(LogTaskException);
}

GameplayRewardController& Rewards() { return GetService<GameplayService>()->GameplayRewardController(); }

engine::Task<> OpenEndGamePage(bool victory, bool isFinale = false) {
  const auto config = engine::New<EndGamePageConfig>();
  config->victory = victory;
  config->isFinale = isFinale;
  // Read just before the page opens, after the sequences have handed their rewards over.
  config->reward = Rewards().PaidReward();
  co_await GetService<UIService>()->SetPageAsync(config);
}

}  // namespace

// --- sequences ---

void GameplayVictorySequence::Describe(engine::TypeBuilder& type) {
  type.Class<GameplayVictorySequence>()
      .Base<Component>()
      .Field("_victoryScreenDelay", &GameplayVictorySequence::_victoryScreenDelay)
      .Field("_makeTrainIndestructible", &GameplayVictorySequence::_makeTrainIndestructible)
      .Field("_removeAllEnemies", &GameplayVictorySequence::_removeAllEnemies);
}

engine::Task<> GameplayVictorySequence::RunSequence() {
  // Made at the first victory and shared by all later ones, so the custom id is created only once.
  static const engine::Ptr<const EffectDefinition> indestructible = engine::New<EffectDefinition>(
      EffectDefinition::Create(EffectId::CreateCustom(), "VictoryIndestructible")
          .Modifier(ParameterModifierDefinition::Modify(EntityParameters::INDESTRUCTIBLE).Add(1)));
  const auto entities = GetService<EntityService>();
  // The train may be gone by now, so its absence is no error.
  if (EntityController* player = entities->TryGettingPlayerEntity(); _makeTrainIndestructible && player != nullptr) {
    player->Model().Effects().AddEffect(indestructible, *player, 0);
  }
  if (_removeAllEnemies) {
    for (EntityController& enemy : entities->GetControllers(EEntityGroup::ENEMY)) {
      // The enemies lose their health instead of being taken out of the scene, so that what
      // follows from their end can still happen during the delay.
      enemy.SetParameter(EntityParameters::CURRENT_HEALTH, 0);
    }
  }
  co_await engine::Seconds(_victoryScreenDelay);
}

void GameplayDefeatSequence::Describe(engine::TypeBuilder& type) {
  type.Class<GameplayDefeatSequence>()
      .Base<Component>()
      .Field("_defeatScreenDelay", &GameplayDefeatSequence::_defeatScreenDelay)
      .Field("_slowSeconds", &GameplayDefeatSequence::_slowSeconds)
      .Field("_slowTimeScale", &GameplayDefeatSequence::_slowTimeScale);
}

engine::Task<> GameplayDefeatSequence::RunSequence(bool withPause) {
  // Without the pause neither the slow motion nor the delay is played, and the page can follow at
  // once.
  if (!withPause) co_return;
  if (_slowSeconds > 0) {
    // The hold lasts until the end of this block, across the wait, so the delay below is no longer
    // slowed by it. The wait is in real time because a scaled one would stretch with the hold: at
    // 0.5, one second would take two.
    const engine::TimeScaleHold slow(_slowTimeScale);
    co_await engine::RealSeconds(_slowSeconds);
  }
  co_await engine::Seconds(_defeatScreenDelay);
}

// --- the controller ---

void GameplayCompletionController::Describe(engine::TypeBuilder& type) {
  type.Class<GameplayCompletionController>()
      .Base<EntityComponent>()
      .Field("_victorySequence", &GameplayCompletionController::_victorySequence)
      .Option("Required")
      .Field("_defeatSequence", &GameplayCompletionController::_defeatSequence)
      .Option("Required")
      .Field("_distanceToTargetToWin", &GameplayCompletionController::_distanceToTargetToWin)
      .Field("_finaleRewardId", &GameplayCompletionController::_finaleRewardId);
}

void GameplayCompletionController::OnWake() {
  _subscriptions.Subscribe(this, &GameplayCompletionController::OnPlayerSpawned);
  _subscriptions.Subscribe(this, &GameplayCompletionController::OnPlayerDestroyed);
  _subscriptions.Subscribe(this, &GameplayCompletionController::OnGameQuit);
  _subscriptions.Subscribe(this, &GameplayCompletionController::OnTileLoaded);
}

void GameplayCompletionController::OnInitialize() {
  // Meets a train that is there already. This is the one call that clears the target; spawn events
  // go through OnPlayerSpawned, which passes true.
  if (_entityService->TryGettingPlayerEntity() != nullptr) GameplayStarted(false);
}

void GameplayCompletionController::GameplayStarted(bool isRevive) {
  _gameState = EGameState::Playing;
  // A revived train heads for the same end. Without a target HasArrived stays false, so clearing
  // it here would leave the run without a way to be won until a last tile is loaded again.
  if (!isRevive) _targetPosition.reset();
  GetService<PlayerStateService>()->HandleGameplayStarted();
}

void GameplayCompletionController::OnTileLoaded(const LevelTileLoaded& event) {
  // Indexes start at zero: of five tiles only the one with index 4 gets past this line.
  if (event.tilesCount != event.tileIndex + 1) return;
  const engine::SceneObject& tile = event.tileView->Owner();
  const auto end = tile.Get<EntityView>();
  // Without this component the target stays unset, and arrival can't be noticed.
  if (!end) {
    return ZelLog::Error(kEmitter,
                         "Tile " + tile.Name() + " does not have EntityView component, cannot set target position.");
  }
  // A copy of the position at loading time; HasArrived doesn't follow the entity if it moves
  // later.
  _targetPosition = end->Controller().TargetPosition();
  const engine::Vector3& place = *_targetPosition;
  ZEL_LOG(INFO, kEmitter,
          engine::Format("Target position set to {0} for tile {1} at index {2}.",
                         engine::Format("({0}, {1}, {2})", place.x, place.y, place.z), tile.Name(), event.tileIndex));
}

void GameplayCompletionController::OnUpdate() {
  if (_simulationService->IsPaused() || !HasArrived()) return;
  GetService<GameContextService>()->SetContext(EGameContext::NONE);
  StartRoutine(&GameplayCompletionController::StartVictorySequence).Forget();
}

bool GameplayCompletionController::HasArrived() const {
  if (_gameState != EGameState::Playing || !_targetPosition) return false;
  const EntityController* player = _entityService->TryGettingPlayerEntity();
  if (player == nullptr) return false;
  const engine::Vector3 position = player->TargetPosition();
  // Being past the target in z is enough, whatever the distance, so a train that crosses the whole
  // radius between two frames still wins. With a target at z 100 and a distance of 3, a train in
  // line with it wins at 97.5, and one at 101 wins even far to the side.
  return position.z > _targetPosition->z || Distance(position, *_targetPosition) < _distanceToTargetToWin;
}

void GameplayCompletionController::OnPlayerDestroyed(const PlayerEntityDestroyedEvent&) {
  StartRoutine(&GameplayCompletionController::StartDefeatSequence, true).Forget();
}

void GameplayCompletionController::OnGameQuit(const GameQuit&) {
  if (_gameState != EGameState::Playing) return;  // he was too late, and may still go on
  // Respawns go off before the routine starts, so that the whole defeat sequence finds them
  // disabled. The false then skips the slow motion and the delay.
  GetService<GameplayService>()->PlayerRespawnController().DisableRespawns();
  StartRoutine(&GameplayCompletionController::StartDefeatSequence, false).Forget();
}

engine::Task<> GameplayCompletionController::StartVictorySequence() {
  // A routine that starts after another ending has begun stops here, before anything is paid or
  // counted.
  if (_gameState != EGameState::Playing) co_return;
  _gameState = EGameState::Finished;
  _gameEnd = EGameEnd::Victory;
  const auto stages = GetService<StagesService>();
  // Taken before HandleVictory, which can move the player on; the comparison below needs the old
  // value.
  const int chapter = stages->GetCurrentChapterIndex(EStageVisibility::Actual);
  bool isNewChapter = false, isFinale = false;
  const auto thanks = engine::New<FinalePopupConfig>();
  {
    // The braces end this object before the first co_await, so it isn't held while the sequence
    // plays.
    const SavedTogether save;
    GetService<PlayerStateService>()->HandleVictory(Rewards().GenerateVictoryReward());
    // A win in the middle of a chapter leaves the index as it was, and the stage isn't the first,
    // so both flags stay false. A win that moves from chapter 2 to 3 sets only isNewChapter.
    isNewChapter = stages->GetCurrentChapterIndex(EStageVisibility::Actual) != chapter;
    isFinale = !isNewChapter && stages->IsFirstStageInChapter();  // the last chapter begins anew
    if (const auto present = GetService<RewardService>()->GetReward(isFinale ? _finaleRewardId : "")) {
      present->Claim();
      thanks->present = *present;
    }
  }
  CountGame(true);
  // Progress is already dealt with, so a sequence that fails or is cut short costs only what one
  // sees.
  co_await StartRoutine(&WaitForSequence, _victorySequence->RunSequence());
  GetService<PlayerStateService>()->AddAdReward(Rewards().GenerateLateReward());  // the last Burrs drop something, too

  const auto greeting = engine::New<NewChapterPopupConfig>();
  // Just a pointer is kept, so the config has to outlive the popup, which waits for its context.
  // It is read after HandleVictory and therefore belongs to the chapter the player is in now.
  greeting->chapter = &stages->GetCurrentChapterConfig(EStageVisibility::Actual);
  for (const Reward& reward : stages->RewardsToCome()) greeting->gift.Merge(reward);
  if (isNewChapter && !greeting->chapter->rewardId.empty()) {
    GetService<ContextualPopupService>()->EnqueuePopupForContext(EGameContext::META, greeting);
  }
  if (isFinale) GetService<ContextualPopupService>()->EnqueuePopupForContext(EGameContext::META, thanks);
  // The old page stays up during the victory sequence and has to be gone before the end page is
  // set.
  co_await GetService<UIService>()->HidePageAsync();
  co_await OpenEndGamePage(true, isFinale);
}

// It may be undone, so the run isn't finished yet.
engine::Task<> GameplayCompletionController::StartDefeatSequence(bool withPause) {
  if (_gameState != EGameState::Playing) co_return;
  // From here on HasArrived, OnGameQuit and a second defeat all turn back, until GameplayStarted
  // sets Playing again for a new train.
  _gameState = EGameState::Finishing;
  _gameEnd = EGameEnd::Defeat;
  const auto state = GetService<PlayerStateService>();
  state->MarkForDeferredReset();
  state->HandleDefeat(Rewards().GenerateDefeatReward());
  CountGame(false);
  // Unlike after a victory, the page is hidden first, so that it doesn't cover the sequence.
  co_await GetService<UIService>()->HidePageAsync();
  co_await StartRoutine(&WaitForSequence, _defeatSequence->RunSequence(withPause));
  co_await OpenEndGamePage(false);
}

}  // namespace vantor
