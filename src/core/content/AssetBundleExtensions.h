#pragma once

#include "engine/content/AssetLoader.h"

// Look-ups of assets by the folder that bundles them and their name. Both tell whether there is such an asset.
namespace vantor {

// Loads it. One that is no T is there, and leaves none.
template <class T>
bool TryGetObject(const std::string& bundle, const std::string& name, engine::Ptr<T>& asset) {
  asset = engine::Content::Current().Load<T>(bundle, name);
  return asset || engine::Content::Current().Exists(bundle + "/" + name);
}
// Begins to load it. The caller releases the request.
inline bool TryGetObjectAsync(const std::string& bundle, const std::string& name,
                              engine::Ptr<engine::AssetLoad>& request) {
  const std::string address = bundle + "/" + name;
  const bool exists = engine::Content::Current().Exists(address);
  request = exists ? engine::AssetLoader::Current().Load(address) : nullptr;
  return exists;
}

}  // namespace vantor
