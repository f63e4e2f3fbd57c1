/*
 * Sends form posts and image downloads to the backend and turns their outcomes into responses with
 * a status. A call gathers its body in a fixed order: the caller's entries, then a stored token or
 * a signature, then the common entries. The address is built from that body, and the answer is
 * parsed into the wanted type. A signed call first makes a public call for the server's time and
 * hashes it with the id on a worker. The time zone, the analytics level and the addresses of the
 * own application are worked out at first use and kept.
 */
#include "backend/clients/ZelApiClient.h"

#include <crypt.h>

#include <cstring>

#include "backend/clients/ApiClientSettings.h"
#include "backend/clients/ApplicationIdStatic.h"
#include "backend/clients/Encoding.h"
#include "core/log/ZelLog.h"
#include "core/values/StringExtensions.h"
#include "engine/base/Clock.h"
#include "engine/base/Format.h"
#include "engine/base/Uuid.h"
#include "engine/base/Workers.h"
#include "engine/network/HttpRequest.h"
#include "engine/picture/Sprite.h"
#include "engine/picture/Texture.h"
#include "engine/types/Describe.h"
#include "framework/analytics/AnalyticsService.h"
#include "framework/storage/DataCacheLocal.h"

namespace vantor {

using engine::Format;
using engine::HttpRequest;
using engine::HttpResult;
using engine::Task;

namespace {

constexpr const char* kPlatform = "android";

struct TimestampData {
  static void Describe(engine::TypeBuilder& type) {
    type.Class<TimestampData>().Field("timestamp", &TimestampData::timestamp);
  }
  std::string ToString() const { return Format("timestamp: {0}", timestamp); }

