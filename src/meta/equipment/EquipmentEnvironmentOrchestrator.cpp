/*
 * Swaps the menu's scenery for the equipment environment and back when an EnvironmentShown event
 * arrives. The event starts Show, which switches the cameras, waits for the environment to load,
 * brakes or releases the train and starts a slide. OnFrame then moves both groups of transforms
 * until both have arrived and hides the group that is out of view. Spawnables are announced as
 * available only at the end of the slide in, but as unavailable before the slide out begins.
 */
#include "meta/equipment/EquipmentEnvironmentOrchestrator.h"

#include <cmath>

#include "assets/address/AddressableAssetsUtility.h"
#include "core/log/ZelLog.h"
#include "core/objects/TransformHelper.h"
#include "engine/base/App.h"
#include "engine/types/Describe.h"
#include "entities/model/EntityService.h"
#include "entities/model/EntityView.h"
#include "loadout/equipment/EquipmentEvents.h"
#include "run/train/LoadoutSpawnableApplier.h"
#include "world/biomes/BiomeService.h"
#include "world/level/InfiniteLevelView.h"
#include "world/level/TileView.h"

namespace vantor {

void EquipmentEnvironmentOrchestrator::TransformsData::SetVisible(bool isVisible) const {
  for (const auto& [transform, height] : _datas) {
    if (transform) transform->Owner().SetActive(isVisible);
  }
}

// Here y is an offset shared by the group, added to each thing's own height: a thing recorded at 3
// stands at -97 for y = -100. Keeping y in _currentY lets the next slide start from here.
void EquipmentEnvironmentOrchestrator::TransformsData::Place(float y) {
  _currentY = y;
  for (const auto& [transform, height] : _datas) {
    if (transform) SetPosition(*transform, kKept, y + height, kKept);
  }
}

bool EquipmentEnvironmentOrchestrator::TransformsData::MoveTowards(float y, float smoothTime) {
  constexpr float kNear = 0.1f;
  const float next = engine::SmoothDamp(_currentY, y, _speedY, smoothTime, engine::Time().delta);
  // Smoothing only creeps up on its target, so within 0.1 the group snaps to it. Clearing the
  // speed lets the next slide start from rest.
  const bool isThere = std::abs(next - y) < kNear;
  if (isThere) _speedY = 0;
  Place(isThere ? y : next);
  return isThere;
}

void EquipmentEnvironmentOrchestrator::Describe(engine::TypeBuilder& type) {
  type.Class<EquipmentEnvironmentOrchestrator>("Game.Meta.Equipment.EquipmentEnvironmentOrchestrator")
      .Base<Component>()
      .Field("_environment", &EquipmentEnvironmentOrchestrator::_environment)
      .Option("Required")
      .Field("_equipmentCamera", &EquipmentEnvironmentOrchestrator::_equipmentCamera)
      .Option("Required")
      .Field("_menuCamera", &EquipmentEnvironmentOrchestrator::_menuCamera)
      .Option("Required")
      .Field("_menuLevelView", &EquipmentEnvironmentOrchestrator::_menuLevelView)
      .Option("Required")
      .Field("_environmentDepth", &EquipmentEnvironmentOrchestrator::_environmentDepth)
      .Field("_menuVisualsDepth", &EquipmentEnvironmentOrchestrator::_menuVisualsDepth)
      .Field("_smoothTime", &EquipmentEnvironmentOrchestrator::_smoothTime);
}

void EquipmentEnvironmentOrchestrator::OnEnable() {
  _eventSubscriptions.Subscribe(this, &EquipmentEnvironmentOrchestrator::OnEnvironmentShown);
}

void EquipmentEnvironmentOrchestrator::OnDisable() {
  // The brake is let go here as well, so a page that is still open doesn't leave the train held.
  _brake.Release();
  _eventSubscriptions.Clear();
}

void EquipmentEnvironmentOrchestrator::OnEnvironmentShown(const EnvironmentShown& event) {
  StartRoutine(&EquipmentEnvironmentOrchestrator::Show, event.shown).Forget();
}

engine::Task<> EquipmentEnvironmentOrchestrator::Show(bool shown) {
  _equipmentCamera->SetActive(shown);
  _menuCamera->SetActive(!shown);
  // The load runs once, and a second event that comes in meanwhile waits for the same task. If it
  // left no environment, the task is dropped below so that the next event tries again.
  if (!_environmentInitTask) _environmentInitTask = LoadEnvironment();
  co_await _environmentInitTask;
  if (_environmentTransforms.IsEmpty()) _environmentInitTask = {};  // there was no train yet
  // A repeated event with the same state ends here, so it neither brakes the train again nor
  // restarts the slide.
  if (std::exchange(_shown, shown) == shown) co_return;
  if (shown) {
    StopTrain();
  } else {
    _eventDispatcherService->Raise(SpawnablesAvabilityChanged{false});
    _brake.Release();
  }
  StartSlide();
}

engine::Task<> EquipmentEnvironmentOrchestrator::LoadEnvironment() {
  const engine::Ref<EquipmentEnvironmentOrchestrator> self(this);
  const EntityController* train = _entityService->TryGettingPlayerEntity();
  if (train == nullptr) {
    ZelLog::Error("Player entity not found");
    co_return;
  }
  const auto environment = co_await AddressableAssetsUtility::InstantiatePrefabAsync<engine::Transform>(
      _environment, engine::Ref(&train->View()->Transform()), false);
  // The component or the environment may be gone after a wait, so both are checked again before
  // members are touched.
  if (!self || !environment) co_return;
  // Add has to come before Place, because it records the height at which the environment belongs;
  // after Place it would record the sunken one.
  _environmentTransforms.Add(*environment);
  _environmentTransforms.Place(-_environmentDepth);
  co_await BiomeHelper::InitBiomeAsync(engine::Ref(&environment->Owner()));
  if (self && environment) _environmentTransforms.SetVisible(false);
}

// --- the train ---

void EquipmentEnvironmentOrchestrator::StopTrain() {
  EntityController* train = _entityService->TryGettingPlayerEntity();
  if (train == nullptr) return ZelLog::Error("Player entity not found");
  _brake = TrainBrake(*train);
}

// --- the slide ---

// The rails stay below the train.
void EquipmentEnvironmentOrchestrator::StartSlide() {
  // The scenery is gathered at the first slide that finds tiles, while it still stands at its own
  // height. Inactive children stay out, since SetVisible would otherwise switch them on.
  if (_menuTransforms.IsEmpty()) {
    for (const engine::Ref<TileView>& tile : _menuLevelView->ActiveTiles()) {
      for (engine::Transform* child : tile->Transform().Children()) {
        if (child->Owner().IsActiveSelf() && child != tile->RailwaysContainer().Get()) _menuTransforms.Add(*child);
      }
    }
  }
  _isAnimated = true;
  _menuTransforms.SetVisible(true);
  _environmentTransforms.SetVisible(true);
}

void EquipmentEnvironmentOrchestrator::OnFrame() {
  if (!_isAnimated) return;
  // Both groups move before either result is tested, so neither waits for the other. The targets
  // follow _shown on each frame, so a change of mind halfway turns the slide around from where it
  // is.
  const bool isEnvironmentThere = _environmentTransforms.MoveTowards(_shown ? 0 : -_environmentDepth, _smoothTime);
  const bool isMenuThere = _menuTransforms.MoveTowards(_shown ? -_menuVisualsDepth : 0, _smoothTime);
  if (!isEnvironmentThere || !isMenuThere) return;
  _isAnimated = false;
  _environmentTransforms.SetVisible(_shown);
  _menuTransforms.SetVisible(!_shown);
  if (_shown) _eventDispatcherService->Raise(SpawnablesAvabilityChanged{true});
}

}  // namespace vantor
