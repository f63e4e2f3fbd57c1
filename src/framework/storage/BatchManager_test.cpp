/*
 * Checks the batch manager on a DataCacheLocal inside a test app whose time the tests move
 * forward. The fixture's owner function writes down what it is handed and answers as the test has
 * set, so expectations are compared as text. Further managers with the same suffix play the
 * successor that finds what was stored. The last test kills a writing process to see what
 * survives.
 */
#include "framework/storage/BatchManager.h"

#include <gtest/gtest.h>

#include "core/services/ServicesManager.h"
#include "engine/base/Testing.h"
#include "engine/base/Waits.h"
#include "engine/system/Application.h"
#include "engine/system/Testing.h"
#include "framework/storage/KilledProcess.h"

namespace vantor {
namespace {

using engine::New;
using engine::Ptr;
using engine::Task;
using enum BATCH_RESPONSE;
using Manager = BatchManager<std::string>;

// The default options of Make set no timer and a limit of 1, which lets two entries into a batch:
// "abc" gives ab and c.
class BatchManagerTest : public testing::Test {
 protected:
  BatchManagerTest() { test.Await(store->AsyncInit()); }

  // Its owner notes each batch: its attempts and entries, such as "1ab ".
  Ptr<Manager> Make(const BatchOptions& options = {0, 1, "test", 100}) {
    const auto process = [this](const Ptr<Batch<std::string>>& batch) {
      processed += std::to_string(batch->Attempts());
      for (const std::string& entry : batch->Items()) processed += entry;
      processed += " ";
      // Both are read at each call and copied, so a later change leaves an answer under way as it
      // was.
      return Answer(seconds, response);
    };
    return New<Manager>(store, process, options, "Tester");
  }
  static Task<BATCH_RESPONSE> Answer(double seconds, std::optional<BATCH_RESPONSE> response) {
    if (seconds > 0) co_await engine::Delay(seconds);
    if (!response) throw engine::InvalidOperationError("no answer");
    co_return *response;
  }
  static void Add(Manager& manager, const std::string& entries) {
    for (const char entry : entries) manager.AddToBatch(std::string(1, entry));
  }
  std::string Processed() { return std::exchange(processed, {}); }

