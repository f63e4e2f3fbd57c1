#pragma once

#include <optional>

#include "entities/model/EntityComponent.h"
#include "framework/events/EventSubscriptions.h"

namespace vantor {

class EntityService;
class SimulationService;
struct GameQuit;
struct LevelTileLoaded;
struct PlayerEntityDestroyedEvent;
struct PlayerEntitySpawnedEvent;

ENGINE_ENUM(EGameState, Playing, Finishing, Finished);
ENGINE_ENUM(EGameEnd, None, Victory, Defeat);

// What one sees between the arrival and the page that ends the run.
class GameplayVictorySequence : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  engine::Task<> RunSequence();

 private:
  float _victoryScreenDelay = 0;
  bool _makeTrainIndestructible = true;
  bool _removeAllEnemies = true;
};

class GameplayDefeatSequence : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  engine::Task<> RunSequence(bool withPause);

 private:
  float _defeatScreenDelay = 0;
  float _slowSeconds = 0, _slowTimeScale = 0.5f;  // at its beginning, in real time
};

// Decides how a run ends. The train wins when it reaches the entity of the level's last tile; it loses when it is
// destroyed, or when the player gives up. A defeat can be undone: another train goes on from there.
class GameplayCompletionController : public EntityComponent {
 public:
  static void Describe(engine::TypeBuilder& type);

  EGameState GameState() const noexcept { return _gameState; }
  EGameEnd GameEnd() const noexcept { return _gameEnd; }
  const std::optional<engine::Vector3>& TargetPosition() const noexcept { return _targetPosition; }

  void OnWake() override;
  void OnDestroy() override { _subscriptions.Clear(); }
  void OnInitialize() override;
  void OnUpdate() override;

 private:
  void GameplayStarted(bool isRevive);
  void OnTileLoaded(const LevelTileLoaded& event);
  void OnPlayerSpawned(const PlayerEntitySpawnedEvent&) { GameplayStarted(true); }
  void OnPlayerDestroyed(const PlayerEntityDestroyedEvent&);
  void OnGameQuit(const GameQuit&);
  bool HasArrived() const;
  engine::Task<> StartVictorySequence();
  engine::Task<> StartDefeatSequence(bool withPause);

  engine::Ref<GameplayVictorySequence> _victorySequence;
  engine::Ref<GameplayDefeatSequence> _defeatSequence;
  float _distanceToTargetToWin = 0;
  std::string _finaleRewardId;  // for the last stage of all, each time

  CachedService<EntityService> _entityService;
  CachedService<SimulationService> _simulationService;
  DefaultEventSubscriptions _subscriptions;
  std::optional<engine::Vector3> _targetPosition;
  EGameState _gameState = EGameState::Playing;
  EGameEnd _gameEnd = EGameEnd::None;
};

}  // namespace vantor
