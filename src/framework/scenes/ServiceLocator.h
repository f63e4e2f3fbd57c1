#pragma once

#include <typeindex>
#include <unordered_map>

#include "engine/base/App.h"

namespace vantor {

// One object for each class, and a way to dispose of them all. It knows nothing of start-ups: what has one is a service
// of ServicesManager.
class ServiceLocator {
 public:
  // Throws DuplicateKeyError when the class has one already; or disposes of that one, when told to overwrite.
  template <class T>
  static void RegisterService(engine::Ptr<T> service, bool overwrite = false) {
    if (overwrite) UnregisterService<T>();
    Entry entry{service, [service] { service->Dispose(); }};
    if (!Services().emplace(typeid(T), std::move(entry)).second) throw engine::DuplicateKeyError(typeid(T).name());
  }
  template <class T>
  static void RegisterService() {
    RegisterService(engine::New<T>());
  }
  template <class T>
  static engine::Ptr<T> GetService() {
    const auto found = Services().find(typeid(T));
    return found != Services().end() ? engine::As<T>(found->second.service) : nullptr;
  }
  template <class T>
  static bool HasService() {
    return Services().contains(typeid(T));
  }
  template <class T>
  static void UnregisterService() {
    if (const auto entry = Services().extract(typeid(T))) entry.mapped().dispose();
  }
  static void UnregisterAll() {
    for (const auto& [type, entry] : std::exchange(Services(), {})) entry.dispose();
  }

 private:
  struct Entry {
    engine::Ptr<engine::Shared> service;
    std::function<void()> dispose;
  };
  using Map = std::unordered_map<std::type_index, Entry>;
  static Map& Services() { return engine::App::Current().Static<Map>(); }
};

}  // namespace vantor
