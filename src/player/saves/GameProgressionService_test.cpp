/*
 * Plays whole runs of the game over one temporary folder and checks what the next run finds there.
 * A Game sets up the services and loads the saves; when it goes out of scope and another is made
 * over the same folder, that is a restart. Some tests write files before the start, to stand for
 * damaged saves or those of another version. The longest one kills real processes in the middle of
 * saving, and the last checks the item collections without any service.
 */
#include "player/saves/GameProgressionService.h"

#include <gtest/gtest.h>

#include <deque>

#include "core/services/ConfigGetter.h"
#include "core/services/GetService.h"
#include "engine/base/Random.h"
#include "engine/content/Content.h"
#include "engine/system/Application.h"
#include "engine/system/Files.h"
#include "engine/system/Journal.h"
#include "engine/system/Testing.h"
#include "engine/types/Describe.h"
#include "framework/storage/KilledProcess.h"
#include "framework/storage/SavedTogether.h"
#include "player/saves/ItemsProgressionMap.h"
#include "player/saves/ItemsProgressionSet.h"
#include "player/store/Testing.h"

namespace vantor {
namespace {

using engine::New;
using engine::Ref;
using Texts = std::vector<std::string>;

struct Wagon {
  static void Describe(engine::TypeBuilder& type) {
    type.Class<Wagon>().Field("id", &Wagon::id).Field("level", &Wagon::level);
  }
  std::string id;
  int level = 0;
};

// A new save has 10 coal after ResetData, while the bare member starts at 0, so a test can tell
// whether a reset took place. The count of migrations isn't among the described fields, so it
// isn't stored and starts at 0 in every run.
class Train : public AGameProgression {
 public:
  static void Describe(engine::TypeBuilder& type) {
    type.Class<Train>("Test.Train")
        .Base<AGameProgression>()
        .Field("wagons", &Train::wagons)
        .Field("gifts", &Train::gifts)
        .Field("coal", &Train::coal);
  }
  std::string SaveName() const override { return "Train"; }
  void ResetData() override { wagons.Clear(), gifts.Clear(), coal = 10; }
  void Migrate(const std::string&) override { ++migrations; }

  ItemsProgressionMap<Wagon, &Wagon::id> wagons;
  ItemsProgressionSet<std::string> gifts;
  int coal = 0;
  int migrations = 0;
};

// A second save beside Train, to see that trouble or changes in one leave the other alone. It
// keeps the empty Migrate of its base.
class Lessons : public AGameProgression {
 public:
  static void Describe(engine::TypeBuilder& type) {
    type.Class<Lessons>("Test.Lessons").Base<AGameProgression>().Field("done", &Lessons::done);
  }
  std::string SaveName() const override { return "Lessons"; }
  void ResetData() override { done = 0; }
  int done = 0;
};

class Provider : public AGameProgressionProvider {
 public:
  static void Describe(engine::TypeBuilder& type) {
    type.Class<Provider>("Test.Provider").Base<AGameProgressionProvider>();
  }
  GameProgression::Progressions GetGameProgressions() const override { return {New<Train>(), New<Lessons>()}; }
};

// One run of the game over the data in a folder. Online it has a server that knows nothing and takes nothing.
struct Game {
  // The order matters: the folder, the types and the provider have to be in place before
  // GameProgressionService is served, because it loads the saves as it starts.
  explicit Game(const std::filesystem::path& folder, bool isOnline = false) {
    engine::Application::Current().SetDataFolder(folder);
    engine::TypeRegistry::Current().Add<Provider, Train, Lessons>();
    engine::Content::Current().Mount(engine::Content::ProjectFolder());
    if (isOnline) {
      server = std::make_unique<engine::ScriptedServer>();
      // The answer lists no items, so the online store learns nothing from the server and has only
      // what the device holds.
      server->On("players-data", {.body = R"({"items": []})"});
      store = ServeOnlineStore(test, *server);
    } else {
      Serve<DataCacheLocal>(test);
      store = Serve<DataCache>(test);
    }
    local = GetService<DataCacheLocal>();
    ConfigGetter::GetConfigOrCreateInEditor<GameProgressionServiceSettings>("ZelkorServices/Data",
                                                                            "GameProgressionServiceSettings")
        ->progressionProvider = New<Provider>();
    saves = Serve<GameProgressionService>(test);
    train = saves->GetProgression<Train>();
    lessons = saves->GetProgression<Lessons>();
  }
  // Declared first and so destroyed last: the services and refs below go while the application
  // still exists.
  engine::TestApp test{0.1};
  std::unique_ptr<engine::ScriptedServer> server;
  Ref<DataCacheLocal> local;
  Ref<DataCache> store;
  Ref<GameProgressionService> saves;
  Ref<Train> train;
  Ref<Lessons> lessons;
};

class GameProgressionServiceTest : public testing::Test {
 protected:
  void Write(const std::string& file, std::string_view text) const { engine::WriteFile(folder / file, text); }
  std::string Stored(const std::string& key) const {
    // Files may still be on their way while an application runs, so the journal is settled before
    // the file is read.
    if (engine::App::Active() != nullptr) engine::Journal::Current().Settle();
    return engine::ReadBytes(folder / "DataCacheLocal" / key).value_or("(none)");
  }

