/*
 * Carries log entries to the standard error stream and to handlers. The Log functions build an
 * entry, and WriteEntry gives it to the active application's console or, without one, prints it.
 * Write prints first, then raises OnEntryThreaded in the calling thread and OnEntry on the main
 * one.
 */
#include "engine/base/LogConsole.h"

#include <cstdio>

#include "engine/base/App.h"

namespace engine {

namespace {

thread_local bool handling = false;

void Print(const LogEntry& entry) {
  // Indexed by the value of LogKind, so the order here must follow that enum.
  static constexpr const char* kNames[] = {"error", "assert", "warning", "log", "exception"};
  std::string line = "[" + std::string(kNames[static_cast<int>(entry.kind)]) + "] " + entry.text + "\n";
  if (!entry.stackTrace.empty()) line += entry.stackTrace + "\n";
  std::fwrite(line.data(), 1, line.size(), stderr);
}

void Deliver(const Event<void(const LogEntry&)>& event, const LogEntry& entry) {
  handling = true;
  event.Raise(entry);
  handling = false;
}

// What goes well would bury the warnings of a build for players.
#ifdef DEVELOPMENT
constexpr bool kPrintsAll = true;
#else
constexpr bool kPrintsAll = false;
#endif

}  // namespace

void LogConsole::Write(LogEntry entry) {
  if (_printing && (kPrintsAll || entry.kind != LogKind::Log)) Print(entry);
  // Handlers that log would otherwise call themselves without end. The flag is per thread, so
  // other threads still deliver meanwhile.
  if (handling) return;
  Deliver(OnEntryThreaded, entry);
  App* app = App::Active();
  if (app == nullptr || app->IsMainThread()) {
    Deliver(OnEntry, entry);
  } else {
    // The work runs after this call has returned, so it owns the entry; the console must still
    // exist by then.
    app->Post([this, entry = std::move(entry)] { Deliver(OnEntry, entry); });
  }
}

namespace {

void WriteEntry(LogEntry entry) {
  if (App* app = App::Active()) {
    app->Console().Write(std::move(entry));
  } else {
    Print(entry);
  }
}

}  // namespace

void LogMessage(LogKind kind, std::string text, int context) { WriteEntry({std::move(text), {}, kind, context}); }

void LogException(const Error& error, int context, const std::string& where) {
  // For an aggregate, FullText stands in for kind and message, and the trace holds at most
  // `where`.
  const bool several = dynamic_cast<const AggregateError*>(&error) != nullptr;
  std::string trace = several ? std::string() : error.StackTrace();
  if (!where.empty()) trace += (trace.empty() ? "  in " : "\n  in ") + where;
  std::string text = several ? error.FullText() : std::string(error.Kind()) + ": " + error.Message();
  WriteEntry({std::move(text), std::move(trace), LogKind::Exception, context});
}

void LogException(const std::exception_ptr& error, int context, const std::string& where) {
  if (!error) return;
  try {
    std::rethrow_exception(error);
  } catch (const Error& e) {
    LogException(e, context, where);
  } catch (...) {
    WriteEntry({FullTextOf(error), where.empty() ? where : "  in " + where, LogKind::Exception, context});
  }
}

// Call it inside a catch block: elsewhere there is no current exception and nothing is logged.
void LogCallbackError() noexcept {
  try {
    LogException(std::current_exception());
  } catch (...) {  // a log that can't be written must not end the program
  }
}

}  // namespace engine
