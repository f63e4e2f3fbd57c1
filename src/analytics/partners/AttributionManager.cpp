/*
 * Decides whether a conversion value may still be told to the system, passes it on and keeps what
 * was accepted. AsyncInit loads the stored value and, on an affected platform within the first
 * day, creates a controller from the remote settings. Values go through SetConversionValue, which
 * stores and reports them only after the system has taken them.
 */
#include "analytics/partners/AttributionManager.h"

#include <algorithm>

#include "analytics/partners/ConversionValueControllers.h"
#include "configuration/remote/IRemoteSettings.h"
#include "core/services/ServicesManager.h"
#include "engine/system/Device.h"
#include "engine/types/Describe.h"
#include "framework/analytics/AnalyticsObject.h"
#include "framework/analytics/AnalyticsService.h"
#include "framework/storage/DataCacheLocal.h"
#include "session/tracker/SessionTrackerService.h"

namespace vantor {

using engine::Task;

namespace {

struct ConversionValueRemoteSettings {
  static void Describe(engine::TypeBuilder& type) {
    type.Class<ConversionValueRemoteSettings>().Field("conversion_value",
                                                      &ConversionValueRemoteSettings::conversion_value);
  }
  ConversionValueConfig conversion_value;
};

}  // namespace

void AttributionManager::Describe(engine::TypeBuilder& type) {
  type.Class<AttributionManager>("Zelkor.Attribution.AttributionManager")
      .Base<IService>()
      .Base<IServiceWithDependencies>()
      .Base<IInitSensitiveService>();
}

// Defined here, where the controller's type is complete; the header only declares it.
AttributionManager::~AttributionManager() = default;

std::vector<const engine::TypeInfo*> AttributionManager::GetDependencyClasses() const {
  auto classes = ServiceTypes<AnalyticsService, DataCacheLocal, SessionTrackerService>();
  // AsyncInit reads the remote settings, so whatever they depend on is a dependency of this
  // service as well.
  std::ranges::copy(IRemoteSettings::DependencyClasses(), std::back_inserter(classes));
  return classes;
}

Task<ServiceInitializationResponse> AttributionManager::AsyncInit() {
  BindService(_analytics);
  BindService(_dataCache);
  BindService(_sessionTracker);
  // Read before the context setter is added and the controller starts, as both build on it.
  // Without a stored value it is -1.
  _conversionValue = _dataCache->GetInt(CONVERSION_VALUE_CACHE_KEY, -1);
  _analytics->AddEventContextSetter("AttributionManager", {this, &AttributionManager::SetEventContext});
  _nativeAttribution = GetNativeAttribution();
  if (_nativeAttribution->IsAffected() && !HasExpired()) {
    _nativeAttribution->Init(_analytics);
    const auto config = IRemoteSettings::Get<ConversionValueRemoteSettings>().conversion_value;
    _conversionValueController = AbstractConversionValueController::Create(*this, config);
    if (_conversionValueController) _conversionValueController->InitConversionValue();
  }
  co_return ServiceInitializationResponse::Success;
}

void AttributionManager::ResetService() {
  // The member is emptied before Dispose, so nothing called from there finds the old controller.
  if (const auto controller = std::exchange(_conversionValueController, {})) controller->Dispose();
  _analytics = {};
  _dataCache = {};
}

engine::Ptr<INativeAttribution> AttributionManager::GetNativeAttribution() {
  if (engine::Device::Current().platform == "iOS") return engine::New<iOSAttribution>();
  return engine::New<DisabledAttribution>();
}

bool AttributionManager::HasExpired() const {
  // Exactly 24 hours, 86400000 milliseconds, still count as the first day.
  return _sessionTracker->GetMillisecondsTimeSinceInstall() > 24 * 60 * 60 * 1000;
}

Task<> AttributionManager::SetConversionValue(int value, CoarseConversionValue coarse) {
  // The value is compared before it is clamped: with -1 stored, 0 passes and is sent as 1. With 63
  // stored, 70 passes too, is sent as 63, and ends below if the system answers 63.
  if (!_nativeAttribution->IsAffected() || value <= _conversionValue) co_return;
  const int accepted = co_await _nativeAttribution->SetConversionValue(std::clamp(value, 1, 63), coarse);
  // -1 means that the system took nothing. The cache is checked because ResetService may have
  // emptied it, and the analytics with it, during the wait.
  if (accepted == -1 || accepted == _conversionValue || !_dataCache) co_return;
  _conversionValue = accepted;
  _dataCache->SetInt(CONVERSION_VALUE_CACHE_KEY, accepted);
  Report(accepted, coarse);
}

void AttributionManager::Report(int value, CoarseConversionValue coarse) const {
  const auto& controller = _conversionValueController;
  // A value can be set without a controller, for instance after the first day; its version and
  // formula are then N/D.
  const std::string version = controller ? controller->Version() : "N/D";
  const std::string formula = controller ? controller->Formula() : "N/D";
  _analytics->SetUserProperty("conversion value", value);
  _analytics->SetUserProperty("coarse conversion value", coarse);
  _analytics->SetUserProperty("conv value version", version);
  _analytics->SetUserProperty("conv value formula", formula);
  _analytics->SendEvent("conversion value update",
                        {{"conversion_value", value}, {"formula", formula}, {"version", version}, {"coarse", coarse}});
}

void AttributionManager::TriggerConversionValue(float adLtv, float iapLtv) {
  // There is no controller on other platforms, after the first day or after a reset, and the call
  // then does nothing.
  if (!_conversionValueController) return;
  _conversionValueController->SetLtv(adLtv, iapLtv);
  _conversionValueController->ProcessConversionValue();
}

void AttributionManager::SetEventContext(AnalyticsObject& item) {
  // The value is read anew for each event, so one sent before the system accepts a first value
  // carries -1.
  AddParameter(item.Parameters(), "conversion_value", _conversionValue);
}

}  // namespace vantor
