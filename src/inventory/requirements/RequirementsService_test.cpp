/*
 * Runs the service in a whole small game with a clock that the tests move, and checks the answers
 * of requirements and groups over time, after events and with faulty documents. The usual order is
 * to build a RequirementsGame from a document, prepare its store, call Begin and then pass time or
 * raise events. Two tests at the end need no game and check merging and text comparison directly.
 */
#include "inventory/requirements/RequirementsService.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "engine/system/Testing.h"
#include "framework/analytics/AnalyticsObject.h"
#include "inventory/requirements/AbTestingService.h"
#include "inventory/requirements/ComparatorRequirementDto.h"
#include "inventory/requirements/OnlineRequirementController.h"
#include "inventory/requirements/Testing.h"

namespace vantor {
namespace {

using engine::UtcTime;
using std::chrono::sys_days;
using std::chrono::year;
using namespace std::chrono_literals;

// Shared by most tests, with a few entries that are odd on purpose: strange has a type without a
// controller, endless and turn contain each other, turn names no group type and so is AND, and of
// the test's groups just B has a weight.
constexpr const char* kDocument = R"({
  "requirements": {
    "requirements": [
      {"requirementId": "always", "requirementType": "static", "value": 1, "shouldTrack": true},
      {"requirementId": "offer", "requirementType": "calendar", "startDate": "2026-03-28T10:00",
       "endDate": "2026-03-29T10:00:00", "duration": {"unit": "days", "quantity": 7}},
      {"requirementId": "utcOffer", "requirementType": "calendar", "startDate": "2026-03-28T10:00", "isUtc": true,
       "endDate": "2026-03-29T10:00:00", "duration": {"unit": "days", "quantity": 7}},
      {"requirementId": "mornings", "requirementType": "calendar", "duration": {"unit": "hours", "quantity": 12},
       "cycle": {"unit": "days", "quantity": 1}, "comparator": "<"},
      {"requirementId": "payday", "requirementType": "calendar", "startDate": "2026-01-30", "isUtc": true,
       "duration": {"unit": "days", "quantity": 2}, "cycle": {"unit": "months", "quantity": 1}},
      {"requirementId": "settled", "requirementType": "calendar_time_since_install", "comparator": ">=",
       "duration": {"unit": "days", "quantity": 1}},
      {"requirementId": "played", "requirementType": "playtime", "key": "session_playtime", "comparator": ">=",
       "duration": {"unit": "minutes", "quantity": 5}},
      {"requirementId": "lost", "requirementType": "last_game_status", "key": "lost"},
      {"requirementId": "won", "requirementType": "last_game_status", "key": "won"},
      {"requirementId": "level", "requirementType": "int_user_property", "key": "level", "comparator": ">=", "value": 3},
      {"requirementId": "north", "requirementType": "string_user_property", "key": "home", "comparator": "=",
       "value": "nor"},
      {"requirementId": "gift", "requirementType": "online_requirement", "comparator": "=", "value": "christmas"},
      {"requirementId": "strange", "requirementType": "nobody knows it"}
    ],
    "requirementGroups": [
      {"groupId": "both", "groupType": "and", "subItems": ["won", "always"]},
      {"groupId": "nested", "groupType": "OR", "subItems": ["both", "strange"]},
      {"groupId": "endless", "groupType": "OR", "subItems": ["won", "turn"]},
      {"groupId": "turn", "subItems": ["endless"]}
    ]
  },
  "scheduler": {
    "abTests": [
      {"abTestId": "T", "abGroupId": "A", "weight": 0}, {"abTestId": "T", "abGroupId": "B", "weight": 3},
      {"abTestId": "T", "abGroupId": "", "weight": 0}
    ]
  }
})";

struct RequirementsServiceTest : testing::Test {
  // Made anew for each test but shared by the games within one, so a later game can find what an
  // earlier one saved.
  const engine::TestFolder folder;
};

std::string Names(const std::vector<std::string>& ids, const RequirementsGame& game) {
  std::string valid;
  for (const std::string& id : ids) {
    // Each valid id is followed by a space. The empty id is valid and adds just the space, hence
    // the two spaces at the end of some expectations.
    if (game.IsValid(id)) valid += id + " ";
  }
  return valid;
}

