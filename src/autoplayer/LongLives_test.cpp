// Players who live with the game for a long time: they play, buy, wear and claim whatever there is, their phones go off
// at any moment, clocks jump, and servers refuse, lie and go. A ledger beside the game tells what they must own.
//   LIVES=20 DAYS=100 SEED=1 autoplayer_tests --gtest_filter='LongLivesTest.*'
#include <gtest/gtest.h>
#include <sys/time.h>
#include <sys/wait.h>

#include <ctime>
#include <fstream>
#include <iostream>

#include "analytics/inhouse/Testing.h"
#include "autoplayer/AutomaticPlayer.h"
#include "backend/identity/Testing.h"
#include "backend/platform/ProcessUsage.h"
#include "configuration/game/GameConfigDTO.h"
#include "configuration/remote/RemoteSettingsConfig.h"
#include "core/services/GetService.h"
#include "engine/system/Files.h"
#include "engine/system/Testing.h"
#include "inventory/requirements/RequirementsService.h"
#include "inventory/resources/PlayerInventoryApiClient.h"
#include "inventory/resources/ResourceKeys.h"
#include "loadout/equipment/EquipmentService.h"
#include "loadout/road/TrainRoadService.h"
#include "player/store/DataCacheOnlineConfig.h"
#include "player/store/PlayerDataRecords.h"
#include "progress/chapters/StagesService.h"
#include "progress/daily/MissionsService.h"
#include "progress/missions/MissionInfo.h"
#include "progress/rewards/CurrencyService.h"
#include "progress/rewards/RewardHelper.h"
#include "progress/rewards/RewardService.h"
#include "screens/tutorials/TutorialService.h"
#include "shop/ads/FakeAdsProvider.h"
#include "shop/offers/MarketService.h"
#include "shop/purchases/Testing.h"

namespace vantor {
namespace {

using engine::ScriptedServer;

// In a child process the exception ends the session: InProcess catches it, prints the text and
// exits with 1, which fails the life.
void Require(bool condition, const std::string& what) {
  if (!condition) throw engine::InvalidOperationError(what);
}

// --- what the player owns ---

// Currencies, gear, levels, slots, the way along the road, finished tutorials and purchases; without zeros.
using Estate = std::map<std::string, int>;
// What only grows, at any time.
const std::string kGrowing = "done.";

std::string ToText(const Estate& estate) {
  std::string text;
  for (const auto& [key, count] : estate) text += key + "=" + std::to_string(count) + " ";
  return text;
}

// Compare drops zeros from the ledger but not from this result, so an entry added here with a
// count of 0 would show up as a difference. Gear is held as a presence of 1, and its key has to be
// spelled as Ledger::Add spells it.
Estate ReadGame() {
  Estate estate;
  for (const auto& [currency, count] : GetService<CurrencyService>()->CurrentAmounts()) estate[currency.id] = count;
  const auto equipment = GetService<EquipmentService>();
  for (const auto& item : equipment->GetItems()) estate["gear." + item->Id() + "=" + item->Rarity().id] = 1;
  for (const auto& slot : equipment->GetSlots()) {
    if (slot->IsUnlocked()) estate["slot." + slot->Id()] = 1;
    if (slot->Level() > 0) estate["level." + slot->Category().id] = slot->Level();
  }
  // The key has no dot on purpose: OpenOnNewPhone erases the keys with a dot, and progress on the
  // road has to survive there.
  if (const int way = GetService<TrainRoadService>()->GetCurrentProgress()) estate["road"] = way;
  for (const std::string& id : GetService<TutorialService>()->GetCompletedTutorialIds()) estate[kGrowing + id] = 1;
  // Only products that the store has been paid for are counted, under the growing prefix, because
  // a delivery may arrive long after the purchase and outside any deed.
  for (const auto& [product, count] : ScriptedStore::CountPaid()) {
    if (const int owned = GetService<PlayerInventoryService>()->GetQuantity(product))
      estate[kGrowing + product] = owned;
  }
  return estate;
}

// Claimed missions and their points are one step.
void RequireWholeClaims() {
  // Two claimed missions worth 10 and 20 need exactly 30 points. If a kill could fall between
  // marking a mission as claimed and storing its points, the sums would differ at the next start.
  int points = 0;
  for (const auto& mission : GetService<MissionsService>()->GetActiveMissions()) {
    if (mission->Claimed()) points += mission->GetRewardAmount();
  }
  const int owned = GetService<PlayerInventoryService>()->GetQuantity(ResourceKeys::dailyMissionPoints);
  Require(owned == points,
          "His missions are worth " + std::to_string(points) + " points, and he has " + std::to_string(owned));
}

// What he must own, by what he was paid and what he paid. It outlives the game.
class Ledger {
 public:
  // The first line holds day, runs, megabytes and whether the game was closed; then come pairs of
  // key and count, where a leading minus marks a price. "-gems 30" goes into _price and "gems 100"
  // into _owned. Keys therefore can't contain spaces. Without a file the reads fail and the
  // defaults stay: day 0, nothing owned, not closed.
  explicit Ledger(std::filesystem::path file) : _file(std::move(file)) {
    std::ifstream text(_file);
    text >> day >> runs >> megabytes >> _isClosed;
    std::string key;
    for (int count = 0; text >> key >> count;) (key[0] == '-' ? _price[key.substr(1)] : _owned[key]) = count;
  }

