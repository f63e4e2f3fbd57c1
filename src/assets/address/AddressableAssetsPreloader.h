#pragma once

#include "engine/content/AssetLoader.h"

namespace vantor {

// Keeps all assets of some addresses loaded until it is cleared or goes.
class AddressableAssetsPreloader : public engine::Shared {
 public:
  ~AddressableAssetsPreloader() override { Clear(); }

  // Ends when all have been tried; the loader tells which ones failed.
  engine::Task<> PreLoadAssetsAsync(std::vector<std::string> addresses);
  // Ends with the other task when that comes first; the loading goes on.
  engine::Task<> PreLoadAssetsAsync(std::vector<std::string> addresses, engine::TaskBase cancellationTask);
  void PreLoadAssets(std::vector<std::string> addresses, std::function<void()> callback);

  // Also ends what is still loading.
  void Clear();
  void Dispose() { Clear(); }

 private:
  struct Preload : engine::Shared {
    std::vector<engine::Ptr<engine::AssetLoad>> loads;
    bool isCleared = false;
  };
  static engine::Task<> Run(engine::Ptr<Preload> preload, std::vector<std::string> addresses);
  static engine::Task<> Bridge(engine::Task<> preload, std::function<void()> callback);

  std::vector<engine::Ptr<Preload>> _preloadHandles;
};

}  // namespace vantor
