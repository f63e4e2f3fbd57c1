/*
 * Resolves a key to an address, loads what is there, and ties the load to its requester through a
 * RequesterReleaser. A load that fails, has another type or has lost its requester is released at
 * once and answers none.
 */
#include "assets/address/LoadAssetHandler.h"

#include "assets/address/RequesterReleaser.h"
#include "engine/base/LogConsole.h"

namespace vantor {

using engine::AssetLoader;
using engine::Ptr;
using engine::Task;

Task<std::string> LoadAssetHandler::GetAddressFromAssetReferenceAsync(engine::AssetReference reference) {
  const auto locations = co_await AssetLoader::Current().Locations(reference.AssetGuid());
  co_return locations.empty() ? std::string() : locations.front();
}

Task<Ptr<engine::DataAsset>> LoadAssetHandler::Load(AssetKey key, engine::Ref<engine::SceneObject> requester,
                                                    const engine::TypeInfo* type) {
  std::string address = key.Text();
  if (key.IsReference()) address = co_await GetAddressFromAssetReferenceAsync(engine::AssetReference(address));
  if (address.empty()) {
    engine::LogError("Address is null or empty!");
    co_return {};
  }
  AssetLoader& loader = AssetLoader::Current();
  const Ptr<engine::AssetLoad> load = loader.Load(address);
  if (!load->IsDone()) co_await load->Done();
  const bool isThere = load->Asset() && type->From(load->Asset().Get()) != nullptr;
  if (!isThere) engine::LogError("AssetLoader failed loading asset at address [" + address + "]");
  // Asked only after the waiting, during which the requester may have been destroyed; that case
  // isn't logged.
  if (!isThere || !requester) {
    loader.Release(load);
    co_return {};
  }
  engine::Ref<RequesterReleaser> releaser = requester->Get<RequesterReleaser>();
  // One releaser collects the loads of a requester, and every load adds its own handle, so loading
  // an address twice counts two uses.
  if (!releaser) releaser = &requester->Add<RequesterReleaser>();
  releaser->AddHandler(load);
  co_return load->Asset();
}

}  // namespace vantor
