/*
 * Tests the inventory from single changes up to processes killed while they save. Most tests build
 * a Game, which starts the services over a data folder, and build another over the same folder to
 * see what was stored. Those with a script talk to a local server whose answers they choose,
 * including errors, late answers and outdated copies. The last tests cover requirements, the plain
 * inventory list and the transaction context.
 */
#include "inventory/resources/PlayerInventoryService.h"

#include <gtest/gtest.h>

#include <deque>
#include <mutex>

#include "core/services/GetService.h"
#include "engine/base/Format.h"
#include "engine/base/Random.h"
#include "engine/content/Content.h"
#include "engine/system/Application.h"
#include "engine/system/Files.h"
#include "engine/system/Testing.h"
#include "framework/storage/KilledProcess.h"
#include "framework/storage/SavedTogether.h"
#include "inventory/requirements/Testing.h"
#include "inventory/resources/PlayerInventoryApiClient.h"
#include "inventory/resources/TransactionContext.h"
#include "player/store/Testing.h"

namespace vantor {
namespace {

using engine::Ref;
using engine::ScriptedServer;
using Texts = std::vector<std::string>;

// The two categories differ in isConsumable: hat is in one that isn't meant to be spent, coins in
// one that is.
constexpr const char* kCatalogue = R"({"resources_catalogue": {
  "resourceCategories": [{"id": "flags", "trackingEnabled": true}, {"id": "money", "isConsumable": true}],
  "resources": [{"resourceId": "hat", "categoryId": "flags", "initialQuantity": 3},
                {"resourceId": "coins", "categoryId": "money", "initialQuantity": 50}]}})";

// One start of the game over the data in the folder.
struct Game {
  // The order counts. The folder, the settings and the remote document have to be in place before
  // the inventory is served, because its AsyncInit reads them once and picks its controller by
  // them.
  explicit Game(const std::filesystem::path& folder, const std::string& settings = "{}",
                const std::function<void(ScriptedServer&)>& script = nullptr, const std::string& document = "{}") {
    engine::Application::Current().SetDataFolder(folder);
    engine::Content::Current().Mount(engine::Content::ProjectFolder());
    engine::FromJsonOver(settings, *PlayerInventorySettings::Instance());
    ServeDocument(test, document);
    if (script) {
      server = std::make_unique<ScriptedServer>();
      server->On("players-data", {.body = R"({"items": []})"});
      server->On("players-data/bulk", {.body = "{}"});
      // Runs after the two general routes are set, so a test only adds what it needs itself.
      script(*server);
      // The address is known only once the server exists, and has to be set before the services
      // start to send requests.
      PlayerInventorySettings::Instance()->ProdUrl = server->Address();
      ServeOnlineStore(test, *server);
    } else {
      // Without a server the services are started one by one, and those that the inventory binds
      // in AsyncInit have to come before it.
      Serve<MainThreadExecutor>(test);
      Serve<DataCacheLocal>(test);
      Serve<DataCache>(test);
      Serve<AnalyticsService>(test);
      Serve<PingProxyService>(test);
      Serve<OnlineCheckerService>(test);
    }
    inventory = Serve<PlayerInventoryService>(test);
    // Serve hands back the service alone. The status and details of its start, which many tests
    // check, are kept by its wrapper.
    const auto* wrapper = ServicesManager::Instance().FindWrapper(engine::TypeInfoOf<PlayerInventoryService>());
    response = wrapper->Stats().response;
    store = GetService<DataCacheLocal>();
  }
  // Declared first and so destroyed last, after the server and the references to the services.
  engine::TestApp test{0.1};
  std::unique_ptr<ScriptedServer> server;
  Ref<PlayerInventoryService> inventory;
  Ref<DataCacheLocal> store;
  ServiceInitializationResponse response;
};

struct PlayerInventoryServiceTest : testing::Test {
  const engine::TestFolder folder;
};

