/*
 * Plays whole runs of the game against a scripted server that keeps the players' data in memory. A
 * Game is one run: a second one on the same folder is a restart of that device, and one on another
 * folder is a second device. PlayersData outlives the runs of a test, so what one run uploads is
 * there for the next to fetch. The waits follow the debounce window of 15 seconds: after 14
 * nothing has been sent, after 16 it has.
 */
#include "player/store/DataCache.h"

#include <gtest/gtest.h>

#include <mutex>

#include "backend/clients/PlayerSession.h"
#include "backend/online/OnlineCheckerService.h"
#include "core/services/GetService.h"
#include "engine/content/Content.h"
#include "engine/system/Application.h"
#include "engine/system/Preferences.h"
#include "engine/system/Testing.h"
#include "framework/storage/KilledProcess.h"
#include "player/store/PlayerDataRecords.h"
#include "player/store/Testing.h"

namespace vantor {
namespace {

using engine::Ref;
using engine::ScriptedServer;
using Fault = ScriptedServer::Fault;
using Data = std::map<std::string, std::string>;

// What the server has of players, by their tokens, for as long as a test lasts.
class PlayersData {
 public:
  void Serve(ScriptedServer& server) {
    server.On("players-data", [this](const ScriptedServer::Request& request) { return Get(request); });
    server.On("players-data/bulk", [this](const ScriptedServer::Request& request) { return Change(request); });
  }
  // Gives a copy made under the lock, so a test can compare it while requests go on changing the
  // original. A token without data gives an empty map.
  Data Stored(const std::string& token = "token") const {
    std::lock_guard lock(_mutex);
    const auto found = _data.find("Bearer " + token);
    return found != _data.end() ? found->second : Data();
  }
  // Adds to what the player has; keys that aren't named keep their values.
  void Store(const Data& data, const std::string& token = "token") {
    std::lock_guard lock(_mutex);
    for (const auto& [key, text] : data) _data["Bearer " + token][key] = text;
  }
  // What takes the server so long when an account is deleted.
  double deletionDelay = 0;

 private:
  // Takes no lock itself, because Stored does and the mutex can't be locked twice by one thread.
  // The 7 characters cut off are "Bearer ", which Stored puts in front again.
  ScriptedServer::Answer Get(const ScriptedServer::Request& request) const {
    GetPlayerDataResponse response{.items{std::in_place}};
    // With commas around both sides only whole keys match: "coins,unsent" becomes
    // ",coins,unsent,", in which ",coin," isn't found. A request without keys gives ",," and gets
    // everything.
    const std::string keys = "," + request.Parameter("keys") + ",";
    for (const auto& [key, text] : Stored(request.Header("Authorization").substr(7))) {
      if (keys == ",," || keys.find("," + key + ",") != keys.npos) response.items->push_back({key, text});
    }
    return {.body = engine::ToJson(response)};
  }
  ScriptedServer::Answer Change(const ScriptedServer::Request& request) {
    std::lock_guard lock(_mutex);
    Data& data = _data[request.Header("Authorization")];
    if (request.method == "DELETE") {
      data.clear();
      // The data is gone before the delay begins, so a test can see the deletion on the server
      // while the device still waits for the answer.
      return {.body = "{}", .delay = deletionDelay};
    }
    for (const auto& [key, text] : engine::FromJson<UpsertPlayerDataParams>(request.body).items) {
      // An empty text is how the device sends a deletion.
      text.empty() ? void(data.erase(key)) : void(data[key] = text);
    }
    return {.body = "{}"};
  }

