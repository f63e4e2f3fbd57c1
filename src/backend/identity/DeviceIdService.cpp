/*
 * Settles on an identifier for the device and hands it to analytics and to the link formatter. An
 * identifier set before the start is kept, otherwise the system's own id takes its place. The
 * start also asks a platform plugin for the app set id and reports the outcome as an event, where
 * a failure is data and does not stop the start.
 */
#include "backend/identity/DeviceIdService.h"

#include "backend/identity/SharedDataService.h"
#include "backend/online/LinkFormatterService.h"
#include "backend/platform/Plugins.h"
#include "core/log/ZelLog.h"
#include "core/services/ServicesManager.h"
#include "engine/system/Device.h"
#include "engine/types/Describe.h"
#include "framework/analytics/AnalyticsObject.h"
#include "framework/analytics/AnalyticsService.h"

namespace vantor {

namespace {

constexpr const char* kEmitter = "DeviceIdService";
constexpr const char* ANALYTICS_ATTRIBUTE_DEVICE_ID = "zelkor_device_id";
constexpr const char* ANALYTICS_ATTRIBUTE_SYSTEM_DEVICE_ID = "system_device_id";
constexpr const char* APP_SET_ID = "ggl_app_set_id";  // the event and the user property
constexpr const char* NATIVE_ERROR_TEXT = "NATIVE_ERROR";
constexpr const char* EMPTY_ID_ERROR = "EMPTY_ID_ERROR";
constexpr const char* BRIDGE_ERROR_TEXT = "ENGINE_ERROR";

const std::string& SystemDeviceId() { return engine::Device::Current().UniqueId(); }

// The platform's id for all applications of one maker on this device, or one of the error texts.
engine::Task<std::string> GetAppSetId() {
  try {
    PluginReply reply = co_await Plugins::Current().Ask("vantor.plugins.AppSetGetter", "getAppSetId");
    // An empty reply becomes an error text, so the caller has a single string to look at in every
    // case.
    co_return reply.text.empty() ? EMPTY_ID_ERROR : std::move(reply.text);
  } catch (const engine::Error& error) {
    ZelLog::Error(kEmitter, error.Message());
    co_return BRIDGE_ERROR_TEXT;
  }
}

}  // namespace

void DeviceIdService::Describe(engine::TypeBuilder& type) {
  type.Class<DeviceIdService>("Zelkor.Identifier.Device.DeviceIdService").Base<IService>();
}

std::vector<const engine::TypeInfo*> DeviceIdService::GetDependencyClasses() const {
  return ServiceTypes<AnalyticsService, LinkFormatterService, SharedDataService>();
}

engine::Task<ServiceInitializationResponse> DeviceIdService::AsyncInit() {
  BindService(_analytics);
  engine::Ref<LinkFormatterService> linkFormatter;
  BindService(linkFormatter);
  // Empty on a first start and after ResetService; a value from SetDeviceIdentifier wins over the
  // system's id.
  if (_deviceIdentifier.empty()) _deviceIdentifier = SystemDeviceId();
  _analytics->SetUserProperty(ANALYTICS_ATTRIBUTE_SYSTEM_DEVICE_ID, SystemDeviceId());
  _analytics->SetUserProperty(ANALYTICS_ATTRIBUTE_DEVICE_ID, _deviceIdentifier);
  co_await ReportAppSetId();
  _analytics->AddEventContextSetter("DeviceIdentifier", {this, &DeviceIdService::SetEventContext});
  // Reads the identifier when a link is formatted, so one that is set after the start is used too.
  linkFormatter->AddTemplatedValue("DEVICE_ID", [self = engine::Ref(this)] { return self->_deviceIdentifier; });
  linkFormatter->AddTemplatedValue("SYSTEM_DEVICE_ID", SystemDeviceId);
  co_return ServiceInitializationResponse::Success;
}

engine::Task<> DeviceIdService::ReportAppSetId() {
  const std::string id = co_await GetAppSetId();
  ZEL_LOG(INFO, kEmitter, "AppSetId: " + id);
  // Ids and errors arrive in the same string, so only comparing with the known texts tells them
  // apart. An error text missing from this list would be stored as the user's id.
  const bool isError = id == NATIVE_ERROR_TEXT || id == EMPTY_ID_ERROR || id == BRIDGE_ERROR_TEXT;
  AnalyticsContext context{{"success", !isError}};
  if (isError) {
    context.AddParameter("error", id);
  } else {
    _analytics->SetUserProperty(APP_SET_ID, id);
  }
  // Sent in both cases: success is true with an id, or false with the error text beside it.
  _analytics->SendEvent(APP_SET_ID, context);
}

// Reads the current identifier for each event, whereas the user property keeps the value that
// AsyncInit gave it.
void DeviceIdService::SetEventContext(AnalyticsObject& item) {
  AddParameter(item.Parameters(), ANALYTICS_ATTRIBUTE_DEVICE_ID, _deviceIdentifier);
  AddParameter(item.Parameters(), ANALYTICS_ATTRIBUTE_SYSTEM_DEVICE_ID, SystemDeviceId());
}

}  // namespace vantor