// Six of the seven changes are heard: order 3 is the one to "other", which is neither gold nor in
// the category money. Calls that change nothing, such as adding 0, setting 5 over 5 or deleting
// twice, raise no event and use up no order number.
TEST_F(PlayerInventoryServiceTest, EveryChangeIsToldWithWhatIsThere) {
  Game game(folder);
  Texts heard;
  const PlayerInventoryService::Listener listener = [&](const InventoryTransactionData& change) {
    heard.push_back(
        engine::Format("{0} {1} {2} {3}", change.Order, change.ResourceId, change.Quantity, change.Balance));
    // Asked from within the callback, so the inventory must already hold the new balance when
    // listeners run.
    EXPECT_EQ(game.inventory->GetQuantity(change.ResourceId), change.Balance);
  };
  const auto item = game.inventory->RegisterToItemChange("gold", listener);
  const auto category = game.inventory->RegisterToCategoryChange("money", listener);
  EXPECT_EQ(game.inventory->AddQuantity("gold", 0), 0);
  EXPECT_TRUE(game.inventory->Inventory().empty());
  EXPECT_EQ(game.inventory->AddQuantity("gold", 8), 8);
  EXPECT_TRUE(game.inventory->SetQuantity("gold", 5));
  EXPECT_FALSE(game.inventory->SetQuantity("gold", 5));
  // The catalogue is empty here, yet the listener of money hears this: the category comes from the
  // id, from the part before the dot.
  EXPECT_EQ(game.inventory->AddQuantity("money.gems", -10), -10);
  EXPECT_EQ(game.inventory->AddQuantity("other", 1), 1);
  game.inventory->DeleteResource("gold");
  game.inventory->DeleteResource("gold");
  // From -10 to 2147483647 is a step of 2147483657, too much for an int, so the event carries it
  // wrapped around as -2147483639, while the balance is exact. The next step of 1 wraps the
  // balance itself to the lowest int.
  EXPECT_EQ(game.inventory->SetQuantity("money.gems", std::numeric_limits<int>::max()), true);
  EXPECT_EQ(game.inventory->AddQuantity("money.gems", 1), std::numeric_limits<int>::min());
  EXPECT_EQ(heard, (Texts{"0 gold 8 8", "1 gold -3 5", "2 money.gems -10 -10", "4 gold -5 0",
                          "5 money.gems -2147483639 2147483647", "6 money.gems 1 -2147483648"}));
  EXPECT_EQ(game.inventory->Inventory().size(), 2u);
}

// Neither the end of the inner scope, nor PersistData, nor the loss of focus may write while the
// outer SavedTogether lives. Its destructor runs as the exception unwinds, so both changes are
// stored together even then.
TEST_F(PlayerInventoryServiceTest, WhatBelongsTogetherIsStoredAtItsEnd) {
  const auto stored = [] { return FileStorage::GetStringStatic("inventory", "(none)"); };
  {
    Game game(folder);
    // Puts an empty inventory on the disk, so that the check within the scope has a known text to
    // find.
    game.store->Save();
    try {
      const SavedTogether save;
      game.inventory->AddQuantity("gold", 5);
      {
        const SavedTogether inner;
        game.inventory->AddQuantity("chest", -1);
        game.inventory->PersistData(PersistencePolicy::RAM_AND_LOCAL_AND_REMOTE);
      }
      game.test.app.SetFocus(false);
      EXPECT_EQ(stored(), R"({"items":[]})");
      throw engine::Error("on the way");
    } catch (const engine::Error&) {
    }
    EXPECT_EQ(stored(), R"({"items":[{"resourceId":"gold","quantity":5},{"resourceId":"chest","quantity":-1}]})");
  }
  Game game(folder);
  EXPECT_EQ(game.inventory->GetQuantity("gold"), 5);
}