  mutable std::mutex _mutex;
  std::map<std::string, Data> _data;
};

// How the network behaves at the start of a run: cut from the beginning, or with a special answer
// to the first fetch alone.
struct Connection {
  bool isCut = false;
  std::optional<ScriptedServer::Answer> firstFetch;
};

// One run of the game on a device.
struct Game {
  // The order matters. The folder, the content and the settings must be in place before the store
  // starts, since the start reads them, and so must the server's answers, since the start already
  // fetches.
  Game(PlayersData& players, const std::filesystem::path& folder, const Connection& connection = {},
       const std::string& settings = "{}") {
    engine::Application::Current().SetDataFolder(folder);
    engine::Content::Current().Mount(engine::Content::ProjectFolder());
    engine::FromJsonOver(settings, *DataCacheOnlineConfig::Instance());
    players.Serve(server);
    if (connection.firstFetch) server.Once("players-data", *connection.firstFetch);
    if (connection.isCut) server.Stop();
    store = ServeOnlineStore(test, server);
    isStarted = ServicesManager::Instance().GetServiceStatus<DataCache>() == ServiceStatus::SUCCESS;
    local = GetService<DataCacheLocal>();
  }
  size_t Uploads() const { return server.Requests("players-data/bulk").size(); }

  // Declared first, so it exists before the other members and outlives them: the store and the
  // cache are released while the application is still there.
  engine::TestApp test{0.1};
  ScriptedServer server;
  Ref<DataCache> store;
  Ref<DataCacheLocal> local;
  bool isStarted = false;
};

class DataCacheTest : public testing::Test {
 protected:
  const engine::TestFolder folder;
  const std::filesystem::path phone = folder / "phone", tablet = folder / "tablet";
  PlayersData players;
};

// The later patch stands first, so coins end at 70 only if the patches are sorted by time. Its
// timestamp doesn't fit into 32 bits. The empty data deletes "old", and the token in the early
// patch must be ignored.
constexpr const char* kPatches =
    R"({"value":[{"patchId":"late","timestamp":5000000000,"data":[{"dataKey":"coins","data":"70"},{"dataKey":"old","data":""}]},
                 {"patchId":"early","timestamp":1,"titleFallback":"Sorry","data":[{"dataKey":"coins","data":"60"},
                  {"dataKey":"ZelkorAuthToken","data":"stolen"}]}]})";

TEST_F(DataCacheTest, OnlyTheFirstStartNeedsTheServer) {
  {
    Game game(players, phone, {.isCut = true});
    EXPECT_FALSE(game.isStarted);
    game.server.Start();
    game.test.Seconds(6);  // until the device knows that it is online again
    // A failed start isn't repeated by itself here; the service is reset before it is initialized
    // again.
    game.store->ResetService();
    const auto response = game.test.Await(game.store->AsyncInit());
    EXPECT_EQ(response.status, ServiceStatus::SUCCESS) << response.details;
    // The next run has no server and depends on what this one leaves on the disk.
    game.local->Save();
  }
  {
    Game game(players, phone, {.isCut = true});
    EXPECT_TRUE(game.isStarted);
    EXPECT_FALSE(game.store->WasAbleToFetchData());
  }
  // When the server has the authority, the device's copy isn't enough, even after an earlier start
  // that went well.
  Game game(players, phone, {.isCut = true}, R"({"_authorityType": "SERVER_AUTHORITY"})");
  EXPECT_FALSE(game.isStarted);
}

// An error status, an empty body, an object without items, broken JSON and a cut connection must
// all stop the first start. Taken for an empty answer, they would make a known player look like a
// new one. All runs share a folder, so a failed start must not leave the device looking like one
// that has started before.
TEST_F(DataCacheTest, AFailedAnswerIsNoEmptyAnswer) {
  const ScriptedServer::Answer answers[] = {{.status = 500},
                                            {.body = ""},
                                            {.body = "{}"},
                                            {.body = R"({"items": [{"data_key": "coi)"},
                                            {.body = R"({"items": []})", .fault = Fault::Cut}};
  for (const auto& answer : answers) {
    SCOPED_TRACE(answer.body);
    EXPECT_FALSE(Game(players, phone, {.firstFetch = answer}).isStarted);
  }
}

