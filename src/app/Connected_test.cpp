/*
 * Starts the whole game against a scripted server and checks what it learns there, what it keeps
 * in its data folder and whom it takes the player for. ConnectedGame prepares the folder, the
 * content and the server's answers, then starts the game and waits for its services. Tests that
 * build several games on one folder imitate a program that is closed and opened again, while
 * others restart the game inside one program. What has been stored must then agree with what the
 * server says, or stand in for it when there is no network.
 */
#include <gtest/gtest.h>

#include "analytics/consent/GdprRemoteConfig.h"
#include "app/Start.h"
#include "backend/clock/OnlineDateService.h"
#include "backend/identity/Testing.h"
#include "backend/identity/ZelLogin.h"
#include "backend/online/GeoLocationData.h"
#include "backend/online/GeoLocationService.h"
#include "backend/online/IpAddressService.h"
#include "backend/online/OnlineCheckerService.h"
#include "core/services/GetService.h"
#include "engine/base/Testing.h"
#include "engine/content/Content.h"
#include "engine/content/ContentScenes.h"
#include "engine/system/Application.h"
#include "engine/system/Testing.h"
#include "engine/types/Records.h"
#include "framework/scenes/ScenesCommands.h"
#include "framework/storage/DataCacheLocal.h"
#include "inventory/resources/PlayerInventoryService.h"
#include "player/store/DataCache.h"
#include "player/store/DataCacheOnlineConfig.h"

namespace vantor {
namespace {

using engine::ScriptedServer;
using namespace std::chrono_literals;

// The game as players would get it with servers behind it, until its services have started.
struct ConnectedGame {
  // Everything up to Start() has to be in place before the services begin to ask. The prepare
  // function comes after the default login answer, so a route it sets again replaces that one.
  // Without a network the server is prepared all the same and then stopped, so its address is
  // known but nobody answers.
  ConnectedGame(const std::filesystem::path& folder, bool hasNetwork,
                const std::function<void(ScriptedServer&)>& prepare = nullptr) {
    RemoteSettingsHandler::SetConfig({.consentTestFlow = 1});
    engine::Application::Current().SetDataFolder(folder);
    engine::Content::Current().Mount(engine::Content::ProjectFolder());
    engine::SceneWorld::Current().SetSource(engine::New<engine::ContentScenes>());
    ConnectLoginTo(server);
    server.SetDate("Sun, 04 Jan 2026 13:20:24 GMT");
    server.On("player/login", {.body = ScriptedServer::Envelope(R"({"id": "player-1", "token": "abc"})")});
    if (prepare) prepare(server);
    if (!hasNetwork) server.Stop();
    Start();
    AwaitServices();
  }
  void AwaitServices() {
    // Runs frames until the services are ready. The limit of 2000 turns a start that hangs into a
    // failed expectation instead of an endless loop.
    for (int frames = 0; !ServicesManager::Instance().IsInitialized() && frames < 2000; ++frames) test.Frames();
    EXPECT_TRUE(ServicesManager::Instance().IsInitialized());
  }
  template <class T>
  static T& Get() {
    return *GetService<T>();
  }

