#pragma once

#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include "core/values/EnumArray.h"
#include "engine/base/Clock.h"
#include "engine/types/Enum.h"

namespace engine {
enum class LogKind;
struct LogEntry;
}  // namespace engine

namespace vantor {

ENGINE_ENUM(LogFamily, Log, Warning, Error);  // the last one also has asserts and exceptions

// As in 12/20/2026 13:51:17.
std::string TimeText(engine::UtcTime time);

// A message as the log console keeps it.
struct CapturedLog {
  explicit CapturedLog(const engine::LogEntry& entry);
  LogFamily Family() const;
  const char* TypeName() const;
  std::string Time() const { return "[" + TimeText(time) + "]"; }
  // The message, with its stack trace where that is short.
  std::string_view ShortDescription() const { return std::string_view(description).substr(0, shortLength); }
  std::string ToString() const;

  engine::LogKind kind;
  engine::UtcTime time;
  std::string description;  // the message, and its stack trace if it has one
  size_t shortLength;
  int index = 0;
};
using CapturedLogs = std::vector<std::shared_ptr<const CapturedLog>>;

// All messages since the start or the last clearing. What is logged waits in a queue until somebody moves it.
class LogList {
 public:
  void Capture(const engine::LogEntry& entry);  // from any thread
  // Whether there was anything to move.
  bool MoveAll();
  void Clear();

  const CapturedLogs& All() const { return _logs; }
  int Count() const { return static_cast<int>(_logs.size()); }
  int Count(LogFamily family) const { return _counts[family]; }

  static std::string ToString(const CapturedLogs& logs);

 private:
  std::mutex _mutex;
  std::vector<std::shared_ptr<CapturedLog>> _queue;
  CapturedLogs _logs;
  EnumArray<int, LogFamily> _counts{};
};

}  // namespace vantor
