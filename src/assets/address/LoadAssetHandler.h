#pragma once

#include "assets/address/AssetKey.h"
#include "engine/content/AssetLoader.h"

namespace vantor {

// Loads assets for a scene object, which keeps them until it is destroyed. Each load counts on its own.
class LoadAssetHandler {
 public:
  // None, after a word to the log, when there is no such asset; none also when the requester is gone by then.
  template <class T>
  static engine::Task<engine::Ptr<T>> LoadAssetAsync(AssetKey key, engine::Ref<engine::SceneObject> requester) {
    co_return engine::As<T>(co_await Load(std::move(key), std::move(requester), &engine::TypeInfoOf<T>()));
  }
  // The component of a template's root; none also when it has no such component.
  template <class T>
  static engine::Task<engine::Ref<T>> LoadPrefabAsync(AssetKey key, engine::Ref<engine::SceneObject> requester) {
    const auto prefab = co_await LoadAssetAsync<engine::Template>(std::move(key), std::move(requester));
    co_return prefab ? prefab->Root().template Get<T>() : engine::Ref<T>();
  }

  // The same for those who don't wait: the callback gets the result, unless the requester is gone by then.
  template <class T>
  static void LoadAsset(AssetKey key, engine::Ref<engine::SceneObject> requester,
                        std::function<void(engine::Ptr<T>)> callback) {
    Bridge(LoadAssetAsync<T>(std::move(key), requester), requester, std::move(callback)).Forget();
  }
  template <class T>
  static void LoadPrefab(AssetKey key, engine::Ref<engine::SceneObject> requester,
                         std::function<void(engine::Ref<T>)> callback) {
    Bridge(LoadPrefabAsync<T>(std::move(key), requester), requester, std::move(callback)).Forget();
  }

  // Empty when the reference names nothing that is there.
  static engine::Task<std::string> GetAddressFromAssetReferenceAsync(engine::AssetReference reference);

 private:
  static engine::Task<engine::Ptr<engine::DataAsset>> Load(AssetKey key, engine::Ref<engine::SceneObject> requester,
                                                           const engine::TypeInfo* type);
  template <class Result>
  static engine::Task<> Bridge(engine::Task<Result> load, engine::Ref<engine::SceneObject> requester,
                               std::function<void(Result)> callback) {
    Result result = co_await std::move(load);
    if (requester && callback) callback(std::move(result));
  }
};

}  // namespace vantor
