/*
 * Uploads inventory changes by id. Changed ids gather in a list that is stored beside the
 * inventory; after a quiet while, or at once when the game loses or gains focus or quits, their
 * present quantities go out in one patch. Ids leave the list only when the server has taken them,
 * so changes survive being offline, a failure or a new start. A second set notes what changed
 * while a patch was under way.
 */
#include "inventory/resources/PlayerInventoryOptimizedController.h"

#include <algorithm>

#include "backend/clients/ApplicationIdStatic.h"
#include "backend/online/OnlineCheckerService.h"
#include "engine/base/App.h"
#include "inventory/resources/PlayerInventoryApiClient.h"
#include "player/store/DataCache.h"

namespace vantor {

PlayerInventoryOptimizedController::PlayerInventoryOptimizedController(Services given)
    : APlayerInventoryController(std::move(given), INVENTORY_ROUTES_KEY),
      _dirtyInventoryKeys(services.dataCache->GetObject<std::vector<std::string>>(DIRTY_KEYS_KEY)),
      _saveDebouncedProcessor(engine::New<DebouncedProcessor>([this] { return PerformSave(); },
                                                              services.settings->DebounceWindowMs(),
                                                              services.settings->DebounceMaxDelayMs())) {
  // Without an inventory the server would hear that everything on the list is gone.
  if (!_dirtyInventoryKeys || isNew) _dirtyInventoryKeys = std::make_shared<std::vector<std::string>>();
  engine::App& app = engine::App::Current();
  _focusChanged = app.FocusChanged.Subscribe(this, &PlayerInventoryOptimizedController::OnFocusChanged);
  _quitting = app.Quitting.Subscribe(this, &PlayerInventoryOptimizedController::PersistEverything);
}

// The timer and the subscriptions go first, so that neither starts a save on a controller whose
// base is already disposed.
void PlayerInventoryOptimizedController::Dispose() {
  _saveDebouncedProcessor->Cancel();
  _focusChanged.Dispose();
  _quitting.Dispose();
  APlayerInventoryController::Dispose();
}

void PlayerInventoryOptimizedController::MarkAsDirty(const std::vector<std::string>& resourceIds) {
  for (const std::string& id : resourceIds) {
    if (id.empty()) continue;
    // Noted even if the id is on the list already: it may have changed again since the patch under
    // way was put together.
    _freshDirtyInventoryKeys.insert(id);
    if (std::ranges::find(*_dirtyInventoryKeys, id) == _dirtyInventoryKeys->end()) _dirtyInventoryKeys->push_back(id);
  }
}

// For unsent ids the device wins over the server. If gold is 7 here and 10 there, it becomes 7;
// without the removal Add would make it 17. What is gone here goes there too.
void PlayerInventoryOptimizedController::ReapplyDirtyResources(vantor::PlayerInventory& remote) const {
  for (const std::string& id : *_dirtyInventoryKeys) {
    const ResourceItem* own = inventory->Find(id);
    remote.Remove(id);
    if (own != nullptr) remote.Add(id, own->quantity);
  }
}

void PlayerInventoryOptimizedController::StoreDirtyKeys() {
  services.dataCache->SetObject(DIRTY_KEYS_KEY, _dirtyInventoryKeys, false);
}

void PlayerInventoryOptimizedController::DoPersistData(PersistencePolicy persistencePolicy) {
  // First what is to be sent: a kill between the two must not leave a change that the server never hears of.
  StoreDirtyKeys();
  services.dataCache->SetObject(storageKey, inventory, false, false);
  // Relies on the policies being declared from weakest to strongest.
  if (persistencePolicy >= PersistencePolicy::RAM_AND_LOCAL_AND_DEBOUNCE_REMOTE) services.dataCache->Save();
  const bool isNow = persistencePolicy == PersistencePolicy::RAM_AND_LOCAL_AND_REMOTE;
  (isNow ? _saveDebouncedProcessor->ProcessNow() : _saveDebouncedProcessor->Trigger()).Forget();
}

engine::Task<> PlayerInventoryOptimizedController::PerformSave() {
  if (!services.settings->SaveDataOnline() || _dirtyInventoryKeys->empty()) co_return;
  if (!co_await services.onlineChecker->IsOnline()) {
    // The ids stay on the list, and the save is tried again once there is a connection.
    services.onlineChecker->DoWhenOnline({this, &PlayerInventoryOptimizedController::SaveSoon});
    co_return;
  }
  // The controller may have been disposed during the wait, so this is asked again after it.
  if (isDisposed || !services.dataCache->MayUpload()) co_return;

  // After a kill the server must not know more than the device, or its copy would seem to be ahead.
  services.dataCache->Save();
  const std::vector<std::string> taken = *_dirtyInventoryKeys;
  // Cleared together with taking the list, with no wait between, so a later change is sure to be
  // noted as fresh.
  _freshDirtyInventoryKeys.clear();
  PatchUserInventoryParams changes{ApplicationIdStatic::EntityId(), {}, {}};
  for (const std::string& id : taken) {
    if (const ResourceItem* item = inventory->Find(id)) {
      changes.inventory.push_back(*item);
    } else {
      changes.resourcesToDelete.push_back(id);
    }
  }
  // After a failure the list stays whole and goes out with the next save.
  if (!co_await client->PatchPlayerInventory(std::move(changes)) || isDisposed) co_return;
  // If gold and gems were sent and gold changed meanwhile, gems leaves the list and gold stays, to
  // be sent again with its new quantity.
  std::erase_if(*_dirtyInventoryKeys, [&](const std::string& id) {
    return !_freshDirtyInventoryKeys.contains(id) && std::ranges::find(taken, id) != taken.end();
  });
  StoreDirtyKeys();
  if (!_dirtyInventoryKeys->empty()) SaveSoon();
}

}  // namespace vantor
