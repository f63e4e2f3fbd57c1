#include "devtools/console/LogList.h"

#include "core/values/ObjectExtension.h"
#include "engine/base/App.h"
#include "engine/base/Workers.h"

namespace vantor {

namespace {

constexpr size_t kShortText = 60;  // a stack trace shows in the list when it and the message are shorter
constexpr const char* kSeparator = "\n-------------------------------------\n";

}  // namespace

std::string TimeText(engine::UtcTime time) {
  return ToStringInvariantCulture(time).substr(0, std::string_view("12/20/2026 13:51:17").size());
}

// --- CapturedLog ---

CapturedLog::CapturedLog(const engine::LogEntry& entry)
    : kind(entry.kind),
      time(engine::App::Current().Clock().UtcNow()),
      description(entry.text),
      shortLength(entry.text.size()) {
  if (entry.stackTrace.empty()) return;
  description += "\n" + entry.stackTrace;
  if (description.back() == '\n') description.pop_back();
  if (description.size() < kShortText) shortLength = description.size();
}

LogFamily CapturedLog::Family() const {
  if (kind == engine::LogKind::Log) return LogFamily::Log;
  return kind == engine::LogKind::Warning ? LogFamily::Warning : LogFamily::Error;
}

const char* CapturedLog::TypeName() const {
  static constexpr const char* kNames[] = {"Error", "Assert", "Warning", "Log", "Exception"};
  return kNames[static_cast<int>(kind)];
}

std::string CapturedLog::ToString() const {
  const char* type = kind == engine::LogKind::Log ? "Info" : TypeName();
  return Time() + " - [" + std::to_string(index) + "] - Type: " + type + "\n" + description;
}

// --- LogList ---

void LogList::Capture(const engine::LogEntry& entry) {
  auto log = std::make_shared<CapturedLog>(entry);
  const std::lock_guard lock(_mutex);
  _queue.push_back(std::move(log));
}

bool LogList::MoveAll() {
  std::vector<std::shared_ptr<CapturedLog>> moved;
  {
    const std::lock_guard lock(_mutex);
    moved.swap(_queue);
  }
  for (auto& log : moved) {
    log->index = Count();
    ++_counts[log->Family()];
    _logs.push_back(std::move(log));
  }
  return !moved.empty();
}

// Freeing many takes longer than a frame has.
void LogList::Clear() {
  engine::RunOnWorker([logs = std::exchange(_logs, {})]() mutable { logs.clear(); }).Forget();
  _counts.Fill(0);
}

std::string LogList::ToString(const CapturedLogs& logs) {
  std::string text;
  for (const auto& log : logs) text += log->ToString() + "\n" + kSeparator;
  return text;
}

}  // namespace vantor
