#pragma once

#include <exception>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// Base of every error that this program throws: a message, the stack trace of the throw and, for errors that end with
// several at once, the errors inside.
class Error : public std::exception {
 public:
  explicit Error(std::string message);
  Error(const Error&) noexcept;
  ~Error() override;

  const char* what() const noexcept override;
  const std::string& Message() const noexcept;
  // Name of the kind, such as "InvalidOperationError"; what logs and texts show.
  virtual const char* Kind() const noexcept { return "Error"; }
  // One line per frame, the innermost first. Frames are captured at the throw and turned into text here.
  std::string StackTrace() const;
  // Kind, message, stack trace and the errors inside.
  std::string FullText() const;

 protected:
  Error(std::string message, std::vector<std::exception_ptr> inner);

 private:
  struct Data;
  std::shared_ptr<const Data> _data;  // shared, so that copying an error never throws
};

#define ENGINE_ERROR(name, base)                                 \
  class name : public base {                                     \
   public:                                                       \
    using base::base;                                            \
    const char* Kind() const noexcept override { return #name; } \
  }

ENGINE_ERROR(InvalidOperationError, Error);
ENGINE_ERROR(NotSupportedError, Error);
ENGINE_ERROR(NotImplementedError, Error);
ENGINE_ERROR(InvalidCastError, Error);
ENGINE_ERROR(FormatError, Error);
ENGINE_ERROR(IndexOutOfRangeError, Error);
ENGINE_ERROR(KeyNotFoundError, Error);
ENGINE_ERROR(TimeoutError, Error);
ENGINE_ERROR(FileError, Error);
// An absent reference was used.
ENGINE_ERROR(NullReferenceError, Error);
// Something was used after its release.
ENGINE_ERROR(DisposedError, InvalidOperationError);

// Work ended because somebody cancelled it.
class CancelledError : public Error {
 public:
  CancelledError() : Error("A task was canceled.") {}
  using Error::Error;
  const char* Kind() const noexcept override { return "CancelledError"; }
};

class ArgumentError : public Error {
 public:
  explicit ArgumentError(std::string message, std::string parameter = {});
  const std::string& Parameter() const noexcept { return _parameter; }
  const char* Kind() const noexcept override { return "ArgumentError"; }

 private:
  std::string _parameter;
};

class ArgumentNullError : public ArgumentError {
 public:
  explicit ArgumentNullError(std::string parameter);
  const char* Kind() const noexcept override { return "ArgumentNullError"; }
};

class ArgumentOutOfRangeError : public ArgumentError {
 public:
  explicit ArgumentOutOfRangeError(std::string parameter, std::string message = {});
  const char* Kind() const noexcept override { return "ArgumentOutOfRangeError"; }
};

class DuplicateKeyError : public ArgumentError {
 public:
  explicit DuplicateKeyError(std::string_view key);
  const char* Kind() const noexcept override { return "DuplicateKeyError"; }
};

// Several errors that ended one piece of work.
class AggregateError : public Error {
 public:
  explicit AggregateError(std::vector<std::exception_ptr> errors);
  const char* Kind() const noexcept override { return "AggregateError"; }
};

// What a caught error of any kind says; absent answers empty text.
std::string MessageOf(const std::exception_ptr& error);
std::string FullTextOf(const std::exception_ptr& error);
std::string StackTraceOf(const std::exception_ptr& error);  // empty for errors of other libraries
bool IsCancellation(const std::exception_ptr& error);

// Kept out of line so that each use of an absent reference stays one compare and one call.
[[noreturn]] void ThrowNullReference(const char* type);

}  // namespace engine