// Summer time begins on 2026-03-29 at 01:00 UTC in the one zone; the other has none.
TEST_F(RequirementsServiceTest, ADocumentIsAnsweredOverSummerTimeInTwoZones) {
  // Times in the comparisons are UTC: local time less the zone's offset.
  const UtcTime start = sys_days(year(2026) / 3 / 28), summerTime = sys_days(year(2026) / 3 / 29) + 1h;
  struct Zone {
    std::chrono::hours offset;
    UtcTime summerTime;
    UtcTime offerBegins, offerEnds, nextMorning, settled;
  };
  const UtcTime ten = start + 10h;
  // In the first zone 10:00 is 09:00 UTC on the 28th, but 08:00 UTC on the 29th, when the offset
  // has grown to two hours; the offer thus lasts 23 hours. In the second it is 13:00 UTC on both
  // days.
  for (const Zone& zone : {Zone{1h, summerTime, ten - 1h, ten + 24h - 2h, start + 48h - 2h, start + 24h},
                           Zone{-3h, UtcTime::max(), ten + 3h, ten + 24h + 3h, start + 48h + 3h, start + 24h}}) {
    SCOPED_TRACE(zone.offset.count());
    // The second zone would otherwise start with the data of the first, such as its time of
    // install.
    std::filesystem::remove_all(folder);
    auto device = std::make_unique<ZoneClock>(start, zone.offset, zone.summerTime);
    RequirementsGame game(folder, std::move(device), kDocument);
    // Placed before Begin, because the controller takes over the list when it starts.
    game.store->SetObject("OnlineRequirements",
                          std::make_shared<std::vector<OnlineRequirementDto>>(
                              engine::FromJson<engine::ValueRecord<std::vector<OnlineRequirementDto>>>(
                                  R"({"value": [{"requirementId": "christmas", "validUntil": "2026-03-29T00:00Z"}]})")
                                  .value),
                          false);
    // Even a static requirement has no answer of its own before the services have started.
    EXPECT_EQ(game.requirements->GetValidity("always").RequirementId, "systemNotReady");
    game.Begin();
    // While the offer is still invalid, its moment is when it begins.
    EXPECT_EQ(game.requirements->GetValidity("offer").ValidityTimestamp,
              ADateService::GetTimestampMillisecondsForDateUtc(zone.offerBegins));

    // When each answer changes, to ten minutes.
    std::map<std::string, std::vector<UtcTime>> changes;
    const std::vector<std::string> ids = {"offer", "utcOffer", "mornings", "settled", "played", "gift"};
    std::map<std::string, bool> valid;
    for (const std::string& id : ids) valid[id] = game.IsValid(id);
    // Midnight UTC is 01:00 in the first zone, within the twelve hours of the morning, and 21:00
    // of the day before in the second.
    EXPECT_EQ(Names(ids, game), zone.offset > 0h ? "mornings gift " : "gift ");
    // The latest moment expected is 51 hours after the start, the second zone's midnight at 03:00
    // UTC on the 30th.
    while (game.clock.UtcNow() < start + 52h) {
      game.Pass(10min);
      for (const std::string& id : ids) {
        // A change is noted at the first step that shows it, so up to ten minutes late.
        if (game.IsValid(id) != valid[id]) changes[id].push_back(game.clock.UtcNow()), valid[id] = !valid[id];
      }
    }
    const auto isAt = [&](const std::string& id, size_t change, UtcTime expected) {
      // Leaves just this lambda when it fails, so the other ids are still checked.
      ASSERT_GT(changes[id].size(), change) << id;
      // Being early is an error at any size, as the step can only delay what is seen. The second
      // on top leaves room for rounding.
      const auto late = changes[id][change] - expected;
      EXPECT_TRUE(late >= 0s && late <= 10min + 1s) << id << " is late by " << late.count() / 10'000'000 << " s";
    };
    isAt("offer", 0, zone.offerBegins);
    isAt("offer", 1, zone.offerEnds);
    isAt("utcOffer", 0, ten);
    isAt("utcOffer", 1, ten + 24h);
    // The entry runs out at midnight UTC in both zones, as its text says Z.
    isAt("gift", 0, start + 24h);
    isAt("settled", 0, zone.settled);
    isAt("played", 0, start + 5min);
    // With >= the requirement stays valid once a day has passed.
    EXPECT_EQ(changes["settled"].size(), 1u);
    // Mornings begin and end several times within the 52 hours, so it is enough that one change
    // falls on the expected midnight.
    EXPECT_TRUE(std::ranges::any_of(changes["mornings"], [&](UtcTime at) {
      return at >= zone.nextMorning && at <= zone.nextMorning + 10min + 1s;
    }));
  }
}