TEST_F(DataCacheTest, ANewDeviceGetsWhatTheOldOneHad) {
  {
    Game game(players, phone);
    EXPECT_FALSE(game.store->IsReinstall());
    game.store->SetInt("int", 42, true);
    game.store->SetBool("no", true, true);
    // Changed twice before the upload, so only the last value goes out. It is read later with true
    // as the default, which tells a stored false from a missing key.
    game.store->SetBool("no", false, true);
    game.store->SetFloat("float", 2, true);
    game.store->SetLong("long", 1ll << 40, true);
    // Small enough for an int, but it must still come back as a long on the other device, where
    // the type isn't known beforehand.
    game.store->SetLong("short", 7, true);
    // Looks like a number, but must keep its zeros and stay a string.
    game.store->SetStringInFile("name", "007", true);
    game.store->SetObject("list", std::make_shared<std::vector<int>>(3, 5), true);
    // Not meant for the server, so it is missing from what is stored there.
    game.store->SetInt("mine", 1, false);
    // One second short of the window. Two seconds later a single upload has taken the whole burst.
    game.test.Seconds(14);
    EXPECT_EQ(game.Uploads(), 0u);
    game.test.Seconds(2);
    EXPECT_EQ(game.Uploads(), 1u);
  }
  EXPECT_EQ(players.Stored(), (Data{{"int", "42"},
                                    {"no", "0"},
                                    {"float", "2"},
                                    {"long", "1099511627776"},
                                    {"short", "7"},
                                    {"name", "007"},
                                    {"list", R"({"value":[5,5,5]})"}}));
  Game game(players, tablet);
  // A device without data of its own that finds some on the server counts as a reinstall. The
  // first run above found none and doesn't.
  EXPECT_TRUE(game.store->IsReinstall());
  EXPECT_EQ(game.store->GetInt("int"), 42);
  EXPECT_FALSE(game.store->GetBool("no", true));
  EXPECT_EQ(game.store->GetFloat("float"), 2);
  EXPECT_EQ(game.store->GetLong("long"), 1ll << 40);
  EXPECT_EQ(game.store->GetLong("short"), 7);
  EXPECT_EQ(game.store->GetStringFromFile("name"), "007");
  EXPECT_EQ(*game.store->GetObject<std::vector<int>>("list"), std::vector<int>(3, 5));
}

// Both sides know other values at the second start. The device's 1 stays for coins by default, the
// server's 2 wins for level by its rule, and what is still unsent stays whatever the authority, a
// deletion included. A key that is new to the device is taken over, except for one of the login.
TEST_F(DataCacheTest, EachKeyHasItsAuthority) {
  const std::string rules = R"({"_gameKeyComparers": [{"Key": "level", "AuthorityOverride": "SERVER_AUTHORITY"}]})";
  {
    Game game(players, phone, {}, rules);
    for (const char* key : {"coins", "level"}) game.store->SetInt(key, 1, false);
    game.store->SetInt("unsent", 1, true);
    game.store->SetInt("deleted", 1, false);
    game.store->DeleteKey("deleted");
    game.local->Save();
  }
  players.Store(
      {{"coins", "2"}, {"level", "2"}, {"unsent", "2"}, {"deleted", "2"}, {"new", "2"}, {"ZelkorAuthID", "2"}});
  Game game(players, phone, {}, rules);
  EXPECT_EQ(game.store->GetInt("coins"), 1);
  EXPECT_EQ(game.store->GetInt("level"), 2);
  EXPECT_EQ(game.store->GetInt("unsent"), 1);
  EXPECT_FALSE(game.store->HasDataKey("deleted"));
  EXPECT_EQ(game.store->GetInt("new"), 2);
  EXPECT_FALSE(game.store->HasDataKey("ZelkorAuthID"));

  // The comma separates the keys in the request, so a key that contains one is refused.
  EXPECT_FALSE(game.test.Await(game.store->FetchKeys({"a,b"}, true)));
  // The second argument prefers the server's values: coins turn from 1 to 2. The key "unsent" was
  // asked for as well, but keeps its 1 because it is still dirty.
  EXPECT_TRUE(game.test.Await(game.store->FetchKeys({"coins", "unsent"}, true)));
  EXPECT_EQ(game.server.Requests("players-data").back().Parameter("keys"), "coins,unsent");
  EXPECT_EQ(game.store->GetInt("coins"), 2);
  EXPECT_EQ(game.store->GetInt("unsent"), 1);
  game.test.Seconds(16);
  EXPECT_EQ(players.Stored()["unsent"], "1");
  EXPECT_FALSE(players.Stored().contains("deleted"));
}

