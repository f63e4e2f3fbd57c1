#pragma once

#include <memory>

#include "core/services/ServicesManager.h"
#include "engine/content/DataAsset.h"

namespace vantor {

class CoroutineRunner;
class DataCache;

// Puts the data of a player into the place of those on this device, to see what he sees.
class PlayerSnapshotLoader : public engine::DataAsset {
 public:
  static void Describe(engine::TypeBuilder& type);
  PlayerSnapshotLoader();
  ~PlayerSnapshotLoader() override;

  // The game begins anew a second later. Throws FormatError for a text that is no snapshot, and nothing has changed.
  void LoadPlayerSnapshot(const std::string& snapshot);
  std::string PrintPlayerSnapshot() const;

 private:
  static engine::Task<> RestartSoon();
  CachedService<DataCache> _dataCache;
  std::unique_ptr<CoroutineRunner> _runner;
};

}  // namespace vantor