// Both resources are lowered and saved. At the next start hat goes from 1 back to its initial 3,
// while coins, being consumable, stay at 0 instead of returning to 50.
TEST_F(PlayerInventoryServiceTest, TheCatalogueFillsUpWhatIsNotMeantToBeSpent) {
  {
    Game game(folder, "{}", nullptr, kCatalogue);
    EXPECT_EQ(game.inventory->GetQuantity("hat"), 3);
    EXPECT_EQ(game.inventory->GetQuantity("coins"), 50);
    game.inventory->SetQuantity("hat", 1);
    game.inventory->SetQuantity("coins", 0);
    game.store->Save();
  }
  Game game(folder, "{}", nullptr, kCatalogue);
  EXPECT_EQ(game.inventory->GetQuantity("hat"), 3);
  EXPECT_EQ(game.inventory->GetQuantity("coins"), 0);
}

// The first start stores three resources the old way, and the second takes them over into the
// storage for routes. After "a" is deleted, the third start must find two resources: taking the
// old inventory along again would bring "a" back.
TEST_F(PlayerInventoryServiceTest, AnotherWayOfStoringTakesTheInventoryAlongOnce) {
  const std::string routes = R"({"_useInventoryRoutes": true})";
  {
    Game game(folder);
    for (const char* id : {"a", "b", "c"}) game.inventory->AddQuantity(id, 1);
    game.store->Save();
  }
  {
    Game game(folder, routes);
    EXPECT_EQ(game.response.details, "FALLBACK_ON_OTHER_INVENTORY");
    EXPECT_EQ(game.inventory->Inventory().size(), 3u);
    game.inventory->DeleteResource("a");
    game.store->Save();
  }
  Game game(folder, routes);
  EXPECT_EQ(game.response.details, "");
  EXPECT_EQ(game.inventory->Inventory().size(), 2u);
}

// The file breaks off in the middle of its JSON. Its text has to survive unchanged under a key
// that starts with inventory.damaged., so that a start with an empty inventory doesn't overwrite
// the only copy.
TEST_F(PlayerInventoryServiceTest, ADamagedInventoryIsPutAside) {
  engine::WriteFile(folder / "DataCacheLocal/inventory", R"({"items":[{"resou)");
  Game game(folder);
  EXPECT_TRUE(game.test.Logged("The inventory inventory can't be read"));
  const auto& keys = game.store->GetSavedKeys();
  const auto aside = std::ranges::find_if(keys, [](const auto& key) { return key.starts_with("inventory.damaged."); });
  ASSERT_NE(aside, keys.end());
  EXPECT_EQ(game.store->GetStringFromFile(*aside), R"({"items":[{"resou)");
}

// --- with a server ---

constexpr const char* kOnline =
    R"({"_saveDataOnline": true, "_useInventoryRoutes": true, "_debounceWindowMs": 1000, "_debounceMaxDelayMs": 2000})";
constexpr const char* kRoute = "players-data/inventory";
constexpr const char* kStarts = "rating_popup_times_shown";  // tells which copy is ahead

void Fail(ScriptedServer& server) { server.On(kRoute, {.status = 500}); }

// A device with nothing stored can't tell a new player from one whose inventory is on the server.
// So the start fails without an answer, and no empty inventory is written, not even on the loss of
// focus. Once a copy has been fetched and saved, the third start succeeds although the server
// fails again.
TEST_F(PlayerInventoryServiceTest, AFirstStartNeedsTheServersCopy) {
  {
    Game game(folder, kOnline, &Fail);
    EXPECT_EQ(game.response.status, ServiceStatus::FAILURE);
    EXPECT_TRUE(game.response.details.starts_with("FAILED_FETCHING_REMOTE_EXCEPTION: "));
    game.test.app.SetFocus(false);
    EXPECT_FALSE(game.store->HasDataKey("PlayerInventory.Inventory"));
  }
  {
    Game game(folder, kOnline, [](ScriptedServer& server) {
      server.On(kRoute, {.body = R"({"items": [{"resourceId": "gold", "quantity": 7}]})"});
    });
    EXPECT_EQ(game.response.details, "REMOTE_IS_MORE_ADVANCED");
    EXPECT_EQ(game.inventory->GetQuantity("gold"), 7);
    game.store->Save();
  }
  Game game(folder, kOnline, &Fail);
  EXPECT_EQ(game.response.status, ServiceStatus::SUCCESS);
  EXPECT_EQ(game.inventory->GetQuantity("gold"), 7);
}

