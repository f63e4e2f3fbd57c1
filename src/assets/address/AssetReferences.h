#pragma once

#include "engine/content/AssetLoader.h"

namespace vantor {

// Names a template whose root carries the component T.
template <class T>
class AssetReferencePrefab : public engine::TypedAssetReference<T> {
 public:
  using engine::TypedAssetReference<T>::TypedAssetReference;

  // Whether a file may be assigned by its path: templates are chosen by their component instead.
  bool ValidateAsset(const std::string& path) const { return false; }

  // The template's component; none when it has no such one. The template stays loaded. Fails when there is no template.
  engine::Task<engine::Ref<T>> LoadAssetAsync() {
    if (!_load || _load->Status() == engine::AssetStatus::Failed) _load = engine::AssetLoader::Current().Load(*this);
    return ComponentOf(_load);
  }

 private:
  static engine::Task<engine::Ref<T>> ComponentOf(engine::Ptr<engine::AssetLoad> load) {
    const auto prefab = engine::As<engine::Template>(co_await load->Done());
    if (load->Error()) std::rethrow_exception(load->Error());
    co_return prefab->Root().template Get<T>();
  }

  engine::Ptr<engine::AssetLoad> _load;
};

// Names a scene.
class AssetReferenceScene : public engine::AssetReference {
 public:
  using engine::AssetReference::AssetReference;
  bool ValidateAsset(const std::string& path) const { return path.ends_with(".scene.json"); }
};

}  // namespace vantor
