#include "backend/clients/ZelApiResponse.h"

#include "engine/base/Format.h"
#include "engine/types/Describe.h"
#include "engine/types/Json.h"

namespace vantor {

using engine::Format;

void ZelApiError::Describe(engine::TypeBuilder& type) {
  type.Class<ZelApiError>()
      .Field("code", &ZelApiError::code)
      .Field("httpStatus", &ZelApiError::httpStatus)
      .Field("message", &ZelApiError::message)
      .Field("text", &ZelApiError::text)
      .Field("type", &ZelApiError::type);
}

std::string ZelApiError::ToString() const {
  return Format("[ZelApiError] code: {0}, httpStatus: {1}, message: {2}", code, httpStatus,
                _route.empty() ? message : message + " | " + _route);
}

ApiEnvelope::ApiEnvelope(std::string json, const engine::ValueType& dataType) {
  const engine::JsonDocument document(std::move(json));
  const engine::JsonValue root = document.Root();
  if (!root.IsObject()) throw engine::FormatError("The JSON text holds no object.");
  engine::ReadContext context;
  engine::TypeOf<ResponseStatus>().Read(&_status, root["status"], context);
  engine::TypeOf<std::vector<ZelApiError>>().Read(&_errors, root["errors"], context);
  if (root["data"].IsNull()) return;
  std::shared_ptr<void> data = dataType.New();
  if (dataType.Read(data.get(), root["data"], context)) _data = std::move(data);
}

ApiEnvelope& ApiEnvelope::WithError(ZelApiError error, bool overwrite) {
  if (overwrite) _errors.clear();
  _errors.push_back(std::move(error));
  return *this;
}
ApiEnvelope& ApiEnvelope::WithErrors(const std::vector<ZelApiError>& errors, bool overwrite) {
  if (overwrite) {
    _errors = errors;
  } else {
    _errors.insert(_errors.end(), errors.begin(), errors.end());
  }
  return *this;
}
ApiEnvelope& ApiEnvelope::WithErrorMessage(std::string route, std::string message, bool overwrite) {
  return WithError(ZelApiError(std::move(route), std::move(message)), overwrite);
}

std::string ApiEnvelope::GetErrorsString() const {
  if (_errors.empty()) return {};
  std::string text = ", errors:\n";
  for (const ZelApiError& error : _errors) text += error.ToString() + "\n";
  return text;
}

std::optional<std::string> ApiEnvelope::GetJsonErrorString() const {
  if (_errors.empty()) return std::nullopt;
  engine::JsonWriter json;
  json.BeginArray();
  for (const ZelApiError& error : _errors) {
    json.BeginObject();
    json.Key("message");
    json.Text(error.Message());
    json.Key("route");
    json.Text(error.Route());
    json.EndObject();
  }
  json.EndArray();
  return json.TakeResult();
}

std::string ApiEnvelope::ToString(std::string_view data) const {
  std::string text = Format("[ZelApiResponse] status: {0} ({1})", engine::EnumText(_status), static_cast<int>(_status));
  if (!data.empty()) (text += ", data: ") += data;
  return text + GetErrorsString();
}

}  // namespace vantor
