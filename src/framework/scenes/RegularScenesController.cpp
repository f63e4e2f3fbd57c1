/*
 * Loads and unloads scenes by name in two ways. LoadScene waits inside HeldScenes::Load, which
 * holds a scene only once it has come. The methods that return a SceneLoading start the engine's
 * load at once, hold its scene right away and leave the rest to Finish. Because of that early
 * hold, a later switch can drop a scene that is still loading: it leaves the list, and Finish
 * unloads it on arrival.
 */
#include "framework/scenes/RegularScenesController.h"

#include "engine/base/LogConsole.h"

namespace vantor {

using engine::Ptr;
using engine::Scene;
using engine::SceneLoading;
using engine::Task;

namespace {

engine::SceneWorld& World() { return engine::SceneWorld::Current(); }

}  // namespace

bool RegularScenesController::CanLoadScene(const std::string& name, bool setAsActiveScene) const {
  const Ptr<Scene> present = _scenes->Find(name);
  if (!present) return true;
  engine::LogWarning("Tried to load an already loaded scene " + name);
  if (setAsActiveScene) World().SetActive(present);
  return false;
}

bool RegularScenesController::CanUnloadScene(const std::string& name) const {
  if (_scenes->IsPersistent(name)) {
    engine::LogError("Tried to unload the persistent scene " + name +
                     ". Set a different active scene before unloading it");
    return false;
  }
  if (_scenes->Find(name)) return true;
  engine::LogWarning("Tried to unload a scene that was not loaded " + name);
  return false;
}

Task<> RegularScenesController::UnloadSceneAsync(std::string name) {
  // Is no coroutine, so that the check runs within the call. A refusal gives an empty Task, which
  // TransitionToSceneAsync reads as false.
  return CanUnloadScene(name) ? _scenes->Unload(_scenes->Find(name)) : Task<>();
}

Task<> RegularScenesController::UnloadScene(std::string name) {
  if (CanUnloadScene(name)) co_await _scenes->Unload(_scenes->Find(name));
}

Task<> RegularScenesController::LoadScene(std::string name, bool additive, bool setAsActiveScene) {
  if (!CanLoadScene(name, setAsActiveScene)) co_return;
  co_await _scenes->Load([name](bool isAdditive) { return World().Load(name, isAdditive); }, additive,
                         setAsActiveScene);
}

Ptr<SceneLoading> RegularScenesController::LoadSceneAsync(std::string name, bool additive, bool setAsActiveScene) {
  if (!CanLoadScene(name, setAsActiveScene)) return {};
  if (additive || !_scenes->Persistent()) return Load(std::move(name), additive, setAsActiveScene, ActiveScene());
  for (const Ptr<Scene>& scene : _scenes->AllButPersistent()) _scenes->Unload(scene).Forget();
  return Load(std::move(name), true, setAsActiveScene,
              _scenes->Persistent());  // the active one until the new one comes
}

Ptr<SceneLoading> RegularScenesController::Load(std::string name, bool additive, bool setAsActiveScene,
                                                Ptr<Scene> previous) {
  // Taken before the load starts, so that roots made from here on count as late.
  LateRoots late(std::move(previous));
  const auto loading = World().Load(name, additive);
  // Held before it has come, so that CanLoadScene refuses the same name during the load.
  _scenes->Add(loading->Scene());
  Finish(loading, std::move(late), setAsActiveScene).Forget();
  return loading;
}

Task<> RegularScenesController::Finish(Ptr<SceneLoading> loading, LateRoots late, bool setAsActiveScene) {
  const Ptr<Scene>& scene = loading->Scene();
  try {
    co_await loading->Done();
  } catch (...) {
    _scenes->Remove(scene);  // so that it can be tried again
    throw;
  }
  // Compares the scene itself, since after a switch the name can be missing or belong to a newer
  // load.
  if (_scenes->Find(scene->Name()) != scene) {
    co_await World().Unload(scene);
  } else if (setAsActiveScene && World().SetActive(scene)) {
    late.MoveTo(scene);
  }
}

Task<> RegularScenesController::TransitionToScene(std::string name) {
  // A refused unload only logs, and the new scene is loaded all the same.
  co_await UnloadScene(ActiveScene()->Name());
  co_await LoadScene(name, true, true);
}

Ptr<SceneLoading> RegularScenesController::TransitionToSceneAsync(std::string name) {
  const bool isUnloading = static_cast<bool>(UnloadSceneAsync(ActiveScene()->Name()));
  if (!CanLoadScene(name, true)) return {};
  // If the old scene goes, the persistent one takes in the new roots meanwhile. If the unload was
  // refused, the active scene stays and is the one to watch.
  return Load(std::move(name), true, true,
              isUnloading && _scenes->Persistent() ? _scenes->Persistent() : ActiveScene());
}

}  // namespace vantor
