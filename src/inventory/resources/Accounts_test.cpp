// One phone and several players: a guest signs in with his old account or makes a new one, and tokens end. Whenever the
// phone goes off, everybody has what is his, on the phone and on the servers.
#include <gtest/gtest.h>

#include <cstring>
#include <iostream>
#include <mutex>

#include "backend/clients/PlayerSession.h"
#include "configuration/remote/Testing.h"
#include "core/services/GetService.h"
#include "engine/content/Content.h"
#include "engine/system/Application.h"
#include "engine/system/Files.h"
#include "engine/system/Testing.h"
#include "framework/storage/SavedTogether.h"
#include "inventory/resources/PlayerInventoryApiClient.h"
#include "inventory/resources/PlayerInventoryService.h"
#include "player/store/PlayerDataRecords.h"
#include "player/store/Testing.h"

namespace vantor {
namespace {

using engine::Ref;
using engine::ScriptedServer;

using Data = std::map<std::string, std::string>;  // of one player; resources begin with "#"
using Players = std::map<std::string, Data>;

// What a player has of everything.
Data Of(int count) {
  const std::string text = std::to_string(count);
  return {{"#gold", text}, {"coins", text}, {"hats", text + " hats"}};
}

// A token is its player's name, "-" and a number.
std::string PlayerOf(const std::string& token) { return token.substr(0, token.find('-')); }

// How another player comes to the phone, or the same one anew.
struct Change {
  std::string to;
  bool isAlias = false;  // with his account elsewhere; else the login answers so when the token is refused
  double delay = 0;      // seconds until the servers refuse it
  std::string refused = {}, given = {};  // tokens
};

// Plays the servers for one start. Sign-ins get tokens out of the change, data requests are
// answered from the newest entry of a history, and a write adds an entry with the length of the
// phone's journal, so that a test can ask later what the servers had at a kill.
class Servers {
 public:
  Servers(Players players, std::filesystem::path journal, Change change)
      : _journal(std::move(journal)), _change(std::move(change)), _history{{0, std::move(players)}} {}

  void Serve(ScriptedServer& server) {
    const auto answer = [&](const std::string& token) -> ScriptedServer::Answer {
      return {.body = ScriptedServer::Envelope(R"({"id": ")" + PlayerOf(token) + R"(", "token": ")" + token + R"("})")};
    };
    server.On("alias/setup", answer(_change.given));
    // While he moves to another account, the old one can still sign in anew: for "guest-0" the
    // login gives "guest-0+", which is guest's as well but isn't the refused token.
    server.On("player/login", answer(_change.isAlias ? _change.refused + "+" : _change.given));
    for (const char* route : {"players-data", "players-data/bulk", "players-data/inventory"}) {
      server.On(route, [this](const ScriptedServer::Request& request) -> ScriptedServer::Answer {
        const std::string token = request.Header("Authorization").substr(std::strlen("Bearer "));
        // Just the one old token is refused, after the delay; a request with another one passes
        // even while the servers refuse.
        if (isRefusing && token == _change.refused) return {.status = 401, .delay = _change.delay};
        return {.body = Answer(PlayerOf(token), request)};
      });
    }
  }
  // What they had when so much of the journal was written.
  Players At(size_t journalSize) const {
    const std::lock_guard lock(_mutex);
    // Takes the last entry not beyond that size. With sizes 0, 100, 100 and 250, At(100) and
    // At(249) both answer the third. The entry at 0 from the constructor keeps the step back
    // within the history; the sizes have to ascend.
    return std::prev(std::ranges::upper_bound(_history, journalSize, {}, &Moment::journalSize))->players;
  }

  std::atomic<bool> isRefusing{false};

 private:
  struct Moment {
    size_t journalSize;
    Players players;
  };

  std::string Answer(const std::string& player, const ScriptedServer::Request& request) {
    const std::lock_guard lock(_mutex);
    const bool isInventory = request.path.ends_with("inventory");
    // A copy, so that earlier entries stay as they were. Reading drops it again, and a player
    // first heard of in a GET leaves no trace.
    Players players = _history.back().players;
    Data& data = players[player];
    if (request.method == "GET") {
      GetPlayerDataResponse response{.items{std::in_place}};
      PlayerInventory inventory;
      for (const auto& [key, text] : data) {
        key[0] == '#' ? void(inventory.Add(key.substr(1), std::stoi(text))) : response.items->push_back({key, text});
      }
      return isInventory ? engine::ToJson(inventory) : engine::ToJson(response);
    }
    if (isInventory) {
      for (const auto& [id, quantity] : engine::FromJson<PatchUserInventoryParams>(request.body).inventory) {
        data["#" + id] = std::to_string(quantity);
      }
    } else {
      for (const auto& [key, text] : engine::FromJson<UpsertPlayerDataParams>(request.body).items) data[key] = text;
    }
    std::error_code isGone;  // of an earlier start
    // What the phone had written when this came in: a kill at a shorter journal must not find the
    // change here. While there is no journal, the last size holds on.
    const size_t size = std::filesystem::file_size(_journal, isGone);
    _history.push_back({isGone ? _history.back().journalSize : size, std::move(players)});
    return "{}";
  }