  // A payment is about to be made; a kill comes before or after it.
  void Pay(const Estate& price) {
    // The file gets the price beside what he owned before paying, and only the memory is reduced.
    // With 100 gems and a price of 30 the file says 100 and -30, so after a kill Open can accept
    // both 100 and 70. Deducting before the write would make an unpaid price look like a surplus.
    // An empty price still marks the ledger as not closed.
    _price = price;
    Write();
    for (const auto& [key, count] : price) _owned[key] -= count;
  }
  // The price itself stays known after this, which Restart needs: Open then compares with what he
  // had before paying, and still knows how much may be gone.
  void Refund() {
    for (const auto& [key, count] : _price) _owned[key] += count;
  }
  void Add(const std::string& key, int count) { _owned[key] += count; }
  // Currencies add up, while slots and gear are only present or not. Rewards of other groups leave
  // the ledger as it is.
  void Add(const Reward& reward) {
    for (const auto& resource : reward.Resources()) {
      if (resource->Key().group == RewardGroup::Currency) Add(resource->Id(), *resource->Count());
      if (resource->Key().group == RewardGroup::EquipmentSlotUnlock) _owned["slot." + resource->Id()] = 1;
      if (resource->Key().group != RewardGroup::Equipment) continue;
      // Gear that comes with a replacement is booked as that replacement, not as gear. The cast to
      // void gives both branches of the choice the same type, since Add returns nothing.
      const auto sold = resource->GetVisualData().replacement;
      sold ? Add(sold->key.id, *sold->count) : void(_owned["gear." + resource->ToString()] = 1);
    }
  }

  // The strict check, for moments when nothing is under way. When it passes, the price is settled
  // and the state on disk becomes the base for the next deed.
  void Compare(const std::string& when) {
    std::erase_if(_owned, [](const auto& entry) { return entry.second == 0; });
    const Estate estate = ReadGame();
    // Deliveries and tutorials may come between two checks, so a higher count is taken over: 2 in
    // the ledger and 3 in the game becomes 3. A lower one isn't, so 2 against 1 still fails below.
    for (const auto& [key, count] : estate) {
      if (key.starts_with(kGrowing)) _owned[key] = std::max(_owned[key], count);
    }
    Require(estate == _owned, when + Difference(estate));
    _price.clear();
    Write();
  }
  // What can be counted follows him to a new phone; gear and tutorials, whose keys have a dot, begin anew.
  void OpenOnNewPhone() {
    Estate estate = ReadGame();
    for (Estate* each : {&estate, &_owned}) {
      std::erase_if(*each, [](const auto& entry) { return entry.first.find('.') != std::string::npos; });
    }
    Require(estate == _owned, "On a new phone" + Difference(estate));
    Adopt();
  }
  // Before the start, which can bring something already.
  void Begin() {
    // The file is marked as not closed before the game starts, so that a kill during the start is
    // judged leniently next time. The memory keeps the old mark, because this start may still have
    // to match exactly.
    const bool wasClosed = _isClosed;
    Write();
    _isClosed = wasClosed;
  }
  // After it. Whatever was under way when the game was killed has happened, or not.
  void Open() {
    // After an orderly end the estate must be the same to the last coin. Otherwise bounds are
    // checked, and the game's state is adopted if it lies within them. A new life passes here too:
    // its ledger is empty and not closed, so whatever the game begins with is accepted.
    RequireWholeClaims();
    if (_isClosed) return Compare("After a restart");
    const Estate estate = ReadGame();
    const auto has = [](const Estate& whose, const std::string& key) {
      const auto found = whose.find(key);
      return found != whose.end() ? found->second : 0;
    };
    bool isPaid = false;
    // Here _owned is the state before the payment. With 100 gems and a price of 30, anything from
    // 70 up is enough and 69 is a loss. A key without a price may not shrink at all.
    for (const auto& [key, count] : _owned) {
      isPaid |= has(estate, key) < count;
      Require(has(estate, key) >= count - has(_price, key),
              "After a kill there is too little " + key + Difference(estate));
    }
    // The next checks ask whether price and goods came together. Goods are the road and keys with
    // a dot; growing ones count as deliveries instead. More of a plain currency proves that he got
    // something, but not that he got goods.
    bool hasMore = false, hasGoods = false, hasDelivery = false;
    for (const auto& [key, count] : estate) {
      // What he has already is sold, and can bring back a part of the price.
      const int before = has(_owned, key);
      // The second half recognises a price partly returned: of 100 gems with a price of 30,
      // finding 80 means that 30 went and 10 came back. Exactly 70 means that nothing came back,
      // so something else must have grown.
      hasMore |= count > before || (count < before && count > before - has(_price, key));
      if (count <= before) continue;
      (key.starts_with(kGrowing) ? hasDelivery : hasGoods) |= key == "road" || key.find('.') != key.npos;
    }
    // Something is missing, yet nothing grew and no part of the price returned: the payment was
    // stored without its goods.
    Require(hasMore || !isPaid, "Before a kill he paid for nothing" + Difference(estate));
    // The opposite case: goods are there while the whole price is too. Only a recorded price above
    // zero makes this suspicious, since runs, missions and offers without a currency price cost
    // nothing.
    const bool hasPrice = std::ranges::any_of(_price, [](const auto& entry) { return entry.second > 0; });
    // What the store delivers can be as much as the price.
    Require(isPaid || !hasPrice || !hasGoods || hasDelivery, "Before a kill he paid nothing" + Difference(estate));
    Adopt();
  }
  // For moments when the ledger can't know the outcome, such as a random item. The game's word is
  // taken, so a loss just before this call goes unnoticed; Compare is the better choice wherever
  // the result can be computed.
  void Adopt() {
    _owned = ReadGame();
    Write();
  }
  // The text goes to a second file that then replaces the first, so a kill leaves either the old
  // ledger or the new one, never half of one. The inner block closes the stream before the rename;
  // otherwise buffered text could be missing from the renamed file.
  void Write(bool isClosed = false) {
    const std::string next = _file.string() + ".next";
    {
      std::ofstream text(next);
      text << day << ' ' << runs << ' ' << megabytes << ' ' << isClosed << '\n';
      for (const auto& [key, count] : _price) text << '-' << key << ' ' << count << '\n';
      for (const auto& [key, count] : _owned) text << key << ' ' << count << '\n';
    }
    std::filesystem::rename(next, _file);
    _isClosed = isClosed;
  }

