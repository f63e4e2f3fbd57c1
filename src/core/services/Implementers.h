#pragma once

#include "core/services/ServicesManager.h"

// For upper rooms, whose needs the service of a lower one fills. Without such a service all answer none, without a
// word.
namespace vantor {

template <class I>
const ServiceWrapper* FindImplementingService() {
  for (const auto& service : ServicesManager::Instance().Services()) {
    if (dynamic_cast<I*>(service->Instance().Get()) != nullptr) return service.Get();
  }
  return nullptr;
}

// Ready or not.
template <class I>
I* FindImplementer() {
  const ServiceWrapper* service = FindImplementingService<I>();
  return service != nullptr ? dynamic_cast<I*>(service->Instance().Get()) : nullptr;
}

// For GetDependencyClasses.
template <class I>
std::vector<const engine::TypeInfo*> ImplementerTypes() {
  const ServiceWrapper* service = FindImplementingService<I>();
  return service != nullptr ? std::vector{&service->Type()} : std::vector<const engine::TypeInfo*>();
}

}  // namespace vantor
