#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/base/Cancellation.h"
#include "engine/base/Task.h"
#include "engine/types/Enum.h"

namespace vantor {

ENGINE_ENUM(RESPONSE_TYPE, TIMED_OUT, CANCELLED, SUCCEED);

// For background work that others watch too, so that the log console wouldn't hear of a failure by itself:
//
//   hiding.Forget(LogTaskException);
void LogTaskException(const std::exception_ptr& error);
void LogTaskExceptionAsError(const std::exception_ptr& error);
// The full text, with lines that end in " in FILE:LINE" as links of the log console.
std::string GetParsedExceptionWithLinks(const std::exception_ptr& error);

// Tests the condition at once and then every so many milliseconds. The wait ends as cancelled when the token is
// cancelled between two tests, and answers CANCELLED when it was before. After a time-out (-1 for none) the text is
// logged, and the testing goes on until the condition holds or the token is cancelled.
engine::Task<RESPONSE_TYPE> WaitUntil(std::function<bool()> condition, int period = 25, int timeout = -1,
                                      std::string timeoutText = {}, engine::CancellationToken token = {});
engine::Task<RESPONSE_TYPE> WaitWhile(std::function<bool()> condition, int period = 25, int timeout = -1,
                                      std::string timeoutText = {}, engine::CancellationToken token = {});
engine::Task<RESPONSE_TYPE> WaitUntilConditionIsTrue(std::function<bool()> condition, int period = 25,
                                                     engine::CancellationToken token = {});
engine::Task<RESPONSE_TYPE> WaitWhileConditionIsTrue(std::function<bool()> condition, int period = 25,
                                                     engine::CancellationToken token = {});
engine::Task<RESPONSE_TYPE> TimeoutCheck(engine::Task<RESPONSE_TYPE> wait, int timeout, std::string timeoutText = {});

// Whatever the state of the source, and without one too. One that was released gets a warning.
void SafeCancel(const std::optional<engine::CancellationTokenSource>& source);
void SafeDispose(const std::optional<engine::CancellationTokenSource>& source);

}  // namespace vantor
