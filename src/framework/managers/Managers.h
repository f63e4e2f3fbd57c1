#pragma once

#include <map>
#include <unordered_map>

#include "core/services/ServicesManager.h"
#include "engine/scene/Scene.h"

namespace vantor {

class ManagersLocatorService;

// A component that exists once in a scene and serves the rest of it. It can be found while it is enabled. Derived
// classes leave OnEnable and OnDisable alone.
class AManager : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnEnable() final;
  void OnDisable() final;

 private:
  CachedService<ManagersLocatorService> _managersLocatorService;
};

// Finds the managers of the active scene, by their exact class.
class ManagersLocatorService : public engine::Shared, public IService {
 public:
  static void Describe(engine::TypeBuilder& type);
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override { _sceneManagers.clear(); }

  // The first manager of a class in a scene stays; a second one is told to the log.
  void Register(AManager& manager);
  // Takes out whichever manager of this class the scene has.
  void Unregister(AManager& manager);

  // None when the active scene has no such manager.
  template <class T>
  engine::Ref<T> TryGet() const {
    return engine::As<T>(Find(engine::TypeInfoOf<T>()));
  }
  template <class T>
  engine::Ref<T> Get() const {
    engine::Ref<T> manager = TryGet<T>();
    if (!manager) ThrowNotFound(engine::TypeInfoOf<T>());
    return manager;
  }

 private:
  using SceneManagers = std::unordered_map<const engine::TypeInfo*, engine::Ref<AManager>>;
  engine::Ref<AManager> Find(const engine::TypeInfo& type) const;
  [[noreturn]] static void ThrowNotFound(const engine::TypeInfo& type);
  void SceneUnloaded(const engine::Ptr<engine::Scene>& scene);

  std::map<engine::Ptr<engine::Scene>, SceneManagers> _sceneManagers;
};

// A field that finds its manager at first use and keeps it while it lives.
template <class T>
class CachedManager {
 public:
  const engine::Ref<T>& Cache() const {
    if (_cache) return _cache;
    if (const auto& locator = _managersLocatorService.TryCache()) _cache = locator->template TryGet<T>();
    return _cache;
  }
  T* operator->() const { return Cache().operator->(); }
  T& operator*() const { return *Cache(); }
  explicit operator bool() const { return static_cast<bool>(Cache()); }

 private:
  CachedService<ManagersLocatorService> _managersLocatorService;
  mutable engine::Ref<T> _cache;
};

}  // namespace vantor
