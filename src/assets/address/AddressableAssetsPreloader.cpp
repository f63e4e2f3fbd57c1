/*
 * Loads what lies behind some addresses and holds it until Clear. Each call gets its own Preload
 * record, which Run fills and Clear empties. Run holds the record and not the preloader, so it can
 * finish after the preloader is gone.
 */
#include "assets/address/AddressableAssetsPreloader.h"

#include <set>

#include "engine/base/Waits.h"

namespace vantor {

using engine::AssetLoader;
using engine::Ptr;
using engine::Task;

Task<> AddressableAssetsPreloader::PreLoadAssetsAsync(std::vector<std::string> addresses) {
  return Run(_preloadHandles.emplace_back(engine::New<Preload>()), std::move(addresses));
}

Task<> AddressableAssetsPreloader::PreLoadAssetsAsync(std::vector<std::string> addresses,
                                                      engine::TaskBase cancellationTask) {
  co_await engine::WhenAny({PreLoadAssetsAsync(std::move(addresses)), std::move(cancellationTask)});
}

void AddressableAssetsPreloader::PreLoadAssets(std::vector<std::string> addresses, std::function<void()> callback) {
  Bridge(PreLoadAssetsAsync(std::move(addresses)), std::move(callback)).Forget();
}

Task<> AddressableAssetsPreloader::Bridge(Task<> preload, std::function<void()> callback) {
  co_await preload;
  // Looked at after the loading, so a missing callback fails the task but the assets stay loaded.
  if (!callback) throw engine::ArgumentNullError("callback");
  callback();
}

Task<> AddressableAssetsPreloader::Run(Ptr<Preload> preload, std::vector<std::string> addresses) {
  AssetLoader& loader = AssetLoader::Current();
  // Merges overlapping addresses: "music" and "music/One" together load "music/One" once.
  std::set<std::string> ids;
  for (const std::string& address : addresses) {
    const auto found = co_await loader.Locations(address);
    ids.insert(found.begin(), found.end());
    if (found.empty()) ids.insert(address);  // its load fails and is told
  }
  // Clear may have come during the lookups. Loads started now would have nobody left to release
  // them.
  if (preload->isCleared) co_return;
  for (const std::string& id : ids) preload->loads.push_back(loader.Load(id));
  // Goes over a copy, because Clear can empty the list during a wait.
  for (const Ptr<engine::AssetLoad>& load : std::vector(preload->loads)) {
    if (!load->IsDone()) co_await load->Done();
  }
}

void AddressableAssetsPreloader::Clear() {
  // The lists are taken out before anything is released, so a second Clear finds nothing to
  // release twice.
  for (const Ptr<Preload>& preload : std::exchange(_preloadHandles, {})) {
    preload->isCleared = true;
    for (const Ptr<engine::AssetLoad>& load : std::exchange(preload->loads, {})) AssetLoader::Current().Release(load);
  }
}

}  // namespace vantor
