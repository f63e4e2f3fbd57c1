/*
 * Brings scenes in and takes them out over several frames. The Load overloads end in the one that
 * makes the handle and starts RunLoad, which gets the sleeping roots, waits, enters the scene in
 * _scenes and only then wakes its objects. RunUnload takes a loaded scene out through EndScenes
 * after a frame. BeginAnew raises _beginnings, by which a load under way learns that its era is
 * over.
 */
#include <algorithm>

#include "engine/scene/Scene.h"

namespace engine {

Ptr<SceneLoading> SceneWorld::Load(int buildIndex, bool additive) {
  const auto names = _source ? _source->Names() : std::vector<std::string>();
  // A negative index becomes a huge one, so one test covers both ends: -1 gives "scene -1", and
  // Done fails unless the source has that name.
  const auto index = static_cast<size_t>(buildIndex);
  return Load(index < names.size() ? names[index] : "scene " + std::to_string(buildIndex), additive);
}

Ptr<SceneLoading> SceneWorld::Load(std::string name, bool additive) { return Load(std::move(name), {}, additive); }

Ptr<SceneLoading> SceneWorld::Load(std::string name, Maker make, bool additive) {
  auto loading = New<SceneLoading>();
  loading->_scene = New<Scene>();
  loading->_scene->_name = std::move(name);
  RunLoad(this, loading, std::move(make), additive).Forget();
  return loading;
}

Ptr<SceneLoading> SceneWorld::BeginAnew() {
  // Comes before Load(0), whose RunLoad notes the count as its own era; raised later, it could
  // cancel the new load too.
  ++_beginnings;
  // A copy, because switching a root off runs hooks that may change the lists or end other roots.
  std::vector<Ref<SceneObject>> all;
  for (const Ptr<Scene>& scene : _scenes) all.insert(all.end(), scene->Roots().begin(), scene->Roots().end());
  for (const Ref<SceneObject>& root : all) {
    if (root) root->SetActive(false);
    Destroy(root);
  }
  return Load(0);
}

// Not a coroutine: the error leaves the call itself, inside the try of RunLoad, which hands it to
// Done.
Task<std::vector<Ref<SceneObject>>> SceneWorld::MakeFromSource(SceneWorld* world, Ptr<Scene> scene) {
  const auto names = world->_source ? world->_source->Names() : std::vector<std::string>();
  if (std::ranges::find(names, scene->_name) == names.end()) {
    throw ArgumentError("There is no scene '" + scene->_name + "'.", "name");
  }
  return world->_source->Load(scene->_name);
}

// The world outlives every load: both end with the application.
Task<> SceneWorld::RunLoad(SceneWorld* world, Ptr<SceneLoading> loading, Maker make, bool additive) {
  const Ptr<Scene> scene = loading->_scene;
  const SceneEra era;
  std::vector<Ref<SceneObject>> roots;
  try {
    roots = co_await (make ? make() : MakeFromSource(world, scene));
    co_await NextFrame();
    while (!loading->_mayActivate && !era.IsOver()) co_await NextFrame();
  } catch (...) {
    loading->_done.TrySetError(std::current_exception());
    co_return;
  }
  // The roots are still asleep outside every scene, where BeginAnew doesn't find them, so they are
  // ended here.
  if (era.IsOver()) {
    for (const Ref<SceneObject>& root : roots) Destroy(root);
    loading->_done.TrySetCancelled();
    co_return;
  }
  // Taken before the new scene joins the list, or it would be ended with the old ones.
  const std::vector<Ptr<Scene>> replaced = additive ? std::vector<Ptr<Scene>>() : world->_scenes;
  scene->_loaded = true;
  world->_scenes.push_back(scene);
  if (!additive) {
    world->EndScenes(replaced);
    world->SetActive(scene);
    for (const Ptr<Scene>& old : replaced) world->Unloaded.Raise(old);
  }
  // All roots move in before any wakes, so the first hooks already find the whole scene.
  std::vector<SceneObject*> tops;
  for (const Ref<SceneObject>& root : roots) {
    if (!root) continue;
    world->Relink(*root, scene.Get());
    tops.push_back(root.Get());
  }
  world->UpdateActive(tops);
  world->Loaded.Raise(scene);
  loading->_done.TrySetResult();
}

Task<> SceneWorld::Unload(std::string name) { return RunUnload(this, Find(name)); }
Task<> SceneWorld::Unload(const Ptr<Scene>& scene) { return RunUnload(this, scene); }

Task<> SceneWorld::RunUnload(SceneWorld* world, Ptr<Scene> scene) {
  if (!scene || !scene->_loaded) throw ArgumentError("The scene isn't loaded.", "scene");
  co_await NextFrame();
  // Another unload or a switch may have ended the scene during the wait; that counts as success,
  // without a second Unloaded.
  if (!scene->_loaded) co_return;
  if (world->_scenes.size() == 1) throw InvalidOperationError("The last scene can't be unloaded.");
  world->EndScenes({scene});
  if (world->_active == scene && !world->_scenes.empty()) world->SetActive(world->_scenes.front());
  world->Unloaded.Raise(scene);
}

}  // namespace engine
