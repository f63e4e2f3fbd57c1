#pragma once

#include <exception>
#include <string>
#include <string_view>

#include "engine/types/Enum.h"

namespace engine {
class Object;
}

namespace vantor {

ENGINE_ENUM(LogSeverity, VERBOSE, INFO, DEBUG, WARNING, ERROR, EXCEPTION);

// The way of all messages to the log console, from any thread. A message can name its emitter, a short word for the
// part that speaks, by which the settings filter and colour it; and the object that it is about.
class ZelLog {
 public:
  static void Error(std::string message, const engine::Object* context = nullptr) {
    Write(LogSeverity::ERROR, std::move(message), context);
  }
  static void Error(std::string_view emitterId, std::string message, const engine::Object* context = nullptr) {
    Write(LogSeverity::ERROR, emitterId, std::move(message), context);
  }
  // As an error: message and stack trace, or the message alone when there is an emitter.
  static void Exception(const std::exception_ptr& exception, const engine::Object* context = nullptr);
  static void Exception(std::string_view emitterId, const std::exception_ptr& exception,
                        const engine::Object* context = nullptr);

  static void Write(LogSeverity severity, std::string message, const engine::Object* context = nullptr);
  static void Write(LogSeverity severity, std::string_view emitterId, std::string message,
                    const engine::Object* context = nullptr);
};

// Messages below an error exist in development builds only, and so does what their arguments compute:
//
//   ZEL_LOG(WARNING, "ShopView", "There is no icon for " + id);
#define ZEL_LOG(severity, ...) \
  (::vantor::kAllSeverities ? ::vantor::ZelLog::Write(::vantor::LogSeverity::severity, __VA_ARGS__) : void())
#ifdef DEVELOPMENT
inline constexpr bool kAllSeverities = true;
#else
inline constexpr bool kAllSeverities = false;
#endif

}  // namespace vantor