  // Members are made in this order and destroyed in reverse, so the application exists before the
  // server and outlasts it.
  engine::TestApp test;
  ScriptedServer server;
};

TEST(ConnectedTest, WhatTheServersToldLastsWithoutThem) {
  const engine::TestFolder folder;
  std::string address;
  // The same moment as the date the server is given in ConnectedGame, 13:20:24 on 4 January 2026.
  const engine::UtcTime serverTime = std::chrono::sys_days(std::chrono::year(2026) / 1 / 4) + 13h + 20min + 24s;
  {
    // The block ends this game before the next one is made on the same folder.
    ConnectedGame game(folder, true);
    EXPECT_EQ(game.server.Requests("player/login").size(), 1u);
    EXPECT_TRUE(game.Get<OnlineDateService>().HasOnlineTime());
    address = game.Get<IpAddressService>().GetIpAddress();

    auto& checker = game.Get<OnlineCheckerService>();
    // The checker notices a change only through a check, so one is awaited after the server stops
    // and another after it starts. The callback registered while offline is still waiting after
    // Start() and runs with the second check.
    game.server.Stop();
    game.test.Await(checker.AsyncOnlineCheck());
    EXPECT_FALSE(checker.TryIsOnline());
    bool isDone = false;
    checker.DoWhenOnline([&] { isDone = true; });
    game.server.Start();
    EXPECT_FALSE(isDone);
    game.test.Await(checker.AsyncOnlineCheck());
    EXPECT_TRUE(isDone);
    game.test.app.Quit();
  }
  // The offline start comes first, so it can use only what the very first game stored. Neither
  // start may log in again, with a network or without.
  for (const bool hasNetwork : {false, true}) {
    ConnectedGame game(folder, hasNetwork);
    EXPECT_EQ(game.server.Requests("player/login").size(), 0u);
    EXPECT_EQ(game.Get<IpAddressService>().GetIpAddress(), address);
    EXPECT_EQ(game.Get<GeoLocationService>().GetGeoLocationData()->CountryCode(), "NL");
    // The clock has to go on from the server's time, even when no server tells it. The minute
    // allows for the time that the games themselves take.
    EXPECT_LT(std::chrono::abs(game.Get<OnlineDateService>().UtcNow() - serverTime), 1min);
    game.test.app.Quit();
  }
}

// The player's data have servers too.
void ServePlayersData(ScriptedServer& server) {
  // Has to run before the game starts, which is why the tests hand it to ConnectedGame as its
  // prepare function. The server's address is known only at run time, so it is written into the
  // two shared settings objects here, along with the switches that make them use it.
  server.On("players-data", {.body = R"({"items": [{"data_key": "stars", "data": "7"}]})"});
  server.On("players-data/bulk", {.body = "{}"});
  server.On("players-data/inventory", {.body = R"({"items": [{"resourceId": "currency.gold", "quantity": 77}]})"});
  const std::string address = "\"ProdUrl\": \"" + server.Address() + "\"";
  engine::FromJsonOver("{\"_offlineMode\": false, " + address + "}", *DataCacheOnlineConfig::Instance());
  engine::FromJsonOver("{\"_saveDataOnline\": true, \"_useInventoryRoutes\": true, " + address + "}",
                       *PlayerInventorySettings::Instance());
}

TEST(ConnectedTest, ANewDeviceHasWhatThePlayerOwnsUntilHeDeletesIt) {
  const engine::TestFolder folder;
  // The second start has no network. The server says 77 throughout, yet each start adds one to
  // what the last one left: 78, 79 and then 80. An answer from the server that replaced the stored
  // amount would give 78 again.
  for (const int start : {1, 2, 3}) {
    ConnectedGame game(folder, start != 2, &ServePlayersData);
    EXPECT_EQ(game.Get<DataCache>().GetInt("stars"), 7);
    EXPECT_EQ(game.Get<PlayerInventoryService>().AddQuantity("currency.gold", 1), 77 + start);
    if (start == 3) EXPECT_TRUE(game.test.Await(game.Get<DataCache>().DeleteCurrentAccount(false)));
    // After the deletion, this leaves time for a late save to write the files again, which the
    // check after the loop would find.
    game.test.Seconds(1);
    game.test.app.Quit();
  }
  // Nobody has written it again, though many still knew it.
  for (const char* key : {"PlayerInventory.Inventory", "SessionTrackerService.PlayerActivity"}) {
    EXPECT_FALSE(std::filesystem::exists(folder / "DataCacheLocal" / key)) << key;
  }
}

// Phones keep the program open for weeks.
TEST(ConnectedTest, AServerThatHasMovedIsFoundWhenTheGameBeginsAnew) {
  const engine::TestFolder folder;
  ConnectedGame game(folder, true, &ServePlayersData);
  // Restarts the game within the same program and returns the path of the newest request for the
  // player's data. Earlier starts have left requests too, so only the last one counts.
  const auto askedPath = [&] {
    ScenesCommands::RestartGame();
    game.AwaitServices();
    return game.server.Requests("players-data").back().path;
  };
  const std::string path = askedPath();
  // Stored addresses take precedence over the one in the settings, but only from the next start
  // on. The path then has "/moved" in front of it, and deleting the key brings the old path back.
  const auto urls = std::make_shared<ModuleUrls>();
  urls->data_cache = game.server.Address("moved");
  game.Get<DataCacheLocal>().SetObject(ModuleUrls::kStoredKey, urls);
  EXPECT_EQ(askedPath(), "/moved" + path);
  game.Get<DataCacheLocal>().DeleteKey(ModuleUrls::kStoredKey);
  EXPECT_EQ(askedPath(), path);
}

// Whether he signs in himself, or the login brings him while the game starts.
TEST(ConnectedTest, TheGameBeginsAnewForAnotherPlayer) {
  const engine::TestFolder folder;
  const struct {
    const char* name;
    int stars;
  } players[] = {{"guest", 7}, {"ann", 80}, {"bob", 900}};
  // Makes the server answer for one player. Both login routes name him, and his stars and his gold
  // are the same number, so one value checks both stores: for ann the identity is {"id": "ann",
  // "token": "anns"} and both amounts are 80.
  const auto serve = [&](ScriptedServer& server, const auto& player) {
    const std::string name = player.name, stars = std::to_string(player.stars);
    const std::string identity = R"({"id": ")" + name + R"(", "token": ")" + name + "s\"}";
    for (const char* route : {"alias/setup", "player/login"}) {
      server.On(route, {.body = ScriptedServer::Envelope(identity)});
    }
    server.On("players-data", {.body = R"({"items": [{"data_key": "stars", "data": ")" + stars + "\"}]}"});
    server.On("players-data/inventory",
              {.body = R"({"items": [{"resourceId": "currency.gold", "quantity": )" + stars + "}]}"});
  };
  const auto expect = [](ConnectedGame& game, const auto& player) {
    // The services go down and come up again while the player changes, so each frame has to check
    // that they are ready and that the store exists before it reads from it.
    const auto isHis = [&] {
      const auto store = TryGetService<DataCache>();  // none when it has failed
      return ServicesManager::Instance().IsInitialized() && store && store->GetInt("stars") == player.stars;
    };
    for (int frames = 0; !isHis() && frames < 2000; ++frames) game.test.Frames();
    EXPECT_TRUE(isHis()) << player.name;
    EXPECT_EQ(game.Get<PlayerInventoryService>().GetQuantity("currency.gold"), player.stars);
  };
  {
    // The order matters: serve() replaces the general answers, so the guest has 7 gold and not 77.
    ConnectedGame game(folder, true,
                       [&](ScriptedServer& server) { ServePlayersData(server), serve(server, players[0]); });
    expect(game, players[0]);
    // The answers have to change before Alias() asks for them. The running game must then end up
    // with ann's data without being started by hand.
    serve(game.server, players[1]);
    EXPECT_TRUE(game.test.Await(game.Get<ZelLogin>().Alias("G1")));
    expect(game, players[1]);
    game.test.app.Quit();
  }
  // The folder still holds ann's login. The first request for her data is refused with 401, and
  // the login that follows brings bob, so the game has to change players while it is starting.
  ConnectedGame game(folder, true, [&](ScriptedServer& server) {
    ServePlayersData(server), serve(server, players[2]);
    server.Once("players-data", {.status = 401});
  });
  expect(game, players[2]);
}

}  // namespace
}  // namespace vantor
