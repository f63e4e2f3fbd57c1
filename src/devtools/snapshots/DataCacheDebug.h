#pragma once

#include <filesystem>

#include "core/services/ServicesManager.h"
#include "engine/scene/Component.h"

namespace vantor {

class DataCache;

// Keeps all data of the player under a name, and brings them back.
class DataCacheDebug : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  void SaveSnapshot();
  void RestoreSelectedSnapshot();
  void DeleteSelectedSnapshot();
  void RefreshSavedSnapshots();  // those that came with the game are as they were
  void ResetSavedSnapshots();    // those that exist are found anew
  void DeleteCurrentAccountAndRestart();

  std::vector<std::string> GetSnapshots() { return _snapshotNames; }

  void OnWake() override { LoadSavedSnapshots(false); }

 private:
  void LoadSavedSnapshots(bool forced);
  void WriteIndex() const;
  void List(const std::string& name);
  engine::Task<> DeleteAccount();

  std::string NewSnapshotName, SelectedSnapsot;
  std::vector<std::string> _snapshotNames;
  CachedService<DataCache> _dataCache;
};

}  // namespace vantor
