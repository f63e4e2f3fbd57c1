/*
 * Runs a client against a scripted server and checks its requests, envelopes, logs and analytics
 * events. The fixture provides a fresh app, server, store, analytics service and client; a test
 * scripts the answers first and then awaits the call. WagonClient opens the protected parts and
 * takes address, salt and analytics level from plain fields. As the client keeps the address and
 * the level once it has asked for them, they must be set before the call that first needs them.
 */
#include "backend/clients/ZelApiClient.h"

#include <gtest/gtest.h>

#include "backend/clients/ApplicationIdStatic.h"
#include "core/services/Testing.h"
#include "engine/network/testing/ScriptedServer.h"
#include "engine/picture/Bitmap.h"
#include "engine/picture/Sprite.h"
#include "engine/picture/Texture.h"
#include "engine/types/Describe.h"
#include "framework/analytics/AnalyticsObject.h"
#include "framework/analytics/AnalyticsService.h"
#include "framework/storage/DataCacheLocal.h"

namespace vantor {
namespace {

using engine::ScriptedServer;
using engine::Task;
using Fault = ScriptedServer::Fault;

struct Wagon {
  static void Describe(engine::TypeBuilder& type) { type.Class<Wagon>().Field("name", &Wagon::name); }
  std::string name;
};

class WagonClient : public ZelApiClient {
 public:
  using ZelApiClient::GetTexture;
  using ZelApiClient::ZelApiClient;

  std::string BaseUrl() const override { return baseUrl; }
  std::string Salt() const override { return salt; }
  AnalyticsLevels DefaultAnalyticsLevel() const override { return level; }
  Task<ZelApiResponse<Wagon>> Get(AuthType authType, std::string route, RequestEntries body = {}) {
    return SendRequest<Wagon>(authType, std::move(route), std::move(body));
  }

  // The salt has 29 characters: version and cost take 7, the salt proper 22. Its last character
  // sets only bits that bcrypt uses, so hashes begin with exactly this text.
  std::string baseUrl, salt = "$2a$10$abcdefghijklmnopqrstuu";
  AnalyticsLevels level = AnalyticsLevels::None;
};

struct ZelApiClientTest : testing::Test {
  ZelApiClientTest() { client->baseUrl = server.Address(); }
  // Puts all errors in one text, such as "a of get, b of get", so that number, order and routes
  // are checked together.
  static std::string Messages(const ApiEnvelope& answer) {
    std::string text;
    for (const ZelApiError& error : answer.Errors()) {
      text += (text.empty() ? "" : ", ") + error.Message() + " of " + error.Route();
    }
    return text;
  }

  static AnalyticsContext ContextOf(const UserEvent& event) {
    AnalyticsContext context;
    for (const auto& [key, value] : event.Parameters()) context.AddParameter(key, value);
    return context;
  }

