/*
 * Turns the course of the start-up into events for the reporter kept with the current app; with
 * none set, the calls do nothing. Events about single services wait until the analytics centre is
 * up, since it is itself one of the services being started. The closing event and the reset event
 * are tried at once, and a log line takes their place when they can't be sent.
 */
#include "framework/startup/StartupAnalytics.h"

#include "core/log/ZelLog.h"
#include "core/values/StringExtensions.h"
#include "engine/base/App.h"
#include "engine/base/NumberText.h"
#include "engine/types/ValueTypes.h"
#include "framework/startup/ServicesInitializer.h"

namespace vantor {

using engine::Value;
using Parameters = IStartupReporter::Parameters;

namespace {

constexpr const char* SERVICE_INITIALIZATION_COMPLETE = "single_service_initialization_complete";
constexpr const char* SERVICES_INITIALIZATION_COMPLETE = "all_services_initialization_complete";

// Gives a reference, so that SetReporter can replace what is held.
engine::Ptr<IStartupReporter>& Reporter() {
  struct Kept {
    engine::Ptr<IStartupReporter> reporter;
  };
  return engine::App::Current().Static<Kept>().reporter;
}

bool IsSensitive(const ServiceWrapper& service) {
  return dynamic_cast<IInitSensitiveService*>(service.Instance().Get()) != nullptr;
}

// Takes its arguments by value, because it can outlive the call that started it. When the centre
// can't be reached, the event is dropped without a log line.
engine::Task<> SendWhenReady(engine::Ptr<IStartupReporter> reporter, std::string name, Parameters parameters) {
  if (co_await reporter->WaitForCentre()) reporter->SendEvent(std::move(name), std::move(parameters));
}

}  // namespace

void StartupAnalytics::SetReporter(engine::Ptr<IStartupReporter> reporter) { Reporter() = std::move(reporter); }

void StartupAnalytics::StartupBegins() {
  if (Reporter()) Reporter()->StartupBegins();
}

void StartupAnalytics::ServiceEnded(const ServiceWrapper& service, int index, const ServicesInitializerStats& stats,
                                    bool reportAll) {
  const ServiceInitStats& init = service.Stats();
  const bool isWorthIt = init.status == ServiceStatus::FAILURE || !init.response.details.empty() ||
                         init.NonInteractedDuration() > ServicesInitializer::SlowInitWarningThreshold ||
                         IsSensitive(service);
  if (!Reporter() || !(reportAll || isWorthIt)) return;
  // Text, so that an empty one can tell a service that isn't interactive from an interactive one
  // with a duration of 0.
  const std::string interaction =
      service.IsUserInteractive() ? engine::NumberText(init.InteractionDuration()) : std::string();
  // The values are fixed now, though the sending may come much later. Waiting for it here would
  // hold up the caller for a centre that may itself still have to start.
  SendWhenReady(Reporter(), SERVICE_INITIALIZATION_COMPLETE,
                {{"item_id", Value::Of(service.Type().FullName())},
                 {"status", Value::Of(LowerCased(engine::EnumText(init.status)))},
                 {"duration", Value::Of(stats.DurationNow())},
                 {"service_duration", Value::Of(init.Duration())},
                 {"user_int_duration", Value::Of(interaction)},
                 {"is_sensitive_service", Value::Of(IsSensitive(service))},
                 {"details", Value::Of(init.response.details)},
                 {"index", Value::Of(index)},
                 {"retry_count", Value::Of(stats.RetryCount())}})
      .Forget();
}

void StartupAnalytics::StartupEnded(ServicesLocatorStatus result, const std::string& details,
                                    const ServicesInitializerStats& stats) {
  if (!Reporter()) return;
  const bool success = result == ServicesLocatorStatus::INITIALIZED;
  float netDuration = stats.Duration();
  // A total of 12 with interactions of 3 and 2 gives 7. This is right only while interactions
  // don't overlap, which ServicesStartup sees to by admitting one interactive service at a time.
  for (const ServiceInitStats& service : stats.Timeline().entries) netDuration -= service.InteractionDuration();
  const bool sent = Reporter()->SendEvent(SERVICES_INITIALIZATION_COMPLETE,
                                          {{"duration", Value::Of(stats.Duration())},
                                           {"duration_net", Value::Of(netDuration)},
                                           {"status", Value::Of<std::string>(success ? "success" : "failure")},
                                           {"details", Value::Of(details)},
                                           {"retry_count", Value::Of(stats.RetryCount())}});
  if (sent) return;
  ZelLog::Error(ServicesInitializer::kEmitter,
                success ? "Initialization succeeded but we cannot access the Analytics Center... That's weird."
                        : "Initialization failed before the analytics center could initialize. No analytics will be "
                          "sent.");
}

void StartupAnalytics::ServicesReset() {
  // Only a reporter that fails to send gets as far as the log.
  if (!Reporter() || Reporter()->SendEvent("services manager reset", {})) return;
  ZelLog::Error(ServicesInitializer::kEmitter, "We cannot access the Analytics Service during services reset...");
}

}  // namespace vantor