TEST_F(RequirementsServiceTest, MonthsCanBeginOnAnyDay) {
  RequirementsGame game(folder, std::make_unique<engine::SteppedClock>(sys_days(year(2026) / 2 / 1)), kDocument);
  game.Begin();
  std::string days;  // of February and March on which it is valid at noon
  for (int day = 1; day <= 59; ++day) {
    // Two halves of a day, so that the question is asked at noon and the next round starts at
    // midnight.
    game.Pass(12h);
    if (game.IsValid("payday")) days += std::to_string(day) + " ";
    game.Pass(12h);
  }
  // A cycle that starts on January 30 begins on February 28, the last day there is, and covers
  // March 1, which is day 29. The next begins on March 30, days 58 and 59. A cycle moved for good
  // by the short month would begin on March 28.
  EXPECT_EQ(days, "28 29 58 59 ");
}

TEST_F(RequirementsServiceTest, AnswersFollowWhatTheyAreAbout) {
  RequirementsGame game(folder, std::make_unique<engine::SteppedClock>(), kDocument);
  const std::vector<std::string> ids = {"won", "lost", "level", "north", "both", "nested", "", "unknown", "strange"};
  game.Begin();
  // Lost is valid before a game has been finished at all. Both needs won as well as always, and
  // nested finds no valid member.
  EXPECT_EQ(Names(ids, game), "lost  ");
  EXPECT_TRUE(game.test.Logged("Couldn't find validity for requirement with id unknown"));
  EXPECT_TRUE(game.test.Logged("Couldn't find controller for requirement with id strange and type nobody knows it"));

  std::vector<std::string> heard;
  const RequirementsService::Listener listener = [&](const std::string& id, const RequirementValidity& validity) {
    heard.push_back(id + (validity.IsValid ? "+" : "-"));
  };
  // Nested leads through both to won and always, and to strange, which has a stored answer though
  // no controller. The listener hears of these ids and not of nested.
  engine::Subscription subscription = game.requirements->RegisterToValidityChange("nested", listener);
  game.counters->FinishGame(true);
  game.analytics->SetUserProperty("level", 3);
  // The document asks for nor, and a text that contains it is equal enough.
  game.analytics->SetUserProperty("home", "the far north");
  game.test.Frames(5);
  EXPECT_EQ(Names(ids, game), "won level north both nested  ");
  // Ends the subscriptions to all members, so the lost game that follows must not add a won- to
  // the list.
  subscription.Dispose();
  game.counters->FinishGame(false);
  // Always and strange kept their answers, and level and north aren't members of the group.
  EXPECT_EQ(heard, std::vector<std::string>{"won+"});
}

TEST_F(RequirementsServiceTest, OneWrongRecordTakesNothingFromTheOthers) {
  // The first two entries are no records and are skipped on reading. The third is a record, but
  // its two billion years and days go beyond any calendar; it must end up invalid without keeping
  // the fourth from its answer.
  RequirementsGame game(folder, std::make_unique<ZoneClock>(sys_days(year(2026) / 3 / 28), 0h), R"({"requirements": {
    "requirements": ["oops", null,
      {"requirementId": "long", "requirementType": "calendar", "cycle": {"unit": "years", "quantity": 2000000000},
       "duration": {"unit": "days", "quantity": 2000000000}},
      {"requirementId": "always", "requirementType": "static", "value": 1}]}})");
  game.Begin();
  EXPECT_FALSE(game.IsValid("long"));
  EXPECT_TRUE(game.IsValid("always"));
}

TEST_F(RequirementsServiceTest, GroupsThatContainThemselvesAreInvalid) {
  RequirementsGame game(folder, std::make_unique<engine::SteppedClock>(), kDocument);
  game.Begin();
  // The path is endless, turn, endless: the second endless counts as invalid, which makes turn
  // invalid, and won is invalid too before a game is won.
  EXPECT_FALSE(game.IsValid("endless"));
  // Registering has to come to an end as well, although turn leads back to itself.
  const auto subscription =
      game.requirements->RegisterToValidityChange("turn", [](const std::string&, const RequirementValidity&) {});
  // The question about endless above names this group; registering for turn meets turn again and
  // names that one.
  EXPECT_TRUE(game.test.Logged("The requirement group endless contains itself"));
  game.counters->FinishGame(true);
  // Won decides for the OR group, so the loop in its other member no longer matters.
  EXPECT_TRUE(game.IsValid("endless"));
}