// Follows the dirty keys, the ids whose last change the server hasn't confirmed, through a good
// upload, a change during it, an error and a restart.
TEST_F(PlayerInventoryServiceTest, TheServerGetsWhatHasChanged) {
  {
    Game game(folder, kOnline, [](ScriptedServer& server) { server.On(kRoute, {.body = R"({"items": []})"}); });
    const auto uploads = [&] {
      Texts bodies;
      for (const auto& request : game.server->Requests(kRoute)) {
        // Cuts off what stands before the inventory in the body, so that the comparison below
        // covers the changes alone.
        if (request.method == "PATCH") bodies.push_back(request.body.substr(request.body.find("\"inventory\"")));
      }
      return bodies;
    };
    const auto dirty = [&] { return *game.store->GetObject<Texts>("PlayerInventory.DirtyKeys"); };
    game.inventory->AddQuantity("gold", 5);
    game.inventory->AddQuantity("gems", 2);
    // Gold is added and deleted before the first upload and so is sent as a deletion. Hat, set to
    // 1 and then to 0, stays an entry with the quantity 0.
    game.inventory->DeleteResource("gold");
    game.inventory->SetQuantity("hat", 1);
    game.inventory->SetQuantity("hat", 0);
    EXPECT_TRUE(uploads().empty());
    // The answer comes late, to leave time for a change while the upload is under way. Its text
    // isn't JSON, and the upload still counts as done.
    game.server->Once(kRoute, {.body = "Thank you", .delay = 0.5});
    // Bounded, so that a missing upload fails the test instead of hanging it. The other waits in
    // this test are built alike.
    for (int i = 0; i < 100 && uploads().empty(); ++i) game.test.Frames();
    // The upload under way carries 2 gems, and now there are 3. When it is confirmed, gold and hat
    // are no longer dirty, but gems has to stay so, or the third gem would never be sent.
    game.inventory->AddQuantity("gems", 1);
    for (int i = 0; i < 100 && dirty().size() > 1; ++i) game.test.Frames();
    EXPECT_EQ(dirty(), Texts{"gems"});
    ASSERT_FALSE(uploads().empty());
    EXPECT_EQ(
        uploads()[0],
        R"("inventory":[{"resourceId":"gems","quantity":2},{"resourceId":"hat","quantity":0}],"resourcesToDelete":["gold"]})");
    // The second upload is refused, so the loop waits for a third, which shows that it is tried
    // again.
    game.server->Once(kRoute, {.status = 502, .body = "<html>Later</html>"});
    game.inventory->AddQuantity("coal", 9);
    for (int i = 0; i < 100 && uploads().size() < 3; ++i) game.test.Frames();
    game.server->Stop();
    game.test.Seconds(5);
    game.store->Save();
  }
  // What couldn't be sent isn't lost to a server that is ahead.
  Game game(folder, kOnline, [](ScriptedServer& server) {
    // The server is ahead by the counter in kStarts, 1 against none, so its copy is the base. The
    // dirty resources are laid over it: gems are 3 and not 2, coal stays 9, and "a" comes from the
    // server.
    server.On(kRoute, {.body = R"({"items": [{"resourceId": "gems", "quantity": 2}, {"resourceId": "a", "quantity": 1},
                                             {"resourceId": "rating_popup_times_shown", "quantity": 1}]})"});
  });
  EXPECT_EQ(game.response.details, "REMOTE_IS_MORE_ADVANCED");
  EXPECT_EQ(game.inventory->GetQuantity("gems"), 3);
  EXPECT_EQ(game.inventory->GetQuantity("coal"), 9);
  EXPECT_EQ(game.inventory->GetQuantity("a"), 1);
}

