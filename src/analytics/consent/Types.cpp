/*
 * Registers the consent classes with the engine's type registry: first the storage, services and
 * developer command, then the popup configuration with its pages and line behaviours.
 */
#include "analytics/consent/GDPRManager.h"
#include "analytics/consent/GdprConfig.h"
#include "analytics/consent/GdprPopupBehaviour.h"
#include "analytics/consent/IdfaManager.h"

namespace vantor {

void RegisterAnalyticsConsentTypes() {
  engine::TypeRegistry& types = engine::TypeRegistry::Current();
  types.Add<ConsentStorage, GDPRManager, PrivacyService, IdfaManager, PrivacyCommand>();
  types
      .Add<GdprConfig, GdprPopupBehaviour, FirstPage, MainPage, PartnersPage, PurposeBehaviour, PartnerLineBehaviour>();
}

}  // namespace vantor
