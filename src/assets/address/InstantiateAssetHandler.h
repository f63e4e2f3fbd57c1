#pragma once

#include "assets/address/AssetKey.h"
#include "engine/scene/SceneObject.h"

namespace vantor {

// Makes scene objects from templates by address, and answers the component T of the new object. The object keeps its
// template loaded until it is destroyed. After a failure, which is logged, there is neither an object nor an answer.
class InstantiateAssetHandler {
 public:
  template <class T>
  static engine::Task<engine::Ref<T>> InstantiateAssetAsync(AssetKey key, engine::Ref<engine::Transform> parent,
                                                            bool worldPositionStays) {
    return Create<T>(std::move(key), {std::move(parent), worldPositionStays}, Kind::Asset);
  }
  template <class T>
  static engine::Task<engine::Ref<T>> InstantiateAssetAsync(AssetKey key, engine::Vector3 position,
                                                            engine::Quaternion rotation,
                                                            engine::Ref<engine::Transform> parent) {
    return Create<T>(std::move(key), {std::move(parent), false, true, position, rotation}, Kind::Asset);
  }
  // The same where the template is known to carry the component; only the words of a failure differ.
  template <class T>
  static engine::Task<engine::Ref<T>> InstantiatePrefabAsync(AssetKey key, engine::Ref<engine::Transform> parent,
                                                             bool worldPositionStays) {
    return Create<T>(std::move(key), {std::move(parent), worldPositionStays}, Kind::Prefab);
  }
  template <class T>
  static engine::Task<engine::Ref<T>> InstantiatePrefabAsync(AssetKey key, engine::Vector3 position,
                                                             engine::Quaternion rotation,
                                                             engine::Ref<engine::Transform> parent) {
    return Create<T>(std::move(key), {std::move(parent), false, true, position, rotation}, Kind::Prefab);
  }

  // The same for those who don't wait: the callback gets the answer. A missing one is logged as an error, unless the
  // asset is a prefab, or named by a reference and put under a parent.
  template <class T>
  using Callback = std::function<void(engine::Ref<T>)>;

  template <class T>
  static void InstantiateAsset(AssetKey key, engine::Ref<engine::Transform> parent, bool worldPositionStays,
                               Callback<T> callback) {
    const bool isRequired = !key.IsReference();
    Start(InstantiateAssetAsync<T>(std::move(key), std::move(parent), worldPositionStays), std::move(callback),
          isRequired);
  }
  template <class T>
  static void InstantiateAsset(AssetKey key, engine::Vector3 position, engine::Quaternion rotation,
                               engine::Ref<engine::Transform> parent, Callback<T> callback) {
    Start(InstantiateAssetAsync<T>(std::move(key), position, rotation, std::move(parent)), std::move(callback), true);
  }
  template <class T>
  static void InstantiatePrefab(AssetKey key, engine::Ref<engine::Transform> parent, bool worldPositionStays,
                                Callback<T> callback) {
    Start(InstantiatePrefabAsync<T>(std::move(key), std::move(parent), worldPositionStays), std::move(callback), false);
  }
  template <class T>
  static void InstantiatePrefab(AssetKey key, engine::Vector3 position, engine::Quaternion rotation,
                                engine::Ref<engine::Transform> parent, Callback<T> callback) {
    Start(InstantiatePrefabAsync<T>(std::move(key), position, rotation, std::move(parent)), std::move(callback), false);
  }

 private:
  enum class Kind { Asset, Prefab };
  struct Place {
    engine::Ref<engine::Transform> parent;
    bool worldPositionStays = false;
    bool hasPose = false;  // the following one, in the world
    engine::Vector3 position;
    engine::Quaternion rotation;
  };

  template <class T>
  static engine::Task<engine::Ref<T>> Create(AssetKey key, Place place, Kind kind) {
    co_return engine::As<T>(co_await Create(std::move(key), std::move(place), kind, &engine::TypeInfoOf<T>()));
  }
  static engine::Task<engine::Ref<engine::Component>> Create(AssetKey key, Place place, Kind kind,
                                                             const engine::TypeInfo* type);
  static engine::Ref<engine::Component> TryReturnComponent(const engine::Ref<engine::SceneObject>& instance,
                                                           const engine::TypeInfo& type);

  template <class T>
  static void Start(engine::Task<engine::Ref<T>> instantiation, Callback<T> callback, bool isRequired) {
    Bridge(std::move(instantiation), std::move(callback), isRequired).Forget();
  }
  template <class T>
  static engine::Task<> Bridge(engine::Task<engine::Ref<T>> instantiation, Callback<T> callback, bool isRequired) {
    const engine::Ref<T> component = co_await instantiation;
    if (callback) callback(component);
    if (!callback && isRequired) throw engine::ArgumentNullError("callback");
  }
};

}  // namespace vantor
