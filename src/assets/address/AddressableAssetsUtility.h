#pragma once

#include "assets/address/InstantiateAssetHandler.h"
#include "assets/address/LoadAssetHandler.h"

namespace vantor {

// Assets by address or reference, for all who need one later than their scene:
//
//   AddressableAssetsUtility::LoadAsset<engine::Sprite>(iconId, &Owner(), [this](auto sprite) { ... });
//   auto view = co_await AddressableAssetsUtility::InstantiateAssetAsync<AUIView>(address, &container, false);
//
// An asset that is loaded already is there before the call returns.
class AddressableAssetsUtility : private LoadAssetHandler, private InstantiateAssetHandler {
 public:
  using LoadAssetHandler::LoadAsset;
  using LoadAssetHandler::LoadAssetAsync;
  using LoadAssetHandler::LoadPrefab;
  using LoadAssetHandler::LoadPrefabAsync;

  using InstantiateAssetHandler::InstantiateAsset;
  using InstantiateAssetHandler::InstantiateAssetAsync;
  using InstantiateAssetHandler::InstantiatePrefab;
  using InstantiateAssetHandler::InstantiatePrefabAsync;
};

}  // namespace vantor