  int day = 0, runs = 0;
  int megabytes = 0;  // of memory, at most

 private:
  std::string Difference(const Estate& estate) const {
    return ": he has\n" + ToText(estate) + "\ninstead of\n" + ToText(_owned);
  }

  const std::filesystem::path _file;
  Estate _owned, _price;
  // True only after Session::End. Any other write clears it, and so a kill at whatever later point
  // leads to the lenient check in Open.
  bool _isClosed = false;
};

// What happened, for whoever looks for something that got lost.
class Diary {
 public:
  explicit Diary(const std::filesystem::path& life) : _file(life / "diary") {}
  // The stream is opened and closed for each line, so what was written before a kill is already in
  // the file.
  void Write(const std::string& line) const { std::ofstream(_file, std::ios::app) << line << '\n'; }
  std::string End() const {
    const std::string text = engine::ReadText(_file).value_or("");
    size_t begin = text.size();
    // Walks back from the end and counts only line breaks, as the counter is touched only when the
    // character before is one. The break that ends the last line counts as the first, so the walk
    // stops at the 51st and leaves 50 lines. A shorter diary is returned whole.
    for (int lines = 0; begin > 0 && (text[begin - 1] != '\n' || lines++ < 50);) --begin;
    return text.substr(begin);
  }

 private:
  const std::filesystem::path _file;
};

// --- the world around him ---

enum class Network { None, Honest, Lying };

// Servers that keep what they are sent, and let one in some requests fail in every way that there is. Lying ones also
// say that they have stored what they haven't, and answer with an inventory of long ago.
class Servers {
 public:
  // With 0 failures the servers work without faults, and lying ones don't hand out old inventories
  // either. What they store lies in the folder of the life, so it outlasts both a killed process
  // and a removed device folder.
  Servers(const std::filesystem::path& life, uint64_t seed, int failures, Network network)
      : _folder(life / "servers"),
        _diary(life),
        _failures(failures),
        _isLying(network == Network::Lying),
        _random(seed) {
    ConnectLoginTo(server);
    ConnectAnalyticsTo(server);
    const std::string url = "\"ProdUrl\": \"" + server.Address() + "\"";
    engine::FromJsonOver("{\"_offlineMode\": false, " + url + "}", *DataCacheOnlineConfig::Instance());
    engine::FromJsonOver("{\"_saveDataOnline\": true, \"_useInventoryRoutes\": true, " + url + "}",
                         *PlayerInventorySettings::Instance());
    RemoteSettingsConfig::Instance()->baseUrl = server.Address();
    // Each login gives the same player, so a new device folder meets the data stored from the old
    // one.
    On("player/login",
       [](const auto&) { return Answer{.body = ScriptedServer::Envelope(R"({"id": "player-1", "token": "abc"})")}; });
    const std::string document = server.Address("main.json");
    On("segmentation-prod.json", [document](const auto&) {
      return Answer{.body = R"({"baselines": [{"segmentFilter": {"environments": ["prod"], "platforms": ["android"]},
                                               "baselineId": "main", "url": ")" +
                            document + "\"}]}"};
    });
    On("main.json", [](const auto&) {
      return Answer{.body = *engine::ReadText(engine::Content::ProjectFolder() /
                                              "ZelkorServices/LiveOps/Settings.settings.json")};
    });
    On("players-data", [this](const auto&) { return Answer{.body = Read("data").value_or(R"({"items": []})")}; });
    On("players-data/bulk", [this](const Request& request) { return StoreData(request); });
    On("players-data/inventory", [this](const Request& request) { return ServeInventory(request); });
  }

 private:
  using Answer = ScriptedServer::Answer;
  using Request = ScriptedServer::Request;