TEST_F(DataCacheTest, WhatChangesDuringAnUploadGoesOutAgain) {
  Game game(players, phone);
  // The slow answer leaves half a second in which the upload is under way.
  game.server.Once("players-data/bulk", {.body = "{}", .delay = 0.5});
  game.store->SetInt("coins", 1, true, true);
  game.test.Frames(3);
  // If the end of the first upload cleared the mark of coins, this 2 would stay on the device. It
  // has to go out again, together with the name, in a second upload that SaveAndUpload waits for.
  game.store->SetInt("coins", 2, true);
  game.store->SetStringInFile("name", "Ann", true);
  game.test.Await(game.store->SaveAndUpload());
  EXPECT_EQ(players.Stored(), (Data{{"coins", "2"}, {"name", "Ann"}}));
  EXPECT_EQ(game.Uploads(), 2u);
}

TEST_F(DataCacheTest, WhatCannotBeSentIsSentLaterEvenByTheNextRun) {
  const ScriptedServer::Answer answers[] = {{.status = 500}, {.fault = Fault::Cut}};
  {
    Game game(players, phone);
    // Three changes of one key, the last with another type, still make one dirty key, as the "1
    // keys" in the log shows. The string is what must arrive.
    game.store->SetInt("coins", 5, true);
    game.store->DeleteKey("coins");
    game.store->SetStringInFile("coins", "many", true);
    for (const auto& answer : answers) {
      game.server.Once("players-data/bulk", answer);
      game.test.Await(game.store->SaveAndUpload());
      EXPECT_TRUE(game.test.Logged("SendDirtyKeys - Failed to send 1 keys | "));
      // Emptied, so that the next round can't find the line of this one.
      game.test.log.clear();
    }
    EXPECT_TRUE(players.Stored().empty());
    game.test.Seconds(16);  // tried again by itself
    EXPECT_EQ(players.Stored(), (Data{{"coins", "many"}}));
    game.server.Stop();
    // The server is gone, so the mark has to last until the next run, which sends the value
    // without another change.
    game.store->SetInt("level", 2, true);
    game.test.Await(game.store->SaveAndUpload());
  }
  Game game(players, phone);
  game.test.Seconds(16);
  EXPECT_EQ(players.Stored(), (Data{{"coins", "many"}, {"level", "2"}}));
}

TEST_F(DataCacheTest, WhatChangesOfflineGoesOutWhenTheNetworkIsBack) {
  Game game(players, phone);
  game.server.Stop();
  game.test.Seconds(10);  // until the device knows it
  game.store->SetInt("coins", 2, true);
  // Longer than the window, so an upload would have been tried by now if the device thought it was
  // online.
  game.test.Seconds(20);
  EXPECT_EQ(players.Stored(), Data());
  game.server.Start();
  game.test.Seconds(30);
  EXPECT_EQ(players.Stored(), (Data{{"coins", "2"}}));
}

