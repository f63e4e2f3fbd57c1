/*
 * Builds GET and POST requests and sends them, keeping each in a list until it is disposed or
 * cancelled. The form and JSON calls both lead to SendRawPostRequest, and that and SendGetRequest
 * lead to SendRequest, which lists and awaits. Being absent from the list is the only mark of a
 * cancelled request, so a caller has to check it after each wait.
 */
#include "backend/clients/AbstractApiClient.h"

#include <cxxabi.h>

#include <algorithm>
#include <cstdlib>

#include "backend/clients/Encoding.h"
#include "engine/network/HttpRequest.h"

namespace vantor {

using engine::HttpMethod;
using engine::HttpRequest;
using engine::New;
using engine::Task;

AbstractApiClient::AbstractApiClient() { _requests.reserve(DEFAULT_CAPACITY); }
AbstractApiClient::~AbstractApiClient() = default;

// Worked out at the first call from the type of the object itself: vantor::BasicApiClient becomes
// BasicApiClient. Without a colon rfind gives npos, and npos + 1 is 0, so nothing is cut.
const std::string& AbstractApiClient::Name() {
  if (_name.empty()) {
    const std::unique_ptr<char, decltype(&std::free)> name(
        abi::__cxa_demangle(typeid(*this).name(), nullptr, nullptr, nullptr), std::free);
    _name = name.get();
    _name.erase(0, _name.rfind(':') + 1);
  }
  return _name;
}

Task<AbstractApiClient::Request> AbstractApiClient::SendGetRequest(std::string uri) {
  return SendRequest(New<HttpRequest>(HttpMethod::GET, uri));
}

Task<AbstractApiClient::Request> AbstractApiClient::SendPostRequest(std::string uri, RequestEntries body,
                                                                    RequestEntries header) {
  body.EraseEmpty();
  // The text must be made before the entries go back, for the provider empties them.
  std::string payload = FormEncoded(body);
  ReturnRequestBody(std::move(body));
  return SendRawPostRequest(std::move(uri), std::move(payload), std::move(header));
}

Task<AbstractApiClient::Request> AbstractApiClient::SendJsonPostRequest(std::string uri, std::string json,
                                                                        RequestEntries header) {
  return SendRawPostRequest(std::move(uri), std::move(json), std::move(header), "application/json");
}

Task<AbstractApiClient::Request> AbstractApiClient::SendRawPostRequest(std::string uri, std::string payload,
                                                                       RequestEntries header, std::string contentType) {
  const auto request = New<HttpRequest>(HttpMethod::POST, uri);
  if (!payload.empty()) {
    request->SetHeader("Content-Type", contentType.empty() ? "application/x-www-form-urlencoded" : contentType);
    request->SetBody(std::move(payload));
  }
  for (const auto& [name, value] : header) request->SetHeader(name, value);
  ReturnRequestHeader(std::move(header));
  return SendRequest(request);
}

Task<AbstractApiClient::Request> AbstractApiClient::SendRequest(Request request) {
  request->SetTimeout(_timeout);
  // Listed before the wait, so CancelPendingRequests can reach it on its way. It stays listed
  // after the answer, until its owner disposes of it.
  _requests.push_back(request);
  co_await request->Send();
  co_return request;
}

bool AbstractApiClient::IsDisposed(const Request& request) const {
  return std::ranges::find(_requests, request) == _requests.end();
}

void AbstractApiClient::DisposeRequest(const Request& request) {
  if (!request) return;
  // Taken off the list before Release, so whoever goes on within it already finds the request
  // disposed.
  std::erase(_requests, request);
  request->Release();
}

void AbstractApiClient::CancelPendingRequests() {
  // Whoever waits goes on within Release, and may send anew.
  const std::vector<Request> cancelled = std::exchange(_requests, {});
  for (const Request& request : cancelled) request->Release();
}

}  // namespace vantor
