/*
 * Keeps a table of managers for each scene, keyed by their exact type. A manager enters itself
 * when enabled and leaves when disabled, and an unloaded scene takes its whole table with it.
 * Lookups see only the table of the active scene and give an empty reference when it has no match,
 * which Get turns into an exception.
 */
#include "framework/managers/Managers.h"

#include "engine/base/LogConsole.h"
#include "engine/types/Describe.h"

namespace vantor {

void AManager::Describe(engine::TypeBuilder& type) {
  type.Class<AManager>("Game.Core.Managers.AManager").Base<engine::Component>();
}

void AManager::OnEnable() {
  // The locator must be available by now: without it the manager stays unregistered, at least
  // until it is enabled again.
  if (const auto& locator = _managersLocatorService.TryCache()) locator->Register(*this);
}
void AManager::OnDisable() {
  if (const auto& locator = _managersLocatorService.TryCache()) locator->Unregister(*this);
}

void ManagersLocatorService::Describe(engine::TypeBuilder& type) {
  type.Class<ManagersLocatorService>("Game.Core.Managers.ManagersLocatorService").Base<IService>();
}

engine::Task<ServiceInitializationResponse> ManagersLocatorService::AsyncInit() {
  auto& unloaded = engine::SceneWorld::Current().Unloaded;
  // Removing first keeps a repeated initialisation from registering the handler twice.
  unloaded.Remove(this, &ManagersLocatorService::SceneUnloaded);
  unloaded.Add(this, &ManagersLocatorService::SceneUnloaded);
  co_return ServiceInitializationResponse::Success;
}

void ManagersLocatorService::SceneUnloaded(const engine::Ptr<engine::Scene>& scene) { _sceneManagers.erase(scene); }

void ManagersLocatorService::Register(AManager& manager) {
  const engine::Ptr<engine::Scene> scene = manager.Owner().Scene().Lock();
  // Creates the scene's table on first use. try_emplace leaves an existing entry as it is, so the
  // first manager stays, and registering the same one again is no error.
  const auto [entry, isNew] = _sceneManagers[scene].try_emplace(&manager.Type(), &manager);
  if (isNew || entry->second == &manager) return;
  engine::LogError("Manager of type " + std::string(manager.Type().ShortName()) + " already registered in scene " +
                   scene->Name());
}

void ManagersLocatorService::Unregister(AManager& manager) {
  // Uses find, since the index operator would add an empty table for a scene that has none.
  const auto managers = _sceneManagers.find(manager.Owner().Scene().Lock());
  if (managers != _sceneManagers.end()) managers->second.erase(&manager.Type());
}

engine::Ref<AManager> ManagersLocatorService::Find(const engine::TypeInfo& type) const {
  const auto managers = _sceneManagers.find(engine::SceneWorld::Current().Active());
  if (managers == _sceneManagers.end()) return {};
  const auto manager = managers->second.find(&type);
  return manager != managers->second.end() ? manager->second : engine::Ref<AManager>();
}

void ManagersLocatorService::ThrowNotFound(const engine::TypeInfo& type) {
  throw engine::KeyNotFoundError("Manager of type " + std::string(type.ShortName()) + " not found");
}

}  // namespace vantor
