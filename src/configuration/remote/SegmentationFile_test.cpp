/*
 * Drives the choice of a baseline and of an A/B group from settings written as JSON text, against
 * a data cache and a clock that belong to the test. Test builds the record of one A/B test; Pick
 * runs the selection and puts its outcome and the history into one string, so that a single
 * comparison covers both. The history outlives a Pick, so cases that must start afresh call Forget
 * first. Issues pile up in the fixture over a whole test.
 */
#include "configuration/remote/SegmentationFile.h"

#include <gtest/gtest.h>

#include "configuration/remote/ForcedConfig.h"
#include "core/services/Testing.h"
#include "engine/base/Format.h"
#include "engine/content/Content.h"
#include "engine/types/Records.h"
#include "framework/storage/DataCacheLocal.h"
#include "framework/time/ADateService.h"
#include "player/store/DataCache.h"

namespace vantor {
namespace {

class DateService : public ADateService {
 public:
  // Takes the time from the test app's clock, so an app must exist before this is constructed.
  DateService() { SetUtcClock(engine::App::Current().Clock().UtcNow()); }
  engine::Task<> UpdateRealTime() override { co_return; }
};

// Everybody on this platform; a part of a record.
const std::string kAll = R"("segmentFilter": {"environments": ["prod"], "platforms": ["android"]})";

struct SegmentationFileTest : testing::Test {
  SegmentationFileTest() {
    engine::Content::Current().Mount(engine::Content::ProjectFolder());
    Serve<DataCacheLocal>(test);
    store = Serve<DataCache>(test);
    date = engine::New<DateService>();
  }
  static SegmentationFile Read(const std::string& text) { return engine::FromJson<SegmentationFile>(text); }
  static std::string Test(std::string id, int rate, std::string more = "") {
    // The group with weight 0 must not be drawn, so whoever joins by the roll ends up in g. The
    // text of more follows the filter directly and has to bring its own leading comma.
    return R"({"abTestId": ")" + id + R"(", "affectedPopulationRate": )" + std::to_string(rate) + ", " + kAll + more +
           R"(, "groups": [{"groupId": "never"}, {"groupId": "g", "weight": 2}]})";
  }
  // "test/group" of the pick, and the history behind it.
  std::string Pick(const std::string& tests) {
    const auto pick = Read(R"({"abTests": [)" + tests + "]}").PickAbGroup(*store, *date, segment, issues);
    std::string text = pick ? pick->abTestId + "/" + pick->abGroupId + ":" : "none:";
    const auto history = AbGroupPickHistory::Get(*store);
    for (const AbGroupPick& entry : history->abGroupPicks) {
      text += " " + entry.abTestId + "/" + entry.abGroupId;
    }
    return text;
  }
  void Forget() { store->DeleteKey(AbGroupPickHistory::kStoredKey); }