  engine::TestApp test{0.1};
  Ptr<DataCacheLocal> store = New<DataCacheLocal>();
  std::string processed;
  std::optional<BATCH_RESPONSE> response = REMOVE;
  double seconds = 0;
};

TEST_F(BatchManagerTest, OptionsHaveLimits) {
  const BatchOptions options = BatchOptions::WithSizeAndTimeLimit(120, 60, "a", 60000);
  EXPECT_EQ(options.TimeFrameInSeconds, 90);
  EXPECT_EQ(options.MaxBatchesToKeep, 50000);
  EXPECT_EQ(BatchOptions::WithTimeLimitOnly(30, "a").ItemsLimitPerBatch, 0);
  EXPECT_EQ(BatchOptions::WithSizeLimitOnly(60, "a").TimeFrameInSeconds, 0);
  EXPECT_THROW(BatchOptions::WithTimeLimitOnly(0, ""), engine::ArgumentError);
  EXPECT_THROW(BatchOptions::WithTimeLimitOnly(30, ""), engine::ArgumentError);
  EXPECT_THROW(New<Manager>(store, nullptr, options, ""), engine::ArgumentError);
}

TEST_F(BatchManagerTest, EntriesFillBatchesThatAreProcessedNewestFirst) {
  // A limit of 2 lets three entries into a batch, so abc fills the first and def the second. The
  // entry g would need a third, which the maximum of two refuses.
  const auto manager = Make({0, 2, "test", 2});
  const std::string first = manager->AddToBatch("a");
  EXPECT_EQ(manager->AddToBatch("b"), first);
  EXPECT_EQ(manager->AddToBatch("c"), first);
  EXPECT_NE(manager->AddToBatch("d"), first);
  Add(*manager, "ef");
  EXPECT_EQ(manager->AddToBatch("g"), "");
  EXPECT_TRUE(test.Logged("[Tester] Max batches reached, entry discarded.", engine::LogKind::Error));
  test.Await(manager->Flush());
  EXPECT_EQ(Processed(), "1def 1abc ");
  EXPECT_FALSE(store->HasDataKey(first));
  test.Await(manager->Flush());
  EXPECT_EQ(Processed(), "");

  Add(*Make({0, 0, "unlimited", 1}), "abcdefgh");
  test.Await(Make({0, 0, "unlimited", 1})->Flush());
  EXPECT_EQ(Processed(), "1abcdefgh ");
}

TEST_F(BatchManagerTest, TheAnswerDecidesWhatBecomesOfABatch) {
  struct Case {
    std::optional<BATCH_RESPONSE> response;
    const char *first, *second;
  };
  // The second text is what another manager hands over, with the count risen to 2 for batches that
  // were kept. After STOP_PROCESSING_QUEUE the batch ab isn't reached in either flush, so only c
  // counts up.
  const Case cases[] = {{REMOVE, "1c 1ab ", ""},
                        {RETRY, "1c 1ab ", "2c 2ab "},
                        {std::nullopt, "1c 1ab ", "2c 2ab "},
                        {STOP_PROCESSING_QUEUE, "1c ", "2c "}};
  for (const Case& c : cases) {
    SCOPED_TRACE(c.first);
    const auto manager = Make();
    Add(*manager, "abc");
    response = c.response;
    test.Await(manager->Flush());
    EXPECT_EQ(Processed(), c.first);
    EXPECT_EQ(test.Logged("no answer"), !c.response);
    test.Await(Make()->Flush());  // another one reads what is stored
    EXPECT_EQ(Processed(), c.second);
    response = REMOVE;
    test.Await(Make()->Flush());
    Processed();
    test.log.clear();
  }
}

TEST_F(BatchManagerTest, EntriesThatComeDuringAFlushWaitForTheNext) {
  const auto manager = Make();
  Add(*manager, "a");
  seconds = 1;
  // Runs up to the owner's wait of one second before it returns, so a is under way when b is added
  // and the next Flush finds one running.
  const auto flush = manager->Flush();
  Add(*manager, "b");
  EXPECT_TRUE(manager->Flush().IsCompleted());
  test.Await(flush);
  EXPECT_EQ(Processed(), "1a ");
  test.Await(manager->Flush());
  EXPECT_EQ(Processed(), "1b ");
}

TEST_F(BatchManagerTest, WhoIsInAHurryNeedNotWaitForTheTimer) {
  const auto manager = Make();
  Add(*manager, "a");
  seconds = 1;
  const auto first = manager->FlushAll();
  Add(*manager, "b");
  const auto second = manager->FlushAll();
  Add(*manager, "c");
  const auto third = manager->FlushAll();
  test.Await(first);
  // The second call resumes when the first flush ends and starts one for the batch bc, which is
  // noted before the owner's wait. The third finds that flush running and ends at once.
  EXPECT_EQ(Processed(), "1a 1bc ");
  test.Await(second);
  EXPECT_TRUE(third.IsCompleted());
  EXPECT_EQ(Processed(), "");
}

TEST_F(BatchManagerTest, FlushesAfterStartUpWithoutFocusAndInTime) {
  const auto manager = Make({10, 0, "test", 100});
  Add(*manager, "a");
  test.Seconds(30);
  EXPECT_EQ(Processed(), "");  // the start-up hasn't ended
  ServicesManagerEvents::InvokeOnServicesInitialized();
  EXPECT_EQ(Processed(), "1a ");
  Add(*manager, "b");
  test.Seconds(9.8);
  EXPECT_EQ(Processed(), "");
  // 9.8 and 0.3 make 10.1, just past the time frame of 10.
  test.Seconds(0.3);
  EXPECT_EQ(Processed(), "1b ");
  Add(*manager, "c");
  test.app.SetFocus(false);
  EXPECT_EQ(Processed(), "1c ");
  Add(*manager, "d");
  // The timer comes round at 10 and 20 seconds without focus and waits on. Focus is back at 25, so
  // the round at 30 flushes, within the 10 seconds that follow.
  test.Seconds(25);
  test.app.SetFocus(true);
  EXPECT_EQ(Processed(), "");
  test.Seconds(10);
  EXPECT_EQ(Processed(), "1d ");

  Add(*manager, "e");
  manager->Dispose();
  test.Seconds(20);
  test.app.SetFocus(false);
  EXPECT_EQ(Processed(), "");
  EXPECT_EQ(manager->OwnerCount(), 1u);
  ServicesManager::Instance().SetStatus(ServicesLocatorStatus::INITIALIZED);
  // With the start-up already over, a new manager flushes while it is being made.
  Make();
  EXPECT_EQ(Processed(), "1e ");
}

TEST_F(BatchManagerTest, ASuccessorLeavesTheBatchUnderWayAlone) {
  for (const bool isStoreReset : {false, true}) {
    const auto manager = Make();
    Add(*manager, "abcdef");
    seconds = 1;
    const auto flush = manager->Flush();
    test.Frames();
    manager->Dispose();
    if (isStoreReset) {
      store->ResetService();
      test.Await(store->AsyncInit());
    }
    const auto next = Make();
    seconds = 0;
    test.Await(next->Flush());
    // The batch ef was handed over by the disposed manager, whose owner is still busy. The
    // successor skips it and goes on to cd and ab.
    EXPECT_EQ(Processed(), "1ef 1cd 1ab ");
    // Added while the old flush still runs: when that ends it deletes ef, but it mustn't store its
    // own list of ids, which lacks this batch.
    Add(*next, "g");
    test.Await(flush);
    test.Await(next->Flush());
    EXPECT_EQ(Processed(), "1g ");
    EXPECT_EQ(store->GetObject<std::vector<std::string>>("BatchManager_batches_test")->size(), 0u);
  }
}

TEST_F(BatchManagerTest, TakesOverTheBatchesOfEarlierVersions) {
  store->SetStringInFile("OnProcessBatchestest",
                         R"({"value":[{"itemsToBatch":["a"],"id":"A","attempts":1},{"itemsToBatch":["b"],"id":"B"}]})");
  store->SetStringInFile("FailedBatchestest", R"({"value":[{"itemsToBatch":["c"],"id":"C","attempts":4}]})");
  const auto manager = Make();
  EXPECT_FALSE(store->HasDataKey("OnProcessBatchestest") || store->HasDataKey("FailedBatchestest"));
  EXPECT_EQ(DataCacheLocal::GetStringFromFileStatic("C"), R"({"value":{"itemsToBatch":["c"],"id":"C","attempts":4}})");
  test.Await(manager->Flush());
  // Each stored count goes up by one: 4 to 5, none to 1, and 1 to 2. The failed batch was added
  // last and so comes first.
  EXPECT_EQ(Processed(), "5c 1b 2a ");
}

TEST(BatchManagerKillTest, BatchesSurviveAndDrainNewestFirst) {
  const engine::TestFolder folder;
  const auto begin = [&](const Ptr<DataCacheLocal>& store, engine::TestApp& test) {
    engine::Application::Current().SetDataFolder(folder);
    test.Await(store->AsyncInit());
  };
  int next = 0;
  for (int kill = 0; kill < 10; ++kill) {
    KilledProcess writer([&](const KilledProcess::Report& report) {
      engine::TestApp test;
      const auto store = New<DataCacheLocal>();
      begin(store, test);
      const auto manager = New<BatchManager<int>>(
          store, [](auto) { return Task<BATCH_RESPONSE>::From(RETRY); }, BatchOptions{0, 2, "kill", 5000}, "");
      for (int entry = next;; ++entry) {
        manager->AddToBatch(entry);
        // Saves come at every fourth entry while batches take three, so they meet different fills:
        // counted from 0, the newest batch holds one, then two, then three entries.
        if (entry % 4 != 3) continue;
        store->Save();
        report(entry + 1);
      }
    });
    const int64_t saved = writer.Kill(kill * 400);
    engine::TestApp test;
    const auto store = New<DataCacheLocal>();
    begin(store, test);
    std::vector<int> entries;
    const auto collect = [&](const Ptr<Batch<int>>& batch) {
      // Batches arrive newest first, so each goes in front: 3, 4, 5 and then 0, 1, 2 give 0 to 5.
      entries.insert(entries.begin(), batch->Items().begin(), batch->Items().end());
      return Task<BATCH_RESPONSE>::From(REMOVE);
    };
    const auto manager = New<BatchManager<int>>(store, collect, BatchOptions{0, 2, "kill", 5000}, "");
    test.Await(manager->Flush());
    // There may be more than was reported, as a kill can fall between a save and its report.
    ASSERT_GE(entries.size(), static_cast<size_t>(saved - next));
    for (size_t i = 0; i < entries.size(); ++i) ASSERT_EQ(entries[i], next + static_cast<int>(i));
    next += static_cast<int>(entries.size());
  }
}

}  // namespace
}  // namespace vantor
