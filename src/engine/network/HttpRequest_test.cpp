/*
 * Sends real requests over the loopback interface to a ScriptedServer and checks what HttpRequest
 * reports. Each test scripts the routes it needs, sends through Ask or by hand, and reads result,
 * code, body, headers and error text. Tests that look at a request in flight keep the task of Send
 * and step the frames themselves.
 */
#include "engine/network/HttpRequest.h"

#include <gtest/gtest.h>

#include "engine/base/Testing.h"
#include "engine/network/testing/ScriptedServer.h"

namespace engine {
namespace {

using Fault = ScriptedServer::Fault;

// Ask sends a request and returns it when it has ended, whatever the result. The app is declared
// before the server because the server's state asks for App::Current() while it is made; so the
// app also outlives it.
struct HttpRequestTest : testing::Test {
  Ptr<HttpRequest> Ask(HttpMethod method, const std::string& address, const std::string& body = {},
                       double timeout = 5) {
    auto request = New<HttpRequest>(method, address);
    if (!body.empty()) request->SetBody(body);
    request->SetTimeout(timeout);
    test.Await(request->Send());
    return request;
  }

  TestApp test;
  ScriptedServer server;
};

TEST_F(HttpRequestTest, EveryMethodArrivesWithItsBodyAndBringsTheAnswer) {
  server.On("shop", [](const ScriptedServer::Request& request) -> ScriptedServer::Answer {
    // The answer repeats what arrived, so POST with coins=5 must come back as "POST coins=5", 12
    // bytes.
    return {.body = request.method + " " + request.body, .headers = {{"X-Shop", "open"}}};
  });
  for (const auto method :
       {HttpMethod::GET, HttpMethod::POST, HttpMethod::PUT, HttpMethod::PATCH, HttpMethod::DELETE}) {
    const std::string body = method == HttpMethod::GET ? "" : "coins=5";
    const auto request = Ask(method, server.Address("shop"), body);
    EXPECT_EQ(request->Result(), HttpResult::Success);
    EXPECT_EQ(request->Body(), EnumText(method) + " " + body);
    // The server wrote X-Shop; the lower-case lookup finds it because HttpHeaders ignores case.
    EXPECT_EQ(request->ResponseHeaders().find("x-shop")->second, "open");
    EXPECT_EQ(request->DownloadedBytes(), request->Body().size());
  }
  // No route is set for this path. The server answers an unknown path with 200 for HEAD and 404
  // for other methods, and puts a date on both.
  const auto head = Ask(HttpMethod::HEAD, server.Address("anything"));
  EXPECT_EQ(head->Result(), HttpResult::Success);
  EXPECT_TRUE(head->ResponseHeaders().contains("date"));
}

TEST_F(HttpRequestTest, EachFaultHasItsResult) {
  ScriptedServer untrusted(ScriptedServer::Scheme::HttpsUntrusted), refusing;
  // Stopped, the server keeps its port bound without listening, so connections to it are refused.
  refusing.Stop();
  server.On("silent", {.fault = Fault::Silence});
  // The server announces 12 bytes for these 11 and then hangs up. The part that came is not handed
  // out: the body is expected to be empty.
  server.On("cut", {.body = "half an ans", .fault = Fault::Cut});
  server.On("unchanged", {.status = 304});
  server.On("missing", {.status = 404, .body = "no such wagon"});
  server.On("broken", {.status = 503, .body = "later"});
  server.On("moved", {.status = 302, .headers = {{"Location", "/new"}}});
  server.On("new", {.body = "here"});
  // Redirects are followed over http and https only, so this one ends as a connection error and no
  // file is read.
  server.On("astray", {.status = 302, .headers = {{"Location", "file:///etc/hostname"}}});
  const struct {
    std::string address;
    HttpResult result;
    int code;
    std::string body, error;  // the error text contains it
  } cases[] = {
      {refusing.Address(), HttpResult::ConnectionError, 0, "", "connect"},
      {server.Address("silent"), HttpResult::ConnectionError, 0, "", "request timeout"},
      {server.Address("cut"), HttpResult::ConnectionError, 0, "", "partial"},
      {untrusted.Address("ip"), HttpResult::ConnectionError, 0, "", "certificate"},
      {server.Address("unchanged"), HttpResult::Success, 304, "", ""},
      {server.Address("missing"), HttpResult::ProtocolError, 404, "no such wagon", "404"},
      {server.Address("broken"), HttpResult::ProtocolError, 503, "later", "503"},
      {server.Address("moved"), HttpResult::Success, 200, "here", ""},
      {server.Address("astray"), HttpResult::ConnectionError, 0, "", "protocol"},
  };
  for (const auto& c : cases) {
    const auto request = Ask(HttpMethod::GET, c.address, "", 0.5);
    EXPECT_EQ(request->Result(), c.result) << c.address;
    EXPECT_EQ(request->ResponseCode(), c.code) << c.address;
    EXPECT_EQ(request->Body(), c.body) << c.address;
    EXPECT_NE(request->ErrorText().find(c.error), std::string::npos) << c.address << ": " << request->ErrorText();
    // An empty text is found in every string, so the check above can't tell that a success has no
    // error text. This one does.
    EXPECT_EQ(request->ErrorText().empty(), c.error.empty()) << c.address << ": " << request->ErrorText();
  }
}

TEST_F(HttpRequestTest, AShortAnswerCannotFillTheMemory) {
  // One byte more than the 134,217,728 that are accepted; a body of exactly that size would pass.
  server.On("long", {.body = std::string((128 << 20) + 1, ' ')});  // some hundred bytes on their way
  const auto request = Ask(HttpMethod::GET, server.Address("long"));
  EXPECT_EQ(request->Result(), HttpResult::DataProcessingError);
  EXPECT_EQ(request->Body(), "");
}

TEST_F(HttpRequestTest, ReleaseEndsTheWaitAtOnce) {
  server.On("silent", {.fault = Fault::Silence});
  const auto request = New<HttpRequest>(HttpMethod::GET, server.Address("silent"));
  const Task<> sent = request->Send();
  test.Frames(3);
  EXPECT_FALSE(sent.IsCompleted());
  request->Release();
  // No frame runs between Release and this check: Abort completes the task itself and doesn't wait
  // for the transfer thread.
  EXPECT_TRUE(sent.IsCompleted());
  EXPECT_EQ(request->Result(), HttpResult::ConnectionError);
  // A second release changes nothing, and neither does the transfer thread when it drops the
  // transfer during the next frames.
  request->Release();
  test.Frames(3);
  EXPECT_EQ(request->ErrorText(), "Request aborted");
}

TEST_F(HttpRequestTest, OneSilentServerHoldsNobodyElseBackAndTheEndOfTheProgramNeither) {
  server.On("silent", {.fault = Fault::Silence});
  // Without a time-out this request can't end by itself, so it is still open when the next one is
  // served and when the fixture is torn down.
  New<HttpRequest>(HttpMethod::GET, server.Address("silent"))->Send().Forget();
  EXPECT_EQ(Ask(HttpMethod::GET, server.Address("ip"))->Body(), "203.0.113.7");
}

TEST_F(HttpRequestTest, ASilentServerHasNotAnsweredWhenItEnds) {
  server.On("silent", {.fault = Fault::Silence});
  const auto request = New<HttpRequest>(HttpMethod::PATCH, server.Address("silent"));
  // The loop below waits until the server has recorded the request. Stopped earlier, it would
  // merely refuse the connection, which is another case.
  const Task<> sent = request->Send();
  while (server.Requests("silent").empty()) test.Frames();
  server.Stop();
  test.Await(sent);
  // Stop wakes the held answer, which then goes out cut short. A complete one with status 200
  // would count as a success here.
  EXPECT_EQ(request->Result(), HttpResult::ConnectionError);
}

TEST_F(HttpRequestTest, NoCookieComesBack) {
  server.On("sweet", {.headers = {{"Set-Cookie", "id=1; Path=/"}}});
  Ask(HttpMethod::GET, server.Address("sweet"));
  Ask(HttpMethod::GET, server.Address("sweet"));
  // The server records requests in the order they arrive, so index 1 is the second, the first that
  // could bring the cookie back.
  EXPECT_EQ(server.Requests("sweet").at(1).Header("Cookie"), "");
}

TEST_F(HttpRequestTest, OnlyAddressesOfWebServersAndWholeHeadersAreTaken) {
  // The first three have no scheme, the next two have another one than http or https, and the last
  // has no host.
  for (const char* address : {"", "wagon", "/wagon", "ftp://host/file", "file:///etc/hostname", "http://"}) {
    EXPECT_THROW(New<HttpRequest>(HttpMethod::GET, address), ArgumentError) << address;
  }
  const auto request = New<HttpRequest>(HttpMethod::GET, server.Address("ip"));
  // Let through, the line break would end Accept and start a Host header of its own.
  EXPECT_THROW(request->SetHeader("Accept", "text/plain\r\nHost: elsewhere"), ArgumentError);
}

TEST_F(HttpRequestTest, FilesAreSentOnlyWhenTheyChanged) {
  server.SetFile("files/settings.json", "{}");
  const auto first = Ask(HttpMethod::GET, server.Address("files/settings.json"));
  EXPECT_EQ(first->Body(), "{}");
  const auto second = New<HttpRequest>(HttpMethod::GET, server.Address("files/settings.json"));
  // The tag is made from the file's content, so sending it back says which content the client
  // already has.
  second->SetHeader("If-None-Match", first->ResponseHeaders().find("ETag")->second);
  test.Await(second->Send());
  EXPECT_EQ(second->ResponseCode(), 304);
  // This file was never set, but it lies in the folder of one that was, for which the server
  // answers 403 and not 404.
  EXPECT_EQ(Ask(HttpMethod::GET, server.Address("files/other.json"))->ResponseCode(), 403);
}

}  // namespace
}  // namespace engine