// Gold is marked as dirty, but the inventory that held its quantity can't be read. Taking that for
// a deletion would remove the server's 7, so the mark must not count here. The first round has no
// server copy and finds 0, the second finds 7.
TEST_F(PlayerInventoryServiceTest, ADamagedInventoryTakesNothingFromTheServer) {
  engine::WriteFile(folder / "DataCacheLocal/PlayerInventory.Inventory", R"({"items":[{"resou)");
  engine::WriteFile(folder / "DataCacheLocal/PlayerInventory.DirtyKeys", R"({"value":["gold"]})");
  for (const char* details : {"FAILED_FETCHING_REMOTE_EXCEPTION", "REMOTE_IS_MORE_ADVANCED"}) {
    Game game(
        folder, kOnline, details[0] == 'F' ? &Fail : [](ScriptedServer& server) {
          server.On(kRoute, {.body = R"({"items": [{"resourceId": "gold", "quantity": 7}]})"});
        });
    EXPECT_TRUE(game.response.details.starts_with(details)) << game.response.details;
    EXPECT_EQ(game.inventory->GetQuantity("gold"), details[0] == 'F' ? 0 : 7);
    // One in both rounds: the copy put aside is kept, and the second start adds no other.
    EXPECT_EQ(std::ranges::count_if(game.store->GetSavedKeys(),
                                    [](const auto& key) { return key.find(".damaged.") != key.npos; }),
              1);
    game.store->Save();
  }
}

// With no delay allowed the upload follows the change at once. The first request fetches the copy
// and the second brings the change, by which time the file must already hold it, though nobody has
// called Save.
TEST_F(PlayerInventoryServiceTest, WhatTheServerHearsIsOnTheDisk) {
  Game game(folder, R"({"_saveDataOnline": true, "_useInventoryRoutes": true, "_debounceMaxDelayMs": 0})",
            [](ScriptedServer& server) { server.On(kRoute, {.body = R"({"items": []})"}); });
  game.inventory->AddQuantity("gold", 5);
  while (game.server->Requests(kRoute).size() < 2) game.test.Frames();
  EXPECT_EQ(FileStorage::GetStringStatic("PlayerInventory.Inventory"),
            R"({"items":[{"resourceId":"gold","quantity":5}]})");
}

// A server that only says that it has stored something, and answers with copies that it had long ago.
class LyingServer {
 public:
  explicit LyingServer(uint64_t seed) : _random(seed) {}
  void Serve(ScriptedServer& server) {
    server.On(kRoute, [this](const ScriptedServer::Request& request) {
      // Held for the whole answer, since both branches draw from _random and use _copies.
      std::lock_guard lock(_mutex);
      return request.method == "GET" ? Answer() : Store(engine::FromJson<PatchUserInventoryParams>(request.body));
    });
  }

 private:
  ScriptedServer::Answer Answer() {
    // The longest list looks like the best one.
    const auto size = [](const PlayerInventory& copy) { return copy.Items().size(); };
    // Either the newest copy or the longest one ever held, which may still list resources that
    // were deleted since.
    const PlayerInventory& copy =
        _random.Range(0, 2) == 0 ? _copies.back() : *std::ranges::max_element(_copies, {}, size);
    return {.status = _random.Range(0, 5) > 0 ? 200 : 500, .body = engine::ToJson(copy)};
  }
  ScriptedServer::Answer Store(const PatchUserInventoryParams& changes) {
    // Claims success but keeps nothing, so the device can't rely on a confirmed upload when the
    // server's copy comes back.
    if (_random.Range(0, 3) == 0) return {.body = "{}"};
    PlayerInventory next = _copies.back();
    for (const std::string& id : changes.resourcesToDelete) next.Remove(id);
    // The changes carry totals while Add takes a difference: with 3 in the copy and 5 in the
    // request, 2 are added.
    for (const auto& [id, quantity] : changes.inventory) next.Add(id, quantity - next.GetQuantity(id));
    _copies.push_back(std::move(next));
    // By now the changes are stored, even where the answer is an error, so the device may send the
    // same ones again.
    return {.status = _random.Range(0, 5) > 0 ? 200 : 500, .body = "{}"};
  }

