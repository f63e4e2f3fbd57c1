/*
 * Checks the client against a scripted local server: that cancelling frees all waiters and lets
 * them send again, and that posts carry their bodies and headers. EchoClient opens the protected
 * IsDisposed to the tests and acts as a typical owner of requests.
 */
#include "backend/clients/AbstractApiClient.h"

#include <gtest/gtest.h>

#include "engine/base/Testing.h"
#include "engine/network/HttpRequest.h"
#include "engine/network/testing/ScriptedServer.h"

namespace vantor {
namespace {

using engine::ScriptedServer;
using engine::Task;

struct EchoClient : BasicApiClient {
  using AbstractApiClient::IsDisposed;

  // What came of it; a cancelled one asks elsewhere.
  Task<std::string> Ask(std::string address, std::string elsewhere) {
    Request request = co_await SendGetRequest(address);
    // The second request is a new one with its own place in the list, so the check below asks
    // about that one.
    if (IsDisposed(request)) request = co_await SendGetRequest(elsewhere);
    const std::string body = IsDisposed(request) ? "cancelled" : request->Body();
    DisposeRequest(request);
    co_return body;
  }
};

struct AbstractApiClientTest : testing::Test {
  engine::TestApp test;
  ScriptedServer server;
  engine::Ptr<EchoClient> client = engine::New<EchoClient>();
};

TEST_F(AbstractApiClientTest, WhoeverIsCancelledGoesOnAtOnceAndMaySendAnew) {
  // The server never answers here, so only the cancelling can wake the two tasks. Both then send
  // to the other address from within Release, while the old requests are still being worked
  // through.
  server.On("silent", {.fault = ScriptedServer::Fault::Silence});
  const std::string silent = server.Address("silent"), ip = server.Address("ip");
  const Task<std::string> both[] = {client->Ask(silent, ip), client->Ask(silent, ip)};
  test.Frames(2);
  client->CancelPendingRequests();
  for (const auto& task : both) EXPECT_EQ(test.Await(task), "203.0.113.7");
}

TEST_F(AbstractApiClientTest, PostsCarryWhatTheyHave) {
  server.On("post", {.body = "{}"});
  const std::string address = server.Address("post");
  RequestEntries body = client->GetRequestBody();
  body["Name"] = "coal";
  body["name"] = "";
  test.Await(client->SendPostRequest(address, std::move(body)));
  test.Await(client->SendJsonPostRequest(address, "{}", {{"X-Wagon", "7"}}));
  const auto requests = server.Requests("post");
  EXPECT_EQ(requests[0].body + requests[0].Header("Content-Type"), "");
  EXPECT_EQ(requests[1].body + requests[1].Header("Content-Type"), "{}application/json");
  EXPECT_EQ(requests[1].Header("X-Wagon"), "7");
  // The list filled above went back to the provider when it was sent, and must come out again
  // without its old entries.
  EXPECT_TRUE(client->GetRequestBody().empty());
}

}  // namespace
}  // namespace vantor
