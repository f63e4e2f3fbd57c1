/*
 * Runs the getter against a scripted server and checks three things for each kind of answer: what
 * the caller gets, what is in the store afterwards, and which issues were noted. Time-outs and
 * late downloads are played through with the test app's clock.
 */
#include "configuration/remote/CachedRemoteFile.h"

#include <gtest/gtest.h>

#include "backend/online/OnlineCheckerService.h"
#include "backend/online/Testing.h"
#include "core/async/MainThreadExecutor.h"
#include "engine/content/Content.h"
#include "framework/analytics/AnalyticsService.h"
#include "framework/storage/DataCacheLocal.h"

namespace vantor {
namespace {

using engine::ScriptedServer;
using Names = std::vector<std::string>;

// The getter asks file.json first and dev.json as its fallback, and has a time-out of 2 seconds,
// on which the delays below depend.
struct CachedRemoteFileTest : testing::Test {
  CachedRemoteFileTest() {
    engine::Content::Current().Mount(engine::Content::ProjectFolder());
    ConnectTo(server);
    Serve<MainThreadExecutor>(test);
    store = Serve<DataCacheLocal>(test);
    Serve<AnalyticsService>(test);
    Serve<PingProxyService>(test);
    checker = Serve<OnlineCheckerService>(test);
    getter = engine::New<CachedRemoteFileGetter>(server.Address("file.json"), server.Address("dev.json"), "File", 2,
                                                 store, checker);
  }
  // Text and source of the answer, "-" for none.
  std::string Get() {
    // Cleared for each call, so the expectations see only the issues of the latest one. The list
    // itself stays the same object, to which late downloads still add.
    issues->clear();
    const auto file = test.Await(getter->GetData("FILE", issues));
    return file ? file->data + " " + engine::EnumText(file->Source) : "-";
  }
  std::string Stored() { return store->GetObject<CachedRemoteFile>("File")->data; }

  engine::TestApp test;
  ScriptedServer server;
  engine::Ref<DataCacheLocal> store;
  engine::Ref<OnlineCheckerService> checker;
  engine::Ptr<CachedRemoteFileGetter> getter;
  CachedRemoteFileGetter::Issues issues = std::make_shared<Names>();
};

TEST_F(CachedRemoteFileTest, KeepsTheLastGoodCopy) {
  server.On("file.json", {.status = 500});
  EXPECT_EQ(Get(), "-");
  EXPECT_TRUE(issues->at(0).starts_with("FAILED_DOWNLOADING_FILE_"));

  server.On("file.json", {.body = R"({"v": 1})", .headers = {{"ETag", "one"}}});
  EXPECT_EQ(Get(), R"({"v": 1} INTERNET)");
  EXPECT_EQ(*issues, Names{"FILE_MODIFIED"});

  // A 304 renews the time of the copy although its text stays the same.
  const int64_t before = store->GetObject<CachedRemoteFile>("File")->downloadedAt;
  server.On("file.json", {.status = 304});
  EXPECT_EQ(Get(), R"({"v": 1} DATA_CACHE_UNCHANGED)");
  EXPECT_EQ(*issues, Names{"FILE_NOT_MODIFIED"});
  EXPECT_EQ(server.Requests("file.json").back().Header("If-None-Match"), "one");
  EXPECT_GT(store->GetObject<CachedRemoteFile>("File")->downloadedAt, before);

  // An empty body, JSON that breaks off, a connection that is cut and a missing file: none of them
  // may replace the copy with v 1.
  const struct {
    ScriptedServer::Answer answer;
    std::string issue;
  } failures[] = {{{.body = ""}, "FILE_IS_EMPTY"},
                  {{.body = R"({"v": 2)"}, "FAILED_DOWNLOADING_FILE_"},
                  {{.body = R"({"v": 2})", .fault = ScriptedServer::Fault::Cut}, "FAILED_DOWNLOADING_FILE_"},
                  {{.status = 404}, "FAILED_DOWNLOADING_FILE_"}};
  for (const auto& [answer, issue] : failures) {
    server.On("file.json", answer);
    // The source is still that of the 304 above: a failed download returns the stored object, and
    // nothing sets its Source anew.
    EXPECT_EQ(Get(), R"({"v": 1} DATA_CACHE_UNCHANGED)");
    // Looks at the last issue because an empty body notes two, FILE_MODIFIED and then
    // FILE_IS_EMPTY.
    EXPECT_TRUE(issues->back().starts_with(issue)) << issues->back();
    EXPECT_EQ(Stored(), R"({"v": 1})");
  }
}

TEST_F(CachedRemoteFileTest, ADamagedCopyIsNoneAndIsNotOfferedToTheServer) {
  store->SetObject("File", std::make_shared<CachedRemoteFile>(CachedRemoteFile{.data = R"({"v")", .etag = "one"}));
  // The server fails, so any answer could only come from the damaged copy.
  server.On("file.json", {.status = 500});
  EXPECT_EQ(Get(), "-");
  EXPECT_EQ(server.Requests("file.json").back().Header("If-None-Match"), "");
}

TEST_F(CachedRemoteFileTest, AForbiddenFileComesFromItsFallback) {
  server.On("file.json", {.status = 403});
  server.On("dev.json", {.body = R"({"v": 3})"});
  EXPECT_EQ(Get(), R"({"v": 3} INTERNET)");
  EXPECT_EQ(*issues, (Names{"FALLBACK_TO_DEV_URL", "FILE_MODIFIED"}));
  server.On("dev.json", {.status = 403});
  Get();
  // The two are the step to the fallback and its failure; a second round of fallback would add
  // more.
  EXPECT_EQ(issues->size(), 2u);
}

TEST_F(CachedRemoteFileTest, ALateAnswerIsThereTheNextTime) {
  // The delay is 0.3 seconds over the time-out, so Get() returns with no issue noted yet, and the
  // second that follows is enough for the answer to arrive.
  server.On("file.json", {.body = R"({"v": 4})", .delay = 2.3});
  EXPECT_EQ(Get(), "-");
  EXPECT_TRUE(issues->empty());
  test.Seconds(1);
  EXPECT_EQ(*issues, Names{"FILE_MODIFIED"});
  EXPECT_EQ(Stored(), R"({"v": 4})");
}

TEST_F(CachedRemoteFileTest, OfflineItWaitsForTheNetwork) {
  server.On("file.json", {.body = R"({"v": 5})"});
  server.Stop();
  // The checker has to notice the stopped server first, or GetData would try a download.
  test.Await(checker->AsyncOnlineCheck());
  EXPECT_EQ(Get(), "-");
  EXPECT_EQ(*issues, Names{"NO_CONNECTION_AND_NO_CACHE"});
  // Drops the download that the first Get() left waiting. The second Get() registers its own,
  // which is why exactly one request is expected at the end.
  getter->CancelOnlineRemoteGetterHandler();
  EXPECT_EQ(Get(), "-");
  server.Start();
  test.Await(checker->AsyncOnlineCheck());
  // Nobody awaits the download that starts when the network is back, so the test gives it time.
  test.Seconds(0.5);
  EXPECT_EQ(Stored(), R"({"v": 5})");
  EXPECT_EQ(server.Requests("file.json").size(), 1u);
}

}  // namespace
}  // namespace vantor
