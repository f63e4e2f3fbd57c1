/*
 * Defines a logger with a level, and one that writes to the log console. The public methods
 * compare the level and then call a protected virtual method, so a derived class only says where
 * messages go.
 */
#pragma once

#include <exception>
#include <string>

#include "engine/base/Shared.h"
#include "engine/types/Enum.h"

namespace vantor {

// The order matters, since levels are compared by it: at Warning, LogDebug writes nothing because
// Warning <= Debug is false.
ENGINE_ENUM(LogLevel, None, Debug, Warning, Error, Exception);

// A logger that drops what is below its level.
class ACustomLogger : public engine::Shared {
 public:
  virtual void Dispose() {}
  void SetLogLevel(LogLevel level) { _level = level; }
  void LogDebug(const std::string& message) {
    if (_level <= LogLevel::Debug) LogDebugInternal(message);
  }
  void LogWarning(const std::string& message) {
    if (_level <= LogLevel::Warning) LogWarningInternal(message);
  }
  void LogError(const std::string& message) {
    if (_level <= LogLevel::Error) LogErrorInternal(message);
  }
  // Exceptions aren't compared with the level, so no level holds them back.
  void LogException(const std::exception_ptr& exception) { LogExceptionInternal(exception); }

 protected:
  virtual void LogDebugInternal(const std::string& message) = 0;
  virtual void LogWarningInternal(const std::string& message) = 0;
  virtual void LogErrorInternal(const std::string& message) = 0;
  virtual void LogExceptionInternal(const std::exception_ptr& exception) = 0;

 private:
  // Debug messages pass until SetLogLevel raises this.
  LogLevel _level = LogLevel::Debug;
};

// Writes to the log console.
class EngineLogger : public ACustomLogger {
 protected:
  void LogDebugInternal(const std::string& message) override;
  void LogWarningInternal(const std::string& message) override;
  void LogErrorInternal(const std::string& message) override;
  void LogExceptionInternal(const std::exception_ptr& exception) override;
};

}  // namespace vantor
