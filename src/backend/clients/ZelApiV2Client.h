#pragma once

#include <memory>
#include <optional>

#include "backend/clients/AbstractApiClient.h"
#include "engine/network/HttpRequest.h"

namespace engine {
class ValueType;
template <class T>
const ValueType& TypeOf();
}  // namespace engine

namespace vantor {

// Whose token a request carries: that of a member of the team, the player's, or none.
ENGINE_ENUM(AuthenticationType, Member, Player, Public);

// The client of the backend's JSON protocol. Each feature derives one and adds a method for each route:
//
//   const std::optional<Progress> progress =
//       co_await SendGetRequest<Progress>(AuthenticationType::Player, _baseUrl + "/progress", {{{"id", id}}});
//
// An empty answer gives none. Every failure throws an Error: with the server's message, or else with what the network
// says; a FormatError only when the request succeeded and its answer can't be read. When a request gets no answer, the
// client's other requests are cancelled with it.
class ZelApiV2Client : public AbstractApiClient {
 public:
  using Entries = std::optional<RequestEntries>;
  template <class T>
  using Answer = engine::Task<std::optional<T>>;

  // The entries become the address's query.
  template <class T>
  Answer<T> SendGetRequest(AuthenticationType authType, std::string url, Entries body = {}, RequestEntries headers = {},
                           bool debug = false) {
    return Query<T>(engine::HttpMethod::GET, authType, std::move(url), std::move(body), std::move(headers), debug);
  }
  template <class T>
  Answer<T> SendDeleteRequest(AuthenticationType authType, std::string url, Entries body, RequestEntries headers = {},
                              bool debug = false) {
    return Query<T>(engine::HttpMethod::DELETE, authType, std::move(url), std::move(body), std::move(headers), debug);
  }

  // The entries are sent as a form.
  template <class T>
  Answer<T> SendPostRequest(AuthenticationType authType, std::string url, Entries body, RequestEntries headers = {},
                            bool debug = false) {
    return Form<T>(engine::HttpMethod::POST, authType, std::move(url), std::move(body), std::move(headers), debug);
  }
  template <class T>
  Answer<T> SendPutRequest(AuthenticationType authType, std::string url, Entries body, RequestEntries headers = {},
                           bool debug = false) {
    return Form<T>(engine::HttpMethod::PUT, authType, std::move(url), std::move(body), std::move(headers), debug);
  }
  template <class T>
  Answer<T> SendPatchRequest(AuthenticationType authType, std::string url, Entries body, RequestEntries headers = {},
                             bool debug = false) {
    return Form<T>(engine::HttpMethod::PATCH, authType, std::move(url), std::move(body), std::move(headers), debug);
  }

  template <class T>
  Answer<T> SendJsonPostRequest(AuthenticationType authType, std::string url, std::string jsonBody,
                                RequestEntries headers = {}, bool debug = false) {
    return Json<T>(engine::HttpMethod::POST, authType, std::move(url), std::move(jsonBody), std::move(headers), debug);
  }
  template <class T>
  Answer<T> SendJsonPutRequest(AuthenticationType authType, std::string url, std::string jsonBody,
                               RequestEntries headers = {}, bool debug = false) {
    return Json<T>(engine::HttpMethod::PUT, authType, std::move(url), std::move(jsonBody), std::move(headers), debug);
  }
  template <class T>
  Answer<T> SendJsonPatchRequest(AuthenticationType authType, std::string url, std::string jsonBody,
                                 RequestEntries headers = {}, bool debug = false) {
    return Json<T>(engine::HttpMethod::PATCH, authType, std::move(url), std::move(jsonBody), std::move(headers), debug);
  }

 protected:
  ZelApiV2Client() = default;

 private:
  struct Call {
    engine::HttpMethod method;
    AuthenticationType authType;
    std::string url;
    RequestEntries headers;
    bool debug;
    const engine::ValueType* type;  // of the answer
  };
  using Data = std::shared_ptr<void>;

  template <class T>
  Answer<T> Query(engine::HttpMethod method, AuthenticationType authType, std::string url, Entries body,
                  RequestEntries headers, bool debug) {
    return As<T>(SendQueryRequest({method, authType, std::move(url), std::move(headers), debug, &engine::TypeOf<T>()},
                                  std::move(body)));
  }
  template <class T>
  Answer<T> Form(engine::HttpMethod method, AuthenticationType authType, std::string url, Entries body,
                 RequestEntries headers, bool debug) {
    return As<T>(SendBodyRequest({method, authType, std::move(url), std::move(headers), debug, &engine::TypeOf<T>()},
                                 std::move(body)));
  }
  template <class T>
  Answer<T> Json(engine::HttpMethod method, AuthenticationType authType, std::string url, std::string jsonBody,
                 RequestEntries headers, bool debug) {
    return As<T>(SendJsonRequest({method, authType, std::move(url), std::move(headers), debug, &engine::TypeOf<T>()},
                                 std::move(jsonBody)));
  }
  template <class T>
  static Answer<T> As(engine::Task<Data> answer) {
    const Data data = co_await answer;
    if (!data) co_return std::nullopt;
    co_return std::move(*static_cast<T*>(data.get()));
  }

  engine::Task<Data> SendQueryRequest(Call call, Entries body);
  engine::Task<Data> SendBodyRequest(Call call, Entries body);
  engine::Task<Data> SendJsonRequest(Call call, std::string jsonBody);
  engine::Task<Data> Send(Call call, std::string authorization, std::string payload, std::string contentType);
  Data ParseResponse(const Call& call, const engine::HttpRequest& request);
};

}  // namespace vantor