  // Wraps a route with the lock and the faults. The lock covers the whole handler, because the
  // handlers read, change and write files and share one source of random numbers.
  void On(const char* route, std::function<Answer(const Request&)> serve) {
    server.On(route, [this, serve = std::move(serve)](const Request& request) -> Answer {
      std::lock_guard lock(_mutex);
      // Range leaves out its upper end: with _failures at 4 one request in four draws a fault from
      // 1 to 7, at 1 each request does, and 0 is tested first so that none does.
      const int fault = _failures > 0 && _random.Range(0, _failures) == 0 ? _random.Range(1, 8) : 0;
      if (fault == 1) return {.status = 503, .body = "<html>Later</html>"};
      if (fault == 2) return {.fault = ScriptedServer::Fault::Silence};
      const bool isData = request.path.find("players-data") != std::string::npos;
      if (isData) _diary.Write(request.method + " with fault " + std::to_string(fault) + " " + request.body);
      // Not as settings, which would be believed.
      if (fault == 3 && isData && (request.method == "GET" || _isLying)) {
        // The handler isn't called, so a lying server confirms data that it never stored. Honest
        // servers answer this way only to reads; their writes go on to be served normally.
        return {.body = R"({"items": null, "status": "ok"})"};
      }
      // From here on the request has taken effect. The faults below spoil or delay only the
      // answer, so the game may send again what is already stored, and storing it twice must
      // change nothing.
      Answer answer = serve(request);
      if (fault == 4) answer.fault = ScriptedServer::Fault::Cut;
      if (fault == 5) answer.status = 500;
      if (fault == 6) answer.body = "<html>Welcome to our hotel!</html>";
      if (fault == 7) answer.delay = _random.Range(0.f, 20.f);
      return answer;
    });
  }
  std::optional<std::string> Read(const char* name) const { return engine::ReadText(_folder / name); }

  Answer StoreData(const Request& request) {
    auto data = engine::FromJson<GetPlayerDataResponse>(Read("data").value_or(R"({"items": []})"));
    for (const DataItem& item : engine::FromJson<UpsertPlayerDataParams>(request.body).items) {
      // The old entry goes first, which leaves at most one per key. An item with empty data isn't
      // put back, so sending one deletes the key.
      std::erase_if(*data.items, [&](const StoredDataItem& old) { return old.data_key == item.dataKey; });
      if (!item.data.empty()) data.items->push_back({item.dataKey, item.data});
    }
    engine::WriteFile(_folder / "data", engine::ToJson(data));
    return {.body = "{}"};
  }
  Answer ServeInventory(const Request& request) {
    const std::string text = Read("inventory").value_or(R"({"items": []})");
    // Old answers need a lying server that may fail; calm sessions have 0 failures and so get the
    // current inventory.
    const bool isOld = _isLying && _failures > 0 && _random.Range(0, 4) == 0;
    if (request.method == "GET") return {.body = isOld ? Read("longest").value_or(text) : text};
    auto inventory = engine::FromJson<PlayerInventory>(text);
    const auto changes = engine::FromJson<PatchUserInventoryParams>(request.body);
    // Deletions come before the new quantities, so a resource named in both lists ends up with its
    // new quantity. Quantities replace the old ones: 5 sent twice stays 5, not 10.
    for (const std::string& id : changes.resourcesToDelete) inventory.Remove(id);
    for (const ResourceItem& item : changes.inventory) {
      inventory.Remove(item.resourceId);
      inventory.Add(item.resourceId, item.quantity);
    }
    // The text kept as "longest" is the inventory from before this change, and only if it is
    // longer than the one kept so far. Without it, a lying server falls back to the current
    // inventory.
    engine::WriteFile(_folder / "inventory", engine::ToJson(inventory));
    // The one that looks best.
    if (Read("longest").value_or("").size() < text.size()) engine::WriteFile(_folder / "longest", text);
    return {.body = "{}"};
  }

  const std::filesystem::path _folder;
  const Diary _diary;
  const int _failures;
  const bool _isLying;
  std::mutex _mutex;
  engine::Random _random;

 public:
  // Its handlers use the folder, the lock and the random numbers above. Members are destroyed in
  // reverse order, so it has to stay declared after them.
  ScriptedServer server;  // ends first
};

// What the log may say of them.
constexpr const char* kErrorsOfServers[] = {
    "request timeout",      "Transferred a partial file",  "HTTP/1.1 50",
    "Unexpected character", "Items list is null",          "There is no game service on this device",
    "has no baseline",      "not match with any baseline", "Max batches reached"};

// It keeps a payment that comes during a restart.
constexpr const char* kErrorsOfStores[] = {"[Purchase Failed", "can't be initialised",
                                           "Had an error when processing the purchase"};

// --- from one start of the game to its end ---

// Nobody answers them here.
constexpr std::pair<const char*, const char*> kTutorials[] = {{"welcomeTutorial", "cards_shown"},
                                                              {"abilitiesTutorial", "burrs_aboard"},
                                                              {"energyTutorial", "energy_tutorial"},
                                                              {"cameraTutorial", "camera_tutorial"},
                                                              {"defeatTutorial", "defeat_tutorial"},
                                                              {"trainRoadTutorial", "train_road_tutorial"},
                                                              {"upgradeTutorial", "upgrade_tutorial"},
                                                              {"departTutorial", "depart_tutorial"},
                                                              {"chapterCompleteTutorial", "chapter_complete_tutorial"}};

// One process holds one session. The ledger is brought up to date before and after each deed, so
// wherever the process is killed, the next session can tell from the file what must be there.
class Session {
 public:
  // The first start needs servers that work.
  Session(const std::filesystem::path& folder, uint64_t seed, Network network, bool isCalm = false)
      : _random(seed), _ledger(folder / "ledger"), _diary(folder) {
    // The two folders tell three cases apart: no ledger is a new life, a ledger without a device
    // is a new phone, and both together are an ordinary start.
    const bool isNew = !std::filesystem::exists(folder / "ledger");
    const bool isNewPhone = !isNew && !std::filesystem::exists(folder / "device");
    isCalm |= isNew;
    if (!isNew) _ledger.Begin();
    // The player is created in the body, when all members exist, because Prepare fills _store and
    // _servers, which are declared after him.
    _player.emplace(folder / "device", seed, Morning(), [&] { Prepare(folder, seed, network, isCalm); });
    _player->app.Frames(10);
    Note("start " + std::to_string(seed));
    isNewPhone ? _ledger.OpenOnNewPhone() : _ledger.Open();
  }

