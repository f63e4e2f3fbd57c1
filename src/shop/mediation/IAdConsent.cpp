/*
 * Hands both questions to the implementer lookup, so that callers needn't know which class
 * answers.
 */
#include "shop/mediation/IAdConsent.h"

#include "core/services/Implementers.h"

namespace vantor {

IAdConsent* IAdConsent::Find() { return FindImplementer<IAdConsent>(); }

std::vector<const engine::TypeInfo*> IAdConsent::DependencyClasses() { return ImplementerTypes<IAdConsent>(); }

}  // namespace vantor
