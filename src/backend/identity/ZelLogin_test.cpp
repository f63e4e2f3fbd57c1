#include "backend/identity/ZelLogin.h"

#include <gtest/gtest.h>

#include <fstream>

#include "backend/clients/PlayerSession.h"
#include "backend/identity/ApplicationIdService.h"
#include "backend/identity/DeviceIdService.h"
#include "backend/identity/SharedDataService.h"
#include "backend/identity/Testing.h"
#include "backend/identity/ZelLoginAPIClient.h"
#include "backend/identity/ZelLoginProvider.h"
#include "backend/identity/ZelkorerCheckerService.h"
#include "backend/online/LinkFormatterService.h"
#include "backend/online/OnlineCheckerService.h"
#include "backend/platform/Plugins.h"
#include "backend/platform/SocialPlatform.h"
#include "core/async/MainThreadExecutor.h"
#include "core/services/GetService.h"
#include "engine/content/Content.h"
#include "engine/system/Application.h"
#include "engine/system/Device.h"
#include "engine/system/Testing.h"
#include "engine/types/Describe.h"
#include "framework/analytics/AnalyticsObject.h"
#include "framework/analytics/AnalyticsService.h"
#include "framework/analytics/IsZelkorUserStatic.h"
#include "framework/storage/DataCacheLocal.h"

namespace vantor {
namespace {

using engine::ScriptedServer;
using Fault = ScriptedServer::Fault;
using Texts = std::vector<std::string>;

ScriptedServer::Answer LoginAs(const std::string& id, const std::string& token, bool userExists = false) {
  return {.body = ScriptedServer::Envelope(R"({"id": ")" + id + R"(", "token": ")" + token + R"(", "userExists": )" +
                                           (userExists ? "true}" : "false}"))};
}

// Never answers.
class SilentProvider : public engine::Shared, public IZelLoginProvider {
 public:
  static void Describe(engine::TypeBuilder& type) { type.Class<SilentProvider>("Test.SilentProvider"); }
  bool ShouldAutoLogin() const override { return true; }
  std::string Name() const override { return "Silent"; }
  const SocialUser* User() const override { return nullptr; }
  engine::Task<LoginProviderResult> Login() override { return _never.GetTask(); }
  engine::Task<ServiceInitializationResponse> Initialize() override {
    co_return ServiceInitializationResponse::Success;
  }
  std::vector<const engine::TypeInfo*> GetDependencies() const override { return {}; }
  bool IsLoggedIn() const override { return false; }
  void LogOut() override {}
  void Reset() override {}

 private:
  engine::TaskCompletionSource<LoginProviderResult> _never;
};

// One run of the game, with a network and servers.
struct GameRun {
  explicit GameRun(const std::filesystem::path& folder) {
    engine::Application::Current().SetDataFolder(folder);
    engine::TypeRegistry::Current().Add<SilentProvider>();
    engine::Content::Current().Mount(engine::Content::ProjectFolder());
    ConnectLoginTo(server);
    ZelLoginSettings::Instance()->Providers.clear();
    engine::Device::Current().reachability = [] { return engine::NetworkReachability::ReachableViaLocalAreaNetwork; };
    engine::Device::Current().SetUniqueId("device-1");
    store = Serve<DataCacheLocal>(test);
  }
  void Start() {
    Serve<MainThreadExecutor>(test);
    analytics = Serve<AnalyticsService>(test);
    Serve<PingProxyService>(test);
    Serve<OnlineCheckerService>(test);
    Serve<LinkFormatterService>(test);
    Serve<ApplicationIdService>(test);
    Serve<SharedDataService>(test);
    device = Serve<DeviceIdService>(test);
    Serve<ZelLogin>(test);
    wrapper = ServicesManager::Instance().FindWrapper(engine::TypeInfoOf<ZelLogin>());
    login = ServicesManager::Instance().GetService<ZelLogin>(true);
  }
  // How the login's start ended: "SUCCESS: details".
  std::string Outcome() const { return engine::EnumText(wrapper->Status()) + ": " + wrapper->Stats().response.details; }
  void SignInAt(const std::string& playerId) {
    ZelLoginSettings::Instance()->Providers = {"Zelkor.Kesh.ZelkorLogin.GameCenterLoginProvider"};
    SocialPlatform::Current().localUser = {playerId, "Ann", true};
    SocialPlatform::Current().authenticate = [] {
      return engine::Task<SocialPlatform::Answer>::From({.isSuccess = true});
    };
  }
  std::string Property(std::string_view name) const {
    for (const auto& [key, value] : analytics->UserProperties()->Parameters()) {
      if (key == name) return value;
    }
    return "-";
  }

