/*
 * Chooses the scene in which a player begins and puts it in the place of the main scene.
 * VantorPersistentSceneLogic first demands the services that the game can't do without, and once
 * the main scene is loaded, it finds the selector there and awaits LoadEntryScene. A quantity in
 * the player's inventory remembers whether the first opening has been completed.
 */
#include "app/scenes/EntrySceneSelector.h"

#include "core/services/GetService.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"
#include "framework/managers/Managers.h"
#include "framework/scenes/ScenesService.h"
#include "inventory/resources/PlayerInventoryService.h"
#include "inventory/resources/ResourceKeys.h"
#include "ui/components/InputBlockerService.h"
#include "ui/context/GameContextService.h"
#include "ui/loading/LoadingService.h"
#include "world/gameplay/GameplayService.h"

namespace vantor {

void EntrySceneSelectorSceneConfigSO::Describe(engine::TypeBuilder& type) {
  type.Class<EntrySceneSelectorSceneConfigSO>()
      .Base<engine::DataAsset>()
      .Field("_entryScene", &EntrySceneSelectorSceneConfigSO::_entryScene)
      .Option("Required")
      .Field("_firstTimeEntryScene", &EntrySceneSelectorSceneConfigSO::_firstTimeEntryScene)
      .Option("Required");
}

void EntrySceneSelectorSceneLogic::Describe(engine::TypeBuilder& type) {
  type.Class<EntrySceneSelectorSceneLogic>()
      .Base<Component>()
      .Field("_config", &EntrySceneSelectorSceneLogic::_config)
      .Option("Required");
}

engine::Task<> EntrySceneSelectorSceneLogic::LoadEntryScene() {
  const auto inventory = GetService<PlayerInventoryService>();
  const auto scenes = GetService<ScenesService>();
  // A quantity of 0 is below 1 and leads to the first-time scene; the 1 that is set at the end
  // leads to the other one at later starts.
  const bool isFirstTime = inventory->GetQuantity(ResourceKeys::firstTimeOpening) < 1;
  // A copy, made before the wait: this component belongs to the scene that is unloaded next, so
  // _config mustn't be read after that.
  const std::string next = isFirstTime ? _config->FirstTimeEntryScene() : _config->EntryScene();
  const engine::SceneEra era;
  co_await scenes->UnloadScene(Owner().Scene()->Name());
  // If the era ended during the unloading, this throws, and neither is the next scene loaded nor
  // the first opening marked as done.
  era.ThrowIfOver();
  co_await scenes->LoadScene(next, false, true);
  // Not before, so that who was interrupted begins here again.
  inventory->SetQuantity(ResourceKeys::firstTimeOpening, 1);
}

void VantorPersistentSceneLogic::Describe(engine::TypeBuilder& type) {
  type.Class<VantorPersistentSceneLogic>().Base<PersistentSceneLogic>();
}

// Whatever else is missing, such as ads, players can do without.
engine::Task<> VantorPersistentSceneLogic::AfterServicesLoaded() {
  Require(
      ServiceTypes<GameContextService, GameplayService, InputBlockerService, LoadingService, ManagersLocatorService>());
  co_return;
}

engine::Task<> VantorPersistentSceneLogic::AfterSceneLoaded() {
  const auto selector = engine::SceneWorld::Current().FindFirst<EntrySceneSelectorSceneLogic>();
  // Without a selector nothing would choose the next scene, so this ends in an error that names
  // the cause.
  if (!selector) throw engine::InvalidOperationError("The main scene has no EntrySceneSelectorSceneLogic.");
  co_await selector->LoadEntryScene();
}

}  // namespace vantor
