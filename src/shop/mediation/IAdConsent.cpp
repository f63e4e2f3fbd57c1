#include "shop/mediation/IAdConsent.h"

#include "core/services/Implementers.h"

namespace vantor {

IAdConsent* IAdConsent::Find() {
  const ServiceWrapper* service = ServicesManager::Instance().FindImplementer<IAdConsent>();
  return service != nullptr ? dynamic_cast<IAdConsent*>(service->Instance().Get()) : nullptr;
}

std::vector<const engine::TypeInfo*> IAdConsent::DependencyClasses() { return ImplementerTypes<IAdConsent>(); }

}  // namespace vantor