  std::mutex _mutex;
  engine::Random _random;
  // Begins with an empty copy, so that back and max_element have something to find.
  std::vector<PlayerInventory> _copies{PlayerInventory()};
};

// More of them with LIVES=500 in the environment.
TEST_F(PlayerInventoryServiceTest, NoServerTakesWhatTheDeviceHasSaved) {
  for (int life = 0, lives = engine::Asked("LIVES", 3); life < lives; ++life) {
    SCOPED_TRACE("life " + std::to_string(life));
    std::filesystem::remove_all(folder);
    // Seeded with the number of the life, as the server is, so that the life named in a failure
    // draws the same numbers again.
    engine::Random random(static_cast<uint64_t>(life));
    LyingServer server(static_cast<uint64_t>(life));
    std::filesystem::path device = folder / "device";
    int stamps = 0, day = 0, firstDay = 0;
    for (int start = 0; start < 10; ++start) {
      Game game(device, kOnline, [&](ScriptedServer& scripted) { server.Serve(scripted); });
      if (stamps == 0 && game.response.status != ServiceStatus::SUCCESS) continue;  // the first start needs its answer
      const auto& inventory = game.inventory;
      ASSERT_EQ(inventory->GetQuantity("stamps"), stamps) << "start " << start << " " << game.response.details;
      // A stamp and its 5 coins are changed within one SavedTogether, so 3 stamps go with -15
      // coins. Any other relation means that half of a pair was stored.
      ASSERT_EQ(inventory->GetQuantity("coins"), -5 * stamps);
      // Raised at each start, as this resource decides which copy is ahead.
      inventory->AddQuantity(kStarts, 1);
      for (int deeds = random.Range(1, 10); deeds > 0; --deeds) {
        const int deed = random.Range(0, 5);
        if (deed == 0) {  // the server may keep them, and have more resources
          // The days from firstDay up to day exist, and this removes them all. The local list gets
          // shorter, which makes an old copy on the server look richer.
          for (; firstDay < day; ++firstDay) inventory->DeleteResource("day" + std::to_string(firstDay));
        } else if (deed == 1) {
          for (int i = 0; i < 3; ++i) inventory->AddQuantity("day" + std::to_string(day++), 1);
        } else {
          const SavedTogether save;
          inventory->AddQuantity("stamps", 1);
          inventory->AddQuantity("coins", -5);
          ++stamps;
        }
        if (random.Range(0, 4) == 0) game.test.app.SetFocus(!game.test.app.HasFocus());
        game.test.Frames(random.Range(0, 20));
      }
      if (random.Range(0, 2) == 0) continue;
      // Copies the folder while the game still runs, so the next start finds what a kill at this
      // point would leave. With the continue above, the game ends normally and the folder is used
      // again.
      CopyAsKilled(device, folder / std::to_string(start));
      device = folder / std::to_string(start);
    }
  }
}

// --- kills ---

