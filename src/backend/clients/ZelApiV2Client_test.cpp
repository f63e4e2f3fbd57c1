#include "backend/clients/ZelApiV2Client.h"

#include <gtest/gtest.h>

#include "backend/clients/PlayerSession.h"
#include "engine/base/Testing.h"
#include "engine/network/testing/ScriptedServer.h"
#include "engine/types/Describe.h"

namespace vantor {
namespace {

using engine::ScriptedServer;
using Fault = ScriptedServer::Fault;
using Numbers = std::vector<int>;

struct Coins {
  static void Describe(engine::TypeBuilder& type) { type.Class<Coins>().Field("count", &Coins::count); }
  int count = 0;
};

struct CoinsClient : ZelApiV2Client {};

struct ZelApiV2ClientTest : testing::Test {
  template <class T>
  std::string ErrorOf(const engine::Task<T>& task) {
    try {
      test.Await(task);
    } catch (const engine::Error& error) {
      return error.Message();
    }
    return "";
  }

  engine::TestApp test;
  ScriptedServer server;
  engine::Ptr<CoinsClient> client = engine::New<CoinsClient>();
};

TEST_F(ZelApiV2ClientTest, EachKindOfDataHasItsPlaceAndItsEncoding) {
  const auto auth = AuthenticationType::Player;
  PlayerSession::SetToken("abc");
  server.On("coins", {.body = R"({"count": 3})"});
  const std::string url = server.Address("coins"), form = "application/x-www-form-urlencoded",
                    json = "application/json";
  const struct {
    engine::Task<std::optional<Coins>> sent;
    std::string method, target, body, type;
  } cases[] = {
      {client->SendGetRequest<Coins>(auth, url), "GET", "/coins", "", ""},
      {client->SendGetRequest<Coins>(auth, url, {{{"q", "a b&c"}, {"é[", "é-_.~*()"}}}), "GET",
       "/coins?q=a+b%26c&%c3%a9[=%c3%a9-_.~*()", "", ""},
      {client->SendDeleteRequest<Coins>(auth, url, {{{"id", "1"}}}), "DELETE", "/coins?id=1", "", ""},
      {client->SendPostRequest<Coins>(auth, url, {{{"a b", "x+y"}}}), "POST", "/coins", "a%20b=x%2by", form},
      {client->SendPutRequest<Coins>(auth, url, RequestEntries()), "PUT", "/coins", "", form},
      {client->SendPatchRequest<Coins>(auth, url, {}), "PATCH", "/coins", "", ""},
      {client->SendJsonPostRequest<Coins>(auth, url, "[1]"), "POST", "/coins", "[1]", json},
      {client->SendJsonPutRequest<Coins>(auth, url, "{}"), "PUT", "/coins", "{}", json},
      {client->SendJsonPatchRequest<Coins>(auth, url, ""), "PATCH", "/coins", "", ""},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.method + " " + c.target + " " + c.body);
    EXPECT_EQ(test.Await(c.sent)->count, 3);
    const auto requests = server.Requests("coins");
    EXPECT_TRUE(std::ranges::any_of(requests, [&](const ScriptedServer::Request& request) {
      return request.method == c.method && request.target == c.target && request.body == c.body &&
             request.Header("Content-Type") == c.type && request.Header("Authorization") == "Bearer abc";
    }));
  }
}

TEST_F(ZelApiV2ClientTest, RightsComeFromTheSessions) {
  const std::string url = server.Address("coins");
  const std::string player = "You are not logged in for auth type Player, please login first.";
  EXPECT_EQ(ErrorOf(client->SendGetRequest<Coins>(AuthenticationType::Player, url)), player);
  EXPECT_TRUE(test.Logged(player, engine::LogKind::Error));
  EXPECT_EQ(ErrorOf(client->SendGetRequest<Coins>(AuthenticationType(3), url)),
            "You are not logged in for auth type 3, please login first.");
  EXPECT_TRUE(server.Requests().empty());

  server.On("coins", {.body = ""});
  ZelkorAdminSession::SetToken("member");
  EXPECT_EQ(test.Await(client->SendGetRequest<Coins>(AuthenticationType::Member, url)), std::nullopt);
  test.Await(client->SendGetRequest<Coins>(AuthenticationType::Public, url, {}, {{"authorization", "Own"}}));
  EXPECT_EQ(server.Requests()[0].Header("Authorization"), "Bearer member");
  EXPECT_EQ(server.Requests()[1].Header("Authorization"), "Own");
  ZelkorAdminSession::LogOut();
  EXPECT_FALSE(ZelkorAdminSession::IsLoggedIn());
}

TEST_F(ZelApiV2ClientTest, ListsAreReadAsTheyAre) {
  server.On("list", {.body = "[1, 2]"});
  EXPECT_EQ(test.Await(client->SendGetRequest<Numbers>(AuthenticationType::Public, server.Address("list"))),
            (Numbers{1, 2}));
}

// What becomes of a request, and of another one that waits meanwhile.
TEST_F(ZelApiV2ClientTest, EveryFailureThrowsWhatTheServerOrTheNetworkSays) {
  ScriptedServer untrusted(ScriptedServer::Scheme::HttpsUntrusted), refusing;
  refusing.Stop();
  const struct {
    const char* name;
    ScriptedServer* server;
    ScriptedServer::Answer answer;
    std::string message;  // a part of it
    bool othersGoOn;
  } cases[] = {
      {"refused", &refusing, {}, "connect", false},
      {"silence", &server, {.fault = Fault::Silence}, "request timeout", false},
      {"cut", &server, {.body = "{}", .fault = Fault::Cut}, "partial", false},
      {"untrusted", &untrusted, {}, "certificate", false},
      {"404 with a message",
       &server,
       {.status = 404, .body = R"({"error": {"message": "no coins"}})"},
       "no coins",
       true},
      {"404 without one", &server, {.status = 404, .body = R"({"error": {"message": ""}})"}, "404", true},
      {"500 without a body", &server, {.status = 500}, "500", true},
      {"503 in words", &server, {.status = 503, .body = "<html>Later</html>"}, "", true},
      {"bad JSON", &server, {.body = R"({"count": )"}, "", true},
      {"data of another kind", &server, {.body = "5"}, "Coins", true},
  };
  server.On("slow", {.fault = Fault::Silence});
  const std::string slow = server.Address("slow");
  for (const auto& c : cases) {
    SCOPED_TRACE(c.name);
    client->SetTimeout(0);
    const auto other = client->SendGetRequest<Coins>(AuthenticationType::Public, slow);
    client->SetTimeout(1);
    c.server->On("coins", c.answer);
    const std::string error =
        ErrorOf(client->SendGetRequest<Coins>(AuthenticationType::Public, c.server->Address("coins")));
    EXPECT_NE(error, "");
    EXPECT_NE(error.find(c.message), std::string::npos) << error;
    EXPECT_TRUE(test.Logged("Failed parsing response for GET request to " + c.server->Address("coins") + ": " + error));
    EXPECT_EQ(other.IsCompleted(), !c.othersGoOn);
    client->CancelPendingRequests();
    EXPECT_EQ(ErrorOf(other), "GET request to " + slow + " has been disposed");
  }
}

}  // namespace
}  // namespace vantor
