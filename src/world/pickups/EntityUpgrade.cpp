/*
 * Opens an upgrade popup when its entity is picked up and holds the simulation paused meanwhile.
 * The pause is a token that moves from the event handler into a coroutine, which waits for the
 * popup to close and then resets the entity.
 */
#include "world/pickups/EntityUpgrade.h"

#include "engine/base/LogConsole.h"
#include "engine/types/Describe.h"
#include "entities/model/EntityEvents.h"
#include "entities/simulation/SimulationService.h"
#include "loadout/upgrades/UpgradePopupConfig.h"
#include "loadout/upgrades/UpgradeService.h"
#include "ui/views/UIService.h"

namespace vantor {

void EntityUpgrade::Describe(engine::TypeBuilder& type) {
  type.Class<EntityUpgrade>().Base<EntityComponent>().Field("_upgrades", &EntityUpgrade::_upgrades);
}

void EntityUpgrade::OnInitialize() { Controller().AddListener(this, &EntityUpgrade::OnPickedUp); }

void EntityUpgrade::OnReset(bool) { Controller().RemoveListener(this, &EntityUpgrade::OnPickedUp); }

namespace {

// The pause is not read but must stay a parameter: it lives as long as the coroutine and so ends
// the pause with it.
engine::Task<> Choose(VersionedEntityController pickup, TokenHold pause, engine::Ref<UIService> ui,
                      engine::Ptr<UpgradePopupConfig> config) {
  const engine::Ref<IPopup> popup = co_await ui->EnqueuePopupAsync(std::move(config));
  // Without a popup there is nothing to wait for, and the pickup is used up at once.
  if (popup) co_await popup->WaitForClose();
  if (pickup) pickup->EventDispatcher()->Raise(DoResetEntityEvent{});
}

}  // namespace

void EntityUpgrade::OnPickedUp(const PickUpEvent&) {
  TokenHold pause(_simulationService->Pause());
  if (!_upgradeService->HasAvailableUpgrades(_upgrades)) {
    // Returning destroys the token, so the simulation runs on, and the pickup is not reset.
    return engine::LogWarning("No upgrades available", InstanceId());
  }
  Choose(Controller(), std::move(pause), _uiService.Cache(), UpgradePopupConfig::FromUpgradeBoxes(_upgrades)).Forget();
}

}  // namespace vantor