  // A day has one or two runs, each followed by up to 11 deeds, and ends with a night. Errors are
  // checked daily, so a failure is found near its cause.
  void Live(int days) {
    for (; days > 0; --days) {
      for (int i = _random.Range(1, 3); i > 0; --i) {
        Play();
        for (int deeds = _random.Range(0, 12); deeds > 0; --deeds) DoSomething();
      }
      Sleep();
      RequireNoErrors();
    }
  }
  // He only looks in, with full pockets and everything done, so that much can be bought and claimed.
  void Visit() {
    const auto currencies = GetService<CurrencyService>();
    const auto missions = GetService<MissionsService>();
    for (int deeds = _random.Range(10, 40); deeds > 0; --deeds) {
      // The empty payment marks the ledger as not closed before pockets are filled and a mission
      // is completed. These gifts aren't booked one by one, so Adopt takes them over before the
      // deed that is to be checked.
      _ledger.Pay({});
      for (const auto& [currency, count] : currencies->CurrentAmounts()) {
        if (count < 500) currencies->Add(currency, _random.Range(0, 500));
      }
      const auto active = missions->GetActiveMissions();
      const auto done = _random.Range(0, static_cast<int>(active.size()));
      missions->ForceComplete(active[static_cast<size_t>(done)]->Id());
      _ledger.Adopt();
      _random.Range(0, 12) == 0 ? Sleep() : DoSomething();
    }
  }
  // At the end of a life, with a store that can be reached.
  void RequirePaidGoods() {
    // Equality is asked here, where Compare only refuses shrinking: too few means a lost delivery,
    // too many means one delivered twice.
    for (const auto& [product, count] : ScriptedStore::CountPaid()) {
      const int owned = GetService<PlayerInventoryService>()->GetQuantity(product);
      Require(owned == count,
              "He has paid " + std::to_string(count) + " " + product + " and has " + std::to_string(owned));
    }
  }
  void Wait(double seconds) { _player->app.Seconds(seconds); }
  void End() {
    // Measured before quitting, while the game still holds its memory. The maximum covers those
    // sessions of the life that got as far as here.
    _ledger.megabytes = std::max(_ledger.megabytes, static_cast<int>(ProcessUsage::ResidentMegabytes()));
    _player->app.app.Quit();
    _player->app.Frames();
    // Written only once the game has quit. A kill during the quitting leaves the ledger open, and
    // the next start is judged leniently.
    _ledger.Write(true);
    RequireNoErrors();
  }

 private:
  // The list must not be empty, since there would be no index to draw.
  auto Any(const auto& list) { return list[static_cast<size_t>(_random.Range(0, static_cast<int>(list.size())))]; }

