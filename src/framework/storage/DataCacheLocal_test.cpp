/*
 * Checks the store by its answers and by the bytes it leaves in a test folder. Run stands for one
 * start of an application: it makes a TestApp, points it at the folder, awaits AsyncInit and hands
 * the store to the work. The folder outlives that call, so a second Run finds what the first one
 * left. File reads from the disk past the store, which shows whether a value was really written
 * and in which form. Later tests disturb the writing with blocked files, a full disk and killed
 * processes.
 */
#include "framework/storage/DataCacheLocal.h"

#include <gtest/gtest.h>

#include <cstring>
#include <deque>
#include <functional>

#include "engine/base/Random.h"
#include "engine/base/Testing.h"
#include "engine/system/Application.h"
#include "engine/system/Files.h"
#include "engine/system/Preferences.h"
#include "engine/system/Testing.h"
#include "engine/types/Describe.h"
#include "framework/storage/KilledProcess.h"
#include "framework/storage/SavedTogether.h"

namespace vantor {
namespace {

using engine::New;
using engine::Preferences;
using engine::Ptr;
using Texts = std::vector<std::string>;
using namespace std::chrono_literals;

// A plain value that doesn't derive from Shared, so the store holds it by shared_ptr. Train is the
// other case and is held by Ptr.
struct Wagon {
  static void Describe(engine::TypeBuilder& type) {
    // These names and their order are those of the stored text: {"name":"cannon","level":3}.
    type.Class<Wagon>().Field("name", &Wagon::name).Field("level", &Wagon::level);
  }
  std::string name;
  int level = 0;
};

class Train : public engine::Shared {
 public:
  static void Describe(engine::TypeBuilder& type) { type.Class<Train>().Field("wagons", &Train::wagons); }
  std::vector<Wagon> wagons;
};

class DataCacheLocalTest : public testing::Test {
 protected:
  // One start of an application over the same data.
  using Work = std::function<void(DataCacheLocal&, engine::TestApp&)>;
  static void RunAt(const std::filesystem::path& folder, const Work& work) {
    engine::TestApp test;
    // Before AsyncInit, which opens its storage and reads the registry.
    engine::Application::Current().SetDataFolder(folder);
    const auto store = New<DataCacheLocal>();
    test.Await(store->AsyncInit());
    work(*store, test);
  }
  void Run(const Work& work) { RunAt(folder, work); }
  // Taken for lambdas with the store as their only parameter, as a std::function accepts only what
  // it can call.
  void Run(const std::function<void(DataCacheLocal&)>& work) {
    Run([&](DataCacheLocal& store, engine::TestApp&) { work(store); });
  }
  std::string File(const std::string& name) const {
    // Files are written in the background, so a running application has to finish that first.
    // After a Run there is none left to wait for.
    if (engine::App::Active() != nullptr) engine::Journal::Current().Settle();
    // Tells a missing file from an empty one.
    return engine::ReadBytes(folder / "DataCacheLocal" / name).value_or("(none)");
  }

