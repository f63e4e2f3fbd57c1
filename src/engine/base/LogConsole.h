#pragma once

#include <cstdint>
#include <exception>
#include <string>
#include <vector>

#include "engine/base/Event.h"

namespace engine {

enum class LogKind { Error = 0, Assert = 1, Warning = 2, Log = 3, Exception = 4 };

struct LogEntry {
  std::string text;
  std::string stackTrace;
  LogKind kind = LogKind::Log;
  int context = 0;  // instance id of the object that the entry is about, 0 for none
};

// Receives every message of the program, from any thread. What a handler logs is printed and not handed to handlers.
class LogConsole {
 public:
  // Called at once, in the thread that logs. A listener owns what it uses, see Event.
  Event<void(const LogEntry&)> OnEntryThreaded;
  // Called on the main thread: at once when the entry comes from there, else with the next posted work.
  Event<void(const LogEntry&)> OnEntry;

  void Write(LogEntry entry);
  // Whether entries also go to the standard error stream.
  void SetPrinting(bool on) { _printing = on; }

 private:
  std::atomic<bool> _printing{true};
};

// To the console of the running application, or to the standard error stream when none runs.
void LogMessage(LogKind kind, std::string text, int context = 0);
inline void LogInfo(std::string text, int context = 0) { LogMessage(LogKind::Log, std::move(text), context); }
inline void LogWarning(std::string text, int context = 0) { LogMessage(LogKind::Warning, std::move(text), context); }
inline void LogError(std::string text, int context = 0) { LogMessage(LogKind::Error, std::move(text), context); }
// `where` is the LogName of the object whose code failed; it ends the stack trace.
void LogException(const std::exception_ptr& error, int context = 0, const std::string& where = {});
void LogException(const Error& error, int context = 0, const std::string& where = {});

}  // namespace engine
