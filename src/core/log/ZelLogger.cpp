/*
 * Brings the messages of ZelLog and ZelLogger together in LogWithSeverity, which decides whether
 * and how they reach the engine's console. On the main thread the settings filter them by severity
 * and emitter and give them a colour; from other threads, errors are written directly and the rest
 * is posted to the main thread. The settings are defaults until content is mounted and their asset
 * can be loaded.
 */
#include "core/log/ZelLogger.h"

#include <algorithm>

#include "core/services/ConfigGetter.h"
#include "core/values/ColorExtensions.h"
#include "engine/base/App.h"
#include "engine/content/Content.h"
#include "engine/types/Describe.h"

namespace vantor {

// --- the facade ---

namespace {

// The id travels on instead of the pointer, because a posted message may be written after the
// object is gone.
int IdOf(const engine::Object* context) { return context != nullptr && context->IsAlive() ? context->InstanceId() : 0; }

}  // namespace

void ZelLog::Write(LogSeverity severity, std::string message, const engine::Object* context) {
  ZelLogger::LogWithSeverity({}, severity, std::move(message), IdOf(context));
}
void ZelLog::Write(LogSeverity severity, std::string_view emitterId, std::string message,
                   const engine::Object* context) {
  ZelLogger::LogWithSeverity(emitterId, severity, std::move(message), IdOf(context));
}
void ZelLog::Exception(const std::exception_ptr& exception, const engine::Object* context) {
  Error(engine::MessageOf(exception) + "\n" + engine::StackTraceOf(exception), context);
}
void ZelLog::Exception(std::string_view emitterId, const std::exception_ptr& exception, const engine::Object* context) {
  Error(emitterId, engine::MessageOf(exception), context);
}

// --- the settings ---

void LogEmitterSettings::Describe(engine::TypeBuilder& type) {
  type.Class<LogEmitterSettings>("Zelkor.Logging.LogEmitterSettings")
      .Field("logEmitterId", &LogEmitterSettings::logEmitterId)
      .Field("minimumLogSeverity", &LogEmitterSettings::minimumLogSeverity)
      .Field("logColor", &LogEmitterSettings::logColor);
}

void ZelLoggerSettings::Describe(engine::TypeBuilder& type) {
  type.Class<ZelLoggerSettings>("Zelkor.Logging.ZelLoggerSettings")
      .Base<engine::DataAsset>()
      .Field("enableLogs", &ZelLoggerSettings::enableLogs)
      .Field("isColorSupportEnabled", &ZelLoggerSettings::isColorSupportEnabled)
      .Field("developmentOverrideLevel", &ZelLoggerSettings::developmentOverrideLevel)
      .Field("useStackframe", &ZelLoggerSettings::useStackframe)
      .Field("fallbackOnTypeName", &ZelLoggerSettings::fallbackOnTypeName)
      .Field("productionOverrideLevel", &ZelLoggerSettings::productionOverrideLevel)
      .Field("useStacktrace", &ZelLoggerSettings::useStacktrace)
      .Field("_logEmitterSettings", &ZelLoggerSettings::_logEmitterSettings);
}

// A later call can return another object, once the asset replaces the defaults, so ask again
// rather than keep the reference.
ZelLoggerSettings& ZelLoggerSettings::Instance() {
  struct Kept {
    engine::Ptr<ZelLoggerSettings> settings = engine::New<ZelLoggerSettings>();
    bool isLoaded = false;
  };
  Kept& kept = engine::App::Current().Static<Kept>();
  if (!kept.isLoaded && engine::Content::Current().IsMounted()) {
    // Set before loading, so a message logged during the load finds the defaults here instead of
    // starting another load.
    kept.isLoaded = true;  // tried once: what is missing stays missing
    const auto asset =
        ConfigGetter::GetConfigOrCreateInEditor<ZelLoggerSettings>("ZelkorServices/DebugTools", "ZelLogger");
    if (asset) kept.settings = asset;
  }
  return *kept.settings;
}

bool ZelLoggerSettings::DoesEnvironmentSupportLoggingSeverity(LogSeverity severity) const {
  // The two enums are different types with matching numbers. ERROR is 4, so a WARNING, 3, is
  // dropped; an override of -1 lets every severity through.
  return static_cast<int>(severity) >= static_cast<int>(productionOverrideLevel);
}

// The first entry with the id wins. The pointer goes into the vector, so adding or ordering
// emitters makes it invalid.
const LogEmitterSettings* ZelLoggerSettings::GetLogEmitterSettingFromId(std::string_view emitterId) const {
  const auto found = std::ranges::find(_logEmitterSettings, emitterId, &LogEmitterSettings::logEmitterId);
  return found != _logEmitterSettings.end() ? &*found : nullptr;
}

LogSeverity ZelLoggerSettings::GetEmitterSeverity(std::string_view emitterId) const {
  const LogEmitterSettings* emitter = GetLogEmitterSettingFromId(emitterId);
  // This fallback is only for those who ask for the level; ShouldLog lets an unknown emitter speak
  // at any severity.
  return emitter != nullptr ? emitter->minimumLogSeverity : LogSeverity::ERROR;
}

void ZelLoggerSettings::OrderLogEmitterSettings() {
  // Stable, so among entries with the same id the one that the search finds stays the same.
  std::ranges::stable_sort(_logEmitterSettings, {}, &LogEmitterSettings::logEmitterId);
}

// --- the logger ---

void ZelLogger::Describe(engine::TypeBuilder& type) { type.Class<ZelLogger>("Zelkor.Logging.ZelLogger"); }

engine::Task<ServiceInitializationResponse> ZelLogger::AsyncInit() { co_return ServiceInitializationResponse::Success; }

namespace {

bool IsWhite(engine::Color color) {
  const engine::Color rest = color - engine::kWhite;
  // A squared distance over four channels: one channel may be off by nearly 0.00001. Alpha counts
  // too, so a transparent white is a colour.
  return rest.r * rest.r + rest.g * rest.g + rest.b * rest.b + rest.a * rest.a < 9.9999994e-11f;
}

void WriteToConsole(LogSeverity severity, std::string text, int context) {
  switch (severity) {
    case LogSeverity::EXCEPTION:
      return engine::LogException(engine::Error(std::move(text)), context);
    case LogSeverity::ERROR:
      return engine::LogError(std::move(text), context);
    case LogSeverity::WARNING:
      return engine::LogWarning(std::move(text), context);
    // VERBOSE, INFO and DEBUG look alike on the console.
    default:
      return engine::LogInfo(std::move(text), context);
  }
}

std::string Marked(std::string_view emitterId, std::string message) {
  // "Shop" and "No icon" give "[Shop] No icon".
  return emitterId.empty() ? message : "[" + std::string(emitterId) + "] " + message;
}

}  // namespace

void ZelLogger::LogWithSeverity(std::string_view emitterId, LogSeverity severity, std::string message, int context) {
  engine::App* app = engine::App::Active();
  // Without an app there are no settings to ask, so nothing is filtered.
  if (app == nullptr) return WriteToConsole(severity, std::move(message), context);
  if (!app->IsMainThread()) {  // which has the settings; an error doesn't wait for them, it may be the last word
    if (severity >= LogSeverity::ERROR) return WriteToConsole(severity, Marked(emitterId, std::move(message)), context);
    // The emitter is copied because its view may not outlive the caller. On the main thread the
    // message starts over and meets the filters there.
    return app->Post([emitter = std::string(emitterId), severity, message = std::move(message), context] {
      LogWithSeverity(emitter, severity, message, context);
    });
  }
  const ZelLoggerSettings& settings = ZelLoggerSettings::Instance();
  if (!settings.enableLogs || !settings.DoesEnvironmentSupportLoggingSeverity(severity)) return;
  std::string inferred;
  if (settings.useStacktrace && emitterId.empty()) {
    const std::string trace = engine::Error("").StackTrace();
    engine::LogInfo(trace);
    // The emitter is only a view, so the string behind it must live until the message is written.
    emitterId = inferred = GetLogEmitterIdFromStacktrace(trace);
  }
  const LogEmitterSettings* emitter = settings.GetLogEmitterSettingFromId(emitterId);
  if (!ZelLoggerSettings::ShouldLog(emitter, severity)) return;
  message = Marked(emitterId, std::move(message));
  if (emitter != nullptr && settings.isColorSupportEnabled && !IsWhite(emitter->logColor)) {
    // The colour goes around the mark as well, so the emitter's name has it too.
    message = "<color=#" + ToHexadecimal(emitter->logColor, false) + ">" + message + "</color>";
  }
  WriteToConsole(severity, std::move(message), context);
}

// Calls are lines such as "  at vantor::ShopView::Show(int)".
std::string GetLogEmitterIdFromStacktrace(std::string_view stackTrace) {
  // Matches ZelLog and ZelLogger alike. The innermost call comes first, so the last match is the
  // outermost logging call, and the line after it is the caller.
  const size_t own = stackTrace.rfind("vantor::ZelLog");
  if (own == stackTrace.npos) return {};
  // Without a further line the view is empty; the minimum keeps substr from throwing on npos.
  std::string_view call = stackTrace.substr(std::min(stackTrace.find('\n', own), stackTrace.size()));
  // The view begins with a line break, so the search for the next one starts at 1.
  call = call.substr(0, call.find('\n', 1));
  // The name ends at its arguments; what templates are made of doesn't count.
  std::string name;
  int depth = 0;
  // Keeps only what is outside angle brackets: "vantor::List<vantor::Item>::Add" becomes
  // "vantor::List::Add".
  for (const char c : call.substr(0, call.find('('))) {
    if (c == '>') --depth;
    if (depth == 0 && c != '<' && c != '>') name += c;
    if (c == '<') ++depth;
  }
  const size_t method = name.rfind("::");
  // What other threads log is handed on by the engine.
  if (method == name.npos || name.find(" engine::") != name.npos) return {};
  name.resize(method);
  // From "  at vantor::ShopView" the part after the last colon or blank remains, "ShopView".
  name.erase(0, name.find_last_of(": ") + 1);
  return name != "vantor" ? name : std::string();  // a function of no class
}

}  // namespace vantor
