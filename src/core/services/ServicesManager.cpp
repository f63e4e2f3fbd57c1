/*
 * Keeps the registered services and answers questions about them by their type. The vector owns
 * the wrappers, while the map holds plain pointers to them for the lookup, so both must be filled
 * and cleared together. Lookups go through FindWrapper, which is silent, or GetServiceWrapper,
 * which logs why nothing was found; waiting builds on the wrapper's completion source.
 */
#include "core/services/ServicesManager.h"

#include "engine/base/App.h"
#include "engine/base/Waits.h"

namespace vantor {

using engine::Task;
using engine::TypeInfo;

ServicesManager& ServicesManager::Instance() { return engine::App::Current().Static<ServicesManager>(); }

void ServicesManager::RegisterService(const TypeInfo& type, engine::Ptr<ServiceWrapper> service) {
  // Entered in the map first, so that a duplicate throws before the vector has changed.
  if (!_servicesByType.emplace(&type, service.Get()).second) throw engine::DuplicateKeyError(type.FullName());
  _services.push_back(std::move(service));
}

// Leaves _isReset alone: BeginReset sets it, and SetStatus clears it from INITIALIZED upwards,
// which includes FAILED.
void ServicesManager::ResetServicesRegistry() {
  _servicesByType.clear();
  _services.clear();
  _status = ServicesLocatorStatus::INSTANTIATING;
  _initProgress = 0;
}

ServiceWrapper* ServicesManager::FindWrapper(const TypeInfo& type) const {
  const auto found = _servicesByType.find(&type);
  return found != _servicesByType.end() ? found->second : nullptr;
}

ServiceWrapper* ServicesManager::GetServiceWrapper(const TypeInfo& type) const {
  // An empty registry gets a message of its own, since then the type may well be a service that
  // just hasn't been registered yet.
  if (_services.empty()) {
    engine::LogError("[ServicesManager] Failed to get service '" + type.FullName() +
                     "' status, ServicesManager is not yet ready to provide services' statuses.");
    return nullptr;
  }
  if (ServiceWrapper* wrapper = FindWrapper(type)) return wrapper;
  engine::LogError("[ServicesManager] Type '" + type.FullName() + "' is not a service.");
  std::string available = "[ServicesManager] Available services are : ";
  for (const auto& service : _services) available += "\n" + service->Type().FullName();
  engine::LogError(std::move(available));
  return nullptr;
}

ServiceStatus ServicesManager::GetServiceStatus(const TypeInfo& type) const {
  const ServiceWrapper* wrapper = GetServiceWrapper(type);
  return wrapper != nullptr ? wrapper->Status() : ServiceStatus::UNKNOWN;
}

IService* ServicesManager::Find(const TypeInfo& type, bool skipInitializedCheck) const {
  // With skipInitializedCheck neither the status nor a reset matters, and an unregistered type
  // gives none without a log entry.
  if (!skipInitializedCheck && GetServiceStatus(type) != ServiceStatus::SUCCESS) {
    if (_isReset) throw engine::CancelledError("The services were reset, and " + type.FullName() + " isn't back yet.");
    engine::LogError("[ServicesManager] Failed to get service '" + type.FullName() + "', it's not initialized yet!");
    return nullptr;
  }
  const ServiceWrapper* wrapper = FindWrapper(type);
  return wrapper != nullptr && wrapper->Instance().IsAlive() ? wrapper->Instance().Get() : nullptr;
}

namespace {

// Takes the task and the token by value, because the coroutine outlives the call that started it.
Task<ServiceStatus> StatusOf(Task<ServiceInitializationResponse> init, engine::CancellationToken token) {
  const auto response = co_await init;
  token.ThrowIfCancellationRequested();
  co_return response.status;
}

}  // namespace

Task<ServiceStatus> ServicesManager::WaitForService(const TypeInfo& type, engine::CancellationToken token) const {
  ServiceWrapper* wrapper = GetServiceWrapper(type);
  if (wrapper == nullptr) return Task<ServiceStatus>::From(ServiceStatus::UNKNOWN);
  const ServiceStatus status = wrapper->Status();
  // A settled status is answered directly, without looking at the token. NOT_STARTED and
  // IN_PROGRESS wait for the source, which may belong to an attempt still to come.
  if (status == ServiceStatus::SUCCESS || status == ServiceStatus::FAILURE) return Task<ServiceStatus>::From(status);
  return StatusOf(wrapper->GetInitTaskCompletionSource(), std::move(token));
}

Task<std::vector<ServiceStatus>> ServicesManager::WaitForServices(const std::vector<const TypeInfo*>& types) const {
  std::vector<Task<ServiceStatus>> waits;
  for (const TypeInfo* type : types) waits.push_back(WaitForService(*type));
  return engine::WhenAll(std::move(waits));
}

}  // namespace vantor
