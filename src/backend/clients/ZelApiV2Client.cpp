#include "backend/clients/ZelApiV2Client.h"

#include "backend/clients/Encoding.h"
#include "backend/clients/PlayerSession.h"
#include "core/log/ZelLog.h"
#include "engine/base/Format.h"
#include "engine/base/LogConsole.h"
#include "engine/types/Json.h"
#include "engine/types/Type.h"

namespace vantor {

using engine::Error;
using engine::Format;
using engine::HttpResult;
using engine::Task;

namespace {

constexpr int kUnauthorized = 401;
constexpr std::string_view kBearer = "Bearer ";

// The value of the header that says who asks.
std::string Authorization(AuthenticationType authType) {
  if (authType == AuthenticationType::Public) return std::string(kBearer);
  const std::string token = authType == AuthenticationType::Player   ? PlayerSession::GetToken()
                            : authType == AuthenticationType::Member ? ZelkorAdminSession::GetToken()
                                                                     : "";
  if (token.empty()) {
    const std::string message =
        Format("You are not logged in for auth type {0}, please login first.", engine::EnumText(authType));
    engine::LogError(message);
    throw Error(message);
  }
  return std::string(kBearer) + token;
}

std::string MessageIn(const std::string& body) {
  if (body.empty()) return {};
  try {
    const engine::JsonDocument document(body);
    if (!document.Root().IsObject()) throw engine::FormatError("The JSON text holds no object.");
    return document.Root()["error"]["message"].TextOr("");
  } catch (const engine::FormatError& error) {
    throw Error(error.Message());  // a FormatError would say that the request succeeded
  }
}

}  // namespace

Task<ZelApiV2Client::Data> ZelApiV2Client::SendQueryRequest(Call call, Entries body) {
  std::string authorization = Authorization(call.authType);
  if (body) call.url += "?" + QueryEncoded(*body);
  co_return co_await Send(std::move(call), std::move(authorization), "", "");
}

Task<ZelApiV2Client::Data> ZelApiV2Client::SendBodyRequest(Call call, Entries body) {
  std::string authorization = Authorization(call.authType);
  co_return co_await Send(std::move(call), std::move(authorization), body ? PairsEncoded(*body) : "",
                          body ? "application/x-www-form-urlencoded" : "");
}

Task<ZelApiV2Client::Data> ZelApiV2Client::SendJsonRequest(Call call, std::string jsonBody) {
  std::string authorization = Authorization(call.authType);
  if (call.debug) {
    engine::LogInfo("[ZelApiV2Client] Sending json request with body : \"" + WithoutTokens(jsonBody) + "\"");
  }
  const char* contentType = jsonBody.empty() ? "" : "application/json";
  co_return co_await Send(std::move(call), std::move(authorization), std::move(jsonBody), contentType);
}

Task<ZelApiV2Client::Data> ZelApiV2Client::Send(Call call, std::string authorization, std::string payload,
                                                std::string contentType) {
  const auto newRequest = [&] {
    auto request = engine::New<engine::HttpRequest>(call.method, call.url);
    request->SetHeader("Authorization", authorization);
    request->SetBody(payload);
    if (!contentType.empty()) request->SetHeader("Content-Type", contentType);
    for (const auto& [name, value] : call.headers) request->SetHeader(name, value);
    return request;
  };
  Request request = co_await SendRequest(newRequest());
  if (request->ResponseCode() == kUnauthorized && call.authType == AuthenticationType::Player &&
      co_await PlayerSession::Renew(authorization.substr(kBearer.size())) && !IsDisposed(request)) {
    DisposeRequest(request);
    authorization = Authorization(call.authType);
    request = co_await SendRequest(newRequest());
  }
  const std::string method = engine::EnumText(call.method);
  if (IsDisposed(request)) throw Error(method + " request to " + call.url + " has been disposed");
  DisposeRequest(request);
  if (call.debug) {
    engine::LogInfo(
        Format("[ZelApiV2Client][{0}][{1}][{2}] Response: ", engine::EnumText(request->Result()), method, call.url) +
        WithoutTokens(request->Body()));
  }
  try {
    co_return ParseResponse(call, *request);
  } catch (const Error& error) {
    ZelLog::Error("Failed parsing response for " + method + " request to " + call.url + ": " + error.Message() + "\n" +
                  WithoutTokens(request->Body()));
    throw;
  }
}

ZelApiV2Client::Data ZelApiV2Client::ParseResponse(const Call& call, const engine::HttpRequest& request) {
  const std::string& body = request.Body();
  if (request.Result() == HttpResult::Success) {
    if (body.empty()) return nullptr;
    const engine::JsonDocument document(body);
    engine::ReadContext context;
    Data data = call.type->New();
    if (!call.type->Read(data.get(), document.Root(), context)) {
      throw engine::FormatError("The answer is no " + call.type->Name() + ".");
    }
    return data;
  }

  std::string message = MessageIn(body);
  if (message.empty()) message = request.ErrorText();
  if (request.Result() != HttpResult::ProtocolError) CancelPendingRequests();
  engine::LogError(Format("[ZelApiV2Client][{0}][{1}][{2}] Returned with an error: {3}",
                          engine::EnumText(request.Result()), engine::EnumText(call.method), call.url, message));
  throw Error(message);
}

}  // namespace vantor