  // Each test has a fixture of its own and so a folder of its own, shared by all its Runs.
  const engine::TestFolder folder;
};

TEST_F(DataCacheLocalTest, SettersTellWhetherTheValueChanged) {
  Run([](DataCacheLocal& store) {
    // An absent key has these values already, so nothing is stored, as the next line checks.
    EXPECT_FALSE(store.SetInt("int", 0) || store.SetBool("bool", false) || store.SetFloat("float", 0));
    EXPECT_FALSE(store.HasDataKey("int") || store.HasDataKey("bool") || store.HasDataKey("float"));
    // The first pass changes every key, the second sets the same values again and must change
    // none.
    for (const bool isFirst : {true, false}) {
      EXPECT_EQ(store.SetInt("int", 5), isFirst);
      EXPECT_EQ(store.SetBool("bool", true), isFirst);
      EXPECT_EQ(store.SetFloat("float", 0.1f), isFirst);
      EXPECT_EQ(store.SetLong("long", 1ll << 40), isFirst);
      EXPECT_EQ(store.SetStringInFile("file", "text"), isFirst);
      // Each pass makes a new Wagon. The second still answers false, since it gives the same text.
      EXPECT_EQ(store.SetObject("object", std::make_shared<Wagon>()), isFirst);
      EXPECT_EQ(store.SetDictionary("map", std::make_shared<OrderedMap<std::string, int>>()), isFirst);
    }
    // The smallest possible step up from 0.1 is a change too.
    EXPECT_TRUE(store.SetFloat("float", std::nextafter(0.1f, 1.0f)));
    // SetString doesn't compare, so even an empty text registers its key, as the last one in the
    // list below.
    store.SetString("string", "");
    EXPECT_EQ(store.GetSavedKeys(), (Texts{"int", "bool", "float", "long", "file", "object", "map", "string"}));
  });
}

TEST_F(DataCacheLocalTest, ValuesLastFromOneStartToTheNext) {
  Run([](DataCacheLocal& store) {
    store.SetInt("int", -7);
    store.SetBool("bool", true);
    store.SetFloat("float", 0.1f);
    store.SetString("string", "short");
    store.SetLong("long", std::numeric_limits<int64_t>::min());
    store.SetStringInFile("file", "long");
    store.SetObject("record", std::make_shared<Wagon>(Wagon{"cannon", 3}));
    // Not wrapped: the file has the bare object, and the reader below has to pass false as well.
    store.SetObject("plain", std::make_shared<Wagon>(Wagon{"coal", 1}), false);
    store.SetObject("list", std::make_shared<Texts>(Texts{"a", "b"}));
    const auto train = New<Train>();
    train->wagons = {{"engine", 9}};
    store.SetObject("object", train);
    // A null is stored as a value, and the next start must tell it from an absent key.
    store.SetObject("nothing", Ptr<Train>());
    store.SetDictionary(
        "map", std::make_shared<OrderedMap<std::string, int>>(OrderedMap<std::string, int>{{"b", 1}, {"a", 2}}));
    store.Save();
  });
  // From the disk, after the first application has ended. The smallest 64-bit number shows that no
  // digit is lost on the way.
  EXPECT_EQ(File("long"), "-9223372036854775808");
  EXPECT_EQ(File("record"), R"({"value":{"name":"cannon","level":3}})");
  EXPECT_EQ(File("plain"), R"({"name":"coal","level":1})");
  EXPECT_EQ(File("list"), R"({"value":["a","b"]})");
  EXPECT_EQ(File("object"), R"({"value":{"wagons":[{"name":"engine","level":9}]}})");
  // The keys stay in the order of insertion, b before a; a sorted map would turn them round.
  EXPECT_EQ(File("map"), R"({"keys":["b","a"],"values":[1,2]})");
  Run([](DataCacheLocal& store) {
    EXPECT_EQ(store.GetInt("int"), -7);
    EXPECT_TRUE(store.GetBool("bool"));
    EXPECT_EQ(store.GetFloat("float"), 0.1f);
    EXPECT_EQ(store.GetString("string"), "short");
    EXPECT_EQ(store.GetLong("long"), std::numeric_limits<int64_t>::min());
    EXPECT_EQ(store.GetStringFromFile("file"), "long");
    EXPECT_EQ(store.GetObject<Wagon>("record")->name, "cannon");
    EXPECT_EQ(store.GetObject<Wagon>("plain", {}, false)->name, "coal");
    EXPECT_EQ(*store.GetObject<Texts>("list"), (Texts{"a", "b"}));
    EXPECT_EQ(store.GetObject<Train>("object")->wagons[0].level, 9);
    // The stored null wins over the default that is passed here.
    EXPECT_FALSE(store.GetObject<Train>("nothing", New<Train>()));
    EXPECT_EQ((store.GetDictionary<std::string, int>("map")->begin()->first), "b");
    EXPECT_TRUE(store.GetBool("none", true));
    const auto other = New<Train>();
    // The very same default comes back, not a copy.
    EXPECT_EQ(store.GetObject<Train>("none", other), other);
    EXPECT_EQ(store.GetLong("none", 7), 7);
    // Looks for the date in "none_date", which is absent. Asking must not store that key or
    // "none", so both are checked afterwards.
    EXPECT_EQ(store.GetTemporaryInt("none"), 0);
    EXPECT_FALSE(store.HasDataKey("none_date"));
    EXPECT_FALSE(store.HasDataKey("none"));
  });
}

TEST_F(DataCacheLocalTest, HandsOutTheVeryObjectThatWasSetOrRead) {
  Run([](DataCacheLocal& store) {
    const auto wagon = std::make_shared<Wagon>(Wagon{"cannon", 3});
    store.SetObject("wagon", wagon);
    EXPECT_EQ(store.GetObject<Wagon>("wagon"), wagon);
    // Changed in place: later readers see 4 at once, but the stored text still says 3, which is
    // why the next set counts as a change.
    wagon->level = 4;
    EXPECT_EQ(store.GetObject<Wagon>("wagon")->level, 4);
    EXPECT_TRUE(store.SetObject("wagon", wagon));
    wagon->level = 5;  // never set again
    const auto same = std::make_shared<Wagon>(Wagon{"cannon", 4});
    // The stored text has level 4 and the cached wagon 5. An equal text means no change, yet the
    // new object takes the place of the cached one.
    EXPECT_FALSE(store.SetObject("wagon", same));  // it is as it was stored
    EXPECT_EQ(store.GetObject<Wagon>("wagon"), same);
    // The cached object is a Wagon, so asking for another type throws instead of handing out a
    // wrong cast.
    EXPECT_THROW(store.GetObject<Texts>("wagon"), engine::InvalidCastError);
    // The empty key isn't cached, and clearing it must do no harm.
    store.ClearCachedKeys({"wagon", ""});
    const auto read = store.GetObject<Wagon>("wagon");
    // Read anew from the text: the 5 was never set and is gone.
    EXPECT_EQ(read->level, 4);
    EXPECT_EQ(store.GetObject<Wagon>("wagon"), read);
  });
}

TEST_F(DataCacheLocalTest, DefaultsTakeThePlaceOfWhatCannotBeRead) {
  Run([](DataCacheLocal& store, engine::TestApp& test) {
    // A text that is cut off, one that is no object, one without "value", and one whose value is
    // of the wrong kind.
    for (const char* text : {"{\"value\":{\"name\":\"sec", "5", "{}", "{\"value\":5}"}) {
      SCOPED_TRACE(text);
      store.SetStringInFile("token", text);
      const auto other = std::make_shared<Wagon>();
      EXPECT_EQ(store.GetObject<Wagon>("token", other), other);
      EXPECT_TRUE(test.Logged("Failed to parse json string token, reason : ", engine::LogKind::Error));
      // The start of the stored name must not reach the log; only the key may.
      EXPECT_FALSE(test.Logged("sec"));
      test.log.clear();
      // Without a default of its own this read still gets the first one, which is cached. The text
      // isn't parsed again, so the log stays empty.
      EXPECT_EQ(store.GetObject<Wagon>("token"), other);
      EXPECT_TRUE(test.log.empty());
      store.ClearCachedKeys({"token"});
    }
    store.SetStringInFile("long", "12 apples");
    // The number at the start isn't enough: the whole text has to be one.
    EXPECT_EQ(store.GetLong("long", 7), 7);
    EXPECT_TRUE(test.Logged("Failed to parse json string long, reason : ", engine::LogKind::Error));
    store.ClearCachedKeys({"long"});
    // Space around the number and a plus sign are accepted.
    store.SetStringInFile("long", " +12\n");
    EXPECT_EQ(store.GetLong("long"), 12);
  });
}

TEST_F(DataCacheLocalTest, WhatCannotBeWrittenGoesWithTheNextSave) {
  const std::filesystem::path obstacle = folder / "preferences.json";
  Run([&](DataCacheLocal& store, engine::TestApp& test) {
    store.SetInt("gone", 1);
    store.SetInt("coins", 5);
    // Save keeps the larger count, so this one stays stored. The next start has to cap it, or it
    // would reserve room for two billion entries.
    store.SetInt("DATACACHE_KEYS_COUNT", std::numeric_limits<int>::max());
    std::filesystem::remove(obstacle);
    // A folder of the same name stands where the file should go. It has something in it, so that
    // it can't be removed like an empty one.
    std::filesystem::create_directories(obstacle / "full");
    store.Save();
    // The key is gone for the store although the disk can't be told yet.
    EXPECT_TRUE(store.DeleteKey("gone"));
    engine::Journal::Current().Settle();
    EXPECT_TRUE(test.Logged("The journal keeps what can't be written yet. FileError: Can't write"));
    std::filesystem::remove_all(obstacle);
    // With the way free again the kept changes are written without another call to the store.
    engine::Journal::Current().Settle();
    EXPECT_TRUE(std::filesystem::is_regular_file(obstacle));
  });
  Run([](DataCacheLocal& store) {
    // Both changes that were made before the failure have arrived: the new value and the deletion.
    EXPECT_EQ(store.GetInt("coins"), 5);
    EXPECT_FALSE(store.HasDataKey("gone"));
  });
}

TEST_F(DataCacheLocalTest, WhatBelongsTogetherChangesNoFileBeforeItsEnd) {
  Run([&](DataCacheLocal& store) {
    store.SetStringInFile("old", "hat");
    store.SetStringInFile("kind", "text");
    // Puts the old state on the disk, against which the rest is compared.
    store.Save();
    const std::string preferences = engine::Journal::Current().Read(folder / "preferences.json").value_or("");
    {
      // Until this scope ends, changes stay in memory.
      const SavedTogether save;
      store.DeleteKey("old");
      // Moves the key from its file to a preference, so both stores take part.
      store.SetInt("kind", 5);
      store.SetStringInFile("new", "scarf");
      // Returns at once while the scope is open, and must write nothing.
      store.Save();
      // The store answers with the new state while the disk still has the old one.
      EXPECT_FALSE(store.HasDataKey("old"));
      EXPECT_EQ(store.GetStringFromFile("new"), "scarf");
      // The three files in a row: "hat" and "text" are unchanged, and the third doesn't exist yet.
      EXPECT_EQ(File("old") + File("kind") + File("new"), "hattext(none)");
      EXPECT_EQ(engine::Journal::Current().Read(folder / "preferences.json"), preferences);
    }
    // The first file was deleted, the second gave way to a preference, and the third was written.
    EXPECT_EQ(File("old") + File("kind") + File("new"), "(none)(none)scarf");
    EXPECT_NE(engine::Journal::Current().Read(folder / "preferences.json"), preferences);
  });
}

// A worker may be about to write what changed before.
TEST_F(DataCacheLocalTest, WhatBelongsTogetherIsPartedByNobody) {
  Run([&](DataCacheLocal& store, engine::TestApp& test) {
    for (int i = 1; i <= 400; ++i) {
      // Every fourth round changes a file outside the scope and lets time pass, so that a
      // background write may fall just before the values that belong together.
      if (i % 4 == 0) {
        store.SetStringInFile("other", std::to_string(i));
        test.Seconds(0.48);
      }
      test.Frames();
      // Ends with each round, so each pair of price and goods is one save.
      const SavedTogether save;
      store.SetInt("price", i);
      store.SetStringInFile("goods", std::to_string(i));
    }
    const std::string journal = engine::ReadBytes(folder / "journal").value();
    int count = 0;
    for (size_t at = 0; at < journal.size(); ++count) {
      uint64_t size = 0;  // of the record, after its header
      // Copied byte by byte, as a record may start at an address that doesn't fit a uint64_t.
      std::memcpy(&size, journal.data() + at, sizeof size);
      // The header is twice as long as the size field, so a size of 100 makes a record of 116
      // bytes.
      const std::string record = journal.substr(at, 2 * sizeof size + size);
      // A record that has the goods must have the price too. Parted into two, a kill between them
      // would leave only one of the values.
      EXPECT_TRUE(record.find("goods") == record.npos || record.find("price") != record.npos) << "record " << count;
      at += record.size();
    }
    // Without records the loop would check nothing and pass; 400 rounds must leave more than that.
    EXPECT_GT(count, 400);
  });
}

// The preferences and the files are each tried again by themselves.
TEST_F(DataCacheLocalTest, WhatBelongsTogetherStaysSoWhenTheDiskWasFull) {
  for (const bool arePreferencesFirst : {true, false}) {
    SCOPED_TRACE(arePreferencesFirst);
    // Receives the state of the disk at one moment, while the first store goes on and ends
    // properly in its own folder.
    const engine::TestFolder killed;
    Run([&](DataCacheLocal& store, engine::TestApp& test) {
      {
        // Declared before the save and so destroyed after it: the save ends while the disk is
        // still full.
        const engine::FullDisk full;
        const SavedTogether save;
        // Built on what the last pass left, so the second pass expects 10 and "hathat".
        store.SetInt("price", store.GetInt("price") + 5);
        store.SetStringInFile("goods", store.GetStringFromFile("goods") + "hat");
      }
      // The disk has room again. One of the two stores writes something else, which must not bring
      // its half of the change to the disk alone.
      if (arePreferencesFirst) {
        Preferences::Current().SetInt("other", 1);
        Preferences::Current().Save();
      } else {
        FileStorage::SetStringStatic("other", "1");
      }
      CopyAsKilled(folder, killed);
    });
    RunAt(killed, [&](DataCacheLocal& store, engine::TestApp&) {
      // Both values are there after the kill. The price without the goods, or the other way round,
      // would fail here.
      EXPECT_EQ(store.GetInt("price"), arePreferencesFirst ? 5 : 10);
      EXPECT_EQ(store.GetStringFromFile("goods"), arePreferencesFirst ? "hat" : "hathat");
    });
  }
}

TEST_F(DataCacheLocalTest, TheDefaultOfALongIsKeptAndCanBeStored) {
  Run([](DataCacheLocal& store) {
    EXPECT_EQ(store.GetLong("k", 7), 7);
    // The first default is cached and stays; the 9 isn't looked at.
    EXPECT_EQ(store.GetLong("k", 9), 7);
    EXPECT_FALSE(store.HasDataKey("k"));
    // The default was never stored, so setting the same number is a change. The second time the
    // file has "7" already.
    EXPECT_TRUE(store.SetLong("k", 7));
    EXPECT_FALSE(store.SetLong("k", 7));
    store.Save();
  });
  EXPECT_EQ(File("k"), "7");
}

TEST_F(DataCacheLocalTest, DatedValuesExpire) {
  struct Case {
    TimeSpan duration;
    // The cases with -1 are those that can't be added to the present time; they are capped and
    // never end.
    double seconds;  // how long it lives; less than 0 for ever
  };
  const Case cases[] = {
      {1500ms, 1.5},        {Duration(2, TIME_UNIT::Seconds), 2}, {Duration(1, "minutes"), 60}, {0s, 0}, {-1s, -1},
      {TimeSpan(1e300), -1}};
  for (const Case& c : cases) {
    SCOPED_TRACE(c.duration.count());
    Run([&](DataCacheLocal& store, engine::TestApp& test) {
      store.SetInt("int", 5, c.duration);
      store.SetString("string", "a", c.duration);
      store.SetObject("object", New<Train>(), c.duration);
      store.SetDictionary("map", std::make_shared<OrderedMap<int, int>>(), c.duration);
      // The log is told exactly when the end was capped, so a duration of 0 must not appear there.
      EXPECT_EQ(test.Logged("Overflow when trying to add"), c.seconds < 0);
      auto& clock = static_cast<engine::SteppedClock&>(test.app.Clock());
      // Stops a millisecond before the end: 1.499 seconds for 1500ms. With 0 the clock stands
      // still, and the value is over already. What never ends gets a billion seconds, some 31
      // years.
      clock.Advance(c.seconds < 0 ? 1e9 : std::max(0.0, c.seconds - 0.001));
      EXPECT_EQ(store.GetTemporaryInt("int", 3), c.seconds == 0 ? 3 : 5);
      // The last millisecond: a value is over at its end, not after it.
      clock.Advance(0.001);
      const bool isLive = c.seconds < 0;
      EXPECT_EQ(store.GetTemporaryInt("int", 3), isLive ? 5 : 3);
      EXPECT_EQ(store.GetTemporaryString("string"), isLive ? "a" : "");
      EXPECT_EQ(store.GetTemporaryObject<Train>("object") != nullptr, isLive);
      EXPECT_EQ((store.GetTemporaryDictionary<int, int>("map") != nullptr), isLive);
      // Only the temporary getters look at the date; the value itself stays stored.
      EXPECT_EQ(store.GetInt("int"), 5);
      store.SetInt("undated", 5);
      // A value without a date counts as over for them.
      EXPECT_EQ(store.GetTemporaryInt("undated", 3), 3);
    });
    // The next case must not find the dates and values of this one.
    std::filesystem::remove_all(folder);
  }
}

TEST_F(DataCacheLocalTest, AResetAndTheEndLoseNothing) {
  Run([](DataCacheLocal& store, engine::TestApp& test) {
    store.ResetService();  // before the first start too
    store.SetStringInFile("a", "1");
    // A second reset without a start between them must do no harm either.
    store.ResetService();
    // Set after the reset, it still goes into the old storage, and its key reaches the registry
    // only when AsyncInit writes that.
    store.SetStringInFile("b", "2");  // by others that are reset later
    test.Await(store.AsyncInit());
    EXPECT_EQ(store.GetStringFromFile("a"), "1");
    EXPECT_EQ(store.GetStringFromFile("b"), "2");
    // Exactly once: the key is neither lost by the reset nor registered twice.
    for (const char* key : {"a", "b"}) EXPECT_EQ(std::ranges::count(store.GetSavedKeys(), key), 1) << key;
    // Not followed by a Save on purpose; the check after the Run depends on it.
    store.SetStringInFile("c", "3");
  });
  EXPECT_EQ(File("c"), "3");  // the end of the application writes what is left
}

TEST_F(DataCacheLocalTest, KeysCanBeDeletedAndListed) {
  Run([](DataCacheLocal& store) {
    store.SetInt("int", 5);
    store.SetFloat("float", 0.5f);
    store.SetString("string", "text");
    store.SetLong("long", 6);
    // Set past the store and so not registered: the list below leaves it out, but DeleteKey finds
    // it in the preferences.
    Preferences::Current().SetInt("foreign", 1);
    EXPECT_EQ(store.GetAllData(),
              (std::map<std::string, std::string>{{"int", "5"}, {"float", "0.5"}, {"string", "text"}, {"long", "6"}}));
    for (const char* key : {"int", "long", "foreign"}) {
      EXPECT_TRUE(store.DeleteKey(key));
      EXPECT_FALSE(store.HasDataKey(key));
      // The second deletion finds nothing and says so.
      EXPECT_FALSE(store.DeleteKey(key));
    }
    // The argument is an element of the very list that DeleteKey takes it from, which works
    // because the key is passed as a copy. By now it is "float".
    EXPECT_TRUE(store.DeleteKey(store.GetSavedKeys()[0]));
    EXPECT_EQ(store.GetSavedKeys(), Texts{"string"});
  });
}

TEST_F(DataCacheLocalTest, AKeyHasOneValueThatGettersConvert) {
  struct Case {
    std::string text;
    ValueKind kind;
    int asInt;
    float asFloat;
    int64_t asLong;
  };
  using enum ValueKind;
  // The numbers are what the getters answer when their default is 7. A 7 therefore means that the
  // text doesn't convert, except for "007", which is 7 itself.
  const Case cases[] = {
      {"42", PLAYER_PREF_INT, 42, 42, 42},
      {"0", PLAYER_PREF_INT, 0, 0, 0},
      {"-2147483648", PLAYER_PREF_INT, std::numeric_limits<int>::min(), -2147483648.f, -2147483648ll},
      {"1.5", PLAYER_PREF_FLOAT, 7, 1.5f, 7},
      {"2.0", FILE_STORAGE_STRING, 7, 2, 7},
      {"007", FILE_STORAGE_STRING, 7, 7, 7},
      {" 8", FILE_STORAGE_STRING, 8, 8, 8},
      {"5000000000", FILE_STORAGE_STRING, 7, 5e9f, 5000000000},
      {"3.14159265358979", FILE_STORAGE_STRING, 7, 3.14159265f, 7},
      {"Infinity", FILE_STORAGE_STRING, 7, std::numeric_limits<float>::infinity(), 7},
      {"abc", FILE_STORAGE_STRING, 7, 7, 7},
  };
  const auto forEachChange =
      [&](const std::function<void(const std::string& key, const Case& from, const Case& to)>& f) {
        // One start value of each kind: an int, a float and a file. Each of them becomes every
        // case, under a key that names the change.
        for (const char* before : {"42", "1.5", "abc"}) {
          const Case& from = *std::ranges::find(cases, before, &Case::text);
          for (const Case& to : cases) f(from.text + " becomes " + to.text, from, to);
        }
      };
  Run([&](DataCacheLocal& store) {
    forEachChange([&](const std::string& key, const Case& from, const Case& to) {
      store.SetText(key, from.text);
      // Caches a long of the old text. SetText has to drop it, or it would outlast the change.
      store.GetLong(key, 7);
      EXPECT_EQ(store.SetText(key, to.text), to.kind) << key;
    });
    store.Save();
  });
  // A new start, so the answers come from what was stored and not from the cache.
  Run([&](DataCacheLocal& store) {
    const auto texts = store.GetAllData();
    forEachChange([&](const std::string& key, const Case&, const Case& to) {
      SCOPED_TRACE(key);
      EXPECT_EQ(texts.at(key), to.text);
      EXPECT_EQ(store.GetStringFromFile(key), to.text);
      EXPECT_EQ(store.GetString(key), to.text);
      EXPECT_EQ(store.GetInt(key, 7), to.asInt);
      EXPECT_EQ(store.GetFloat(key, 7), to.asFloat);
      EXPECT_EQ(store.GetLong(key, 7), to.asLong);
      // A number must not leave the file of its earlier text behind, and a text must have one.
      EXPECT_EQ(File(key) == "(none)", to.kind != FILE_STORAGE_STRING);
    });
  });
}

TEST_F(DataCacheLocalTest, EverythingCanBeWiped) {
  // Through the running store, and twice through the static functions while a store is running.
  const std::function<void(DataCacheLocal&)> ways[] = {
      [](DataCacheLocal& store) { store.DeleteDataCache(); },
      [](DataCacheLocal&) { DataCacheLocal::ClearAllLocalData(); },
      [](DataCacheLocal&) { DataCacheLocal::ClearAllZelkorData(); },
  };
  for (const auto& wipe : ways) {
    Run([](DataCacheLocal& store) {
      store.SetInt("int", 5);
      store.SetLong("long", 6);
      store.Save();
    });
    // A start of its own, so that the wipe meets stored data and a registry read from the disk.
    Run(wipe);
    Run([](DataCacheLocal& store) {
      EXPECT_FALSE(store.HasDataKey("int") || store.HasDataKey("long"));
      EXPECT_TRUE(store.GetSavedKeys().empty());
    });
  }
}

TEST_F(DataCacheLocalTest, StaticOperationsNeedNoService) {
  engine::TestApp test;
  DataCacheLocal::SetStringStatic("a", "1");
  DataCacheLocal::SetStringInFileStatic("b", "2");
  EXPECT_EQ(DataCacheLocal::GetStringStatic("a"), "1");
  EXPECT_EQ(DataCacheLocal::GetStringFromFileStatic("b"), "2");
  DataCacheLocal::DeleteKeyStatic("a");
  DataCacheLocal::DeleteKeyStatic("b");
  // The default shows that the key is absent; without one, an empty text would look the same.
  EXPECT_EQ(DataCacheLocal::GetStringStatic("a", "none"), "none");
  EXPECT_EQ(DataCacheLocal::GetStringFromFileStatic("b", "none"), "none");
}

TEST_F(DataCacheLocalTest, ValuesOfEarlierVersionsMoveIntoFiles) {
  constexpr const char* kGuard = "PlayerPrefsToFileStoragePatch2";
  {
    engine::TestApp test;
    engine::Application::Current().SetDataFolder(folder);
    // The registry as a preference, in the wrapped form that ReadKeys expects.
    Preferences::Current().SetString("DataCache_Keys", R"({"value":["text","number","newer"]})");
    Preferences::Current().SetString("text", "old");
    Preferences::Current().SetString("number", "8");
    Preferences::Current().SetString("newer", "old");
    // This key has a file already, so its older preference must not be copied over it.
    DataCacheLocal::SetStringInFileStatic("newer", "new");
  }
  for (int start = 0; start < 3; ++start) {
    Run([&](DataCacheLocal& store) {
      // Read after AsyncInit. The first start copies "text" and "number" and leaves the guard at
      // 0, the second finds nothing to copy and sets it, and the third skips the work.
      EXPECT_EQ(Preferences::Current().GetInt(kGuard), start == 0 ? 0 : 1);
      EXPECT_EQ(store.GetStringFromFile("text"), "old");
      EXPECT_EQ(store.GetStringFromFile("newer"), "new");
      // It was a string preference, and its text still converts to a number.
      EXPECT_EQ(store.GetLong("number"), 8);
    });
  }
}

// Writes values that all stand for the same count, which goes up from one save to the next; files are written in the
// background at the same time.
void CountUp(const std::filesystem::path& folder, const KilledProcess::Report& report, int64_t begin) {
  engine::TestApp test(0.6);
  engine::Application::Current().SetDataFolder(folder);
  const auto store = New<DataCacheLocal>();
  test.Await(store->AsyncInit());
  // Has no end of its own; the process runs until it is killed.
  for (int64_t count = begin;; ++count) {
    const std::string text = std::to_string(count);
    store->SetInt("int", static_cast<int>(count));
    store->SetString("string", text);
    store->SetLong("long", count);
    // Long enough that a file written only in part would show.
    store->SetObject("list", std::make_shared<Texts>(2000, text));
    // Lets frames pass in every third round, so that kills also meet background writes.
    if (count % 3 == 0) test.Frames(2);
    store->Save();
    // Only after Save has returned: a reported count is one that must survive.
    report(count);
  }
}

TEST_F(DataCacheLocalTest, EveryValueSurvivesAKillAtAnyMoment) {
  // A fixed seed, so the delays are the same in each run of the test.
  engine::Random random(7);
  std::map<std::filesystem::path, int64_t> counts;  // of several stores, so that their starts take less time
  for (const char* name : {"a", "b", "c", "d", "e", "f", "g", "h"}) counts[folder / name] = 0;
  // Eight stores are killed in each round, so 24 kills take three rounds.
  for (int kills = 0; kills < 24; kills += static_cast<int>(counts.size())) {
    // A deque adds at one end and removes at the other without moving the writers in between.
    std::deque<KilledProcess> writers;
    for (const auto& [at, count] : counts) {
      // Goes on above the last count, so that a value left from an earlier round can't pass for a
      // new one.
      writers.emplace_back([&](const KilledProcess::Report& report) { CountUp(at, report, count + 1); });
    }
    for (auto& [at, count] : counts) {
      // The map is walked in the same order as when the writers were started, so the first one
      // left belongs to this folder.
      const int64_t saved = writers.front().Kill(random.Range(0, 5000));
      writers.pop_front();
      // A writer that was killed before its first save would prove nothing.
      ASSERT_GT(saved, count);
      count = saved;
      RunAt(at, [&](DataCacheLocal& store, engine::TestApp&) {
        const auto list = store.GetObject<Texts>("list");
        ASSERT_TRUE(list);
        // All 2000 texts are the same, so the list comes from one save and not from two.
        ASSERT_EQ(*list, Texts(2000, list->at(0)));
        for (const std::string& text : {list->at(0), std::to_string(store.GetLong("long")), store.GetString("string"),
                                        std::to_string(store.GetInt("int"))}) {
          // The writer may have been killed in the round after its last report. With 41 reported,
          // a value may be 41 or already 42, but nothing older.
          ASSERT_TRUE(text == std::to_string(saved) || text == std::to_string(saved + 1)) << text << " after " << saved;
        }
      });
    }
  }
}

TEST(DurationTest, ConvertsAndCompares) {
  engine::TestApp test;
  // Compared by length and not by unit.
  EXPECT_EQ(Duration(24, TIME_UNIT::Hours), Duration::Day);
  // The name of a unit is read in capitals as well.
  EXPECT_LT(Duration(23, "HOURS"), Duration::Day);
  EXPECT_EQ(Duration(3, "Months").ToString(), "3 Months");
  // The unit is stored as its length in milliseconds: a day has 86400000.
  EXPECT_EQ(engine::ToJson(Duration::Day), R"({"value":1,"unitAsLong":86400000})");
  // An unknown unit keeps the number and becomes days, of which the log is told.
  EXPECT_EQ(Duration(2, "moons").ToString(), "2 Days");
  EXPECT_TRUE(test.Logged("[Duration] Failed to parse moons into a TIME_UNIT, defaulting to Days"));
}

}  // namespace
}  // namespace vantor