  int64_t timestamp = 0;
};

// Null means that no stored token is needed, as for PUBLIC and SIGNED. The three kinds of
// administrator share one key.
const char* TokenKey(AuthType authType) {
  switch (authType) {
    case AuthType::PLAYER:
      return ZelApiClient::PLAYER_AUTH_TOKEN_DATA_CACHE_KEY;
    case AuthType::ADMIN:
    case AuthType::APP_ADMIN:
    case AuthType::ORG_ADMIN:
      return ZelApiClient::MEMBER_AUTH_TOKEN_DATA_CACHE_KEY;
    default:
      return nullptr;
  }
}

ApiEnvelope Failed(ResponseStatus status, const std::string& route, std::string message) {
  return ApiEnvelope(status).WithErrorMessage(route, std::move(message));
}

// Empty when the salt isn't one.
std::string Hashed(const std::string& text, const std::string& salt) {
  // crypt_data takes tens of kilobytes, so it lives on the heap. make_unique also zeroes it, which
  // crypt_r needs before its first use.
  const auto memory = std::make_unique<crypt_data>();
  const char* hash = salt.starts_with("$2a$") ? crypt_r(text.c_str(), salt.c_str(), memory.get()) : nullptr;
  // crypt_r can report a bad salt with a text such as "*0" instead of null, so the first character
  // is checked as well.
  return hash != nullptr && hash[0] == '$' ? hash : "";
}

// Why there is no answer to read; empty when there is one.
std::string MissingAnswer(const HttpRequest& request) {
  const std::string& error = request.ErrorText();
  std::string message;
  switch (request.Result()) {
    case HttpResult::Success:
      return {};
    case HttpResult::ProtocolError:
      // The server did answer here, with an HTTP error. The empty text lets Call go on to
      // ReadAnswer, since the body may hold an envelope with errors of its own.
      ZelLog::Error(ZelApiClient::kEmitter,
                    Format("Response from {0} returned with an error:\n{1}", request.Address(), error));
      return {};
    case HttpResult::ConnectionError:
      // A timeout arrives as a connection error and is told apart by its text alone, so this
      // depends on the wording of the network layer.
      message = strcasestr(error.c_str(), "request timeout") ? "REQUEST_TIMEOUT" : "DEFAULT_CONNECTION_ERROR";
      break;
    case HttpResult::DataProcessingError:
      message = "DEFAULT_DATA_PROCESSING_ERROR";
      break;
    default:
      ZelLog::Error(ZelApiClient::kEmitter,
                    Format("Response from {0} returned with an error:\n{1}", request.Address(), error));
      return "API_CLIENT_UNHANDLED_ERROR";
  }
  ZelLog::Error(ZelApiClient::kEmitter, Format("Request {0} failed. Message: {1}", request.Address(), message));
  return message;
}

}  // namespace

std::string_view ToStringForUrl(AuthType authType) {
  switch (authType) {
    case AuthType::PUBLIC:
      return "public";
    case AuthType::PLAYER:
      return "player";
    case AuthType::SIGNED:
      return "signed";
    case AuthType::ADMIN:
      return "admin";
    case AuthType::APP_ADMIN:
      return "app-admin";
    case AuthType::ORG_ADMIN:
      return "org-admin";
  }
  throw engine::ArgumentOutOfRangeError("authType");
}

struct ZelApiClient::Signature {
  std::string signature, timestamp;
};

ZelApiClient::ZelApiClient(engine::Ref<AnalyticsService> analytics, engine::Ref<DataCacheLocal> dataCacheLocal)
    : _analytics(std::move(analytics)), _dataCacheLocal(std::move(dataCacheLocal)) {}
ZelApiClient::~ZelApiClient() = default;

std::string ZelApiClient::Salt() const {
  const auto settings = ApiClientSettings::Instance();
  return settings ? settings->signingSalt : "";
}

// --- calls ---

Task<ApiEnvelope> ZelApiClient::Call(AuthType authType, std::string route, RequestEntries body,
                                     const engine::ValueType* dataType) {
  // Capacity is asked, not size: a body left out has none, while one with reserved room but no
  // entries is kept.
  if (body.capacity() == 0) body = GetRequestBody();
  if (const char* key = TokenKey(authType)) {
    const std::string token = _dataCacheLocal->GetString(key);
    if (token.empty()) {
      ZelLog::Error(kEmitter, "Failed to send request to " + route +
                                  ", as you are not authenticated!\nPlease wait for ZelLogin service to be "
                                  "initialized before issuing this request.");
      co_return Failed(ResponseStatus::AUTH_REQUIRED, route, "TOKEN_NOT_FOUND");
    }
    body.Add("token", token);
  } else if (authType == AuthType::SIGNED) {
    const std::string* id = body.Find("id");
    const ZelApiResponse<Signature> answer = co_await Sign(route, id != nullptr ? *id : "");
    if (answer.Data() == nullptr) co_return answer;
    body.Add("signature", answer.Data()->signature);
    body.Add("timestamp", answer.Data()->timestamp);
  }
  AddCommonBodyEntries(body);
  // Must come before the body is moved away, as "entityId" is read from it.
  const std::string uri = GetUri(authType, route, body);
  const Request request = co_await SendPostRequest(uri, std::move(body));

  // IsDisposed is asked first, so that a disposed request isn't read.
  const std::string failure = IsDisposed(request) ? "REQUEST_WAS_DISPOSED" : MissingAnswer(*request);
  if (!failure.empty()) {
    // The calls cancelled here come back with REQUEST_WAS_DISPOSED and pass through this branch
    // themselves.
    CancelPendingRequests();
    co_return Failed(ResponseStatus::RETRY, route, failure);
  }
  ApiEnvelope answer = ReadAnswer(route, *request, *dataType);
  DisposeRequest(request);
  co_return answer;
}

Task<ZelApiResponse<ZelApiClient::Signature>> ZelApiClient::Sign(std::string route, std::string id) {
  using Response = ZelApiResponse<Signature>;
  // The id and the salt are checked before anything is sent, so these failures cost no request.
  if (id.empty()) {
    ZelLog::Error(kEmitter, "Failed to send signed request to " + route +
                                ", as no 'id' has been found to sign the request with!");
    co_return Response(Failed(ResponseStatus::ID_REQUIRED, route, "AUTH_ID_NOT_FOUND"));
  }
  const std::string salt = Salt();
  if (salt.empty()) {
    ZelLog::Error(kEmitter, "Failed to send signed request to " + route + ", as the settings have no signing salt!");
    co_return Response(Failed(ResponseStatus::RETRY, route, "SIGNING_SALT_NOT_FOUND"));
  }
  // Goes through Call again, but as PUBLIC, so it can't come back to Sign.
  const auto time = co_await SendRequest<TimestampData>(AuthType::PUBLIC, "timestamp");
  if (time.Status() != ResponseStatus::SUCCESS || time.Data() == nullptr) {
    ZelLog::Error(kEmitter,
                  Format("Failed to send signed request to {0} because timestamp request failed with response:\n{1}",
                         route, time.ToString()));
    // The own error comes first, then those of the timestamp request, each with its own route, so
    // the caller sees both what failed and why.
    co_return Response(Failed(ResponseStatus::RETRY, route, "TIMESTAMP_REQUEST_FAILED").WithErrors(time.Errors()));
  }
  // The same text is hashed and sent: id "me" at 111 hashes "me111" and puts "111" in the body.
  const std::string timestamp = std::to_string(time.Data()->timestamp);
  // This takes longer than a frame.
  const std::string signature =
      co_await engine::RunOnWorker([text = id + timestamp, salt] { return Hashed(text, salt); });
  if (signature.empty()) {
    ZelLog::Error(kEmitter, "Failed to send signed request to " + route + ", as the signing salt is malformed!");
    co_return Response(Failed(ResponseStatus::RETRY, route, "SIGNING_SALT_MALFORMED"));
  }
  co_return Response(Signature{signature, timestamp});
}

// Parses also what came with an HTTP error, as the server may explain it in an envelope. A body
// that can't be parsed becomes RESPONSE_PARSE_ERROR and goes through the same checks as a parsed
// one.
ApiEnvelope ZelApiClient::ReadAnswer(const std::string& route, const HttpRequest& request,
                                     const engine::ValueType& dataType) const {
  ApiEnvelope answer;
  try {
    answer = ApiEnvelope(request.Body(), dataType);
  } catch (const engine::Error& error) {
    ZelLog::Error(kEmitter, "Failed to parse response from " + route +
                                "!\nresponseContent: " + WithoutTokens(request.Body()) + "\n" + error.FullText());
    answer = Failed(ResponseStatus::RETRY, route, "RESPONSE_PARSE_ERROR: " + error.Message());
  }
  if (request.Result() == HttpResult::Success) return answer;
  // An HTTP error mustn't pass for a success: a 500 whose envelope holds data but no errors
  // becomes RETRY, and the data is dropped.
  if (answer.Errors().empty()) return Failed(ResponseStatus::RETRY, route, "FAILURE_RESULT_BUT_NO_ERRORS");
  for (ZelApiError& error : answer.Errors()) {
    // Errors without a status of their own get that of the response. For a 404 with errors of 0
    // and 401, the result is 404 and 401.
    if (error.HttpStatus() == 0) error.SetHttpStatus(request.ResponseCode());
  }
  return answer;
}

void ZelApiClient::AddCommonBodyEntries(RequestEntries& body) {
  if (_timeZoneDiff.empty()) {
    const auto hour = [](auto time) { return std::chrono::floor<std::chrono::hours>(time.time_since_epoch()).count(); };
    const engine::Clock& clock = engine::App::Current().Clock();
    const int64_t difference = hour(clock.LocalNow()) - hour(clock.UtcNow());
    // Wraps into -12 to 11. The 36 keeps the sum positive, as % in C++ takes the sign of its left
    // side: -5 gives 31, then 7, then -5 again.
    _timeZoneDiff = std::to_string((difference + 36) % 24 - 12);
  }
  body.Add("platform", kPlatform);
  body.Add("app_version", ApplicationIdStatic::Version());
  body.Add("appBuildNumber", std::to_string(ApplicationIdStatic::BuildNumber()));
  body.Add("timezoneDiff", _timeZoneDiff);
}

std::string ZelApiClient::GetUri(AuthType authType, const std::string& route, const RequestEntries& body) {
  // An address with its own entityId isn't kept, as the key below knows only rights and route.
  if (const std::string* entityId = body.Find("entityId")) return BuildUri(authType, route, *entityId);
  // Routes that differ only in letter case share the address that the first of them built.
  std::string& uri = _uris[LowerCased(std::string(ToStringForUrl(authType)) + "/" + route)];
  if (uri.empty()) uri = BuildUri(authType, route, "");
  return uri;
}

std::string ZelApiClient::BuildUri(AuthType authType, const std::string& route, const std::string& entityId) {
  std::string uri;
  if (entityId.empty() || entityId == ApplicationIdStatic::EntityId()) {
    // BaseUrl is asked once for the own application but on each call for another one, so a changed
    // address reaches the former only with a new client.
    if (_baseUrlWithEntityId.empty()) _baseUrlWithEntityId = BaseUrl() + "/" + ApplicationIdStatic::EntityId();
    uri = _baseUrlWithEntityId;
  } else {
    uri = BaseUrl() + "/" + entityId;
  }
  ((uri += '/') += ToStringForUrl(authType)) += '/';
  return uri + route;
}

// --- images ---

Task<ZelApiResponse<engine::Ptr<engine::Sprite>>> ZelApiClient::GetTexture(std::string uri) {
  using Response = ZelApiResponse<engine::Ptr<engine::Sprite>>;
  // The events of one download share this id, so they can be paired. Level None sends no events
  // and needs no id.
  const std::string requestId = CurrentAnalyticsLevel() != AnalyticsLevels::None ? engine::NewUuid(true) : "";
  SendAnalyticsEvent(AnalyticsLevels::Sending, uri, requestId);
  const Request request = co_await SendGetRequest(uri);

  const bool isDisposed = IsDisposed(request);
  if (!isDisposed && request->Result() == HttpResult::Success) {
    SendAnalyticsEvent(AnalyticsLevels::Success, uri, requestId);
  } else {
    const std::string error = isDisposed ? "Request has been disposed" : request->ErrorText();
    SendAnalyticsEvent(AnalyticsLevels::Failure, uri, requestId, error);
    // Only a missing answer cancels the other requests and gives RETRY. An HTTP error goes on to
    // the decoding; when its body is no picture, that fails and the result is RELOAD.
    if (isDisposed || request->Result() != HttpResult::ProtocolError) {
      ZelLog::Error(kEmitter, Format("Response from {0} returned with an error:\n{1}", uri, error));
      CancelPendingRequests();
      co_return Response::RetryResponse();
    }
  }

  Response response = Response::ReloadResponse();
  try {
    const auto texture = engine::New<engine::Texture>(
        co_await engine::RunOnWorker([bytes = request->Body()] { return engine::DecodePng(bytes); }));
    const auto tag = request->ResponseHeaders().find("ETag");
    if (tag != request->ResponseHeaders().end()) {
      std::string name = tag->second;
      // Entity tags come in quotes, which are cut from both ends: "v7" names the texture v7. A tag
      // of nothing but quotes ends up empty and sets no name.
      name.erase(0, name.find_first_not_of('"'));
      name.erase(name.find_last_not_of('"') + 1);
      if (!name.empty()) texture->SetName(name);
    }
    response = Response(engine::New<engine::Sprite>(texture));
  } catch (const engine::Error& error) {
    const std::string& text = request->ErrorText();
    ZelLog::Error(kEmitter, Format("Failed to download sprite from {0}!\nerror: {1}\n", uri,
                                   text.empty() ? error.Message() : text));
  }
  DisposeRequest(request);
  co_return response;
}

AnalyticsLevels ZelApiClient::CurrentAnalyticsLevel() {
  // Asked at first use and not in the constructor, where a virtual call wouldn't reach the derived
  // class.
  if (!_currentAnalyticsLevel) _currentAnalyticsLevel = DefaultAnalyticsLevel();
  return *_currentAnalyticsLevel;
}

void ZelApiClient::SendAnalyticsEvent(AnalyticsLevels flag, const std::string& uri, const std::string& requestId,
                                      const std::string& errorMessage) {
  // Level 5 holds Sending and Failure, so Success is left out: 5 & 2 is 0, not 2. The flag None
  // passes at any level and ends at the error below.
  if (!HasFlagNonAlloc(CurrentAnalyticsLevel(), flag)) return;
  const char* name = flag == AnalyticsLevels::Sending   ? "api_request_send"
                     : flag == AnalyticsLevels::Success ? "api_request_success"
                     : flag == AnalyticsLevels::Failure ? "api_request_fail"
                                                        : nullptr;
  if (name == nullptr) {
    ZelLog::Error(kEmitter, Format("Failed to send analytics event for {0}!\nAnalytics level {1} is not supported!",
                                   uri, engine::EnumText(flag)));
    return;
  }
  _analytics->SendEvent(
      name, {{"request_id", requestId}, {"api_name", Name()}, {"api_url", uri}, {"error_message", errorMessage}});
}

}  // namespace vantor
