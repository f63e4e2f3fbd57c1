#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/network/HttpRequest.h"

namespace engine {

// A web server of a test, on the loopback address. The test tells what it answers, how late and with which fault, and
// sees afterwards what was asked:
//
//   TestApp test;
//   ScriptedServer server;
//   server.On("player/login", {.body = ScriptedServer::Envelope(R"({"token": "abc"})")});
//   server.Once("player/login", {.status = 503, .delay = 0.2});  // the first time
//   ...                                                          // talk to server.Address()
//   EXPECT_EQ(server.Requests("player/login").at(0).Parameter("id"), "42");
//
// A route stands for every path that ends with it, so "player/login" is found below any application and kind of right.
// The test's time stands still while answers are on their way, and passes while they are delayed or silent. So
// time-outs come out alike on a busy machine.
//
// Answered without being told: "public/timestamp" with an envelope, "json.gp" with a geolocation, "ip" with an address,
// HEAD of any path with "Date". Everything else is 404.
class ScriptedServer {
 public:
  enum class Fault {
    None,
    Silence,  // no answer until the server ends
    Cut,      // the connection ends in the middle of the body
  };
  struct Answer {
    int status = 200;
    std::string body;
    double delay = 0;  // in seconds of the test's clock
    Fault fault = Fault::None;
    HttpHeaders headers;
    std::string type = "application/json";
  };
  struct Request {
    std::string method;
    std::string target;  // path and query as they were sent
    std::string path;
    std::string body;
    HttpHeaders headers;
    HttpHeaders parameters;                              // of the query and of a form, decoded
    std::string Parameter(std::string_view name) const;  // empty when there is none
    std::string Header(std::string_view name) const;
  };
  using Handler = std::function<Answer(const Request&)>;  // called on a thread of the server
  enum class Scheme { Http, HttpsUntrusted };             // the latter with a certificate that nobody vouches for

  explicit ScriptedServer(Scheme scheme = Scheme::Http);
  ~ScriptedServer();
  ScriptedServer(const ScriptedServer&) = delete;
  ScriptedServer& operator=(const ScriptedServer&) = delete;

  std::string Address(std::string_view path = {}) const;  // "http://127.0.0.1:4711", and "/" with the path if any

  void On(std::string route, Answer answer);
  void On(std::string route, Handler handler);
  // Before what On told; several ones take their turns.
  void Once(std::string route, Answer answer);
  // A file with an entity tag of its content: who has it already gets 304. Other paths below its folder are 403.
  void SetFile(std::string path, std::string content);
  void SetDate(std::string date);  // for "Date", such as "Tue, 15 Nov 1994 08:12:31 GMT"; otherwise it is now

  // What came so far: everything, or for one route.
  std::vector<Request> Requests(std::string_view route = {}) const;

  // Connections are refused from Stop until Start. Stop ends answers under way.
  void Stop();
  void Start();

  // Answers of the backend's form protocol.
  static std::string Envelope(std::string_view data, int status = 1);
  static std::string ErrorEnvelope(std::string_view message, int status = 2);

 private:
  struct State;
  std::unique_ptr<State> _state;
};

}  // namespace engine