  // Members are made in this order: the services need the app, and the client needs both services.
  engine::TestApp test;
  ScriptedServer server;
  engine::Ref<DataCacheLocal> store = Serve<DataCacheLocal>(test);
  engine::Ref<AnalyticsService> analytics = Serve<AnalyticsService>(test);
  engine::Ptr<WagonClient> client = engine::New<WagonClient>(analytics, store);
};

TEST_F(ZelApiClientTest, ACallCarriesTheTokenAndWhatAllCallsTell) {
  // Being 14 hours ahead of UTC wraps to -10 in timezoneDiff: 14 + 36 is 50, 50 % 24 is 2, and 2 -
  // 12 is -10.
  static_cast<engine::SteppedClock&>(test.app.Clock()).SetUtcOffset(std::chrono::hours(14));
  store->SetString("ZelkorAuthToken", "abc");
  server.On("wagon/get", {.body = ScriptedServer::Envelope(R"({"name": "Coal & Co", "unknown": 1})")});
  const auto answer =
      test.Await(client->Get(AuthType::PLAYER, "wagon/get", {{"name", "a b&ü"}, {"empty", ""}, {"id", "7"}}));
  EXPECT_EQ(answer.Status(), ResponseStatus::SUCCESS);
  EXPECT_EQ(answer.Data()->name, "Coal & Co");
  const auto request = server.Requests("wagon/get").at(0);
  EXPECT_EQ(request.method + " " + request.path, "POST /zelkor.vantor/player/wagon/get");
  // The caller's entries come first, then the token, then the common ones. "empty" has no value
  // and is left out; the ampersand and the two bytes of the umlaut are escaped, so they can't end
  // the value.
  EXPECT_EQ(request.body,
            "name=a+b%26%C3%BC&id=7&token=abc&platform=android&app_version=2.1.1&appBuildNumber=2&timezoneDiff=-10");
}

TEST_F(ZelApiClientTest, ASignedCallHashesItsIdWithAFreshTimestamp) {
  // Two different times, each used up by one call: a timestamp kept from the first call would fail
  // the second round.
  server.Once("public/timestamp", {.body = ScriptedServer::Envelope(R"({"timestamp": 111})")});
  server.Once("public/timestamp", {.body = ScriptedServer::Envelope(R"({"timestamp": 222})")});
  server.On("player/login", {.body = ScriptedServer::Envelope("{}")});
  for (const char* timestamp : {"111", "222"}) {
    test.Await(client->Get(AuthType::SIGNED, "player/login", {{"id", "me"}, {"entityId", "other.game"}}));
    const auto request = server.Requests("player/login").back();
    EXPECT_EQ(request.path, "/other.game/signed/player/login");
    EXPECT_EQ(request.Parameter("timestamp"), timestamp);
    // bcrypt writes 60 characters: the 29 of the salt text and 31 of hash.
    EXPECT_EQ(request.Parameter("signature").size(), 60u);
    EXPECT_TRUE(request.Parameter("signature").starts_with(client->salt));
    EXPECT_TRUE(request.body.starts_with("id=me&entityId=other.game&signature=")) << request.body;
  }
  EXPECT_NE(server.Requests("player/login")[0].Parameter("signature"),
            server.Requests("player/login")[1].Parameter("signature"));
}

TEST_F(ZelApiClientTest, NothingIsSentWithoutTheRightsToIt) {
  const auto check = [&](AuthType authType, RequestEntries body, ResponseStatus status, const char* message) {
    const auto answer = test.Await(client->Get(authType, "route", std::move(body)));
    EXPECT_EQ(answer.Status(), status);
    EXPECT_EQ(Messages(answer), std::string(message) + " of route");
  };
  check(AuthType::PLAYER, {}, ResponseStatus::AUTH_REQUIRED, "TOKEN_NOT_FOUND");
  check(AuthType::ORG_ADMIN, {}, ResponseStatus::AUTH_REQUIRED, "TOKEN_NOT_FOUND");
  check(AuthType::SIGNED, {}, ResponseStatus::ID_REQUIRED, "AUTH_ID_NOT_FOUND");
  client->salt = "";
  check(AuthType::SIGNED, {{"id", "me"}}, ResponseStatus::RETRY, "SIGNING_SALT_NOT_FOUND");
  // The signed calls too must be refused before they ask for a timestamp.
  EXPECT_TRUE(server.Requests().empty());
  // Names match in any letter case, so "Platform" collides with the common "platform". This
  // mistake of the caller is thrown, not put in an envelope.
  EXPECT_THROW(test.Await(client->Get(AuthType::PUBLIC, "route", {{"Platform", "mine"}})), engine::DuplicateKeyError);
}

// What becomes of a call, and of another one that waits meanwhile.
TEST_F(ZelApiClientTest, EveryFailureComesBackAsAnEnvelope) {
  // One server has a certificate that isn't trusted; the other is stopped at once but still has an
  // address to call.
  ScriptedServer untrusted(ScriptedServer::Scheme::HttpsUntrusted), refusing;
  refusing.Stop();
  const std::string envelope = ScriptedServer::Envelope(R"({"name": "Coal"})");
  // Only b brings an HTTP status of its own; a must get that of the response.
  const std::string errors = R"({"status": 4, "errors": [{"message": "a"}, {"message": "b", "httpStatus": 401}]})";
  const struct {
    const char* name;
    ScriptedServer* server;
    ScriptedServer::Answer answer;
    ResponseStatus status;
    std::string messages;  // its beginning
    // True as soon as the server gave a whole answer, be it an error or damaged JSON; false when
    // none came or it was cut.
    bool othersGoOn;
    // One number for each expected error. The 304 and the bad JSON stay at 0, as the response code
    // is filled in only when the request didn't succeed.
    std::vector<int> httpStatus;
  } cases[] = {
      {"refused", &refusing, {}, ResponseStatus::RETRY, "DEFAULT_CONNECTION_ERROR of get", false, {0}},
      {"silence", &server, {.fault = Fault::Silence}, ResponseStatus::RETRY, "REQUEST_TIMEOUT of get", false, {0}},
      {"cut",
       &server,
       {.body = envelope, .fault = Fault::Cut},
       ResponseStatus::RETRY,
       "DEFAULT_CONNECTION_ERROR of get",
       false,
       {0}},
      {"untrusted", &untrusted, {}, ResponseStatus::RETRY, "DEFAULT_CONNECTION_ERROR of get", false, {0}},
      {"304", &server, {.status = 304}, ResponseStatus::RETRY, "RESPONSE_PARSE_ERROR: ", true, {0}},
      {"404 with errors",
       &server,
       {.status = 404, .body = errors},
       ResponseStatus::AUTH_REQUIRED,
       "a of , b of ",
       true,
       {404, 401}},
      {"500 without errors",
       &server,
       {.status = 500, .body = envelope},
       ResponseStatus::RETRY,
       "FAILURE_RESULT_BUT_NO_ERRORS of get",
       true,
       {0}},
      {"503 in words",
       &server,
       {.status = 503, .body = "<html>Later</html>"},
       ResponseStatus::RETRY,
       "RESPONSE_PARSE_ERROR: ",
       true,
       {503}},
      {"bad JSON", &server, {.body = R"({"status": 1, )"}, ResponseStatus::RETRY, "RESPONSE_PARSE_ERROR: ", true, {0}},
      {"no data", &server, {.body = R"({"status": 1})"}, ResponseStatus::SUCCESS, "", true, {}},
      {"data of another kind",
       &server,
       {.body = R"({"status": 1, "data": []})"},
       ResponseStatus::SUCCESS,
       "",
       true,
       {}},
      {"unknown keys", &server, {.body = R"({"weather": "fine"})"}, ResponseStatus::UNDEFINED, "", true, {}},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.name);
    // A new client for each case, as the address with the own application is kept after its first
    // use.
    client = engine::New<WagonClient>(analytics, store);
    client->baseUrl = server.Address();
    client->SetTimeout(0);
    server.On("slow", {.fault = Fault::Silence});
    // A call to another application doesn't store that address; otherwise the next call would
    // still go to the first server.
    const auto other = client->Get(AuthType::PUBLIC, "slow", {{"entityId", "other.game"}});

    client->baseUrl = c.server->Address();
    client->SetTimeout(1);
    c.server->On("get", c.answer);
    const auto answer = test.Await(client->Get(AuthType::PUBLIC, "get"));
    EXPECT_EQ(answer.Status(), c.status);
    // This holds for SUCCESS too: data that is absent, or an array where an object is wanted, is
    // no error, so callers must check for null.
    EXPECT_EQ(answer.Data(), nullptr);
    EXPECT_TRUE(Messages(answer).starts_with(c.messages)) << Messages(answer);
    std::vector<int> httpStatus;
    for (const ZelApiError& error : answer.Errors()) httpStatus.push_back(error.HttpStatus());
    EXPECT_EQ(httpStatus, c.httpStatus);
    // The slow call has ended here only if it was cancelled along with the tested one.
    EXPECT_EQ(other.IsCompleted(), !c.othersGoOn);
    if (other.IsCompleted()) EXPECT_EQ(Messages(other.Result()), "REQUEST_WAS_DISPOSED of slow");
    client->CancelPendingRequests();
  }
}

TEST_F(ZelApiClientTest, AFailedTimestampTellsWhy) {
  server.On("public/timestamp", {.fault = Fault::Silence});
  client->SetTimeout(1);
  const auto answer = test.Await(client->Get(AuthType::SIGNED, "player/login", {{"id", "me"}}));
  EXPECT_EQ(answer.Status(), ResponseStatus::RETRY);
  // The first error is that of the signed call, the second that of the request within it.
  EXPECT_EQ(Messages(answer), "TIMESTAMP_REQUEST_FAILED of player/login, REQUEST_TIMEOUT of timestamp");
}

TEST_F(ZelApiClientTest, TheLogOfADamagedAnswerHidesItsTokens) {
  // The body is cut off inside the last token, so it can't be parsed and is logged. That value has
  // no closing quote and must be hidden too.
  server.On("get", {.body = R"({"status": 1, "data": {"authToken": "secret-1", "name": "Coal", "token":"secret-2)"});
  test.Await(client->Get(AuthType::PUBLIC, "get"));
  EXPECT_TRUE(test.Logged("\"name\": \"Coal\""));
  EXPECT_FALSE(test.Logged("secret"));
}

TEST_F(ZelApiClientTest, ImagesAreNamedByTheirTagAndReportedWhenAsked) {
  // Set before the first download, as the client asks for its level only once.
  client->level = AnalyticsLevels::All;
  engine::Bitmap image(2, 1);
  server.On("coal.png", {.body = engine::EncodePng(image), .headers = {{"ETag", "\"v7\""}}, .type = "image/png"});
  server.On("late.png", {.fault = Fault::Silence});
  server.On("gone.png", {.status = 404, .body = "gone"});

  const auto coal = test.Await(client->GetTexture(server.Address("coal.png")));
  ASSERT_EQ(coal.Status(), ResponseStatus::SUCCESS);
  EXPECT_EQ((*coal.Data())->GetTexture()->Name(), "v7");
  EXPECT_EQ((*coal.Data())->GetTexture()->Width(), 2);
  // A 404 is an answer, but its body is no picture, which gives RELOAD. The timeout below is no
  // answer and gives RETRY.
  EXPECT_EQ(test.Await(client->GetTexture(server.Address("gone.png"))).Status(), ResponseStatus::RELOAD);
  client->SetTimeout(1);
  EXPECT_EQ(test.Await(client->GetTexture(server.Address("late.png"))).Status(), ResponseStatus::RETRY);

  test.Frames();
  std::vector<std::string> events;
  for (const auto& event : analytics->EarlyUserEvents()) {
    if (!event->Key().starts_with("api_request_")) continue;
    const AnalyticsContext context = ContextOf(*event);
    // Cuts the 12 characters of "api_request_", so "api_request_success" becomes "success". A
    // missing error text shows as "-".
    events.push_back(event->Key().substr(12) + " " + context["error_message"].value_or("-"));
    EXPECT_EQ(context["api_name"], "WagonClient");
    EXPECT_EQ(context["request_id"]->size(), 36u);
  }
  EXPECT_EQ(events, (std::vector<std::string>{"send -", "success -", "send -", "fail HTTP/1.1 404 Not Found", "send -",
                                              "fail request timeout"}));
}

TEST(ZelApiResponseTest, TextsTellStatusDataAndErrors) {
  auto answer = ZelApiResponse<Wagon>::RetryResponse();
  EXPECT_EQ(answer.ToString(), "[ZelApiResponse] status: RETRY (2)");
  EXPECT_EQ(answer.GetJsonErrorString(), std::nullopt);
  // The second error has no route: the readable text then leaves out the separator, while the JSON
  // writes an empty route.
  answer.WithErrorMessage("get", "late").WithErrors({ZelApiError("", "lost")});
  EXPECT_EQ(answer.ToString(),
            "[ZelApiResponse] status: RETRY (2), errors:\n"
            "[ZelApiError] code: 0, httpStatus: 0, message: late | get\n"
            "[ZelApiError] code: 0, httpStatus: 0, message: lost\n");
  EXPECT_EQ(answer.GetJsonErrorString(), R"([{"message":"late","route":"get"},{"message":"lost","route":""}])");
  // With true the message replaces the two errors before it.
  answer.WithErrorMessage("get", "only", true);
  EXPECT_EQ(answer.Errors().size(), 1u);
}

}  // namespace
}  // namespace vantor
