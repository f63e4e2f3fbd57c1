#pragma once

#include "engine/content/AssetReference.h"
#include "engine/content/Content.h"
#include "engine/scene/Scene.h"

namespace engine {

enum class AssetStatus { Loading, Succeeded, Failed };

// One load of one asset by address. It counts as a user of the asset until it is released, once.
class AssetLoad : public Shared {
 public:
  AssetStatus Status() const noexcept { return _status; }
  bool IsDone() const noexcept { return _status != AssetStatus::Loading; }
  // None while it loads, after a failure and after the release.
  const Ptr<DataAsset>& Asset() const noexcept { return _asset; }
  // Why it failed.
  const std::exception_ptr& Error() const noexcept { return _error; }
  // Ends when the load has ended; a failed one answers none.
  Task<Ptr<DataAsset>> Done() const { return _done.GetTask(); }
  // The asset, or the component of class T on a template's root; none when it is neither.
  template <class T>
  Ptr<T> Get() const;

 private:
  friend class AssetLoader;
  std::string _address;
  AssetStatus _status = AssetStatus::Loading;
  bool _released = false;
  Ptr<DataAsset> _asset;
  std::exception_ptr _error;
  TaskCompletionSource<Ptr<DataAsset>> _done;
};

// Decides when a load may go on; the program's lets each end in the frame after its request.
class LoadGate : public Shared {
 public:
  // Fails when the load shall fail.
  virtual Task<> Pass(std::string address);
};

// Loads by address. An asset that is there already completes its load at once. Catalogues and bundles from elsewhere
// will answer here too.
class AssetLoader {
 public:
  static AssetLoader& Current();
  AssetLoader();

  // A failed load is logged and keeps its error.
  Ptr<AssetLoad> Load(std::string address);
  Ptr<AssetLoad> Load(const AssetReference& reference) { return Load(reference.AssetGuid()); }
  // Several at once. Ends when all have ended, each in its own way; the loads are in the order of the addresses.
  Task<std::vector<Ptr<AssetLoad>>> LoadAll(std::vector<std::string> addresses);
  // Gives the asset back, which goes when nobody else uses it. A load under way then ends without an asset. A second
  // release throws InvalidOperationError.
  void Release(const Ptr<AssetLoad>& load);

  // The ids that a key stands for: of an address, an asset's id, or a folder of assets. An empty key stands for none.
  Task<std::vector<std::string>> Locations(std::string key);

  // Copies a template and counts the copy as its user until ReleaseInstance or its destruction. Fails, after a word to
  // the log, when there is no template or the parent went away meanwhile.
  Task<Ref<SceneObject>> Instantiate(std::string address, Ref<Transform> parent = {}, bool keepWorldPose = false);
  Task<Ref<SceneObject>> Instantiate(std::string address, Vector3 position, Quaternion rotation,
                                     Ref<Transform> parent = {});
  // Destroys the copy and gives its load back; false for an object that Instantiate didn't make.
  bool ReleaseInstance(const Ref<SceneObject>& instance);

  // A scene by its address, whether or not the project lists it. The address becomes its name.
  Ptr<SceneLoading> LoadScene(std::string address, bool additive = false);

  // Users of an asset by loads and instances.
  int UseCount(std::string_view address) const;
  void SetGate(Ptr<LoadGate> gate) { _gate = std::move(gate); }

 private:
  static Task<> Run(AssetLoader* loader, Ptr<AssetLoad> load);
  static Task<std::vector<Ref<SceneObject>>> MakeScene(AssetLoader* loader, std::string address);
  void Finish(AssetLoad& load);
  void Fail(AssetLoad& load, std::exception_ptr error);
  struct Pose {
    bool given = false, keepWorld = false;
    Vector3 position;
    Quaternion rotation;
  };
  static Task<Ref<SceneObject>> Copy(AssetLoader* loader, std::string address, Ref<Transform> parent, Pose pose);
  void DropDeadInstances();
  void UnloadUnused();

  Ptr<LoadGate> _gate;
  std::map<std::string, int, std::less<>> _users;  // by id
  std::vector<std::pair<Ref<SceneObject>, Ptr<AssetLoad>>> _instances;
  std::vector<std::string> _unused;  // ids of assets without users here that something still held
  bool _hasReleased = false;         // in this frame
};

template <class T>
Ptr<T> AssetLoad::Get() const {
  if (Ptr<T> asset = As<T>(_asset)) return asset;
  const auto tree = As<Template>(_asset);
  if (!tree) return {};
  if constexpr (std::is_base_of_v<T, SceneObject>) return Ptr<T>(&tree->Root());
  return Ptr<T>(tree->Root().Get<T>().Get());
}

}  // namespace engine
