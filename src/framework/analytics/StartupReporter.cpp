/*
 * Passes reports of the start-up on to the analytics centre, if there is one.
 */
#include "framework/analytics/StartupReporter.h"

#include "core/services/GetService.h"
#include "framework/analytics/AnalyticsService.h"

namespace vantor {

// The first call fixes the answer, so it must come before anything is stored.
void StartupReporter::StartupBegins() { AnalyticsService::IsFreshInstall(); }

engine::Task<bool> StartupReporter::WaitForCentre() {
  const ServicesManager& services = ServicesManager::Instance();
  // The registration is checked first, so that nobody waits for a centre that was not registered.
  co_return services.IsServiceRegistered<AnalyticsService>() &&
      co_await services.WaitForService<AnalyticsService>() == ServiceStatus::SUCCESS;
}

bool StartupReporter::SendEvent(std::string name, Parameters parameters) {
  const auto centre = TryGetService<AnalyticsService>();
  if (!centre) return false;
  AnalyticsContext context;
  for (const auto& [key, value] : parameters) context.Add({{key, value}});
  centre->SendEvent(std::move(name), context);
  return true;
}

}  // namespace vantor