// Somebody plays as a guest, and then signs in with the account of his old phone.
TEST_F(DataCacheTest, ThePlayerWhoSignsInGetsHisOwnDataAndNobodyElses) {
  // Once the account has data on the server, and once it is new and has none.
  for (const bool hasData : {true, false}) {
    SCOPED_TRACE(hasData);
    std::filesystem::remove_all(folder);
    const std::string token = hasData ? "old-token" : "new-token";
    if (hasData) players.Store({{"coins", "5000"}, {"level", "80"}}, token);
    {
      Game game(players, phone);
      game.store->SetInt("coins", 3, true);
      game.store->SetStringInFile("hat", "red", false);
      game.store->SetStringInFile("IAP_IN_PROGRESS_CACHE_KEY", "paid", false);
      game.server.On("alias/setup", {.body = ScriptedServer::Envelope(R"({"id": "other", "token": ")" + token +
                                                                      R"(", "userExists": true})")});
      EXPECT_TRUE(game.test.Await(GetService<ZelLogin>()->Alias("G1")));
      // Asks for an upload at once, under the token of the other account. It must not arrive
      // there: the guest's coins would replace the 5000.
      game.store->SetInt("coins", 4, true, true);  // until the game starts anew
      game.test.Seconds(20);
      EXPECT_EQ(players.Stored(token), hasData ? (Data{{"coins", "5000"}, {"level", "80"}}) : Data());
    }
    {
      // The fetch that should bring the other player's data fails. The start must fail too, and
      // the upload after it must still send nothing of the guest's.
      Game game(players, phone, {.firstFetch = ScriptedServer::Answer{.status = 500}});
      EXPECT_FALSE(game.isStarted);
      game.test.Await(game.store->SaveAndUpload());
    }
    // The second start shows that the change of player is settled and isn't carried out again.
    for (int start = 0; start < 2; ++start) {
      Game game(players, phone);
      // For the account without data the guest's 3 goes on. The 4 that was set after signing in is
      // dropped in both cases.
      EXPECT_EQ(game.store->GetInt("coins"), hasData ? 5000 : 3);
      EXPECT_EQ(game.store->GetInt("level"), hasData ? 80 : 0);
      // Known to this device alone, and still removed when the server's data takes over. The
      // purchase under way, in the next check, stays in both cases.
      EXPECT_EQ(game.store->GetStringFromFile("hat"), hasData ? "" : "red");
      EXPECT_EQ(game.store->GetStringFromFile("IAP_IN_PROGRESS_CACHE_KEY"), "paid");
      game.test.Seconds(20);
      EXPECT_EQ(players.Stored(token)["coins"], hasData ? "5000" : "3");
      game.store->Save();
    }
  }
}

TEST_F(DataCacheTest, ATokenThatTheServerRefusesIsRenewed) {
  Game game(players, phone);
  game.server.On("player/login", {.body = ScriptedServer::Envelope(R"({"id": "player", "token": "fresh"})")});
  // Refuses one upload. The renewed login gives the token "fresh", and since the server files data
  // by token, finding the coins there shows that the second try used it.
  game.server.Once("players-data/bulk", {.status = 401});
  game.store->SetInt("coins", 5, true);
  game.test.Await(game.store->SaveAndUpload());
  EXPECT_EQ(players.Stored("fresh"), (Data{{"coins", "5"}}));
  EXPECT_EQ(PlayerSession::GetToken(), "fresh");
  // Once more at most.
  game.server.On("players-data/bulk", {.status = 401});
  game.store->SetInt("coins", 6, true);
  game.test.Await(game.store->SaveAndUpload());
  EXPECT_EQ(game.server.Requests("player/login").size(), 2u);
  // Two uploads from the first half, the refused one and its repetition, and two from the second
  // half, where the repetition is refused as well and ends it. The logins are one for each half.
  EXPECT_EQ(game.Uploads(), 4u);
}

TEST_F(DataCacheTest, AKillPartsNoValueFromItsMark) {
  {
    Game game(players, phone);
    game.store->SetInt("coins", 5, true);
    game.store->SetStringInFile("name", "Ann", true);
    // What a kill in the next half second leaves.
    engine::Preferences::Current().Save();
    // The copy holds what has reached the disk by now: the preferences, with coins and their mark,
    // but not the name, which is kept in a file.
    CopyAsKilled(phone, tablet);
    // Keeps the end of this run from uploading what the killed copy is supposed to send.
    game.server.Stop();
  }
  players.Store({{"name", "Bob"}});  // by another device
  Game game(players, tablet);
  // Neither "Ann" nor its mark was saved, so the server's name is taken. A mark without its value
  // would have kept Bob's name out.
  EXPECT_EQ(game.store->GetStringFromFile("name"), "Bob");
  game.test.Seconds(16);
  EXPECT_EQ(players.Stored(), (Data{{"coins", "5"}, {"name", "Bob"}}));
}

