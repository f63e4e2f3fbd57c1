#pragma once

#include "framework/events/EventDispatcherService.h"
#include "framework/tokens/Tokens.h"

namespace vantor {

// Raised on the event bus whenever the simulation stops or goes on.
struct SimulationPaused {
  bool isPaused = false;
};

// The clock of the run and its one pause switch. Everything in the simulated world stands still while somebody holds a
// pause token; the interface and what waits for game time go on.
class SimulationService : public engine::Shared, public IService, public IServiceWithDependencies {
 public:
  static void Describe(engine::TypeBuilder& type);
  SimulationService();

  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override;

  engine::Ptr<IToken> Pause() { return _tokenFactory.RequestToken(); }
  bool IsPaused() const { return _tokenFactory.IsStateActive(); }

  // Seconds and frames since the last reset of the clock, without pauses.
  float SimulationTime() const noexcept { return _simulationTime; }
  int SimulationFrame() const noexcept { return _simulationFrame; }
  void ResetSimulationTime();
  // Seconds in which it has run at all, never reset: for cool-downs and delays, which a pause stops.
  static double Now();
  // For the updater of the entities, once in each frame.
  void AddToSimulationTime(float deltaTime);

 private:
  void OnStateChanged(bool isPaused);
  void OnFocusChanged(bool hasFocus);

  TokenFactory _tokenFactory;
  engine::Subscription _focusChanged;
  engine::Ptr<IToken> _awayToken;  // while the player is elsewhere
  CachedService<EventDispatcherService> _eventDispatcherService;
  float _simulationTime = 0;
  int _simulationFrame = 0;
};

}  // namespace vantor
