/*
 * Loads and unloads scenes for callers with callbacks. A refused request is logged and called back
 * at once through Refuse, while an accepted one becomes a coroutine in _coroutineRunner that calls
 * back at its end. The variant for addresses overrides the inner Load, which then goes through
 * HeldScenes::Load and spares the persistent scene.
 */
#include "framework/scenes/SceneManagementService.h"

#include "engine/base/LogConsole.h"
#include "engine/content/AssetLoader.h"
#include "framework/scenes/ServiceLocator.h"

namespace vantor {

using engine::Task;

namespace {

engine::SceneWorld& World() { return engine::SceneWorld::Current(); }

void Refuse(std::string why, const ISceneManagementService::Callback& callback) {
  engine::LogError(std::move(why));
  if (callback) callback();
}

}  // namespace

void SceneManagementService::TransitionToScene(std::string name, Callback callback) {
  // The load starts from the unload's callback. When the active scene is the persistent one, the
  // unload is refused but calls back too, so the new scene is loaded beside it.
  UnloadScene(ActiveScene()->Name(), [this, name, callback] { LoadScene(name, true, true, callback); });
}

void SceneManagementService::LoadScene(std::string name, bool additive, bool setActive, Callback callback) {
  if (_scenes->Find(name)) return Refuse("Tried to load an already loaded scene " + name, callback);
  // The lambda refers to the parameters of this call, so the runner has to call it before
  // StartCoroutine returns. Load takes its own copies.
  _coroutineRunner.StartCoroutine(this, [&] { return Load(name, additive, setActive, callback); });
}

void SceneManagementService::UnloadScene(std::string name, Callback callback) {
  // Letter case doesn't matter here, whereas the variant for addresses compares exactly.
  Unload(name, _scenes->IsPersistent(name), " Set a different active scene before unloading it", callback);
}

void SceneManagementService::Unload(const std::string& name, bool isPersistent, std::string_view advice,
                                    const Callback& callback) {
  if (isPersistent) {
    return Refuse("Tried to unload the persistent scene " + name + "." + std::string(advice), callback);
  }
  const auto scene = _scenes->Find(name);
  if (!scene) return Refuse("Tried to unload a scene not loaded " + name, callback);
  _coroutineRunner.StartCoroutine(this, [&] { return Unload(scene, callback); });
}

Task<> SceneManagementService::Load(std::string name, bool additive, bool setActive, Callback callback) {
  const LateRoots late(ActiveScene());
  const auto loading = World().Load(name, additive);
  co_await loading->Done();
  _scenes->Add(loading->Scene());
  if (setActive) World().SetActive(loading->Scene());
  late.MoveTo(ActiveScene());
  if (callback) callback();
}

Task<> SceneManagementService::Unload(engine::Ptr<engine::Scene> scene, Callback callback) {
  co_await World().Unload(scene);
  if (callback) callback();
}

void SceneManagementService::Dispose() {
  _coroutineRunner.Dispose();
  _scenes->Clear();
}

// --- by address ---

void AddressablesSceneManagementService::UnloadScene(std::string address, Callback callback) {
  const auto& persistent = _scenes->Persistent();
  Unload(address, persistent && persistent->Name() == address, "", callback);
}

Task<> AddressablesSceneManagementService::Load(std::string address, bool additive, bool setActive, Callback callback) {
  // A load that replaces the others makes its scene the active one even without setActive.
  co_await _scenes->Load(
      [address](bool isAdditive) { return engine::AssetLoader::Current().LoadScene(address, isAdditive); }, additive,
      setActive || !additive);
  if (callback) callback();
}

void AddressablesSceneManagementService::RestartGame() {
  ServiceLocator::UnregisterAll();
  World().BeginAnew();
}

}  // namespace vantor