  // Declared first, so that the app exists before the constructor's body asks for it and is
  // destroyed after the store and the date service.
  engine::TestApp test;
  engine::Ref<DataCache> store;
  engine::Ptr<DateService> date;
  Segment segment{.appVersion = "1.10.0", .countryCode = "FR"};
  SegmentationFile::Issues issues;
};

TEST_F(SegmentationFileTest, FiltersMatchWhatTheyName) {
  // Versions compare number by number, so 1.10.0 passes a minimum of 1.9 although it sorts before
  // it as text. A bound that can't be read, like 1.x or a lone 1, makes the filter refuse.
  // Countries shut out those they name unless the whitelist flag is set.
  const struct {
    const char* filter;
    bool matches;
  } cases[] = {
      {R"("minVersion": "1.9")", true},
      {R"("minVersion": "1.10.0", "maxVersion": "1.10.0")", true},
      {R"("minVersion": "1.10.0.0")", false},
      {R"("maxVersion": "1.10")", false},  // 1.10.0 is later than 1.10
      {R"("maxVersion": "2.0")", true},
      {R"("minVersion": "1.x")", false},
      {R"("minVersion": "1.9.")", false},
      {R"("minVersion": "1")", false},
      {R"("maxVersion": "99999999999.0")", false},
      {R"("isCountriesWhitelist": true)", false},
      {R"("countries": ["DE", "FR"], "isCountriesWhitelist": true)", true},
      {R"("countries": ["DE", "FR"])", false},
      {R"("countries": ["DE"])", true},
      {R"("platforms": ["ios"])", false},
      {R"("environments": ["dev"])", false},
  };
  for (const auto& [text, matches] : cases) {
    auto filter = engine::FromJson<SegmentFilter>(R"({"environments": ["prod"], "platforms": ["ios", "android"]})");
    // Each case is laid over the same base, and a list replaces the base's one: platforms with
    // just ios shuts out this device.
    engine::FromJsonOver(engine::Format("{{{0}}}", text), filter);
    EXPECT_EQ(filter.Matches(segment), matches) << text;
  }
  EXPECT_TRUE(test.Logged("1.x", engine::LogKind::Error));
}

TEST_F(SegmentationFileTest, TheLastOfTheMostImportantBaselinesCounts) {
  const auto pick = [&](const std::string& text) {
    const SegmentationFile file = Read(text);
    const Baseline* baseline = file.PickBaseline(segment, issues);
    // The id is copied, since the baseline belongs to the file, which ends with this call.
    return baseline != nullptr ? baseline->baselineId : "none";
  };
  const std::string file = R"({"baselines": [
      {"baselineId": "first", "priority": 5, )" +
                           kAll + R"(}, {"baselineId": "second", "priority": 5, )" + kAll +
                           R"(}, {"baselineId": "low", "priority": 4, )" + kAll +
                           R"(}, {"baselineId": "others", "priority": 7}]})";
  // The entry others has the highest priority but names no filter, and a default filter doesn't
  // match. Of the two with priority 5 the later wins.
  EXPECT_EQ(pick(file), "second");
  EXPECT_EQ(pick(R"({"baselines": []})"), "none");
  ForcedConfig::ForceBaseline("others");
  EXPECT_EQ(pick(file), "others");
  ForcedConfig::ForceBaseline("nobody");
  EXPECT_EQ(pick(file), "second");
  // Forcing others gives the first entry, forcing nobody the other two; after a failed search the
  // usual choice applies.
  EXPECT_EQ(issues, (SegmentationFile::Issues{"FORCING_BASELINE", "FORCING_BASELINE", "FORCED_BASELINE_NOT_FOUND"}));
  ForcedConfig::ClearForced();
  EXPECT_EQ(pick("{}"), "none");
  EXPECT_EQ(issues.back(), "BASELINE_NOT_FOUND_NULL_BASELINES");
}

TEST_F(SegmentationFileTest, EveryTestIsOfferedOnce) {
  // Test a is lost at 0 per cent, b takes the roll, and c is marked as offered without a group. So
  // in the next call a stays closed even at 100 per cent, and d wins.
  EXPECT_EQ(Pick(Test("a", 0) + "," + Test("b", 100) + "," + Test("c", 100)), "b/g: a/ b/g c/");
  EXPECT_EQ(Pick(Test("a", 100) + "," + Test("d", 100)), "d/g: a/ b/g c/ d/g");
}

TEST_F(SegmentationFileTest, TestsWaitUntilTheyRun) {
  const std::string now = "2025-06-15T15:06";  // in UTC, the minute in which the clock of the tests begins
  // An offset of +00:30 turns 15:06 into 14:36 UTC, which is past; -00:30 turns it into 15:36,
  // which is still ahead.
  const struct {
    std::string more;
    bool isOffered;
  } cases[] = {{R"("status": "live")", true},
               {R"("status": "stopped")", false},
               {R"("onlyNewUsers": true)", false},
               {R"("launchDate": ")" + now + R"(:00Z")", true},
               {R"("launchDate": ")" + now + R"(:00.5+00:30")", true},
               {R"("launchDate": ")" + now + R"(:00-00:30")", false},
               {R"("launchDate": "2025-06-15")", true},
               {R"("launchDate": "2025-06-16")", false}};
  segment.IsNewUser = false;
  for (const auto& [more, isOffered] : cases) {
    Forget();
    // The empty history after "none:" shows that a test held back here doesn't count as offered.
    EXPECT_EQ(Pick(Test("a", 100, "," + more)), isOffered ? "a/g: a/g" : "none:") << more;
  }
}

TEST_F(SegmentationFileTest, OneRollIsSharedOutOverAllTests) {
  std::map<std::string, int> picks;
  for (int i = 0; i < 1000; ++i) {
    Forget();
    ++picks[Pick(Test("a", 30) + "," + Test("b", 50))];
  }
  // A roll in the first 30 points goes to a, in the next 50 to b, in the last 20 to nobody.
  // Separate rolls would give b only 70% of 50%, about 350 of 1000, which is outside the
  // tolerance.
  EXPECT_NEAR(picks["a/g: a/g b/"], 300, 80);
  EXPECT_NEAR(picks["b/g: a/ b/g"], 500, 80);
  EXPECT_NEAR(picks["none: a/ b/"], 200, 80);
}

TEST_F(SegmentationFileTest, AForcedGroupLeavesTheHistoryAlone) {
  ForcedConfig::ForceAbGroup("a", "never");
  // Forcing passes over the group's weight of 0, the rate of 0 and the stopped status.
  EXPECT_EQ(Pick(Test("a", 0, R"(, "status": "stopped")")), "a/never:");
  EXPECT_EQ(Pick(Test("b", 100)), "b/g: b/g");
  EXPECT_EQ(issues.back(), "FORCED_AB_TEST_NOT_FOUND");
}

}  // namespace
}  // namespace vantor
