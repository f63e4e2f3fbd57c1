/*
 * Keeps what an error knows in one shared block that the constructor fills once, and turns caught
 * errors of any kind into text. Only frame addresses are stored at construction; their names are
 * looked up when a trace is asked for. The functions that take an exception_ptr rethrow it inside
 * a try to learn its type, and nested errors are written out by FullText and FullTextOf calling
 * each other.
 */
#include "engine/base/Error.h"

#include <cxxabi.h>
#include <execinfo.h>

#include <array>
#include <cstdlib>

#include "engine/base/Symbols.h"

namespace engine {

struct Error::Data {
  std::string message;
  std::vector<std::exception_ptr> inner;
  // Only the first frameCount entries are filled; callers beyond the 32 innermost frames are cut
  // off.
  std::array<void*, 32> frames;
  int frameCount = 0;
};

Error::Error(std::string message) : Error(std::move(message), {}) {}

Error::Error(std::string message, std::vector<std::exception_ptr> inner) {
  auto data = std::make_shared<Data>();
  data->message = std::move(message);
  data->inner = std::move(inner);
  data->frameCount = backtrace(data->frames.data(), static_cast<int>(data->frames.size()));
  _data = std::move(data);
}

Error::Error(const Error&) noexcept = default;
Error::~Error() = default;

const char* Error::what() const noexcept { return _data->message.c_str(); }
const std::string& Error::Message() const noexcept { return _data->message; }

namespace {

// Falls back to the symbol as given when it can't be demangled. The text comes from malloc, so it
// is copied and then freed here.
std::string Demangled(const char* symbol) {
  int status = 0;
  char* text = abi::__cxa_demangle(symbol, nullptr, nullptr, &status);
  std::string result = status == 0 && text != nullptr ? text : symbol;
  std::free(text);
  return result;
}

}  // namespace

std::string Error::StackTrace() const {
  std::string text;
  // Frames are skipped only while the text is empty, so an "Error::" frame further out than the
  // first kept one still shows.
  for (int i = 0; i < _data->frameCount; ++i) {
    const std::string name = FunctionAt(_data->frames[i]);
    // The constructors of the error itself, and what they call, are no news.
    if (text.empty() && (name.find("Error::") != std::string::npos || name.ends_with("backtrace"))) continue;
    if (!text.empty()) text += '\n';
    text += "  at " + name;
  }
  return text;
}

std::string Error::FullText() const {
  std::string text = std::string(Kind()) + ": " + Message();
  if (std::string trace = StackTrace(); !trace.empty()) text += "\n" + trace;
  for (const auto& inner : _data->inner) text += "\n---> " + FullTextOf(inner);
  return text;
}

// The base is built before the member, so the parameter is still whole when the message quotes it.
ArgumentError::ArgumentError(std::string message, std::string parameter)
    : Error(parameter.empty() ? std::move(message) : message + " (Parameter '" + parameter + "')"),
      _parameter(std::move(parameter)) {}

ArgumentNullError::ArgumentNullError(std::string parameter)
    : ArgumentError("Value cannot be null.", std::move(parameter)) {}

ArgumentOutOfRangeError::ArgumentOutOfRangeError(std::string parameter, std::string message)
    : ArgumentError(message.empty() ? "Specified argument was out of the range of valid values." : std::move(message),
                    std::move(parameter)) {}

DuplicateKeyError::DuplicateKeyError(std::string_view key)
    : ArgumentError("An item with the same key has already been added. Key: " + std::string(key)) {}

namespace {

std::string JoinedMessages(const std::vector<std::exception_ptr>& errors) {
  std::string text = "One or more errors occurred.";
  for (const auto& error : errors) text += " (" + MessageOf(error) + ")";
  return text;
}

}  // namespace

// The list is copied for the base: the arguments may be evaluated in either order, and a move
// could empty it before the messages are joined.
AggregateError::AggregateError(std::vector<std::exception_ptr> errors) : Error(JoinedMessages(errors), errors) {}

std::string MessageOf(const std::exception_ptr& error) {
  if (!error) return {};
  try {
    std::rethrow_exception(error);
  } catch (const std::exception& e) {
    return e.what();
  } catch (...) {
    return "Unknown error";
  }
}

std::string FullTextOf(const std::exception_ptr& error) {
  if (!error) return {};
  try {
    // Error is caught before its base std::exception, which would otherwise take it and lose the
    // trace and the errors inside.
    std::rethrow_exception(error);
  } catch (const Error& e) {
    return e.FullText();
  } catch (const std::exception& e) {
    return Demangled(typeid(e).name()) + ": " + e.what();
  } catch (...) {
    return "Unknown error";
  }
}

std::string StackTraceOf(const std::exception_ptr& error) {
  if (!error) return {};
  try {
    std::rethrow_exception(error);
  } catch (const Error& e) {
    return e.StackTrace();
  } catch (...) {
    return {};
  }
}

// Looks at the outermost error alone: an AggregateError that holds a CancelledError answers false.
bool IsCancellation(const std::exception_ptr& error) {
  if (!error) return false;
  try {
    std::rethrow_exception(error);
  } catch (const CancelledError&) {
    return true;
  } catch (...) {
    return false;
  }
}

void ThrowNullReference(const char* type) {
  throw NullReferenceError(std::string("An absent reference was used: ") + type);
}

}  // namespace engine