TEST_F(DataCacheTest, PatchesAreAppliedOnce) {
  players.Store({{"OnlineDataCache.ServerPatches", kPatches}, {"coins", "5"}, {"old", "hat"}});
  {
    Game game(players, phone);
    EXPECT_EQ(game.store->GetInt("coins"), 70);
    EXPECT_FALSE(game.store->HasDataKey("old"));
    EXPECT_EQ(PlayerSession::GetToken(), "token");
    // Earned after the patches. If they were applied again, coins would fall back to 70.
    game.store->SetInt("coins", 8, true);
    ASSERT_EQ(game.store->GetNonAcknowledgedPatches().size(), 2u);
    // The list keeps the server's order, not the order of time, so the first one is "late", and
    // "early" with its title is left.
    game.store->AcknowledgePatch(game.store->GetNonAcknowledgedPatches()[0]);
    EXPECT_EQ(game.store->GetNonAcknowledgedPatches().at(0).titleFallback, "Sorry");
    game.store->Save();
    game.server.Stop();  // nobody hears of it
    game.test.Await(game.store->SaveAndUpload());
  }
  {
    // The list of patches is still on the device, but so are the ids of those applied, so the 8
    // stays even without the server.
    Game game(players, phone, {.isCut = true});
    EXPECT_EQ(game.store->GetInt("coins"), 8);
    game.server.Start();
    game.test.Seconds(20);
    EXPECT_EQ(players.Stored()["coins"], "8");
    EXPECT_FALSE(players.Stored().contains("old"));
  }
  // Another device hears from the server that they are applied.
  EXPECT_EQ(Game(players, tablet).store->GetInt("coins"), 8);
  // The list now holds one patch whose id nobody has applied. The phone has to take it in place of
  // its old list, which needs the server's authority for this key.
  players.Store({{"OnlineDataCache.ServerPatches",
                  R"({"value":[{"patchId":"third","data":[{"dataKey":"coins","data":"9"}]}]})"}});
  EXPECT_EQ(Game(players, phone).store->GetInt("coins"), 9);
}

TEST_F(DataCacheTest, AnAccountIsDeletedOnTheServerFirst) {
  Game game(players, phone);
  game.store->SetInt("coins", 5, true, true);
  game.test.Await(game.store->SaveAndUpload());
  // A deletion that the server refuses changes nothing on the device, and the player stays signed
  // in.
  game.server.Once("players-data/bulk", {.status = 500});
  EXPECT_FALSE(game.test.Await(game.store->DeleteCurrentAccount(false)));
  EXPECT_TRUE(PlayerSession::IsLoggedIn());
  EXPECT_TRUE(game.test.Await(game.store->DeleteCurrentAccount(true)));
  EXPECT_EQ(game.store->GetInt("coins"), 5);
  game.store->SetInt("coins", 6, true);
  EXPECT_TRUE(game.test.Await(game.store->DeleteCurrentAccount(false)));
  EXPECT_FALSE(PlayerSession::IsLoggedIn());
  // After the deletion the store takes no more values: coins read 0 and nothing is sent, until the
  // service is reset and initialized again.
  game.store->SetInt("coins", 7, true);  // by somebody who doesn't know it yet
  game.test.Seconds(20);
  EXPECT_TRUE(players.Stored().empty());
  EXPECT_EQ(game.store->GetInt("coins"), 0);
  game.store->ResetService();
  game.test.Await(game.store->AsyncInit());
  game.store->SetInt("coins", 8, true);
  EXPECT_EQ(game.store->GetInt("coins"), 8);
}

