#pragma once

#include <string>
#include <vector>

#include "backend/clients/DictionaryProvider.h"
#include "engine/base/Task.h"

namespace engine {
class HttpRequest;
}

namespace vantor {

// Base of all that talk to a web server. It sends requests with its time-out and lists them until their owner is done
// with them, so that all can be cancelled at once. What an answer means is the owner's business:
//
//   const auto request = co_await SendGetRequest(address);
//   if (!IsDisposed(request) && request->Result() == engine::HttpResult::Success) Read(request->Body());
//   DisposeRequest(request);
class AbstractApiClient : public engine::Shared {
 public:
  static constexpr int DEFAULT_TIMEOUT = 5;
  static constexpr size_t DEFAULT_CAPACITY = 16;
  using Request = engine::Ptr<engine::HttpRequest>;

  ~AbstractApiClient() override;

  // Of the class of this client, without its namespace.
  const std::string& Name();
  // In seconds, for the requests that are sent from now on; 0 waits for ever.
  int Timeout() const noexcept { return _timeout; }
  void SetTimeout(int seconds) noexcept { _timeout = seconds; }
  // Those who wait for the requests go on at once, and find them disposed.
  void CancelPendingRequests();

 protected:
  AbstractApiClient();

  RequestEntries GetRequestBody() { return _bodies.GetDictionary(); }
  RequestEntries GetRequestHeader() { return _headers.GetDictionary(); }
  void ReturnRequestBody(RequestEntries body) { _bodies.ReturnDictionary(std::move(body)); }
  void ReturnRequestHeader(RequestEntries header) { _headers.ReturnDictionary(std::move(header)); }

  engine::Task<Request> SendGetRequest(std::string uri);
  // As a form, without the entries whose value is empty.
  engine::Task<Request> SendPostRequest(std::string uri, RequestEntries body, RequestEntries header = {});
  engine::Task<Request> SendJsonPostRequest(std::string uri, std::string json, RequestEntries header = {});
  engine::Task<Request> SendRawPostRequest(std::string uri, std::string payload, RequestEntries header = {},
                                           std::string contentType = {});
  engine::Task<Request> SendRequest(Request request);

  // Whether it isn't listed: it was cancelled, disposed already, or never sent.
  bool IsDisposed(const Request& request) const;
  void DisposeRequest(const Request& request);

 private:
  std::vector<Request> _requests;
  DictionaryProvider _bodies{DEFAULT_CAPACITY}, _headers{DEFAULT_CAPACITY};
  std::string _name;
  int _timeout = DEFAULT_TIMEOUT;
};

// For those who need nothing but the base.
class BasicApiClient : public AbstractApiClient {
 public:
  using AbstractApiClient::DisposeRequest;
  using AbstractApiClient::GetRequestBody;
  using AbstractApiClient::GetRequestHeader;
  using AbstractApiClient::SendGetRequest;
  using AbstractApiClient::SendJsonPostRequest;
  using AbstractApiClient::SendPostRequest;
};

}  // namespace vantor
