/*
 * Plays the consent question through whole starts of the game, with scripted buttons, server and
 * SDK. A Game serves what the manager depends on from a data folder, and Start then runs the
 * manager up to the point where it waits for the player. Several Games in a row on one folder
 * stand for later launches, so what the second one sees must have come from disk. The other tests
 * cover the split of old data, the choice of language and the reading of the advertising id.
 */
#include <gtest/gtest.h>

#include "analytics/consent/ConsentSdk.h"
#include "analytics/consent/GDPRManager.h"
#include "analytics/consent/GdprConfig.h"
#include "analytics/consent/GdprPopupBehaviour.h"
#include "analytics/consent/IdfaManager.h"
#include "backend/clients/ZelApiClient.h"
#include "backend/identity/ApplicationIdService.h"
#include "backend/online/Testing.h"
#include "backend/platform/Plugins.h"
#include "configuration/remote/Testing.h"
#include "core/services/ServicesManagerEvents.h"
#include "engine/base/Format.h"
#include "engine/interface/Label.h"
#include "engine/network/testing/ScriptedServer.h"
#include "engine/scene/Scene.h"
#include "engine/system/Application.h"
#include "engine/system/Device.h"
#include "engine/system/Testing.h"
#include "framework/analytics/AnalyticsObject.h"
#include "framework/storage/KilledProcess.h"
#include "session/tracker/Testing.h"
#include "ui/buttons/Testing.h"

namespace vantor {
namespace {

using Texts = std::vector<std::string>;

class ConsentTest : public testing::Test {
 protected:
  // The game runs in the first folder; the second takes a copy of it as a killed process would
  // leave it.
  const engine::TestFolder folder, killed;
};

// A start of the game, up to the question.
struct Game {
  explicit Game(const std::filesystem::path& folder, const std::string& settings = "{}", bool isOnline = false) {
    if (isOnline) {
      server.emplace();
      server->On("consent/set", {.body = engine::ScriptedServer::Envelope("{}")});
      ConnectTo(*server);
      // The server has to be running before its address can be put into the config.
      GdprConfig::Instance()->consentApiUrl = server->Address();
    }
    // Set before any service is served, because ConsentStorage reads its maps while starting.
    engine::Application::Current().SetDataFolder(folder);
    ServeSession(test);
    ServeDocument(test, settings);
    Serve<ApplicationIdService>(test);
    storage = Serve<ConsentStorage>(test);
    const auto analytics = Serve<AnalyticsService>(test);
    ServicesManagerEvents::InvokeOnServicesInitialized();
    // The handler captures this, so a Game must stay where it was built. Only events sent from
    // here on are recorded.
    analytics->OnEvent.Add([this](const engine::Ptr<UserEvent>& event) { events.push_back(event->Key()); });
  }
  void Start() {
    manager = engine::New<GDPRManager>();
    // Kept rather than awaited: it ends only when the player has answered, so awaiting it here
    // would block the test. The frames give the popup time to appear.
    starting = manager->AsyncInit();
    test.Frames(3);
  }
  template <class T>
  engine::Ref<T> Find() {
    // With true, inactive objects are found too; a later test relies on this to see that the first
    // page is there but not shown.
    return engine::SceneWorld::Current().FindFirst<T>(true);
  }
  bool IsAsking() { return Find<GdprPopupBehaviour>() != nullptr; }

