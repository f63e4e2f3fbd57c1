/*
 * Loads and unloads scenes by address, leaving to HeldScenes which of them are loaded and which
 * one is persistent. Requests that don't fit the current state are logged and end without an
 * exception.
 */
#include "framework/scenes/AddressablesScenesController.h"

#include "engine/base/LogConsole.h"
#include "engine/content/AssetLoader.h"

namespace vantor {

using engine::Ptr;
using engine::SceneLoading;
using engine::Task;

// The address is taken by value because the coroutine may outlive the caller's string.
Task<> AddressablesScenesController::LoadScene(std::string address, bool additive, bool setAsActiveScene) {
  if (_scenes->Find(address)) {
    engine::LogWarning("Tried to load an already loaded scene " + address);
    co_return;
  }
  co_await _scenes->Load(
      [address](bool isAdditive) { return engine::AssetLoader::Current().LoadScene(address, isAdditive); }, additive,
      setAsActiveScene);
}

Task<> AddressablesScenesController::UnloadScene(std::string address) {
  const auto scene = _scenes->Find(address);
  if (scene && scene == _scenes->Persistent()) {
    engine::LogError("Tried to unload the persistent scene " + address + ".");
  } else if (scene) {
    co_await _scenes->Unload(scene);
  } else {
    engine::LogWarning("Tried to unload a scene not loaded " + address);
  }
}

Task<> AddressablesScenesController::TransitionToScene(std::string address) {
  // A persistent active scene is only reported here and stays, and the new one is loaded beside
  // it.
  co_await UnloadScene(ActiveScene()->Name());
  co_await LoadScene(address, true, true);
}

Ptr<SceneLoading> AddressablesScenesController::TransitionToSceneAsync(std::string) {
  throw engine::NotImplementedError("TransitionToSceneAsync");
}
Ptr<SceneLoading> AddressablesScenesController::LoadSceneAsync(std::string, bool, bool) {
  throw engine::NotImplementedError("LoadSceneAsync");
}
Task<> AddressablesScenesController::UnloadSceneAsync(std::string) {
  // Without co_await or co_return this is a plain function, so it throws at the call and not when
  // the task is awaited.
  throw engine::NotImplementedError("UnloadSceneAsync");
}

}  // namespace vantor