  const engine::TestFolder folder;
};

TEST_F(GameProgressionServiceTest, WhatWasSavedIsThereAtTheNextStart) {
  {
    Game game(folder);
    EXPECT_EQ(game.train->coal, 10);
    game.train->coal = 3;
    game.train->wagons.Set({"cannon", 2});
    game.train->wagons.Set({"coal", 1});
    // The same id again replaces the item in its place: the stored text below has the cannon
    // first, with level 5.
    game.train->wagons.Set({"cannon", 5});
    game.train->gifts.Set("hat");
    game.train->Save();
    game.test.Seconds(2);
    game.lessons->done = 4;  // a change that nobody saves goes with the loss of focus
    // The 0 comes from the first start: with no stored version Lessons was migrated, marked dirty
    // and written.
    EXPECT_EQ(game.store->GetStringFromFile("Lessons"), R"({"done":0})");
    game.test.app.SetFocus(false);
    EXPECT_EQ(Stored("Lessons"), R"({"done":4})");
    // The focus is already lost, so only the write on quitting can store the 5.
    game.lessons->done = 5;  // and at the end, when a window without focus is closed
    game.test.app.Quit(0);
  }
  // The exact text also fixes the order of the fields, which is that of Describe.
  EXPECT_EQ(
      Stored("Train"),
      R"({"wagons":{"_items":[{"id":"cannon","level":5},{"id":"coal","level":1}]},"gifts":{"_items":["hat"]},"coal":3})");
  Game game(folder);
  EXPECT_EQ(game.train->coal, 3);
  EXPECT_EQ(game.train->wagons.Get("cannon").level, 5);
  EXPECT_TRUE(game.train->gifts.Contains("hat"));
  EXPECT_EQ(game.lessons->done, 5);
  EXPECT_FALSE(game.train->IsDirty());
}

TEST_F(GameProgressionServiceTest, OtherVersionsMigrateOnce) {
  // The first start finds no version and migrates once; the second finds the current one and
  // doesn't.
  for (const int migrations : {1, 0}) {
    Game game(folder);
    EXPECT_EQ(game.train->migrations, migrations);
    game.store->Save();
  }
  // Any other version leads to a migration, a higher one too.
  Write("DataCacheLocal/version", "99.1");
  Game game(folder);
  EXPECT_EQ(game.train->migrations, 1);
  EXPECT_EQ(game.store->GetStringFromFile("version"), engine::Application::Version());
}

TEST_F(GameProgressionServiceTest, NothingIsWrittenWhileSavesAreLocked) {
  Game game(folder);
  GameProgression& saves = *game.saves->gameProgression;
  game.train->coal = 1;
  game.train->Save();
  // Locking first writes the 1 that was marked just before.
  saves.LockSaves();
  game.train->coal = 2;
  game.train->Save();
  // Three rounds of the timer and a loss of focus pass, and each would store the 2 if the lock
  // didn't hold.
  game.test.Seconds(3);
  game.test.app.SetFocus(false);
  EXPECT_NE(Stored("Train").find("\"coal\":1"), std::string::npos);
  // Unlocking writes at once, so the 2 is in the store without any time passing.
  saves.UnlockSaves();
  EXPECT_NE(game.store->GetStringFromFile("Train").find("\"coal\":2"), std::string::npos);
}

TEST_F(GameProgressionServiceTest, ADamagedSaveIsPutAsideAndTheOthersLoad) {
  // Cut off in the middle of a key, so the parser has to fail even though coal looks complete.
  Write("DataCacheLocal/Train", R"({"coal":7,"wag)");
  Write("DataCacheLocal/Lessons", R"({"done":7})");
  {
    Game game(folder);
    EXPECT_TRUE(game.test.Logged("The save Train can't be read", engine::LogKind::Error));
    // The 10 of a reset and not the 7 from the broken text: nothing of a damaged save is taken
    // over.
    EXPECT_EQ(game.train->coal, 10);
    EXPECT_EQ(game.lessons->done, 7);
    const auto& keys = game.local->GetSavedKeys();
    const auto aside = std::ranges::find_if(keys, [](const auto& key) { return key.starts_with("Train.damaged."); });
    ASSERT_NE(aside, keys.end());
    EXPECT_EQ(Stored(*aside), R"({"coal":7,"wag)");
  }
  // The first run stored the fresh state over the broken text, so this one has nothing to complain
  // about.
  Game game(folder);
  EXPECT_FALSE(game.test.Logged("can't be read"));
}

TEST_F(GameProgressionServiceTest, SnapshotsBringOnlySavesAndNothingReplacesThem) {
  std::string snapshot;
  {
    Game game(folder);
    game.train->coal = 3;
    game.train->Save();
    snapshot = game.saves->gameProgression->GeneratePlayerSnapshot();
    game.train->coal = 4;
    game.train->Save();
    GameProgression& saves = *game.saves->gameProgression;
    // A snapshot cut after 40 characters throws, and the whole one can still be loaded afterwards.
    EXPECT_THROW(saves.LoadFromPlayerSnapshot(snapshot.substr(0, 40)), engine::FormatError);
    // The closing brace becomes a comma, so that a foreign key can be added and the text is valid
    // JSON again.
    snapshot.back() = ',';
    saves.LoadFromPlayerSnapshot(snapshot + R"("ZelkorAuthToken":"stolen"})");
    EXPECT_TRUE(game.test.Logged("ZelkorAuthToken is no save"));
    EXPECT_FALSE(game.store->HasDataKey("ZelkorAuthToken"));
    // The 4 is still in memory and marked dirty. Neither the timer nor the reset may write it over
    // the 3 from the snapshot.
    game.test.Seconds(2);
    game.saves->ResetService();
  }
  Game game(folder);
  EXPECT_EQ(game.train->coal, 3);
}

TEST_F(GameProgressionServiceTest, OldSavesDoNotComeBackAfterADeletion) {
  {
    Game game(folder);
    game.train->coal = 3;
    game.train->Save();
    game.test.Seconds(2);
    // Marked again right before the deletion, so that there is a change waiting which could bring
    // the old save back.
    game.train->Save();
    EXPECT_TRUE(game.test.Await(game.store->DeleteCurrentAccount(false)));
    // The timer, the reset and the loss of focus each get their chance to write the 3 after the
    // deletion.
    game.test.Seconds(2);
    game.saves->ResetService();
    game.test.app.SetFocus(false);
  }
  Game game(folder);
  EXPECT_EQ(game.train->coal, 10);
}

TEST_F(GameProgressionServiceTest, ARestartKeepsTheLastChangesAndOneLoop) {
  Game game(folder);
  game.train->coal = 3;
  game.train->Save();
  // Keeps the old object alive beyond the restart, like code that still holds on to a save.
  const auto old = game.train.Lock();
  // No time has passed since Save, so the 3 reaches the store only through the write in
  // ResetService.
  game.saves->ResetService();
  game.test.Await(game.saves->AsyncInit());
  const auto train = game.saves->GetProgression<Train>();
  EXPECT_EQ(train->coal, 3);
  old->coal = 1;
  old->Save();
  game.test.Seconds(3);
  // Only GetSerializedData clears the mark here, so a save that is still dirty after three seconds
  // hasn't been written.
  EXPECT_TRUE(old->IsDirty());  // nobody writes it any more
  EXPECT_EQ(train->coal, 3);
}

// Writes values that all stand for the same count, which goes up from one save to the next.
void CountUp(const std::filesystem::path& folder, bool isOnline, const KilledProcess::Report& report, int begin) {
  Game game(folder, isOnline);
  // There is no way out of this loop; the process runs until it is killed.
  for (int count = begin;; ++count) {
    const std::string text = std::to_string(count);
    std::optional<SavedTogether> together;
    // Two of three counts are saved as one step: 1 and 2 are grouped, 3 is loose, 4 and 5 are
    // grouped, and so on.
    if (count % 3 != 0) together.emplace();
    game.store->SetInt("int", count, true);
    game.store->SetFloat("float", static_cast<float>(count) + 0.5f, true);
    game.store->SetObject("list", std::make_shared<Texts>(2000, text), true);
    // Two thousand texts here and three hundred wagons below make each save long enough for a kill
    // to fall inside it.
    game.train->coal = count;
    for (int i = 0; i < 300; ++i) game.train->wagons.Set({std::to_string(i), count});
    game.lessons->done = count;
    game.train->Save();
    game.lessons->Save();
    if (!together) {  // the loop and the files' own writer do a part of it
      game.test.Seconds(1.2);
      game.saves->gameProgression->SaveProgressions();
    }
    // Ends the group, which writes its saves, before the count is reported. The other way round, a
    // kill in between would leave a reported count that isn't stored.
    together.reset();
    report(count);
  }
}

// More of them with KILLS=500 in the environment.
TEST_F(GameProgressionServiceTest, NothingIsLostWhenTheGameIsKilled) {
  const int kills = engine::Asked("KILLS", 24);
  engine::Random random(kills);
  std::map<std::filesystem::path, int> counts;  // of several devices, so that their starts take less time
  for (const char* name : {"a", "b", "c", "d", "e", "f", "g", "h"}) counts[folder / name] = 0;
  // Each round kills one process per device, so 24 kills on eight devices make three rounds, the
  // first of them online.
  for (int done = 0; done < kills; done += static_cast<int>(counts.size())) {
    const bool isOnline = done == 0;  // such a start takes longer
    std::deque<KilledProcess> games;
    for (const auto& [device, count] : counts) {
      // Goes on from the count after the last reported one, so the values on a device keep rising
      // over all rounds.
      games.emplace_back([&](const KilledProcess::Report& report) { CountUp(device, isOnline, report, count + 1); });
    }
    for (auto& [device, count] : counts) {
      const int saved = static_cast<int>(games.front().Kill(random.Range(0, 20'000)));
      games.pop_front();
      // At least one new count must have been reported since the last round, or the checks below
      // would only see old data.
      ASSERT_GT(saved, count);
      count = saved;
      Game game(device, isOnline);
      const auto list = game.store->GetObject<Texts>("list");
      ASSERT_TRUE(list);
      // All entries must be equal: a mixture would mean that a list was stored in part.
      ASSERT_EQ(*list, Texts(2000, list->at(0)));
      ASSERT_EQ(game.train->wagons.Count(), 300);
      const int level = game.train->wagons.Get("0").level;
      for (const auto& [id, wagon] : game.train->wagons.Items()) ASSERT_EQ(wagon.level, level);
      const int next = game.train->coal;
      for (const int value : {std::stoi(list->at(0)), game.store->GetInt("int"),
                              static_cast<int>(game.store->GetFloat("float")), next, level, game.lessons->done}) {
        // A kill comes after the report of one count and before that of the next. After 4, each
        // value may be 4 or already 5, but nothing older or newer.
        ASSERT_TRUE(value == saved || value == saved + 1) << value << " after " << saved;
        // The count under way is saved + 1. After 4 it is 5, a grouped one, so all values must be
        // 4 or all 5. After 5 it is 6, a loose one, where some may be ahead of others.
        if ((saved + 1) % 3 != 0) ASSERT_EQ(value, next) << "after " << saved;
      }
      // No server has taken these three, so they must still be listed as unsent after the kill, or
      // they would never be sent.
      const std::string unsent = game.store->GetStringFromFile("OnlineDataCache.DirtyKeys");
      for (const char* key : {"int", "float", "list"}) ASSERT_NE(unsent.find(key), unsent.npos) << unsent;
    }
  }
}

TEST(ItemsProgressionTest, BadItemsAreReportedAndDropped) {
  engine::TestApp test;
  engine::TypeRegistry::Current().Add<Train>();
  Train train;
  // Four wagons go in and two remain: the one without an id is dropped, and so is the second "a",
  // which leaves the first with its level 1. The "b" without a level gets 0.
  train.LoadData(R"({"wagons":{"_items":[{"id":"a","level":1},{"level":2},{"id":"b"},{"id":"a","level":4}]},
                     "gifts":{"_items":["hat","hat"]}})");
  EXPECT_EQ(train.wagons.Count(), 2);
  EXPECT_EQ(train.wagons.Get("a").level, 1);
  for (const char* text :
       {"Item key is null or empty", "Duplicate item key: a", "Item hat already exists in the set"}) {
    EXPECT_TRUE(test.Logged(text, engine::LogKind::Error)) << text;
  }
  // What was dropped isn't written back. The coal is 0 and not 10, because LoadData alone doesn't
  // call ResetData.
  EXPECT_EQ(train.GetSerializedData(),
            R"({"wagons":{"_items":[{"id":"a","level":1},{"id":"b","level":0}]},"gifts":{"_items":["hat"]},"coal":0})");
  // Asking for an unknown id gives an item with that id but doesn't add it, as the next line
  // shows.
  EXPECT_EQ(train.wagons.Get("c").id, "c");
  EXPECT_FALSE(train.wagons.Has("c") || train.wagons.Has(""));
  // An item with an empty id is refused by Set as well, so the count stays at 2.
  train.wagons.Set({"", 3});
  EXPECT_EQ(train.wagons.Count(), 2);
}

}  // namespace
}  // namespace vantor