  std::unique_ptr<engine::Clock> Morning() {
    using namespace std::chrono;
    // One start in twelve is up to 9000 days off, about 24 years either way. Otherwise the date
    // follows the ledger: day 10 is 26 June 2025.
    const bool isWrong = _random.Range(0, 12) == 0;
    const auto day = sys_days(2025y / June / 16) + days(_ledger.day + (isWrong ? _random.Range(-9000, 9000) : 0));
    return std::make_unique<engine::SteppedClock>(day + seconds(_random.Range(0, 86'400)),
                                                  hours(_random.Range(-11, 13)));
  }
  // The cast relies on Morning, which makes the clock and makes it a SteppedClock.
  engine::SteppedClock& Clock() { return static_cast<engine::SteppedClock&>(_player->app.app.Clock()); }

  void Prepare(const std::filesystem::path& folder, uint64_t seed, Network network, bool isCalm) {
    // Rewards that the game shows are booked here. That is why the deeds with missions and offers
    // add nothing themselves before they compare.
    RewardHelper::SetPopup([this](const Reward& reward) { _ledger.Add(reward); });
    IStore::Use(_store = engine::New<ScriptedStore>());
    const auto config = engine::Content::Current().Load<GameConfigDTO>("ZelkorServices/Data/GameConfigDTO");
    for (StageConfigDTO& stage : config->level_design.stages) {
      stage.stagePools = {"tiles/Start", "tiles/WagonSuitcase", "tiles/Station"};
    }
    for (const auto& [tutorial, requirement] : kTutorials) {
      config->economy.tutorialRequirements.push_back({tutorial, requirement});
    }
    // Without a network _servers stays null, and RequireNoErrors then excuses no server errors.
    if (network == Network::None) return;
    // The draw is 0 to 4, where 0 means no faults, 1 a fault in each request and 4 one in four.
    // Apart from that, one session in four gets a date from 1994 and one in four a server that
    // doesn't run.
    _servers = std::make_unique<Servers>(folder, seed, isCalm ? 0 : _random.Range(0, 5), network);
    if (isCalm) return;
    if (_random.Range(0, 4) == 0) _servers->server.SetDate("Tue, 15 Nov 1994 08:12:31 GMT");
    if (_random.Range(0, 4) == 0) _servers->server.Stop();
  }

  void Play() {
    const auto stages = GetService<StagesService>();
    // Has to be read before the run, as it is compared with the chapter reached afterwards.
    const int shown = stages->GetCurrentChapterIndex(EStageVisibility::Shown);
    const bool doubles = _random.Range(0, 4) == 0;
    _ledger.Pay({});
    _player->Depart({.choosesWell = false,
                     .revivals = _random.Range(0, 2),
                     .doublesReward = doubles,
                     .quitsAfter = _random.Range(0, 4) == 0 ? _random.Range(0.1f, 20.f) : 0});
    // A restart leaves the method before anything is booked. Whether the earnings of the broken
    // run were stored is then for Open to accept.
    while (_player->Step()) {
      if (_random.Range(0, 1000) == 0) LookAway(_random.Range(0, 100));
      if (_random.Range(0, 3000) == 0) return Restart("in a run");
    }
    // The report and the earnings count twice only if he arrived and chose to double: 40 coins
    // become 80. After a defeat they count once, whatever he chose.
    for (int i = _player->Report().hasArrived && doubles ? 2 : 1; i > 0; --i) _ledger.Add(_player->Earned());
    ++_ledger.runs;
    const int chapter = stages->GetCurrentChapterIndex(EStageVisibility::Actual);
    // Nothing is booked while the chapter stays the same. From chapter 2 to 3 the loop books the
    // rewards of both 2 and 3.
    for (int i = shown; shown < chapter && i <= chapter; ++i) {
      _ledger.Add(*GetService<RewardService>()->GetReward(stages->GetChapterByIndex(i).rewardId));
    }
    // He arrived, the chapter is the same and its first stage is next, so the last chapter has
    // begun again. This must be asked before the stage is marked as shown.
    const bool isFinale = _player->Report().hasArrived && shown == chapter && stages->IsFirstStageInChapter();
    _player->GoHome();
    stages->MarkActualStageAsShown();  // as the signboard does
    _player->app.Frames(10);
    isFinale ? _ledger.Adopt() : _ledger.Compare("After a run");  // it isn't known what the last present held
  }

  void DoSomething() {
    // The draw is 0 to 8, and 3 to 7 fall through to the shop, so five deeds in nine are
    // purchases. The restart needs the empty payment first, or an older price would widen what
    // Open accepts.
    const int deed = _random.Range(0, 9);
    if (deed == 8) return _ledger.Pay({}), Restart("in the station");
    if (deed == 0) return BuyRoad();
    if (deed == 1) return ImproveGear();
    if (deed == 2) return ClaimMissions();
    Shop();
  }

  // What was under way has happened, or not.
  void Restart(const std::string& when) {
    Note("a restart " + when);
    // Errors from before the restart are checked first, without the excuses that are granted
    // below.
    RequireNoErrors();
    // Each caller has called Pay, so the ledger isn't closed. Taking the price back puts the
    // memory where the file is, and Open judges this restart just like a kill.
    _ledger.Refund();
    _player->Restart(_random.Range(-40, 40));
    _player->app.Frames(10);
    // What had only begun to start or to load may say so.
    RequireNoErrors({"during services reset", "non loaded category"});
    _ledger.Open();
  }

  void BuyRoad() {
    const auto road = GetService<TrainRoadService>();
    if (!road->CanAffordCurrentUpgrade()) return;
    // Cost and reward are read before buying, because afterwards the current upgrade is the next
    // one.
    const int cost = road->GetCurrentUpgradeCost();
    const Reward reward = road->GetCurrentReward();
    _ledger.Pay({{"trainParts", cost}});
    road->BuyCurrentUpgrade();
    GetService<EquipmentService>()->RequestImpactRecalculation();
    const auto isDrawn = [](const auto& resource) { return resource->Key().group == RewardGroup::Equipment; };
    if (std::ranges::any_of(reward.Resources(), isDrawn)) return _ledger.Adopt();  // it isn't known which item came
    // Progress on the road is counted in the parts paid: a step for 50 takes 50 trainParts and
    // adds 50 to the road.
    _ledger.Add("road", cost);
    _ledger.Add(reward);
    _ledger.Compare("After a step on the road");
  }

  void ImproveGear() {
    const auto item = Any(GetService<EquipmentService>()->GetItems());
    // Levels belong to slots, not to items, so the item is put into a slot before the upgrade is
    // tried.
    item->TryEquipInSuitableSlot(ItemEquippingPolicy::ToEmptyOrSingleSlot);
    Estate price;
    for (const auto& [currency, count] : item->UpgradePrice()) price[currency.id] = count;
    _ledger.Pay(price);
    // A refused upgrade must leave everything as it was. A successful one costs the price and
    // raises the level of the category by exactly one.
    item->TryUpgrade() ? _ledger.Add("level." + item->Category().id, 1) : _ledger.Refund();
    _ledger.Compare("After better gear");
  }

  void ClaimMissions() {
    const auto missions = GetService<MissionsService>();
    _ledger.Pay({});
    for (const auto& mission : missions->GetActiveMissions()) {
      // About half of the missions are tried, whether finished or not; the comparison below shows
      // whether a claim paid something that wasn't announced.
      if (_random.Range(0, 2) == 0) missions->ClaimMission(mission->Id());
    }
    using Keys = ResourceKeys;
    missions->ClaimRewards(missions->GetActiveRewardsByType(Keys::dailyMissionType, Keys::dailyMissionPoints));
    missions->ClaimRewards(missions->GetActiveRewardsByType(Keys::weeklyMissionType, Keys::weeklyMissionPoints));
    _ledger.Compare("After missions");
  }

  void Shop() {
    const auto market = GetService<MarketService>();
    const auto offer = Any(market->VisibleOffers());
    const auto price = Any(offer->Prices);
    if (!GetService<RequirementsService>()->GetValidity(price->purchaseRequirementId).IsValid) return;
    _store->Misbehave(_random);
    // Only prices in a currency touch the estate. The other kinds are recorded as an empty
    // payment, and what the store delivers is found through its count of paid products.
    const bool isPaid = price->PaymentType() == MarketOfferPriceType::CURRENCY;
    // Keeps what follows the first dot. Without a dot find answers npos, npos + 1 wraps to 0, and
    // the whole id is kept.
    const std::string currency = price->currency.resourceId.substr(price->currency.resourceId.find('.') + 1);
    _ledger.Pay(isPaid ? Estate{{currency, price->currency.quantity}} : Estate());
    const auto purchase = market->TryMakePurchase(market->SendOfferImpression(offer, price, {}, {}));
    // The purchase needs frames to go on. In each there is a chance of 1 in 200 for a restart and
    // of 1 in 60 for closing an ad, and 3000 frames without a result count as a hang.
    for (int frames = 0; !purchase.IsCompleted(); ++frames) {
      Require(frames < 3000, "The purchase of " + offer->Id() + " doesn't end.");
      if (_random.Range(0, 200) == 0) return Restart("during the purchase of " + offer->Id());
      _player->app.Frames();
      if (_random.Range(0, 60) == 0) {
        GetService<FakeAdsProvider>()->CloseFakeAd(AD_TYPE::REWARDED, true, _random.Range(0, 3) > 0);
      }
    }
    Note("the purchase of " + offer->Id() + ": " + std::string(engine::EnumText(purchase.Result())));
    // Any other result must leave the whole price with him, and Compare checks that at once.
    if (purchase.Result() != PurchaseStatus::SUCCESS) _ledger.Refund();
    _ledger.Compare("After the purchase of " + offer->Id());
  }

  // With what he has paid for, and what of it he has.
  void Note(const std::string& what) {
    std::string line = "Day " + std::to_string(_ledger.day) + ", " + what;
    for (const auto& [product, count] : ScriptedStore::CountPaid()) {
      line += "; " + std::to_string(GetService<PlayerInventoryService>()->GetQuantity(product)) + " of " +
              std::to_string(count) + " " + product;
    }
    _diary.Write(line);
  }

  void LookAway(double seconds) {
    // The order of leaving is mirrored on return, and the clock moves while the game is paused, so
    // the game meets the whole gap at once instead of frame by frame.
    _player->app.app.SetFocus(false);
    _player->app.app.SetPaused(true);
    Clock().Advance(seconds);
    _player->app.app.SetPaused(false);
    _player->app.app.SetFocus(true);
  }
  // The game stays open, and the clock may be set meanwhile.
  void Sleep() {
    // Between 5.5 and 25 hours, so a night may or may not cross midnight, or the clock may jump by
    // up to 83 days. The ledger counts one day in each case.
    LookAway(_random.Range(20'000, 90'000));
    if (_random.Range(0, 10) == 0) {
      Clock().SetUtcNow(Clock().UtcNow() + std::chrono::hours(_random.Range(-2000, 2000)));
    }
    _player->WaitForStation();
    _player->app.Seconds(1);
    // The new day reaches the file with the comparison below. A kill before that leaves the day
    // uncounted, and the life goes on until enough days are stored.
    ++_ledger.day;
    _ledger.Compare("After a night");
  }

  void RequireNoErrors(const std::vector<const char*>& but = {}) {
    for (const std::string& error : _player->TakeErrors()) {
      const auto tells = [&](const char* words) { return error.find(words) != error.npos; };
      // Words excuse an error only where their cause can exist: those of servers need servers, and
      // those of stores must come from the purchase service.
      const bool isServers = _servers && std::ranges::any_of(kErrorsOfServers, tells);
      const bool isStores = error.starts_with("[IAPService]") && std::ranges::any_of(kErrorsOfStores, tells);
      Require(isServers || isStores || std::ranges::any_of(but, tells), error);
    }
  }

  engine::Random _random;
  // Declared before the player, so it is destroyed after him and can take bookings for as long as
  // he exists.
  Ledger _ledger;
  const Diary _diary;
  std::optional<AutomaticPlayer> _player;
  engine::Ptr<ScriptedStore> _store;
  std::unique_ptr<Servers> _servers;
};

size_t SizeOf(const std::filesystem::path& folder) {
  size_t size = 0;
  for (const auto& file : std::filesystem::recursive_directory_iterator(folder)) {
    if (file.is_regular_file()) size += file.file_size();
  }
  return size;
}

// The process is killed after so much work, wherever it is then.
void KillAfter(float seconds) {
  // The added microsecond keeps the timer from being 0, which would switch it off. The amount is
  // split because the second field must stay below a million: 2.5 seconds become 2 and 500001.
  const auto microseconds = static_cast<int64_t>(1 + 1e6f * seconds);
  const itimerval killing{{}, {microseconds / 1'000'000, microseconds % 1'000'000}};
  // This timer counts processor time, not waiting, and its signal ends a process that doesn't
  // handle it. The empty interval lets it fire once. Another call replaces the time that is left.
  setitimer(ITIMER_PROF, &killing, nullptr);
}

// From a start of the game until the player closes it, or his phone goes off.
void PlayOn(const std::filesystem::path& folder, uint64_t seed, Network network) {
  engine::Random random(seed);
  // One start in five is armed before the session exists, so the kill can fall into loading. If it
  // isn't replaced below, it can still strike during play.
  if (random.Range(0, 5) == 0) KillAfter(random.Value());
  Session session(folder, seed, network);
  const bool isShort = random.Range(0, 3) == 0;
  // Armed after the start, so these kills fall into play or into the closing. Short visits get
  // shorter times, to be hit while things are bought and claimed.
  if (random.Range(0, 2) == 0) KillAfter((isShort ? 0.5f : 3.f) * random.Value());
  isShort ? session.Visit() : session.Live(random.Range(0, 8) == 0 ? 20 : random.Range(1, 4));
  session.End();
}

// Answers the status of the process.
int InProcess(const std::function<void()>& play) {
  // A process of its own gives each start fresh global state, as on a phone, and lets a kill spare
  // the test.
  const pid_t process = fork();
  if (process == 0) {
    try {
      play();
    } catch (const std::exception& error) {
      std::cerr << error.what() << "\n";
      // _exit skips the exit handlers and static destructors that the child has inherited from the
      // test process.
      _exit(1);
    }
    _exit(0);
  }
  int status = 0;
  waitpid(process, &status, 0);
  return status;
}

void Live(int life, int days, const std::filesystem::path& folder) {
  // The remainder chooses the network: 0 none, 1 honest, 2 lying. The default seeds 7 and 8 give
  // an honest and a lying life.
  const auto network = static_cast<Network>(life % 3);
  int starts = 0, kills = 0;
  // The ledger is read anew each time, since the days pass in the child processes and only the
  // file brings them back.
  for (; Ledger(folder / "ledger").day < days; ++starts) {
    // Start 3 of life 7 has seed 70003. The number of starts is part of it, so a start after a
    // kill doesn't repeat the one that was killed.
    const int status = InProcess([&] { PlayOn(folder, static_cast<uint64_t>(life * 10'000 + starts), network); });
    // Only the signal of the timer is an expected death. A crash ends with another signal and
    // fails the life.
    const bool isKilled = WIFSIGNALED(status) && WTERMSIG(status) == SIGPROF;
    ASSERT_TRUE(isKilled || status == 0) << "start " << starts << ": " << status;
    kills += isKilled ? 1 : 0;
  }
  // Three calm sessions end the life. The first gives the store time to deliver, the second
  // demands all that was paid for, and the third begins without a device folder and has to get
  // everything countable from the servers.
  for (const char* phone : {"late deliveries", "old", "new"}) {
    if (phone[0] == 'n') {
      if (network != Network::Honest) break;  // who can't tell him what he had
      std::filesystem::remove_all(folder / "device");
    }
    const int status = InProcess([&] {
      Session session(folder, 1, network, true);
      if (phone[0] == 'o') session.RequirePaidGoods();
      // What hasn't reached the servers by the end of the second session would be missing on the
      // new phone.
      if (network != Network::None) session.Wait(40);  // until they have everything
      session.End();
    });
    ASSERT_EQ(status, 0) << phone;
  }
  const Ledger ledger(folder / "ledger");
  const size_t size = SizeOf(folder / "device");
  std::cout << "Life " << life << ": " << ledger.day << " days, " << starts << " starts, " << kills << " kills, "
            << ledger.runs << " runs, " << size / 1024 << " kB, " << ledger.megabytes << " MB of memory\n";
  EXPECT_LT(size, network != Network::None ? 64'000'000u : 100'000u);  // events wait for a server that is gone
}

TEST(LongLivesTest, NothingIsLost) {
  const int lives = engine::Asked("LIVES", 2), days = engine::Asked("DAYS", 6), first = engine::Asked("SEED", 7);
  // The first failure ends the loop. Its folder stays on disk with ledger, diary and device, while
  // the folders of lives that went well are removed.
  for (int life = first; life < first + lives && !HasFailure(); ++life) {
    SCOPED_TRACE("life " + std::to_string(life));
    const auto folder = std::filesystem::temp_directory_path() / ("life" + std::to_string(getpid()));
    std::filesystem::create_directories(folder);
    Live(life, days, folder);
    if (HasFailure()) std::cout << Diary(folder).End();
    if (!HasFailure()) std::filesystem::remove_all(folder);
  }
}

}  // namespace
}  // namespace vantor
