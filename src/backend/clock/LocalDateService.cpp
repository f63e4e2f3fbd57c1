#include "backend/clock/LocalDateService.h"

#include "core/services/ServicesManager.h"
#include "engine/base/App.h"
#include "engine/types/Describe.h"
#include "framework/analytics/AnalyticsObject.h"
#include "framework/analytics/AnalyticsService.h"

namespace vantor {

void LocalDateService::Describe(engine::TypeBuilder& type) {
  type.Class<LocalDateService>("Zelkor.Date.Utilities.LocalDateService").Base<IService>();
}

std::vector<const engine::TypeInfo*> LocalDateService::GetDependencyClasses() const {
  return ServiceTypes<AnalyticsService>();
}

engine::Task<ServiceInitializationResponse> LocalDateService::AsyncInit() {
  BindService(_analytics);
  co_await UpdateRealTime();
  _focusChanged = engine::App::Current().FocusChanged.Subscribe(this, &LocalDateService::OnFocusChanged);
  _analytics->AddEventContextSetter("LocalDateService", {this, &LocalDateService::SetContext});
  co_return ServiceInitializationResponse::Success;
}

engine::Task<> LocalDateService::UpdateRealTime() {
  const engine::Clock& clock = engine::App::Current().Clock();
  SetLocalClock(clock.LocalNow());
  SetUtcClock(clock.UtcNow());
  TriggerOnTimeUpdated();
  co_return;
}

void LocalDateService::OnFocusChanged(bool hasFocus) {
  if (hasFocus) UpdateRealTime().Forget();
}

void LocalDateService::SetContext(AnalyticsObject& item) {
  const double moment = item.RealTimeSinceStartup();
  AddParameter(item.Parameters(), "date", DateTextForAnalytics(GetUtcDateAtSecondsSinceStartup(moment, false)));
  AddParameter(item.Parameters(), "local_date", DateTextForAnalytics(GetDateAtSecondsSinceStartup(moment, false)));
}

}  // namespace vantor
