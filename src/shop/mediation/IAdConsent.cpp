#include "shop/mediation/IAdConsent.h"

#include "core/services/ServicesManager.h"

namespace vantor {

IAdConsent* IAdConsent::Find() {
  const ServiceWrapper* service = ServicesManager::Instance().FindImplementer<IAdConsent>();
  return service != nullptr ? dynamic_cast<IAdConsent*>(service->Instance().Get()) : nullptr;
}

std::vector<const engine::TypeInfo*> IAdConsent::DependencyClasses() {
  const ServiceWrapper* service = ServicesManager::Instance().FindImplementer<IAdConsent>();
  return service != nullptr ? std::vector{&service->Type()} : std::vector<const engine::TypeInfo*>();
}

}  // namespace vantor