TEST_F(DataCacheTest, WhatIsSavedDuringADeletionDoesntComeAfterIt) {
  Game game(players, phone);
  game.store->SetInt("coins", 5, true);
  game.test.Await(game.store->SaveAndUpload());
  players.deletionDelay = 0.5;
  const auto deletion = game.store->DeleteCurrentAccount(false);
  // Runs frames until the server has cleared the data, but not more than 200, so that a deletion
  // that isn't sent fails the test rather than hanging it.
  for (int i = 0; i < 200 && !players.Stored().empty(); ++i) game.test.Frames();
  EXPECT_FALSE(deletion.IsCompleted());
  // Asks for an upload at once while the answer is pending. Sent after the deletion, it would
  // bring the player's data back.
  game.store->SetInt("coins", 6, true, true);
  EXPECT_TRUE(game.test.Await(deletion));
  game.test.Seconds(2);
  EXPECT_EQ(players.Stored(), Data());
}

TEST_F(DataCacheTest, SnapshotsHoldEverythingButTheLogin) {
  std::string snapshot;
  {
    Game game(players, phone);
    game.store->SetInt("coins", 5, true);
    game.store->SetFloat("volume", 0.5f, false);
    game.store->SetStringInFile("name", "Ann", false);
    snapshot = game.store->GetSnapshot();
    for (const char* secret : {"authToken", R"("token")"}) EXPECT_EQ(snapshot.find(secret), snapshot.npos);
    game.store->SetInt("later", 1, false);
    // Gives the key another type, so the restore has to bring back the int and not just the text.
    game.store->SetStringInFile("coins", "none", false);
    // Half a snapshot is refused before anything is replaced: "later" is still there afterwards.
    EXPECT_THROW(game.store->RestoreFromSnapshot(snapshot.substr(0, 50)), engine::FormatError);
    EXPECT_EQ(game.store->GetInt("later"), 1);
    game.test.Await(game.store->SaveAndUpload());
    game.store->ForceReloadFromSnapshot(snapshot);
  }
  // Coins were already marked by the first change, so their current value goes out although the
  // last change didn't ask for it. The name and the volume weren't marked.
  EXPECT_EQ(players.Stored(), (Data{{"coins", "none"}}));
  Game game(players, phone);
  EXPECT_EQ(game.store->GetInt("coins"), 5);
  EXPECT_EQ(game.store->GetFloat("volume"), 0.5f);
  EXPECT_EQ(game.store->GetStringFromFile("name"), "Ann");
  EXPECT_FALSE(game.store->HasDataKey("later"));
  EXPECT_TRUE(PlayerSession::IsLoggedIn());
  game.test.Seconds(20);
  // After a restore the keys that the server has are sent again. That is coins alone, so the
  // volume stays on the device.
  EXPECT_EQ(players.Stored(), (Data{{"coins", "5"}}));
  // Answers true once after a restore; asking uses it up.
  EXPECT_TRUE(game.test.Await(game.store->CheckRestoreFromSnapshot()));
  EXPECT_FALSE(game.test.Await(game.store->CheckRestoreFromSnapshot()));
}

TEST_F(DataCacheTest, OfflineNothingIsSent) {
  Game game(players, phone);
  // Changed while the game runs, after a normal start, so the service is initialized again to go
  // by it.
  engine::FromJsonOver(R"({"_offlineMode": true})", *DataCacheOnlineConfig::Instance());
  game.store->ResetService();
  game.test.Await(game.store->AsyncInit());
  // The start before the switch has already fetched, so the check compares with this count rather
  // than with zero.
  const size_t requests = game.server.Requests("players-data").size();
  game.store->SetInt("coins", 5, true, true);
  EXPECT_FALSE(game.test.Await(game.store->FetchData()));
  EXPECT_FALSE(game.test.Await(game.store->FetchKeys({"coins"})));
  game.test.Await(game.store->SaveAndUpload());
  game.test.Seconds(20);
  EXPECT_EQ(game.server.Requests("players-data").size(), requests);
  EXPECT_EQ(game.Uploads(), 0u);
  // Offline an account can be deleted without the server's answer, and the local data stays if
  // asked for.
  EXPECT_TRUE(game.test.Await(game.store->DeleteCurrentAccount(true)));
  EXPECT_EQ(game.store->GetInt("coins"), 5);
}

}  // namespace
}  // namespace vantor
