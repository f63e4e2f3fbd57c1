/*
 * Loads assets by address through Content and counts their users by asset id, so that an asset can
 * go when its last user gives it back. A load that isn't there yet waits at the gate in Run; it
 * ends in Finish or Fail, which both complete its task. Each instance holds a load of its own,
 * given back by ReleaseInstance or, when the object was destroyed elsewhere, at the end of the
 * frame.
 */
#include "engine/content/AssetLoader.h"

#include <algorithm>

#include "engine/base/App.h"
#include "engine/base/Waits.h"

namespace engine {

namespace {

void LogFailure(const std::string& address, const std::exception_ptr& error) {
  if (!IsCancellation(error)) LogError("Loading " + address + " failed: " + MessageOf(error));
}

}  // namespace

Task<> LoadGate::Pass(std::string) { co_await NextFrame(); }

AssetLoader& AssetLoader::Current() { return App::Current().Static<AssetLoader>(); }

AssetLoader::AssetLoader() : _gate(New<LoadGate>()) {
  Content::Current();  // it has to outlive the loads
  App::Current().On(Stage::FrameEnd, [this] {
    // Instances that were destroyed by others give their load back too.
    DropDeadInstances();
    // Comes second, because the releases above set the flag without which this does nothing.
    UnloadUnused();
  });
}

Ptr<AssetLoad> AssetLoader::Load(std::string address) {
  auto load = New<AssetLoad>();
  load->_address = std::move(address);
  if (Content::Current().IsLoaded(load->_address)) {
    Finish(*load);
  } else {
    // The task holds the load itself, so it can end even when the caller has let go of it.
    Run(this, load).Forget();
  }
  return load;
}

Task<> AssetLoader::Run(AssetLoader* loader, Ptr<AssetLoad> load) {
  try {
    co_await loader->_gate->Pass(load->_address);
  } catch (...) {
    loader->Fail(*load, std::current_exception());
    co_return;
  }
  loader->Finish(*load);
}

namespace {

Task<std::vector<Ptr<AssetLoad>>> WhenEnded(std::vector<Ptr<AssetLoad>> loads) {
  for (const Ptr<AssetLoad>& load : loads) co_await Settled(load->Done());
  co_return loads;
}

}  // namespace

Task<std::vector<Ptr<AssetLoad>>> AssetLoader::LoadAll(std::vector<std::string> addresses) {
  std::vector<Ptr<AssetLoad>> loads;
  // Requests all loads before the first is waited for, so they run side by side.
  for (std::string& address : addresses) loads.push_back(Load(std::move(address)));
  return WhenEnded(std::move(loads));
}

void AssetLoader::Finish(AssetLoad& load) {
  // Release came while the load was under way and found no asset to give back. Ending here without
  // counting a user keeps the count right.
  if (load._released) {
    load._status = AssetStatus::Failed;
    return load._done.SetResult({});
  }
  Content& content = Content::Current();
  load._asset = content.LoadAsset(load._address);
  if (!load._asset) {
    return Fail(load,
                std::make_exception_ptr(KeyNotFoundError("There is no asset at address '" + load._address + "'.")));
  }
  // Counted by id, so loads through different addresses of one asset share a count.
  ++_users[load._asset->Id()];
  load._status = AssetStatus::Succeeded;
  load._done.SetResult(load._asset);
}

void AssetLoader::Fail(AssetLoad& load, std::exception_ptr error) {
  load._status = AssetStatus::Failed;
  load._error = error;
  LogFailure(load._address, error);
  // The task ends with an empty result and doesn't throw. Whoever needs the reason takes it from
  // Error, as Copy does.
  load._done.SetResult({});
}

void AssetLoader::Release(const Ptr<AssetLoad>& load) {
  if (std::exchange(load->_released, true)) throw InvalidOperationError("The load was released before.");
  // A failed load, or one under way, was never counted. For the latter, Finish sees the mark set
  // above.
  if (!load->_asset) return;
  // The load has to let go of the asset before Unload below, which refuses while somebody else
  // holds it.
  const std::string id = std::exchange(load->_asset, {})->Id();
  load->_done = {};  // its result would keep the asset
  const auto users = _users.find(id);
  if (users == _users.end() || --users->second > 0) return;
  _users.erase(users);
  _hasReleased = true;
  if (!Content::Current().Unload(id)) _unused.push_back(id);
}

// What showed an asset often goes in the same frame as the load, but after it. Whatever is still held then is tried
// again when something else is released.
void AssetLoader::UnloadUnused() {
  if (!std::exchange(_hasReleased, false)) return;
  std::erase_if(_unused, [this](const std::string& id) {
    // An id leaves the list when it has users again, is gone already or can be unloaded now.
    // Otherwise it stays for a later release.
    return _users.contains(id) || !Content::Current().IsLoaded(id) || Content::Current().Unload(id);
  });
}

int AssetLoader::UseCount(std::string_view address) const {
  const auto users = _users.find(Content::Current().Resolve(address));
  return users != _users.end() ? users->second : 0;
}

Task<std::vector<std::string>> AssetLoader::Locations(std::string key) {
  const Content& content = Content::Current();
  std::vector<std::string> ids;
  if (std::string id = content.Resolve(key); !id.empty()) {
    ids.push_back(std::move(id));
  } else if (!key.empty()) {
    // An empty key is kept out, since Ids would answer it with every file.
    ids = content.Ids(key);
  }
  return Task<std::vector<std::string>>::From(std::move(ids));
}

Task<Ref<SceneObject>> AssetLoader::Copy(AssetLoader* loader, std::string address, Ref<Transform> parent, Pose pose) {
  // Noted before the wait: a parent destroyed meanwhile looks the same afterwards as none given,
  // and the copy would end up without one.
  const bool wantsParent = static_cast<bool>(parent);
  const SceneEra era;
  const Ptr<AssetLoad> load = loader->Load(address);
  if (!load->IsDone()) co_await load->Done();
  // Outside the try block, because Fail has logged this already and there is no user to give back.
  if (load->Error()) std::rethrow_exception(load->Error());
  try {
    era.ThrowIfOver();
    const auto original = As<Template>(load->Asset());
    if (!original) throw InvalidCastError("The asset is no template.");
    if (wantsParent && !parent) throw NullReferenceError("The parent was destroyed meanwhile.");
    const Ref<SceneObject> copy =
        pose.given ? SceneObject::Instantiate(original->Root(), pose.position, pose.rotation, parent.Get())
                   : original->Instantiate(parent.Get(), pose.keepWorld);
    loader->_instances.emplace_back(copy, load);
    co_return copy;
  } catch (...) {
    // From here on the load counts as a user, so a copy that fails has to release it.
    loader->Release(load);
    LogFailure(address, std::current_exception());
    throw;
  }
}

Task<Ref<SceneObject>> AssetLoader::Instantiate(std::string address, Ref<Transform> parent, bool keepWorldPose) {
  return Copy(this, std::move(address), std::move(parent), {.keepWorld = keepWorldPose});
}

Task<Ref<SceneObject>> AssetLoader::Instantiate(std::string address, Vector3 position, Quaternion rotation,
                                                Ref<Transform> parent) {
  return Copy(this, std::move(address), std::move(parent), {.given = true, .position = position, .rotation = rotation});
}

bool AssetLoader::ReleaseInstance(const Ref<SceneObject>& instance) {
  const auto place = std::find_if(_instances.begin(), _instances.end(),
                                  [&](const auto& entry) { return instance && entry.first == instance; });
  if (place == _instances.end()) return false;
  const Ptr<AssetLoad> load = place->second;
  _instances.erase(place);
  Destroy(instance);
  Release(load);
  return true;
}

Ptr<SceneLoading> AssetLoader::LoadScene(std::string address, bool additive) {
  return SceneWorld::Current().Load(address, [this, address] { return MakeScene(this, address); }, additive);
}

Task<std::vector<Ref<SceneObject>>> AssetLoader::MakeScene(AssetLoader* loader, std::string address) {
  co_await loader->_gate->Pass(address);
  const std::string id = Content::Current().Resolve(address);
  // An address that doesn't resolve goes on as it is, since Content also finds scenes by the last
  // word of their id.
  co_return Content::Current().LoadScene(id.empty() ? address : id);
}

void AssetLoader::DropDeadInstances() {
  // Backwards, so that erasing an entry doesn't move those still to be visited.
  for (size_t i = _instances.size(); i-- > 0;) {
    if (_instances[i].first) continue;
    const Ptr<AssetLoad> load = _instances[i].second;
    _instances.erase(_instances.begin() + static_cast<std::ptrdiff_t>(i));
    Release(load);
  }
}

}  // namespace engine
