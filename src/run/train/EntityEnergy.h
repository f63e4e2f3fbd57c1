#pragma once

#include "entities/model/EntityComponent.h"
#include "framework/events/EventDispatcherService.h"
#include "progress/missions/MissionTracker.h"
#include "progress/missions/MissionTypes.h"

namespace vantor {

class EntityService;
class GameConfigService;
class GameplayInitialConditionsService;
class IRunAnalytics;

// On the event bus: the whole amount of energy has changed.
struct EnergyUpdatedEvent {
  int Amount = 0;
};
// For analytics: energy has come to its maximum, where it no longer grows.
struct AnalyticsManaCapReachedEvent {};

// What abilities cost. It grows while the simulation runs.
class EntityEnergy : public EntityComponent {
 public:
  static void Describe(engine::TypeBuilder& type);

  float Amount() const { return _amount->BaseValue(); }
  bool HasEnoughEnergy(float amount) const { return amount <= Amount(); }
  void AddEnergy(float amount) { AddEnergyDelta(std::max(amount, 0.0f)); }
  void SpendEnergy(float amount);
  float ClampAmount(float amount) const;

  void OnInitialize() override;
  void OnUpdate() override;

  // That of the run, for those who need it often.
  class Cached {
   public:
    const engine::Ref<EntityEnergy>& Get() const;  // none when there is none yet

   private:
    CachedService<EntityService> _entityService;
    mutable engine::Ref<EntityEnergy> _energy;
  };

 private:
  void AddEnergyDelta(float delta);

  EntityParameterValue *_amount = nullptr, *_maxAmount = nullptr, *_amountPerSecond = nullptr;
  int _lastAmount = 0;
  bool _isFull = false;
  engine::Ref<IRunAnalytics> _analytics;
  MissionTracker _missionTrackerSpend{MissionTypes::SpendEnergy};
  CachedService<GameConfigService> _gameConfigService;
  CachedService<GameplayInitialConditionsService> _gameplayInitialConditionsService;
  CachedService<EventDispatcherService> _eventDispatcherService;
};

}  // namespace vantor
