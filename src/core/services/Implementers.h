#pragma once

#include "core/services/ServicesManager.h"

namespace vantor {

// For GetDependencyClasses: the service that implements an interface of an upper room, if there is one.
template <class I>
std::vector<const engine::TypeInfo*> ImplementerTypes() {
  const ServiceWrapper* service = ServicesManager::Instance().FindImplementer<I>();
  return service != nullptr ? std::vector{&service->Type()} : std::vector<const engine::TypeInfo*>();
}

}  // namespace vantor