TEST_F(PlayerInventoryServiceTest, QuantitiesSurviveAKillAtAnyMoment) {
  engine::Random random(11);
  std::map<std::filesystem::path, int64_t> counts;
  for (const char* name : {"a", "b", "c", "d"}) counts[folder / name] = 0;
  for (int round = 0; round < 5; ++round) {
    std::deque<KilledProcess> players;
    for (const auto& [at, count] : counts) {
      players.emplace_back([&](const KilledProcess::Report& report) {
        Game game(at, R"({"_useInventoryRoutes": true})");
        // Goes on from the number found after the last kill, so the numbers in a folder only rise.
        for (int64_t next = count + 1;; ++next) {
          {
            const SavedTogether save;
            for (int i = 0; i < 50; ++i) {
              game.inventory->SetQuantity("item" + std::to_string(i), static_cast<int>(next));
            }
          }
          report(next);
        }
      });
    }
    for (auto& [at, count] : counts) {
      // Players were started in the order of the map, and this loop takes them from the front in
      // that order, so each result belongs to its folder.
      const int64_t saved = players.front().Kill(random.Range(0, 20000));
      players.pop_front();
      ASSERT_GT(saved, count);
      Game game(at, R"({"_useInventoryRoutes": true})");
      ASSERT_EQ(game.inventory->Inventory().size(), 50u);
      count = game.inventory->GetQuantity("item0");
      // The report follows the saving. If 41 was reported last, the kill may have come before or
      // after 42 was stored, so both are right, but nothing older is.
      ASSERT_TRUE(count == saved || count == saved + 1) << count << " after " << saved;
      for (const ResourceItem& item : game.inventory->Inventory()) ASSERT_EQ(item.quantity, count);
    }
  }
}

// --- requirements ---

TEST_F(PlayerInventoryServiceTest, RequirementsFollowTheInventory) {
  RequirementsGame game(folder, std::make_unique<engine::SteppedClock>(), R"({"requirements": {"requirements": [
      {"requirementId": "rich", "requirementType": "inventory", "key": "currency.gold", "comparator": ">=", "value": 100},
      {"requirementId": "two", "requirementType": "inventory_category", "key": "currency", "comparator": "=", "value": 2}
    ]}})");
  game.Begin();  // the inventory has failed, and starts at the next try
  EXPECT_FALSE(game.IsValid("two"));
  const auto inventory = Serve<PlayerInventoryService>(game.test);
  game.Begin();
  EXPECT_FALSE(game.IsValid("rich"));
  inventory->SetQuantity("currency.gold", 99);
  inventory->SetQuantity("currency.gems", 1);
  EXPECT_FALSE(game.IsValid("rich"));
  EXPECT_TRUE(game.IsValid("two"));
  inventory->AddQuantity("currency.gold", 1);
  EXPECT_TRUE(game.IsValid("rich"));
  inventory->DeleteResource("currency.gold");
  EXPECT_FALSE(game.IsValid("rich"));
  EXPECT_FALSE(game.IsValid("two"));
}

// Gold is listed twice, and the later entry, 3, counts. Removing only one of them would let the
// other show up again. The id passed is a string within the list, so Remove has to cope with a
// name that belongs to an entry it takes out.
TEST(PlayerInventoryTest, WhatIsRemovedIsGoneHoweverOftenItWasListed) {
  PlayerInventory inventory({{"gold", 1}, {"hat", 2}, {"gold", 3}});
  EXPECT_EQ(inventory.GetQuantity("gold"), 3);
  inventory.Remove(inventory.Items()[0].resourceId);
  EXPECT_EQ(inventory.GetQuantity("gold"), 0);
  EXPECT_EQ(inventory.GetQuantity("hat"), 2);
}

// Transfer takes over the reward and position that aren't given and replaces those that are. The
// funnel id goes along, while a context made anew gets its own.
TEST(TransactionContextTest, AFlowKeepsItsFunnel) {
  const TransactionContext first("shop", "reward", "", {{"place", "town"}}, {1, 2, 3});
  EXPECT_EQ(first.FunnelId().size(), 32u);
  EXPECT_NE(first.FunnelId(), TransactionContext("shop").FunnelId());
  const TransactionContext next = first.Transfer("chest"), other = first.Transfer("chest", "", {0, 0, 5});
  EXPECT_EQ(next.RewardId(), "reward");
  EXPECT_EQ(next.FunnelId(), first.FunnelId());
  EXPECT_EQ(next.SourcePosition(), engine::Vector3(1, 2, 3));
  EXPECT_EQ(next.AnalyticsContext()["place"], "town");
  EXPECT_EQ(other.RewardId(), "");
  EXPECT_EQ(other.SourcePosition(), engine::Vector3(0, 0, 5));
}

}  // namespace
}  // namespace vantor
