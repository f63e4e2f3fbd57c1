/*
 * Drives the entities from the engine's frame callbacks. In OnFrame the simulation clock moves
 * first, then traits and effects are updated through the controllers, then the views run their
 * components. Fixed and late steps go straight to the views. Initialize must come before anything
 * happens, and Stop ends it by clearing the service.
 */
#include "entities/model/EntityUpdater.h"

#include "engine/base/App.h"
#include "engine/types/Describe.h"
#include "entities/model/EntityView.h"

namespace vantor {

void EntityUpdater::Describe(engine::TypeBuilder& type) { type.Class<EntityUpdater>().Base<engine::Component>(); }

void EntityUpdater::Initialize(EntityService& service, float updateInterval) {
  _service = engine::Ref(&service);
  _catalog = service.EntityCatalog();
  _updateInterval = updateInterval;
  _simulationService->ResetSimulationTime();
}

void EntityUpdater::OnFrame() {
  if (!_service) return;
  // Comes before the test for a pause, so retired views are also freed while the simulation stands
  // still.
  _catalog->FreeRetired();
  if (_simulationService->IsPaused()) return;
  const float deltaTime = engine::Time().delta;
  _simulationService->AddToSimulationTime(deltaTime);
  UpdateControllers(deltaTime);
  UpdateEntities(UpdateType::Frame);
}

void EntityUpdater::UpdateControllers(float deltaTime) {
  // Goes through all controllers for one part of the model, which the member function pointer
  // picks for fetching. An exception is logged for its entity and the others still get their turn.
  const auto forAll = [&](auto part, auto&& update) {
    const auto fetch = [=](EntityController& controller) { (controller.Model().*part)().Fetch(); };
    _catalog->GetAllControllers().ForEach(fetch, [&](EntityController& controller) {
      try {
        update(controller.Model());
      } catch (...) {
        engine::LogCallbackError();
      }
    });
  };
  forAll(&EntityModel::Traits, [](EntityModel& model) { model.Traits().HandleTraits(); });
  forAll(&EntityModel::Effects, [=](EntityModel& model) { model.UpdateEffects(deltaTime); });
  _timer += deltaTime;
  // The service is tested again because a trait or effect that has just run may have called Stop.
  if (_timer < _updateInterval || !_service) return;
  _timer = 0;
  _service->OnInterval.Raise(_updateInterval);
}

void EntityUpdater::UpdateEntities(UpdateType type) {
  // Needed after OnFrame's own tests as well: the controllers' update may have paused or stopped
  // everything, and the fixed and late steps come here directly.
  if (!_service || _simulationService->IsPaused()) return;
  _catalog->GetViews().ForEachFromLast([](EntityView& view) { view.Fetch(); },
                                       [=](EntityView& view) { view.Update(type); });
}

}  // namespace vantor