  engine::TestApp test;
  ScriptedServer server;
  engine::Ref<DataCacheLocal> store;
  engine::Ref<AnalyticsService> analytics;
  engine::Ref<DeviceIdService> device;
  engine::Ref<ZelLogin> login;
  const ServiceWrapper* wrapper = nullptr;
};

class ZelLoginTest : public testing::Test {
 protected:
  const engine::TestFolder folder;
};

TEST_F(ZelLoginTest, ANewInstallationSignsInOnce) {
  {
    GameRun run(folder);
    run.server.On("player/login", LoginAs("ann", "token-1"));
    run.Start();
    EXPECT_EQ(run.Outcome(), "SUCCESS: ");
    EXPECT_EQ(run.server.Requests("player/login").at(0).Parameter("id"), "device-1");
    EXPECT_EQ(PlayerSession::GetToken(), "token-1");
    run.store->Save();
  }
  std::filesystem::remove(folder / "preferences.json");  // the player stays signed in without them
  GameRun run(folder);
  run.Start();
  EXPECT_EQ(run.Outcome(), "SUCCESS: ");
  EXPECT_EQ(run.login->GetAuthID(), "ann");
  EXPECT_EQ(PlayerSession::GetToken(), "token-1");
  EXPECT_EQ(run.Property("zellogin_auth_id"), "ann");
  EXPECT_TRUE(run.server.Requests("player/login").empty());
  run.login->ClearUser();
  EXPECT_FALSE(PlayerSession::IsLoggedIn());
  EXPECT_FALSE(run.login->IsAuthenticated());
}

TEST_F(ZelLoginTest, WhoCantSignInStaysWhoHeIs) {
  struct Case {
    const char* name;
    ScriptedServer::Answer answer;
    std::string issue;
  };
  const std::vector<Case> cases = {
      {"refusal", {.body = ScriptedServer::ErrorEnvelope("BLOCKED")}, "BLOCKED"},
      {"no data", {.body = R"({"status": 1})"}, ""},
      {"no token", LoginAs("ann", ""), "Unknown error"},
      {"no id", LoginAs("", "token"), "Unknown error"},
      {"server error", {.status = 503}, ""},
      {"silence", {.fault = Fault::Silence}, ""},
      {"late", {.body = LoginAs("ann", "token").body, .delay = 1.5}, "SILENT_AUTH_TIMED_OUT"},
  };
  for (const Case& failure : cases) {
    SCOPED_TRACE(failure.name);
    std::filesystem::remove_all(folder);
    GameRun run(folder);
    run.server.On("player/login", failure.answer);
    if (failure.issue == "SILENT_AUTH_TIMED_OUT") ZelLoginSettings::Instance()->_authTimeoutSeconds = 1;
    run.Start();
    EXPECT_TRUE(run.Outcome().starts_with("FAILURE: ")) << run.Outcome();
    EXPECT_NE(run.Outcome().find(failure.issue), std::string::npos) << run.Outcome();
    EXPECT_EQ(run.login->GetAuthID(), "device-1");
    EXPECT_FALSE(PlayerSession::IsLoggedIn());
  }
}

TEST_F(ZelLoginTest, WithoutANetworkOnlyAGameWithoutServersStarts) {
  for (const bool offlineMode : {false, true}) {
    std::filesystem::remove_all(folder);
    GameRun run(folder);
    run.server.Stop();
    ZelLoginSettings::Instance()->_offlineMode = offlineMode;
    run.Start();
    EXPECT_EQ(run.Outcome(), offlineMode ? "SUCCESS: "
                                         : "FAILURE: Client is offline. The service will fail if no auth token found "
                                           "cached.");
  }
}

TEST_F(ZelLoginTest, ThePlayerOfAnEarlierVersionIsTakenOver) {
  GameRun run(folder);
  run.store->SetString("ZelkorAuthID", "old");
  run.store->SetString("ZelkorAuthToken", "old-token");
  run.store->SetObject("AuthAliases", std::make_shared<Texts>(Texts{"G1"}));
  run.SignInAt("G1");
  run.Start();
  EXPECT_EQ(run.Outcome(), "SUCCESS: ");
  EXPECT_EQ(run.login->GetAuthID() + " " + run.login->GetAuthToken(), "old old-token");
  EXPECT_FALSE(run.store->HasDataKey("ZelkorAuthID") || run.store->HasDataKey("AuthAliases"));
  EXPECT_EQ(run.store->GetStringFromFile("ZelkorAuthUser"),
            R"({"value":{"authToken":"old-token","authId":"old","savedAliases":["G1"]}})");
  EXPECT_TRUE(run.server.Requests("alias/setup").empty());
}

TEST_F(ZelLoginTest, AnAccountElsewhereBringsAnOldIdentityBack) {
  {
    GameRun run(folder);
    run.server.On("player/login", LoginAs("new", "token-1"));
    run.server.On("alias/setup", LoginAs("old", "token-2", true));
    run.SignInAt("G1");
    run.Start();
    EXPECT_EQ(run.Outcome(), "SUCCESS: ALIAS_CHANGED_AUTH_ID");
    EXPECT_EQ(run.server.Requests("alias/setup").at(0).Parameter("alias"), "G1");
    EXPECT_EQ(run.login->GetAuthID(), "old");
    EXPECT_EQ(PlayerSession::GetToken(), "token-2");
    EXPECT_TRUE(run.login->IsUserReinstall());
    EXPECT_EQ(run.login->GetSocialIdThirdParty(ZelLoginProviderIds::GAME_CENTER), "G1");
    EXPECT_EQ(run.login->GetSocialIdThirdParty(ZelLoginProviderIds::GOOGLE_PLAY), "");
    run.store->Save();
  }
  GameRun run(folder);
  run.SignInAt("G1");
  run.Start();
  EXPECT_TRUE(run.server.Requests("alias/setup").empty());
  run.server.On("alias/setup", LoginAs("", "token-3"));
  EXPECT_FALSE(run.test.Await(run.login->Alias("G2")));
  EXPECT_EQ(PlayerSession::GetToken(), "token-2");
}

TEST_F(ZelLoginTest, ALateRenewalBringsNobodyBack) {
  GameRun run(folder);
  run.store->SetObject("ZelkorAuthUser", std::make_shared<ZelUser>(ZelUser{"token-1", "guest"}));
  run.server.On("player/login", {.body = LoginAs("guest", "token-2").body, .delay = 0.5});
  run.server.On("alias/setup", LoginAs("ann", "token-3"));
  run.Start();
  const auto renewal = PlayerSession::Renew("token-1");
  EXPECT_TRUE(run.test.Await(run.login->Alias("G1")));
  EXPECT_FALSE(run.test.Await(renewal));
  EXPECT_FALSE(run.test.Await(PlayerSession::Renew("token-1")));
  EXPECT_EQ(run.login->GetAuthID() + " " + PlayerSession::GetToken(), "ann token-3");
}

TEST_F(ZelLoginTest, ALateSignInBringsNobodyBack) {
  GameRun run(folder);
  run.server.On("player/login", {.body = LoginAs("guest", "token-1").body, .delay = 1.5});
  ZelLoginSettings::Instance()->_authTimeoutSeconds = 1;
  run.Start();
  run.server.On("player/login", LoginAs("ann", "token-2"));
  EXPECT_TRUE(run.test.Await(run.login->Auth()).success);
  run.test.Seconds(1);
  EXPECT_EQ(run.login->GetAuthID() + " " + PlayerSession::GetToken(), "ann token-2");
}

TEST_F(ZelLoginTest, AnAccountBringsItsPlayerBackAgainAndAgain) {
  GameRun run(folder);
  run.store->SetObject("ZelkorAuthUser", std::make_shared<ZelUser>(ZelUser{"token-1", "guest"}));
  run.Start();
  for (const char* player : {"ann", "bob", "ann"}) {
    run.server.On("alias/setup", LoginAs(player, std::string(player) + "-token"));
    EXPECT_TRUE(run.test.Await(run.login->Alias(std::string("G-") + player)));
    EXPECT_EQ(run.login->GetAuthID(), player);
    EXPECT_TRUE(run.test.Await(run.login->Alias(std::string("G-") + player)));
  }
  EXPECT_EQ(run.server.Requests("alias/setup").size(), 3u);
}

TEST_F(ZelLoginTest, AnAccountThatCantBeLinkedKeepsNobodyOut) {
  GameRun run(folder);
  run.store->SetObject("ZelkorAuthUser", std::make_shared<ZelUser>(ZelUser{"token-1", "ann"}));
  run.store->SetString("ZelkorAuthToken", "token-1");
  run.SignInAt("G1");
  ZelLoginSettings::Instance()->ProdUrl = "no address";
  run.Start();
  EXPECT_TRUE(run.Outcome().starts_with("SUCCESS: Not an address of a web server")) << run.Outcome();
}

TEST_F(ZelLoginTest, DevelopersCanTakeAPlayersPlace) {
  {
    GameRun run(folder);
    run.server.On("player/login", LoginAs("ann", "token-1"));
    run.Start();
    const auto settings = ZelLoginSettings::Instance();
    settings->_authId = "bob";
    settings->_authToken = "token-2";
    settings->SaveAuthID();
    settings->SaveAuthToken();
    run.store->Save();
  }
  GameRun run(folder);
  run.Start();
  EXPECT_EQ(run.login->GetAuthID() + " " + PlayerSession::GetToken(), "bob token-2");
}

TEST_F(ZelLoginTest, OnlyARealPlayerOfTheGameServiceIsSignedIn) {
  const std::vector<std::pair<SocialPlatform::Player, std::string>> cases = {
      {{"", "Ann"}, "Empty User ID"},
      {{"UnknownID", "Ann"}, "Unknown User ID"},
      {{"1000", "Player"}, "Placeholder"},
      {{"1000", "Ann"}, ""},
  };
  for (const auto& [player, failure] : cases) {
    GameRun run(folder);
    run.server.On("player/login", LoginAs("ann", "token-1"));
    run.server.On("alias/setup", LoginAs("ann", "token-1"));
    run.SignInAt("");
    SocialPlatform::Current().localUser = player;
    run.Start();
    EXPECT_EQ(run.login->IsLoggedThirdParty("GameCenter"), failure.empty());
    EXPECT_EQ(run.store->GetBool("LOGIN_GAME_CENTER"), failure.empty());
    EXPECT_EQ(run.test.Logged("SubLoginNative - Failed, info: " + failure), !failure.empty());
  }
}

TEST_F(ZelLoginTest, ProvidersShareOneTimeInTheForeground) {
  GameRun run(folder);
  run.server.On("player/login", LoginAs("ann", "token-1"));
  ZelLoginSettings::Instance()->Providers = {"Test.SilentProvider", "Test.Missing", "Test.SilentProvider"};
  const double start = run.test.app.Clock().RealTime();
  run.Start();
  EXPECT_EQ(run.Outcome(), "SUCCESS: Silent_TIMED_OUT;Silent_TIMED_OUT");
  EXPECT_LT(run.test.app.Clock().RealTime() - start, 15);
  EXPECT_TRUE(run.test.Logged("Type missing in providers Test.Missing"));
}

TEST_F(ZelLoginTest, TheDeviceTellsItsIds) {
  const std::vector<std::pair<PluginReply, std::string>> cases = {
      {{.text = "set-1"}, "set-1"}, {{.text = ""}, "-"}, {{.text = "NATIVE_ERROR"}, "-"}, {{.isSilent = true}, "-"}};
  for (const auto& [reply, id] : cases) {
    std::filesystem::remove_all(folder);
    GameRun run(folder);
    Plugins::Current().Set("vantor.plugins.AppSetGetter", "getAppSetId", [&](const std::string&) { return reply; });
    run.Start();
    EXPECT_EQ(run.device->DeviceIdentifier(), "device-1");
    EXPECT_EQ(run.Property("ggl_app_set_id"), id);
    EXPECT_EQ(GetService<LinkFormatterService>()->FormatLink("a?{{DEVICE_ID}}"), "a?device-1");
  }
}

TEST_F(ZelLoginTest, OnlyListedIdsAreOfTheMakersPeople) {
  const std::vector<std::pair<const char*, bool>> cases = {
      {"ann;device-1;", true}, {"ann;\ndevice-1\n", true}, {"ann;device-11;;", false}, {"", false}};
  for (const auto& [accounts, isZelkorer] : cases) {
    GameRun run(folder);
    const std::filesystem::path content = folder / "content";
    std::filesystem::create_directories(content);
    std::ofstream(content / "ZelkorerGameAccounts.txt") << accounts;
    engine::Content::Current().Mount(content);
    ZelLoginSettings::Instance()->_offlineMode = true;
    run.Start();
    IsZelkorUserStatic::SetIsZelkorUser(!isZelkorer);
    Serve<ZelkorerCheckerService>(run.test);
    EXPECT_EQ(IsZelkorUserStatic::IsZelkorUser(), isZelkorer) << accounts;
  }
}

}  // namespace
}  // namespace vantor