  const std::filesystem::path _journal;
  const Change _change;
  mutable std::mutex _mutex;
  std::vector<Moment> _history;
};

// The phone as it lies there, and what the servers have.
struct World {
  std::filesystem::path phone;
  Players players;
};

// One start of the game.
struct Game {
  // The data folder, the guest's token, the routes and the settings are in place before the store
  // and the login are made, which work with them.
  Game(const World& world, const Change& change, bool isRefusing)
      : servers(world.players, world.phone / "journal", change) {
    engine::Application::Current().SetDataFolder(world.phone);
    engine::Content::Current().Mount(engine::Content::ProjectFolder());
    if (DataCacheLocal::GetStringFromFileStatic(ZelLogin::AUTH_USER).empty()) {
      DataCacheLocal::SetStringInFileStatic(ZelLogin::AUTH_USER,
                                            R"({"value": {"authToken": "guest-0", "authId": "guest"}})");
    }
    servers.isRefusing = isRefusing;
    servers.Serve(server);
    engine::FromJsonOver(R"({"_debounceWindowMs": 1000})", *DataCacheOnlineConfig::Instance());
    engine::FromJsonOver(R"({"_saveDataOnline": true, "_useInventoryRoutes": true, "_debounceWindowMs": 1000})",
                         *PlayerInventorySettings::Instance());
    PlayerInventorySettings::Instance()->ProdUrl = server.Address();
    ServeDocument(test, "{}");
    store = ServeOnlineStore(test, server);
    login = GetService<ZelLogin>();
    // Unless the store came up there is no inventory, and IsReady answers false.
    if (ServicesManager::Instance().GetServiceStatus<DataCache>() == ServiceStatus::SUCCESS) {
      inventory = Serve<PlayerInventoryService>(test);
    }
  }
  // False when another player's game has to begin first.
  bool IsReady() const { return inventory && store->MayUpload(); }
  // Needs IsReady, as the inventory may be null. The result has the form of Of, so that the two
  // can be compared whole.
  Data Owned() const {
    return {{"#gold", std::to_string(inventory->GetQuantity("gold"))},
            {"coins", std::to_string(store->GetInt("coins"))},
            {"hats", store->GetStringFromFile("hats")}};
  }
  void Own(int count) {
    {
      // Ends before the uploads begin. The three values belong together: where the phone's things
      // go along, the test accepts the old ones or the new ones after a kill, but no mixture.
      const SavedTogether save;
      store->SetInt("coins", count, true);
      store->SetStringInFile("hats", std::to_string(count) + " hats", true);
      inventory->SetQuantity("gold", count);
    }
    store->SaveAndUpload().Forget();
    inventory->PersistData(PersistencePolicy::RAM_AND_LOCAL_AND_REMOTE);
  }
  void SignIn(const Change& change) {
    // Does nothing when he is signed in already, so Complete may call it at each start.
    if (change.isAlias && login->GetAuthID() != change.to) test.Await(login->Alias("G-" + change.to));
  }

  engine::TestApp test{0.1};
  ScriptedServer server;
  Servers servers;
  Ref<DataCache> store;
  Ref<ZelLogin> login;
  Ref<PlayerInventoryService> inventory;
};

// Live plays one start and cuts it up into kills; Complete takes such a phone and starts the game
// until the change is through.
class AccountsTest : public testing::Test {
 protected:
  // Answers what a kill after each write of a start leaves, and closes the game at its end.
  std::vector<World> Live(World& world, const Change& change, const std::function<void(Game&)>& deed) {
    std::vector<World> killed;
    // The phone is kept as it was before the game touches it. A kill is then made from this copy
    // and the beginning of the later journal, as if the game had ended after that write.
    const std::filesystem::path before = folder / "before";
    std::filesystem::remove_all(before);
    std::filesystem::copy(world.phone, before, std::filesystem::copy_options::recursive);
    Game game(world, change, false);
    deed(game);
    game.test.Seconds(3);
    const std::string journal = engine::ReadBytes(world.phone / "journal").value_or("");
    for (size_t end = 0; end < journal.size();) {
      uint64_t size = 0;  // of the record, after its header
      // A record has a header of two 8-byte numbers, the first being the length of what follows
      // the header. With a length of 40 the first record ends at 56.
      std::memcpy(&size, journal.data() + end, sizeof size);
      end += 2 * sizeof size + size;
      killed.push_back({folder / ("killed" + std::to_string(killed.size())), game.servers.At(end)});
      std::filesystem::remove_all(killed.back().phone);
      std::filesystem::copy(before, killed.back().phone, std::filesystem::copy_options::recursive);
      engine::WriteFile(killed.back().phone / "journal", journal.substr(0, end));
    }
    world.players = game.servers.At(journal.size());
    return killed;
  }

