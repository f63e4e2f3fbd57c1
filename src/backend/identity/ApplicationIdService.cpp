/*
 * Attaches the application's slug, entity id and version to analytics in two ways: once as user
 * properties at the start, and again on each event through a context setter. The values come from
 * ApplicationIdStatic and are not kept here.
 */
#include "backend/identity/ApplicationIdService.h"

#include "backend/clients/ApplicationIdStatic.h"
#include "core/services/ServicesManager.h"
#include "engine/types/Describe.h"
#include "framework/analytics/AnalyticsObject.h"
#include "framework/analytics/AnalyticsService.h"

namespace vantor {

void ApplicationIdService::Describe(engine::TypeBuilder& type) {
  type.Class<ApplicationIdService>("Zelkor.AppId.ApplicationIdService").Base<IService>();
}

std::vector<const engine::TypeInfo*> ApplicationIdService::GetDependencyClasses() const {
  return ServiceTypes<AnalyticsService>();
}

engine::Task<ServiceInitializationResponse> ApplicationIdService::AsyncInit() {
  engine::Ref<AnalyticsService> analytics;
  // Bound to a local, as the service needs analytics only during the start; afterwards analytics
  // calls back through the setter registered below.
  BindService(analytics);
  analytics->SetUserProperty("app_slug", ApplicationIdStatic::AppSlug());
  analytics->SetUserProperty("entity_id", ApplicationIdStatic::EntityId());
  analytics->SetUserProperty("app_version", ApplicationIdStatic::Version());
  analytics->AddEventContextSetter("ApplicationIdService", {this, &ApplicationIdService::SetEventContext});
  co_return ServiceInitializationResponse::Success;
}

void ApplicationIdService::SetEventContext(AnalyticsObject& item) {
  AddParameter(item.Parameters(), "app_slug", ApplicationIdStatic::AppSlug());
  AddParameter(item.Parameters(), "entity_id", ApplicationIdStatic::EntityId());
  AddParameter(item.Parameters(), "app_version", ApplicationIdStatic::Version());
  // The build number goes with the events only; AsyncInit sets no user property for it.
  AddParameter(item.Parameters(), "app_build", ApplicationIdStatic::BuildNumber());
}

}  // namespace vantor
