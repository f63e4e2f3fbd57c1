#pragma once

#include "engine/base/Math.h"
#include "engine/base/Task.h"
#include "engine/content/AssetReference.h"

namespace engine {
class SceneObject;
class Transform;
}  // namespace engine

namespace vantor {

// A field that names a template to spawn. Objects of templates that PoolServiceConfig lists come from the pools of the
// scene, as many as are asked for. Of any other template there is one object for each reference: the first call makes
// it, and later ones answer it again. Copies are the same reference, except for those that belong to a copied object.
class PoolableAssetReference {
 public:
  static void Describe(engine::TypeBuilder& type);
  PoolableAssetReference() = default;
  explicit PoolableAssetReference(engine::AssetReference prefab) : _prefab(std::move(prefab)) {}

  const engine::AssetReference& Prefab() const noexcept { return _prefab; }
  void SetPrefab(engine::AssetReference prefab) { _prefab = std::move(prefab); }
  bool IsEmpty() const noexcept { return _prefab.IsEmpty(); }
  static bool IsPoolable(std::string_view assetGuid);

  // An object at this place of the world; one that is there already stays where it is. None when the reference is
  // empty, the template can't be had, the scene has no pools for it, or it was left meanwhile.
  engine::Task<engine::Ref<engine::SceneObject>> TryGet(engine::Ref<engine::Transform> parent, engine::Vector3 position,
                                                        engine::Quaternion rotation) const;
  engine::Task<engine::Ref<engine::SceneObject>> TryGet(engine::Vector3 position, engine::Quaternion rotation) const;
  // The same for those who don't need the object. One that is there already moves to the place, if a parent is given.
  void Spawn(engine::Ref<engine::Transform> parent, engine::Vector3 position, engine::Quaternion rotation) const;
  void Spawn(engine::Vector3 position, engine::Quaternion rotation) const;

  // Another reference to the same template, with the same object if there is one.
  PoolableAssetReference Clone() const;

 private:
  struct Single : engine::Shared {
    engine::Ref<engine::SceneObject> object;
    engine::Task<engine::Ref<engine::Transform>> making;  // the first who ask share it
  };
  struct Place {
    engine::Ref<engine::Transform> parent;
    engine::Vector3 position;
    engine::Quaternion rotation;
    bool isSpawn = false;
  };
  static engine::Task<engine::Ref<engine::SceneObject>> Get(engine::AssetReference prefab, engine::Ptr<Single> single,
                                                            Place place);
  static engine::Task<engine::Ref<engine::Transform>> Make(engine::AssetReference prefab, Place place);
  static engine::Task<engine::Ref<engine::SceneObject>> GetSingle(engine::AssetReference prefab,
                                                                  engine::Ptr<Single> single, Place place);

  engine::AssetReference _prefab;
  engine::Ptr<Single> _instantiatedObject = engine::New<Single>();
};

}  // namespace vantor