  // Plays on until the change is done, and answers what the phone shows then.
  static Data Complete(World& world, const Change& change) {
    // One start may not be enough, as another player's game may have to begin first. The servers
    // refuse the old token from the beginning, and what they have got goes into the next start.
    for (int start = 0; start < 4; ++start) {
      Game game(world, change, true);
      game.SignIn(change);
      game.test.Seconds(3);
      const bool isDone = game.IsReady() && game.login->GetAuthID() == change.to;
      const Data owned = isDone ? game.Owned() : Data();
      game.store->Save();
      world.players = game.servers.At(SIZE_MAX);
      if (isDone) return owned;
    }
    ADD_FAILURE() << "The game doesn't begin for " << change.to;
    return {};
  }

  const engine::TestFolder folder;
};

TEST_F(AccountsTest, EverybodyHasWhatIsHisAfterAKillAtAnyWrite) {
  World world{folder / "phone", {{"ann", Of(5000)}}};
  std::map<std::string, int> owned{{"ann", 5000}, {"guest", 3}};
  std::string player = "guest", token = "guest-0";
  {
    Game game(world, {"guest"}, false);
    game.Own(3);
    game.test.Seconds(3);
    game.store->Save();
    world.players = game.servers.At(SIZE_MAX);
  }
  int kills = 0, changes = 0;
  // Guest goes to ann's account, ann's phone falls back to guest by the login, guest gets a new
  // token as himself, and then he goes to an account that has nothing yet.
  for (Change change : {Change{"ann", true, 0.5}, Change{"guest"}, Change{"guest", false, 0.5}, Change{"new", true}}) {
    // The token given in one round is the one refused in the next: guest-0 gives way to ann-1,
    // that to guest-2, then come guest-3 and new-4.
    change.refused = std::exchange(token, change.to + "-" + std::to_string(++changes));
    change.given = token;
    // New means that the phone's things go along, for the same player or for one without anything.
    // With ann they don't: guest has 3 and makes it 4, but the phone must show her 5000.
    const bool isOther = change.to != player, isNew = !isOther || !owned.contains(change.to);
    const int before = owned[player], after = before + 1;
    const auto expect = [&](World& killed, const std::string& when) {
      SCOPED_TRACE(player + " becomes " + change.to + ", killed " + when);
      const Data phone = Complete(killed, change);
      EXPECT_TRUE(isNew ? phone == Of(before) || phone == Of(after) : phone == Of(owned[change.to]));
      EXPECT_EQ(killed.players[change.to], phone);
      for (const auto& [name, count] : owned) {
        if (name == change.to) continue;
        // Others are checked value by value. The one who left may have some of his last changes on
        // the servers and some not, such as 5 coins beside 4 gold.
        for (const auto& [key, text] : killed.players[name]) {
          EXPECT_TRUE(text == Of(count)[key] || (name == player && text == Of(after)[key])) << name << " " << text;
        }
      }
    };
    const auto signIn = Live(world, change, [&](Game& game) {
      game.servers.isRefusing = true;
      game.Own(after);
      game.SignIn(change);
      game.test.Seconds(3);
      if (isOther) game.Own(1000);  // nobody's: the game has to begin anew first
    });
    // These have to be played out before the next Live, which uses the same folders again.
    for (World killed : signIn) expect(killed, "while he signs in"), ++kills;
    const auto nextStart = Live(world, change, [](Game&) {});
    for (World killed : nextStart) expect(killed, "in the start after it"), ++kills;
    // Also brings the world itself through the change, ready for the next round.
    expect(world, "never");
    player = change.to;
    if (isNew) owned[player] = after;
    EXPECT_EQ(world.players[player], Of(owned[player]));
  }
  std::cout << changes << " changes, " << kills << " kills\n";
  // Four changes ask for more than 40 kills, so the test can't pass when hardly anything was
  // written.
  EXPECT_GT(kills, 10 * changes);
}

}  // namespace
}  // namespace vantor
