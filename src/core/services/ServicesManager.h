#pragma once

#include <unordered_map>

#include "core/services/ServiceWrapper.h"
#include "engine/base/Cancellation.h"
#include "engine/types/Type.h"

namespace vantor {

// Others compare these numbers; 5 is free.
ENGINE_ENUM(ServicesLocatorStatus, NOT_STARTED, INSTANTIATING, INSTANTIATED, INITIALIZING, INITIALIZED, FAILED = 6);

// The registry through which all code finds services. The start-up fills it.
class ServicesManager {
 public:
  static ServicesManager& Instance();

  // A service that has been initialised; none, after a word to the log, when it isn't there yet. After a reset that is
  // a CancelledError until all are back, which ends the tasks of before.
  template <class T>
  engine::Ref<T> GetService(bool skipInitializedCheck = false) const {
    return engine::Ref<T>(Cast<T>(Find(engine::TypeInfoOf<T>(), skipInitializedCheck)));
  }
  // The same without a word, for those who can do without it.
  template <class T>
  engine::Ref<T> TryGetService() const {
    const ServiceWrapper* wrapper = FindWrapper(engine::TypeInfoOf<T>());
    const bool ready = wrapper != nullptr && wrapper->Status() == ServiceStatus::SUCCESS;
    return engine::Ref<T>(ready ? Cast<T>(wrapper->Instance().Get()) : nullptr);
  }
  template <class T>
  bool IsServiceRegistered() const {
    return _servicesByType.contains(&engine::TypeInfoOf<T>());
  }

  // UNKNOWN, after a word to the log, for what isn't registered.
  ServiceStatus GetServiceStatus(const engine::TypeInfo& type) const;
  template <class T>
  ServiceStatus GetServiceStatus() const {
    return GetServiceStatus(engine::TypeInfoOf<T>());
  }

  // The status in which the service's initialisation ends, also when that has not begun. The token is looked at when it
  // has ended, and cancels the answer.
  engine::Task<ServiceStatus> WaitForService(const engine::TypeInfo& type, engine::CancellationToken token = {}) const;
  template <class T>
  engine::Task<ServiceStatus> WaitForService(engine::CancellationToken token = {}) const {
    return WaitForService(engine::TypeInfoOf<T>(), std::move(token));
  }
  engine::Task<std::vector<ServiceStatus>> WaitForServices(const std::vector<const engine::TypeInfo*>& types) const;

  // --- for the start-up ---

  // Throws DuplicateKeyError when the type is registered already.
  void RegisterService(const engine::TypeInfo& type, engine::Ptr<ServiceWrapper> service);
  void ResetServicesRegistry();
  const std::vector<engine::Ptr<ServiceWrapper>>& Services() const { return _services; }
  ServiceWrapper* FindWrapper(const engine::TypeInfo& type) const;  // none, without a word, when it isn't registered

  ServicesLocatorStatus Status() const { return _status; }
  void SetStatus(ServicesLocatorStatus status) {
    _status = status;
    _isReset &= status < ServicesLocatorStatus::INITIALIZED;
  }
  void BeginReset() { _isReset = true; }
  bool IsInitialized() const { return _status == ServicesLocatorStatus::INITIALIZED; }
  float InitProgress() const { return _initProgress; }  // 0 to 1
  void SetInitProgress(float progress) { _initProgress = progress; }

 private:
  ServiceWrapper* GetServiceWrapper(const engine::TypeInfo& type) const;
  IService* Find(const engine::TypeInfo& type, bool skipInitializedCheck) const;
  template <class T>
  static T* Cast(IService* service) {
    T* typed = dynamic_cast<T*>(service);
    if (typed == nullptr && service != nullptr) {
      throw engine::InvalidCastError("The service isn't a " + engine::TypeInfoOf<T>().FullName());
    }
    return typed;
  }

  std::vector<engine::Ptr<ServiceWrapper>> _services;
  std::unordered_map<const engine::TypeInfo*, ServiceWrapper*> _servicesByType;
  ServicesLocatorStatus _status = ServicesLocatorStatus::NOT_STARTED;
  float _initProgress = 0;
  bool _isReset = false;  // and not all have started again
};

// A field that finds its service at first use and keeps it.
template <class T>
class CachedService {
 public:
  const engine::Ref<T>& Cache() const {
    if (!_service) _service = ServicesManager::Instance().GetService<T>();
    return _service;
  }
  // None, without a word to the log, when the service isn't there yet.
  const engine::Ref<T>& TryCache() const {
    if (!_service) _service = ServicesManager::Instance().TryGetService<T>();
    return _service;
  }
  T* operator->() const { return Cache().operator->(); }
  T& operator*() const { return *Cache(); }
  explicit operator bool() const { return static_cast<bool>(Cache()); }

 private:
  mutable engine::Ref<T> _service;
};

// For use inside AsyncInit, with a field and a service that is among the dependencies.
template <class T>
void BindService(engine::Ref<T>& field) {
  field = ServicesManager::Instance().GetService<T>();
}

// The list that GetDependencyClasses answers.
template <class... T>
std::vector<const engine::TypeInfo*> ServiceTypes() {
  return {&engine::TypeInfoOf<T>()...};
}

}  // namespace vantor
