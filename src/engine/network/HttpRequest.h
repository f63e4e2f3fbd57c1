#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "engine/base/Shared.h"
#include "engine/base/Task.h"
#include "engine/types/Enum.h"

namespace engine {

ENGINE_ENUM(HttpMethod, HEAD, GET, POST, PUT, PATCH, DELETE);

// What became of a request. Everything below 400 is a success, redirects that weren't followed and 304 included.
ENGINE_ENUM(HttpResult, InProgress, Success, ConnectionError, ProtocolError, DataProcessingError);

// Header names without regard to upper and lower case.
struct HeaderLess {
  using is_transparent = void;
  bool operator()(std::string_view a, std::string_view b) const noexcept;
};
using HttpHeaders = std::map<std::string, std::string, HeaderLess>;

struct HttpAnswer {
  HttpResult result = HttpResult::InProgress;
  int code = 0;
  std::string body;
  HttpHeaders headers;
  std::string error;
};
struct HttpTransfer;

// One request to a web server, over http or https. It is made, filled, sent once, and read:
//
//   auto request = New<HttpRequest>(HttpMethod::POST, address);
//   request->SetHeader("Content-Type", "application/json");
//   request->SetBody(text);
//   request->SetTimeout(10);
//   co_await request->Send();
//   if (request->Result() == HttpResult::Success) Read(request->Body());
//
// Nothing that a server or the network does makes Send throw: the result tells, and after a protocol error the body,
// the headers and the error text stay readable. A body of more than 128 MB, as it is unpacked, is no answer.
class HttpRequest : public Shared {
 public:
  // An address that isn't one of http or https throws ArgumentError.
  HttpRequest(HttpMethod method, std::string_view address);

  void SetHeader(std::string name, std::string value);  // a line break in either throws ArgumentError
  void SetBody(std::string body) { _body = std::move(body); }
  void SetTimeout(double seconds) { _timeout = seconds; }  // 0, as it is at first, waits for ever

  // Ends on the main thread when the answer is there or the request was released.
  Task<> Send();
  // Aborts a running request, which resumes its waiter with a connection error. Any number of times.
  void Release();

  const std::string& Address() const noexcept { return _address; }
  HttpResult Result() const noexcept { return _answer.result; }
  int ResponseCode() const noexcept { return _answer.code; }  // 0 without an answer
  const std::string& Body() const noexcept { return _answer.body; }
  const HttpHeaders& ResponseHeaders() const noexcept { return _answer.headers; }
  // Empty after a success; a time-out's contains "request timeout".
  const std::string& ErrorText() const noexcept { return _answer.error; }
  uint64_t DownloadedBytes() const noexcept;  // so far

 private:
  void Abort(const char* reason);

  HttpMethod _method;
  std::string _address;
  std::string _body;
  HttpHeaders _headers;
  double _timeout = 0;
  std::shared_ptr<HttpTransfer> _transfer;  // from Send on
  HttpAnswer _answer;
};

}  // namespace engine
