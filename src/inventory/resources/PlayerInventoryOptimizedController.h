#pragma once

#include <set>

#include "core/async/DebouncedProcessor.h"
#include "inventory/resources/APlayerInventoryController.h"

namespace vantor {

// Sends the server only what has changed, a while after the last change. What it couldn't send it remembers.
class PlayerInventoryOptimizedController : public APlayerInventoryController {
 public:
  static constexpr const char* DIRTY_KEYS_KEY = "PlayerInventory.DirtyKeys";

  explicit PlayerInventoryOptimizedController(Services services);
  void Dispose() override;

 protected:
  void MarkAsDirty(const std::vector<std::string>& resourceIds) override;
  void ReapplyDirtyResources(vantor::PlayerInventory& remote) const override;
  void DoPersistData(PersistencePolicy persistencePolicy) override;

 private:
  void StoreDirtyKeys();
  engine::Task<> PerformSave();
  void SaveSoon() { _saveDebouncedProcessor->Trigger().Forget(); }
  void OnFocusChanged(bool) { PersistEverything(); }
  void PersistEverything() { PersistData(PersistencePolicy::RAM_AND_LOCAL_AND_REMOTE); }

  std::shared_ptr<std::vector<std::string>> _dirtyInventoryKeys;
  std::set<std::string, std::less<>> _freshDirtyInventoryKeys;  // since the upload under way began
  engine::Ptr<DebouncedProcessor> _saveDebouncedProcessor;
  engine::Subscription _focusChanged, _quitting;
};

}  // namespace vantor
