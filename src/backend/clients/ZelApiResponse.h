#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/types/Enum.h"

namespace engine {
class TypeBuilder;
class ValueType;
}  // namespace engine

namespace vantor {

ENGINE_ENUM(ResponseStatus, UNDEFINED = -1, RELOAD, SUCCESS, RETRY, CANCELLED, AUTH_REQUIRED, ID_REQUIRED);

class ZelApiError {
 public:
  static void Describe(engine::TypeBuilder& type);
  ZelApiError() = default;
  ZelApiError(std::string route, std::string message) : message(std::move(message)), _route(std::move(route)) {}

  int Code() const noexcept { return code; }
  int HttpStatus() const noexcept { return httpStatus; }  // 0 when the server didn't tell
  void SetHttpStatus(int status) noexcept { httpStatus = status; }
  const std::string& Message() const noexcept { return message; }
  const std::string& Text() const noexcept { return text; }
  const std::string& Type() const noexcept { return type; }
  const std::string& Route() const noexcept { return _route; }  // of errors that come from this side
  std::string ToString() const;

 private:
  int code = 0;
  int httpStatus = 0;
  std::string message, text, type;
  std::string _route;
};

// A server's answer, or what stands for it when there is none, whatever its data.
class ApiEnvelope {
 public:
  ApiEnvelope() = default;
  explicit ApiEnvelope(ResponseStatus status) : _status(status) {}
  // Throws FormatError when the text isn't such an answer.
  ApiEnvelope(std::string json, const engine::ValueType& dataType);

  ResponseStatus Status() const noexcept { return _status; }
  const std::vector<ZelApiError>& Errors() const noexcept { return _errors; }
  std::vector<ZelApiError>& Errors() noexcept { return _errors; }

  // These replace the errors when `overwrite` is set, and otherwise come after them.
  ApiEnvelope& WithError(ZelApiError error, bool overwrite = false);
  ApiEnvelope& WithErrors(const std::vector<ZelApiError>& errors, bool overwrite = false);
  ApiEnvelope& WithErrorMessage(std::string route, std::string message, bool overwrite = false);

  std::string GetErrorsString() const;
  // A list of messages and routes; absent when there are no errors.
  std::optional<std::string> GetJsonErrorString() const;

 protected:
  ApiEnvelope(ResponseStatus status, std::shared_ptr<void> data) : _status(status), _data(std::move(data)) {}
  std::string ToString(std::string_view data) const;

  ResponseStatus _status = ResponseStatus::UNDEFINED;
  std::shared_ptr<void> _data;
  std::vector<ZelApiError> _errors;
};

// The answer of a route whose data is a T:
//
//   if (response.Status() == ResponseStatus::SUCCESS && response.Data() != nullptr) Use(*response.Data());
//
// Copies share the data.
template <class T>
class ZelApiResponse : public ApiEnvelope {
 public:
  ZelApiResponse() = default;
  explicit ZelApiResponse(T data) : ApiEnvelope(ResponseStatus::SUCCESS, std::make_shared<T>(std::move(data))) {}
  explicit ZelApiResponse(ResponseStatus status) : ApiEnvelope(status) {}
  // An envelope that was read for a T, or has no data.
  explicit ZelApiResponse(ApiEnvelope envelope) : ApiEnvelope(std::move(envelope)) {}

  static ZelApiResponse AuthRequiredResponse() { return ZelApiResponse(ResponseStatus::AUTH_REQUIRED); }
  static ZelApiResponse IdRequiredResponse() { return ZelApiResponse(ResponseStatus::ID_REQUIRED); }
  static ZelApiResponse CancelledResponse() { return ZelApiResponse(ResponseStatus::CANCELLED); }
  static ZelApiResponse ReloadResponse() { return ZelApiResponse(ResponseStatus::RELOAD); }
  static ZelApiResponse RetryResponse() { return ZelApiResponse(ResponseStatus::RETRY); }
  static ZelApiResponse ErrorResponse(const std::vector<ZelApiError>& errors) {
    ZelApiResponse response(ResponseStatus::RELOAD);
    response.WithErrors(errors);
    return response;
  }

  const T* Data() const noexcept { return static_cast<const T*>(_data.get()); }  // none when there is none

  // With the text of the data when it has one: data may hold secrets, so only its class can tell what to show.
  std::string ToString() const {
    if constexpr (requires(const T& data) { data.ToString(); }) {
      if (Data() != nullptr) return ApiEnvelope::ToString(Data()->ToString());
    }
    return ApiEnvelope::ToString({});
  }
};

}  // namespace vantor