  // Members are destroyed in reverse order, so the pending start goes before the manager, and the
  // test environment goes last.
  TestButtons test;
  std::optional<engine::ScriptedServer> server;
  engine::Ref<ConsentStorage> storage;
  engine::Ptr<GDPRManager> manager;
  engine::Task<ServiceInitializationResponse> starting;
  Texts events;
};

// Each way of answering is played over three starts: one ended without an answer, one answered,
// and one from the files as they were right after the answer.
TEST_F(ConsentTest, EachAnswerIsStoredAndNobodyIsAskedTwice) {
  struct Case {
    std::string name;
    std::function<void(Game&)> answer;
    // The value expected for purposes that aren't mandatory: 1 when accepted, 0 when refused.
    // Mandatory ones are stored as 2 either way.
    int optional;
  };
  const Case cases[] = {
      {"accept", [](Game& game) { game.Find<FirstPage>()->AcceptAll(); }, 1},
      {"refuse",
       [](Game& game) {
         game.Find<FirstPage>()->CustomizeConsent();
         game.Find<MainPage>()->ValidateChoices();
       },
       0},
      {"accept later",
       [](Game& game) {
         game.Find<FirstPage>()->CustomizeConsent();
         game.Find<MainPage>()->AcceptAll();
         // The popup must still be open 0.2 seconds after accepting on this page, and be gone soon
         // after 0.4.
         game.test.Seconds(0.2);
         EXPECT_TRUE(game.IsAsking());  // the player sees his switches turn
         game.test.Seconds(0.2);
       },
       1},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.name);
    // Otherwise the answer of the previous case would keep the question from being asked.
    std::filesystem::remove_all(folder);
    {  // killed while it is open: asked again
      Game game(folder);
      game.Start();
      ASSERT_TRUE(game.IsAsking());
      EXPECT_FALSE(game.starting.IsCompleted());
    }
    {
      Game game(folder);
      game.Start();
      ASSERT_TRUE(game.IsAsking());
      c.answer(game);
      // Copied before another frame runs, so the third start proves that the answer was on disk at
      // once and not saved later.
      CopyAsKilled(folder, killed);
      game.test.Frames(5);
      EXPECT_FALSE(game.IsAsking());
      ASSERT_TRUE(game.starting.IsCompleted());
      EXPECT_EQ(game.starting.Result().status, ServiceStatus::SUCCESS);
      EXPECT_EQ(game.events.front(), "display_cmp_popup");
      // One closing event for each of the eight purposes.
      EXPECT_EQ(std::ranges::count(game.events, "close_cmp_popup"), 8);
    }
    Game game(killed);  // right after the answer
    game.Start();
    EXPECT_FALSE(game.IsAsking());
    ASSERT_TRUE(game.starting.IsCompleted());
    for (const PurposeConfig& purpose : GdprConfig::Purposes()) {
      EXPECT_EQ(game.storage->GetConsentMap().find(purpose.Id)->second, purpose.Mandatory ? 2 : c.optional);
    }
    // The vendor's name plays no part here: in this mode AllowsAds looks at in_app_monetisation,
    // which is optional and so follows the answer.
    EXPECT_EQ(IAdConsent::Find()->AllowsAds("vendor-a"), c.optional == 1);
  }
}

TEST_F(ConsentTest, TheSmallPrintIsBehindItsLinks) {
  Game game(folder);
  game.Start();
  const auto body = game.Find<FirstPage>()->Transform().Find("Body")->Get<engine::Label>();
  const engine::Screen& screen = engine::Device::Current().screen;
  for (const std::string link : {"terms", "privacy"}) {
    engine::Vector2 point;
    // Scans the label from the top left in steps of 10, row by row, until a point hits the link.
    // If none does, the scan ends below the screen, the tap opens nothing and the check on opened
    // links fails.
    while (point.y < static_cast<float>(screen.height) && body->LinkAt(point, nullptr) != link) {
      point.x += 10;
      if (point.x > static_cast<float>(screen.width)) point = {0, point.y + 10};
    }
    game.test.Tap(point);
  }
  EXPECT_EQ(engine::Application::Current().OpenedLinks(),
            (Texts{"https://example.com/terms/", "https://example.com/privacy-policy"}));
}

TEST_F(ConsentTest, ALaterAnswerTakesThePlaceOfTheFirstAndTheServerHearsOfIt) {
  Game game(folder, "{}", true);
  DataCacheLocal::SetStringStatic(ZelApiClient::PLAYER_AUTH_TOKEN_DATA_CACHE_KEY, "token");
  game.Start();
  game.Find<FirstPage>()->AcceptAll();
  game.test.Await(game.starting);
  // Held as a task because it ends only after the second answer, which is given further down.
  const engine::Task<> asking = game.manager->ShowPopUp("settings");
  game.test.Frames(3);
  // A later popup goes straight to the detailed page, so the first page exists but is inactive.
  EXPECT_FALSE(game.Find<FirstPage>()->IsActiveAndEnabled());
  const auto rows = engine::SceneWorld::Current().FindAll<PurposeBehaviour>();
  ASSERT_EQ(rows.size(), 8u);
  EXPECT_EQ(rows[0]->Id(), "in_app_monetisation");
  // Accepting everything had set this purpose to 1, so one click turns it off and leaves the
  // others alone.
  rows[0]->ClickOnToggle();
  // Pairs of a row and its number of partners. Row 0 is opened again after row 1 to show that
  // lines of an earlier list neither remain nor go missing: 15, 1, then 15.
  for (const auto& [row, partners] : {std::pair(0, 15), std::pair(1, 1), std::pair(0, 15)}) {
    rows[row]->ClickOnPartners();
    EXPECT_EQ(engine::SceneWorld::Current().FindAll<PartnerLineBehaviour>().size(), partners);
    game.Find<PartnersPage>()->ClosePage();
    game.test.Frames();
  }
  game.Find<MainPage>()->ValidateChoices();
  game.test.Await(asking);
  EXPECT_FALSE(game.storage->GetConsent(ConsentKeys::InAppMonetisation));
  EXPECT_TRUE(game.storage->GetConsent(ConsentKeys::ThirdPartyAnalytics));

  // The manager doesn't wait for its requests, so frames are run until both have arrived, with a
  // limit that keeps a lost request from hanging the test.
  for (int i = 0; i < 1000 && game.server->Requests("consent/set").size() < 2; ++i) game.test.Frames();
  const auto requests = game.server->Requests("consent/set");
  ASSERT_EQ(requests.size(), 2u);
  // The answers differ in in_app_monetisation, so just one request can match what is stored now.
  // Counting avoids relying on the order of arrival.
  EXPECT_EQ(
      std::ranges::count_if(
          requests, [&](const auto& request) { return request.Parameter("user_consent") == game.storage->GetJson(); }),
      1);
  EXPECT_EQ(requests.front().Parameter("gdpr_provider"), "Zelkor CMP");
  // The manager sends this text only in TcfV2 mode.
  EXPECT_EQ(requests.front().Parameter("tcf_string"), "");
}

TEST_F(ConsentTest, TestFlowsAnswerForThePlayer) {
  for (const int flow : {1, 2}) {
    Game game(folder, engine::Format(R"({{"gdpr": {{"consentTestFlow": {0}}}}})", flow));
    game.Start();
    ASSERT_TRUE(game.starting.IsCompleted());
    // Flow 1 allows everything and flow 2 refuses everything, without a popup. ResetService drops
    // the override, and what remains is a storage that allows nothing. The second flow can
    // therefore use the same folder: the manager takes a test flow only while no consent is
    // stored.
    EXPECT_EQ(game.storage->GetConsent(ConsentKeys::DebugMaintain), flow == 1);
    game.storage->ResetService();
    EXPECT_FALSE(game.storage->GetConsent(ConsentKeys::DebugMaintain));
  }
}

// --- the consent-management SDK ---

class ScriptedSdk : public ConsentSdk {
 public:
  void Initialize(Options, std::function<void(Status)> onReady, std::function<void(std::string)> onError) override {
    // Calls back before returning, so the provider must cope with an answer that arrives during
    // its own call.
    error.empty() ? onReady({true, "4.2", "fr"}) : onError(error);
  }
  void ShowFirstLayer(BannerSettings, Answered onDismissed) override {
    // Vendor-a appears twice with opposite answers, and vendor-b is refused but essential. The
    // expected request below holds vendor-a as 1 and vendor-b as 2, so the repeat doesn't overrule
    // the first entry and an essential service counts as mandatory.
    onDismissed({ConsentInteraction::Granular,
                 {{"vendor-a", true, "A", "1", false}, {"vendor-b", false, "B", "1", true}, {"vendor-a", false}}});
  }
  void GetTcfData(std::function<void(std::string)> onData) override { onData("TCF"); }
  std::string error;
};

TEST_F(ConsentTest, TheSdkAsksForEachPartnerAndTheOwnPopupStandsIn) {
  const std::string settings = R"({"gdpr": {"useZelkorCmp": false, "userCentricsNoticeId": "notice"}})";
  {
    // Offline and with nothing stored, the SDK's provider can't start, so the manager falls back
    // to the game's own popup.
    Game game(folder, settings);  // without a network
    game.Start();
    EXPECT_TRUE(game.IsAsking());
    EXPECT_TRUE(game.test.Logged("UserCentricsProvider.Init: Client is offline and no consent data found."));
  }
  {
    Game game(folder, settings, true);
    // Must be in place before Start, which is when the provider initializes the SDK.
    ConsentSdk::SetCurrent(std::make_unique<ScriptedSdk>());
    DataCacheLocal::SetStringStatic(ZelApiClient::PLAYER_AUTH_TOKEN_DATA_CACHE_KEY, "token");
    game.Start();
    EXPECT_EQ(game.test.Await(game.starting).status, ServiceStatus::SUCCESS);
    EXPECT_TRUE(game.storage->GetConsent("vendor-a"));
    EXPECT_TRUE(game.storage->GetConsent("vendor-b"));
    // As many as the entries in the scripted answer, the repeated one included.
    EXPECT_EQ(std::ranges::count(game.events, "close_cmp_popup"), 3);
    for (int i = 0; i < 1000 && game.server->Requests("consent/set").empty(); ++i) game.test.Frames();
    ASSERT_EQ(game.server->Requests("consent/set").size(), 1u);
    const auto request = game.server->Requests("consent/set").front();
    for (const auto& [name, value] : {std::pair("user_consent", R"({"keys":["vendor-a","vendor-b"],"values":[1,2]})"),
                                      std::pair("gdpr_provider", "UserCentrics"), std::pair("notice_version", "4.2"),
                                      std::pair("notice_id", "notice"), std::pair("answer_date", "2025-06-15T15:06:40"),
                                      std::pair("language", "fr"), std::pair("tcf_string", "TCF")}) {
      // Compares only the beginning, so the date may go on after the seconds.
      EXPECT_TRUE(request.Parameter(name).starts_with(value)) << name << " " << request.Parameter(name);
    }
  }
  Game game(folder, settings);  // offline again: the answer holds
  game.Start();
  EXPECT_FALSE(game.IsAsking());
  // Partners are now judged one by one: vendor-a was accepted, while vendor-c was never in the
  // answer and so is refused.
  EXPECT_TRUE(game.storage->AllowsAds("vendor-a"));
  EXPECT_FALSE(game.storage->AllowsAds("vendor-c"));
}

// --- storage ---

TEST_F(ConsentTest, PurposesAndPartnersOfOldVersionsArePartedOnce) {
  {
    // A first app writes the mixed map under the old key and closes, so the second has to read it
    // from disk.
    engine::TestApp test;
    engine::Application::Current().SetDataFolder(folder);
    const auto store = Serve<DataCacheLocal>(test);
    const auto old = std::make_shared<ConsentStorage::ConsentMap>();
    old->insert_or_assign("debug_maintain", 2);
    old->insert_or_assign("vendor", 1);
    store->SetDictionary("consent_key_cache", old);
    store->Save();
  }
  engine::TestApp test;
  engine::Application::Current().SetDataFolder(folder);
  const auto store = Serve<DataCacheLocal>(test);
  const auto storage = Serve<ConsentStorage>(test);
  EXPECT_EQ(storage->GetJson(), R"({"keys":["debug_maintain"],"values":[2]})");
  EXPECT_TRUE(storage->GetConsent(ConsentKeys::DebugMaintain));
  // There are eight purposes, so 9 converts to an empty key, which GetConsent rejects.
  EXPECT_THROW(storage->GetConsent(static_cast<ConsentKeys>(9)), engine::ArgumentError);
  storage->SetConsentMode(ConsentModeType::TcfV2);
  EXPECT_TRUE(storage->GetConsent("vendor"));
  // The purpose is still stored, but lookups in this mode see only the partners.
  EXPECT_FALSE(storage->GetConsent(ConsentKeys::DebugMaintain));
  // Read from the file, to show that the split was written back and not just made in memory.
  EXPECT_EQ(store->GetStringFromFile("consent_key_cache_TCFV2"), R"({"keys":["vendor"],"values":[1]})");
}

TEST_F(ConsentTest, TheLanguageIsTheDevicesOrTheFirst) {
  TestButtons test;
  const auto config = GdprConfig::Instance();
  // There is no French text, so fr-CA gets the first language, English. Of these, only Japanese
  // brings a font of its own.
  for (const auto& [culture, language] :
       {std::pair("de-AT", "de"), std::pair("ja-JP", "ja"), std::pair("en-US", "en"), std::pair("fr-CA", "en")}) {
    engine::Device::Current().culture = culture;
    EXPECT_EQ(config->GetLanguageLocalisation()->isoCode, language);
    EXPECT_EQ(GdprConfig::GetFontAsset() != nullptr, std::string(language) == "ja");
  }
  EXPECT_EQ(config->GetTermsUrl(), "https://example.com/terms/");
  EXPECT_EQ(config->GetPartnerUrl("Applovin"), "https://example.com/partners/applovin");
  EXPECT_EQ(config->GetPartnerUrl("Yandex"), "");
  // All languages have the same texts.
  for (const LanguageLocalisation& other : config->LanguageLocalisations) {
    for (const auto& [key, text] : config->LanguageLocalisations.front().localisationMap) {
      EXPECT_NE(other.GetTranslation(key), nullptr) << other.isoCode << " " << key;
    }
  }
}

// --- the system's own question ---

TEST_F(ConsentTest, AnErrorIsNeverAnAdvertisingId) {
  Game game(folder);
  // Counts as already answered, so that serving GDPRManager doesn't wait for a player.
  game.storage->SetFirstDisplay();
  Serve<GDPRManager>(game.test);
  Serve<PrivacyService>(game.test);
  const auto answers = [&](std::string id) {
    Plugins::Current().Set("com.zelkor.idfanative.IdfaRetriever", "getGaid", [id](const std::string&) -> PluginReply {
      if (id == "throw") throw PluginError("broken");
      return {id};
    });
    // A new manager for each reply, so an id that outlives a failed call must have been stored.
    const auto manager = engine::New<IdfaManager>();
    game.test.Await(manager->AsyncInit());
    return manager->GetIdfa();
  };
  EXPECT_EQ(answers("throw"), "");
  EXPECT_EQ(answers(IdfaManager::NATIVE_ERROR_IDFA), "");
  EXPECT_EQ(answers("abc"), "abc");
  // From here on a valid id is known, and neither an exception nor the default id may replace it.
  EXPECT_EQ(answers("throw"), "abc");
  EXPECT_EQ(answers(IdfaManager::DEFAULT_IDFA), "abc");
}

}  // namespace
}  // namespace vantor
