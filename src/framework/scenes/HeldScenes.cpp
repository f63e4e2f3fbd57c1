/*
 * Keeps the list of held scenes in step with the engine's world: Load adds a scene once it has
 * come, and the world's Unloaded event takes it out through Remove. With a persistent scene, a
 * load that isn't additive first unloads the others one by one and then goes on as an additive
 * one. LateRoots notes the roots of a scene at one moment, so that those created later can be told
 * apart and moved.
 */
#include "framework/scenes/HeldScenes.h"

#include <algorithm>

#include "core/values/StringExtensions.h"
#include "engine/base/LogConsole.h"

namespace vantor {

using engine::Ptr;
using engine::Scene;
using engine::SceneWorld;

HeldScenes::HeldScenes() { SceneWorld::Current().Unloaded.Add(this, &HeldScenes::Remove); }

engine::Task<> HeldScenes::Load(Start start, bool additive, bool setActive) {
  const engine::SceneEra era;
  if (!additive && _persistent) {
    // AllButPersistent returns a copy, which the loop needs, since each scene that goes is erased
    // from _scenes.
    for (const Ptr<Scene>& scene : AllButPersistent()) co_await Unload(scene);
    additive = true;
  }
  era.ThrowIfOver();
  SceneWorld& world = SceneWorld::Current();
  // Comes after the unloads, so that it notes the roots of the scene that is active by then.
  const LateRoots late(world.Active());
  const auto loading = start(additive);
  co_await loading->Done();
  Add(loading->Scene());
  if (setActive && world.SetActive(loading->Scene())) late.MoveTo(loading->Scene());
}

engine::Task<> HeldScenes::Unload(Ptr<Scene> scene) {
  if (scene->IsLoaded()) return SceneWorld::Current().Unload(scene);
  Remove(scene);
  return engine::Task<>::From();
}

void HeldScenes::Remove(const Ptr<Scene>& scene) {
  if (_persistent == scene) _persistent = nullptr;
  std::erase(_scenes, scene);
}

Ptr<Scene> HeldScenes::Find(std::string_view name) const {
  const auto found = std::ranges::find(_scenes, name, &Scene::Name);
  return found != _scenes.end() ? *found : nullptr;
}

std::vector<Ptr<Scene>> HeldScenes::AllButPersistent() const {
  auto others = _scenes;
  std::erase(others, _persistent);
  return others;
}

void HeldScenes::Clear() {
  _scenes.clear();
  _persistent = nullptr;
}

void HeldScenes::SetPersistent(const std::string& name, bool mayAdopt) {
  if (!Find(name)) {
    const auto& active = SceneWorld::Current().Active();
    if (!mayAdopt || active->Name() != name) {
      return engine::LogError("Scene " + name + " can not be set as persistent, it has not been loaded");
    }
    Add(active);
  }
  _persistent = Find(name);
}

bool HeldScenes::IsPersistent(std::string_view name) const {
  return _persistent && EqualsIgnoringCase(_persistent->Name(), name);
}

void HeldScenes::Persist(engine::SceneObject& object) const {
  if (!_persistent) return engine::LogError("Before persisting an object you need to set the persistent scene");
  SceneWorld::Current().Move(object, _persistent);
}

LateRoots::LateRoots(Ptr<Scene> scene) : _scene(std::move(scene)) {
  for (const engine::SceneObject* root : _scene->Roots()) _early.push_back(root->InstanceId());
}

void LateRoots::MoveTo(const Ptr<Scene>& scene) const {
  // Goes over a copy of the roots, since each move takes one out of the scene.
  for (engine::SceneObject* root : std::vector(_scene->Roots())) {
    if (std::ranges::find(_early, root->InstanceId()) == _early.end()) SceneWorld::Current().Move(*root, scene);
  }
}

}  // namespace vantor
