/*
 * Helpers for background tasks: they report failures to the log, poll a condition with a period, a
 * time-out and a token, and end token sources. The four waiting functions all come down to the
 * loop in WaitUntilConditionIsTrue; the "while" forms only turn the condition round, and
 * TimeoutCheck sets a delay against the finished wait task. Failures pass as exception pointers,
 * and an empty one is logged with a fixed text.
 */
#include "core/async/TasksExtensions.h"

#include "core/values/StringExtensions.h"
#include "engine/base/LogConsole.h"
#include "engine/base/Waits.h"

namespace vantor {

using engine::CancellationToken;
using engine::Task;

namespace {

constexpr const char* kUnknown = "Unknown background exception";

// Takes the condition over, so that the result can live in a waiting coroutine after the caller's
// own copy is gone.
std::function<bool()> Not(std::function<bool()> condition) {
  return [condition = std::move(condition)] { return !condition(); };
}

}  // namespace

void LogTaskException(const std::exception_ptr& error) {
  error ? engine::LogException(error) : engine::LogException(engine::Error(kUnknown));
}
void LogTaskExceptionAsError(const std::exception_ptr& error) {
  engine::LogError(error ? GetParsedExceptionWithLinks(error) : kUnknown);
}

// Goes through the text line by line and rebuilds it. " at Run() in src/Run.cpp:12" becomes " at
// Run() in => <a href="src/Run.cpp" line="12">src/Run.cpp:12</a> <=".
std::string GetParsedExceptionWithLinks(const std::exception_ptr& error) {
  constexpr std::string_view kIn = " in ";
  std::string result;
  std::string_view text;
  const std::string fullText = engine::FullTextOf(error);
  for (text = fullText; !text.empty();) {
    const std::string_view line = text.substr(0, text.find('\n'));
    // Drops the line and its line break. The last line may have no break, and the minimum keeps
    // the count within the text.
    text.remove_prefix(std::min(line.size() + 1, text.size()));
    if (!result.empty()) result += '\n';
    const size_t in = line.find(kIn);
    const std::string_view place = in != line.npos ? Trimmed(line.substr(in + kIn.size())) : "";
    const size_t colon = place.find(':');
    // A place needs a colon and no second " in "; other lines, also those without any " in ", are
    // copied as they are. Below this check the position in the line is therefore valid.
    if (colon == place.npos || place.find(kIn) != place.npos) {
      result += line;
      continue;
    }
    const std::string_view number = place.substr(colon + 1);
    result += line.substr(0, in + kIn.size());
    result.append("=> <a href=\"").append(place.substr(0, colon)).append("\" line=\"");
    result.append(number.substr(0, number.find(':'))).append("\">").append(place).append("</a> <=");
  }
  return result;
}

Task<RESPONSE_TYPE> WaitUntilConditionIsTrue(std::function<bool()> condition, int period, CancellationToken token) {
  // The condition comes before the token, so one that holds answers SUCCEED even when the token is
  // already cancelled.
  while (!condition()) {
    if (token.IsCancellationRequested()) co_return RESPONSE_TYPE::CANCELLED;
    co_await engine::Delay(period / 1000.0, token);
  }
  co_return RESPONSE_TYPE::SUCCEED;
}

Task<RESPONSE_TYPE> WaitWhileConditionIsTrue(std::function<bool()> condition, int period, CancellationToken token) {
  return WaitUntilConditionIsTrue(Not(std::move(condition)), period, std::move(token));
}

Task<RESPONSE_TYPE> TimeoutCheck(Task<RESPONSE_TYPE> wait, int timeout, std::string timeoutText) {
  // Index 0 means that the wait ended first. Awaiting it again passes on its answer, or its
  // cancellation or failure.
  if (co_await engine::WhenAny(wait, engine::Delay(timeout / 1000.0)) == 0) co_return co_await wait;
  if (!timeoutText.empty()) engine::LogInfo(std::move(timeoutText));
  co_return RESPONSE_TYPE::TIMED_OUT;
}

Task<RESPONSE_TYPE> WaitUntil(std::function<bool()> condition, int period, int timeout, std::string timeoutText,
                              CancellationToken token) {
  auto wait = WaitUntilConditionIsTrue(std::move(condition), period, std::move(token));
  // Only -1 goes without a time-out; the caller then gets the polling task itself.
  return timeout == -1 ? wait : TimeoutCheck(std::move(wait), timeout, std::move(timeoutText));
}

Task<RESPONSE_TYPE> WaitWhile(std::function<bool()> condition, int period, int timeout, std::string timeoutText,
                              CancellationToken token) {
  return WaitUntil(Not(std::move(condition)), period, timeout, std::move(timeoutText), std::move(token));
}

void SafeCancel(const std::optional<engine::CancellationTokenSource>& source) {
  if (!source) return;
  if (source->IsDisposed()) {
    engine::LogWarning("Attempt to request cancellation when the token is already disposed.");
  } else {
    source->Cancel();
  }
}

void SafeDispose(const std::optional<engine::CancellationTokenSource>& source) {
  if (!source) return;
  if (source->IsDisposed()) {
    engine::LogWarning("Attempt to cancel and dispose cancellation token when the it's already disposed.");
  } else {
    // Cancelling comes first, so that those who wait on the token hear of it before the source is
    // disposed of.
    source->Cancel();
    source->Dispose();
  }
}

}  // namespace vantor
