#pragma once

#include "core/log/ZelLog.h"
#include "core/services/Service.h"
#include "engine/content/DataAsset.h"

namespace vantor {

ENGINE_ENUM(LogSeverityWithEmitterLevel, USE_EMITTER_LEVEL = -1, VERBOSE, INFO, DEBUG, WARNING, ERROR, EXCEPTION);
ENGINE_ENUM(ProdLogSeverityWithEmitterLevel, ERROR = 4, EXCEPTION);

// How one emitter speaks.
struct LogEmitterSettings {
  static void Describe(engine::TypeBuilder& type);

  std::string logEmitterId;
  LogSeverity minimumLogSeverity = LogSeverity::VERBOSE;
  engine::Color logColor = engine::kWhite;  // white is no colour
};

class ZelLoggerSettings : public engine::DataAsset {
 public:
  static void Describe(engine::TypeBuilder& type);
  // The asset; the defaults while no content is there, or when it has no such asset.
  static ZelLoggerSettings& Instance();

  bool DoesEnvironmentSupportLoggingSeverity(LogSeverity severity) const;
  const LogEmitterSettings* GetLogEmitterSettingFromId(std::string_view emitterId) const;  // none for others
  static bool ShouldLog(const LogEmitterSettings* emitter, LogSeverity severity) {
    return emitter == nullptr || severity >= emitter->minimumLogSeverity;
  }
  bool ShouldLog(std::string_view emitterId, LogSeverity severity) const {
    return ShouldLog(GetLogEmitterSettingFromId(emitterId), severity);
  }
  LogSeverity GetEmitterSeverity(std::string_view emitterId) const;  // ERROR for others

  const std::vector<LogEmitterSettings>& EmitterSettings() const { return _logEmitterSettings; }
  void AddLogEmitter(LogEmitterSettings emitter) { _logEmitterSettings.push_back(std::move(emitter)); }
  void OrderLogEmitterSettings();

  bool enableLogs = true;
  bool isColorSupportEnabled = true;
  LogSeverityWithEmitterLevel developmentOverrideLevel = LogSeverityWithEmitterLevel::USE_EMITTER_LEVEL;
  bool useStackframe = true;
  bool fallbackOnTypeName = true;
  ProdLogSeverityWithEmitterLevel productionOverrideLevel = ProdLogSeverityWithEmitterLevel::ERROR;  // -1 for none
  bool useStacktrace = false;

 private:
  std::vector<LogEmitterSettings> _logEmitterSettings;
};

class ZelLogger : public engine::Shared, public IService {
 public:
  static void Describe(engine::TypeBuilder& type);

  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override {}

  void LogVerbose(std::string_view emitterId, std::string message) { Log(emitterId, LogSeverity::VERBOSE, message); }
  void LogInfo(std::string_view emitterId, std::string message) { Log(emitterId, LogSeverity::INFO, message); }
  void LogDebug(std::string_view emitterId, std::string message) { Log(emitterId, LogSeverity::DEBUG, message); }
  void LogWarning(std::string_view emitterId, std::string message) { Log(emitterId, LogSeverity::WARNING, message); }
  void LogError(std::string_view emitterId, std::string message) { Log(emitterId, LogSeverity::ERROR, message); }
  void LogException(std::string_view emitterId, std::string message) {
    Log(emitterId, LogSeverity::EXCEPTION, message);
  }
  LogSeverity GetEmitterSeverity(std::string_view emitterId) const {
    return ZelLoggerSettings::Instance().GetEmitterSeverity(emitterId);
  }

  // Writes what the settings let through. The context is an object's instance id, 0 for none.
  static void LogWithSeverity(std::string_view emitterId, LogSeverity severity, std::string message, int context = 0);

 private:
  static void Log(std::string_view emitterId, LogSeverity severity, std::string& message) {
    LogWithSeverity(emitterId, severity, std::move(message));
  }
};

// The class that called the logging package, from a stack trace with the innermost call first; empty when it isn't
// seen.
std::string GetLogEmitterIdFromStacktrace(std::string_view stackTrace);

}  // namespace vantor
