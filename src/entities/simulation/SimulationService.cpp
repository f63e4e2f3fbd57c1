/*
 * Keeps the clock of the run and turns pause tokens into a halt of the collision world and an
 * event on the bus. Losing the focus pauses through a token like any other, so the player's return
 * does not end a pause that somebody else holds. Time enters only through AddToSimulationTime,
 * which moves both the resettable clock and the one behind Now.
 */
#include "entities/simulation/SimulationService.h"

#include "engine/base/App.h"
#include "engine/collision/CollisionWorld.h"
#include "engine/picture/ShaderValues.h"
#include "engine/types/Describe.h"

namespace vantor {

namespace {

// A longer frame counts as this much, so the world slows down instead of leaping.
constexpr float kLongestFrame = 1.0f / 15;

struct RunningTime {
  double seconds = 0;
};

void ShowTime(float seconds) { engine::ShaderGlobals::Current().SetFloat("_LocalTime", seconds); }

}  // namespace

void SimulationService::Describe(engine::TypeBuilder& type) { type.Class<SimulationService>().Base<IService>(); }

SimulationService::SimulationService()
    : _tokenFactory([self = engine::Ref<SimulationService>(this)](bool isPaused) {
        if (self) self->OnStateChanged(isPaused);
      }) {}

std::vector<const engine::TypeInfo*> SimulationService::GetDependencyClasses() const {
  return ServiceTypes<EventDispatcherService>();
}

engine::Task<ServiceInitializationResponse> SimulationService::AsyncInit() {
  engine::Time().maximumDelta = kLongestFrame;
  engine::App& app = engine::App::Current();
  _focusChanged = app.FocusChanged.Subscribe(this, &SimulationService::OnFocusChanged);
  OnFocusChanged(app.HasFocus());  // the player may have left before
  // Without a token no change of state is reported, so after ResetService only this line sets the
  // world going again.
  engine::CollisionWorld::Current().SetStepping(!IsPaused());
  co_return ServiceInitializationResponse::Success;
}

// The old world lives some frames longer than its services. Until the next start nothing in it hits anything.
void SimulationService::ResetService() {
  _tokenFactory.Clear();
  // Must follow Clear, which ends a running pause and thereby switches stepping on.
  engine::CollisionWorld::Current().SetStepping(false);
}

void SimulationService::OnStateChanged(bool isPaused) {
  engine::CollisionWorld::Current().SetStepping(!isPaused);
  if (const auto& bus = _eventDispatcherService.TryCache()) bus->Raise(SimulationPaused{isPaused});
}

void SimulationService::OnFocusChanged(bool hasFocus) {
  // The new token is requested before the old one is disposed, so a repeated loss of focus leaves
  // no gap in the pause.
  if (const auto token = std::exchange(_awayToken, hasFocus ? nullptr : Pause())) token->Dispose();
}

double SimulationService::Now() { return engine::App::Current().Static<RunningTime>().seconds; }

void SimulationService::ResetSimulationTime() {
  _simulationTime = 0;
  _simulationFrame = 0;
  ShowTime(0);
}

// Does not ask whether a pause is on; leaving paused frames out is up to the caller.
void SimulationService::AddToSimulationTime(float deltaTime) {
  ++_simulationFrame;
  engine::App::Current().Static<RunningTime>().seconds += deltaTime;
  _simulationTime += deltaTime;
  ShowTime(_simulationTime);
}

}  // namespace vantor