TEST_F(RequirementsServiceTest, OneGroupOfATestIsThePlayersForGood) {
  // Three starts in one folder. The first picks B, the second must find the same pick, and in the
  // third B is gone from the document, so the pick moves to C.
  for (const char* group : {"T_B", "T_B", "T_C"}) {
    std::string document = kDocument;
    // The 16 characters are the length of the whole pair of name and value, quotes included.
    if (group == std::string("T_C")) document.replace(document.find(R"("abGroupId": "B")"), 16, R"("abGroupId": "C")");
    RequirementsGame game(folder, std::make_unique<engine::SteppedClock>(), document);
    const auto tests = Serve<AbTestingService>(game.test);
    game.Begin();
    for (const char* id : {"T_A", "T_B", "T_C"}) {
      // Asks the map first, because groups that weren't picked may not be known, and asking for an
      // unknown id logs an error.
      EXPECT_EQ(game.requirements->RequirementMap().contains(id) && game.IsValid(id), std::string(id) == group) << id;
    }
    EXPECT_EQ(tests->AbTestingPicks().size(), 1u);
    // Writes the pick to the folder, where the next round looks for it.
    game.store->Save();
  }
}

TEST(RequirementValidityTest, GroupsAnswerAsTheMemberThatDecides) {
  struct Case {
    RequirementGroupType type;
    std::vector<RequirementValidity> members;
    int64_t moment;
    bool isValid;
  };
  const auto valid = [](int64_t moment) { return RequirementValidity{"a", true, moment}; };
  const auto invalid = [](int64_t moment) { return RequirementValidity{"a", false, moment}; };
  const auto AND = RequirementGroupType::AND, OR = RequirementGroupType::OR;
  // Moments are told apart by number, since all members share the id a. In the case of AND with
  // valid 1000, invalid 9000 and valid 1, the invalid member takes over and the later valid one
  // changes nothing, though its moment is earlier.
  for (const Case& given :
       {Case{AND, {valid(5000), valid(3000)}, 3000, true}, Case{AND, {valid(5000), valid(-1)}, -1, true},
        Case{AND, {invalid(1000), invalid(-1), invalid(2000)}, 2000, false},
        Case{AND, {invalid(1000), invalid(2000), invalid(-1)}, -1, false},
        Case{AND, {valid(1000), invalid(9000), valid(1)}, 9000, false}, Case{AND, {}, -1, true},
        Case{OR, {invalid(1000), invalid(2000)}, 2000, false}, Case{OR, {invalid(-1), invalid(2000)}, -1, false},
        Case{OR, {RequirementValidity::DefaultInvalid, invalid(1000)}, 1000, false},
        Case{OR, {invalid(1), valid(1000), valid(-1)}, -1, true}, Case{OR, {}, -1, false}}) {
    // Goes through Merge, so the choice between AND and OR is tested along with the two walks.
    const RequirementValidity merged = RequirementValidity::Merge(given.members, given.type);
    EXPECT_EQ(merged.ValidityTimestamp, given.moment);
    EXPECT_EQ(merged.IsValid, given.isValid);
  }
}

TEST(ComparatorRequirementDtoTest, TextsAreComparedInTheirOwnWay) {
  engine::TestApp test;
  const auto compares = [](Comparator comparator, std::optional<std::string_view> text) {
    // The value compared with is b in each case.
    return StringComparatorRequirementDto("id", "type", "", "key", comparator, "b").IsValid(text);
  };
  EXPECT_TRUE(compares(Comparator::EQUAL, "abc"));
  // A missing text is unequal to any value.
  EXPECT_TRUE(compares(Comparator::NOT_EQUAL, std::nullopt));
  // For texts >= isn't fulfilled by the same text, unlike for numbers, where the test of the level
  // counts 3 as reached.
  EXPECT_FALSE(compares(Comparator::GREATER_THAN_OR_EQUAL, "b"));
  EXPECT_TRUE(compares(Comparator::LESS_THAN, "a"));
  const auto odd = engine::FromJson<IntComparatorRequirementDto>(R"({"comparator": "=<", "value": 1})");
  // The comparator can't be parsed, so even 1 against 1 is refused and the error is logged.
  EXPECT_FALSE(odd.IsValid(1));
  EXPECT_TRUE(test.Logged("Failed to parse comparator: =<", engine::LogKind::Error));
}

}  // namespace
}  // namespace vantor
