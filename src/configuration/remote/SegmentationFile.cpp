/*
 * Reads the rules by which a device gets its settings, and applies them. A/B tests are offered by
 * one random roll over the tests that the device is eligible for, and the history keeps a test
 * from being offered twice; baselines are chosen by filter and priority. A forced choice goes
 * first in both, and falls back to the normal choice when its id isn't found in the lists. The
 * pointers handed out lead into the lists of the file, so they last no longer than its present
 * content.
 */
#include "configuration/remote/SegmentationFile.h"

#include <algorithm>
#include <climits>

#include "configuration/remote/ForcedConfig.h"
#include "core/log/ZelLog.h"
#include "engine/base/Random.h"
#include "engine/types/Describe.h"
#include "framework/time/ADateService.h"
#include "framework/time/IsoDate.h"

namespace vantor {

namespace {

// Gives the first item with this id, or null.
template <class Item>
const Item* FindById(const std::vector<Item>& items, std::string Item::* id, std::string_view wanted) {
  const auto found = std::ranges::find(items, wanted, id);
  return found != items.end() ? &*found : nullptr;
}

}  // namespace

// --- records ---

void ModuleConfigTuple::Describe(engine::TypeBuilder& type) {
  type.Class<ModuleConfigTuple>()
      .Field("moduleId", &ModuleConfigTuple::moduleId)
      .Field("moduleConfigId", &ModuleConfigTuple::moduleConfigId)
      .Field("moduleConfigRevision", &ModuleConfigTuple::moduleConfigRevision);
}

void Baseline::Describe(engine::TypeBuilder& type) {
  type.Class<Baseline>()
      .Field("baselineId", &Baseline::baselineId)
      .Field("segmentFilter", &Baseline::segmentFilter)
      .Field("priority", &Baseline::priority)
      .Field("configs", &Baseline::configs)
      .Field("url", &Baseline::url)
      .Field("baselineTag", &Baseline::baselineTag);
}

void AbGroup::Describe(engine::TypeBuilder& type) {
  type.Class<AbGroup>()
      .Field("groupId", &AbGroup::groupId)
      .Field("name", &AbGroup::name)
      .Field("weight", &AbGroup::weight)
      .Field("configs", &AbGroup::configs)
      .Field("url", &AbGroup::url);
}

void AbTest::Describe(engine::TypeBuilder& type) {
  type.Class<AbTest>()
      .Field("abTestId", &AbTest::abTestId)
      .Field("name", &AbTest::name)
      .Field("onlyNewUsers", &AbTest::onlyNewUsers)
      .Field("segmentFilter", &AbTest::segmentFilter)
      .Field("affectedPopulationRate", &AbTest::affectedPopulationRate)
      .Field("groups", &AbTest::groups)
      .Field("status", &AbTest::status)
      .Field("launchDate", &AbTest::launchDate);
}

// A list that the JSON doesn't name stays without a value, which the methods below tell apart from
// an empty list.
void SegmentationFile::Describe(engine::TypeBuilder& type) {
  type.Class<SegmentationFile>()
      .Field("baselines", &SegmentationFile::baselines)
      .Field("abTests", &SegmentationFile::abTests);
}

// --- A/B tests ---

std::optional<engine::UtcTime> AbTest::LaunchDate() const { return ParseIsoMoment(launchDate); }

// Draws a group in proportion to the weights. With weights 1 and 3, a draw of 0 gives the first
// group; 1, 2 and 3 give the second, as 1 - 1 = 0 isn't below 0 yet but 0 - 3 is. A weight of 0
// isn't drawn, and without groups the result is null.
const AbGroup* AbTest::DrawGroup() const {
  // Summed in 64 bits, then limited to what Range can take as an int.
  int64_t total = 0;
  for (const AbGroup& group : groups) total += group.weight;
  int64_t left = engine::SharedRandom().Range(0, static_cast<int>(std::clamp<int64_t>(total, 0, INT_MAX)));
  for (const AbGroup& group : groups) {
    left -= group.weight;
    if (left < 0) return &group;
  }
  return nullptr;
}

std::optional<AbGroupPick> SegmentationFile::PickAbGroup(DataCache& dataCache, ADateService& dateService,
                                                         const Segment& segment, Issues& issues) const {
  const int64_t timestamp = dateService.TimestampMillisecondsUtc();
  if (const auto forced = ForcedConfig::AbGroup()) {
    issues.emplace_back("FORCING_AB_TEST");
    if (!abTests) {
      ZelLog::Error("Cannot find Forced Ab Group because this game has no Ab Tests.");
      issues.emplace_back("FORCED_AB_TEST_NOT_FOUND_NULL_AB_TESTS");
      return std::nullopt;
    }
    // A forced group may belong to a test that isn't live, but the segment filter still counts. It
    // is returned without an entry in the history.
    if (TryGetAbGroup(forced->abTestId, forced->abGroupId, segment, true)) {
      return AbGroupPick{forced->abTestId, forced->abGroupId, false, timestamp};
    }
    // Goes on to the normal draw.
    issues.emplace_back("FORCED_AB_TEST_NOT_FOUND");
  }
  if (!abTests) return std::nullopt;

  const auto history = AbGroupPickHistory::Get(dataCache);
  const engine::UtcTime now = dateService.UtcNow();
  std::optional<AbGroupPick> pick;
  // One roll serves all tests, so their rates add up. With rates of 20 and 50, a roll of 30 leaves
  // 10 after the first test and -40 after the second, which is the hit.
  int64_t roll = engine::SharedRandom().Range(0, 100);
  for (const AbTest& test : *abTests) {
    // A launch date without a value compares as less than now, so such a test counts as launched.
    // Tests skipped here use up nothing of the roll.
    if (!test.IsLive() || (test.onlyNewUsers && !segment.IsNewUser) || test.LaunchDate() > now ||
        history->Contains(test.abTestId) || !test.segmentFilter.Matches(segment)) {
      continue;
    }
    roll -= test.affectedPopulationRate;
    if (pick || roll >= 0) {
      // Passed over, or too late because another test was hit. The entry without a group keeps
      // this test from being offered again at a later start.
      history->abGroupPicks.push_back({test.abTestId, "", false, timestamp});
    } else if (const AbGroup* group = test.DrawGroup()) {
      pick = AbGroupPick{test.abTestId, group->groupId, false, timestamp};
      history->abGroupPicks.push_back(*pick);
    }
  }
  // Stored even when nothing was added, because the presence of this key marks the device as a
  // known user from the next start on.
  AbGroupPickHistory::Set(dataCache, history);
  return pick;
}

// Checks the id and the filter but not the status, which TryGetAbGroup looks at. The issue is
// added when no test has the id; a test that no longer fits the device fails without one.
bool SegmentationFile::IsAbStillValid(const AbGroupPick& pick, const Segment& segment, Issues& issues) const {
  if (!abTests) return false;
  bool isThere = false;
  for (const AbTest& test : *abTests) {
    if (test.abTestId != pick.abTestId) continue;
    if (test.segmentFilter.Matches(segment)) return true;
    isThere = true;
  }
  if (!isThere) issues.emplace_back("PICKED_AB_TEST_NOT_FOUND");
  return false;
}

std::optional<SegmentationFile::FoundAbGroup> SegmentationFile::TryGetAbGroup(std::string_view abTestId,
                                                                              std::string_view abGroupId,
                                                                              const Segment& segment,
                                                                              bool ignoreStatus) const {
  if (!abTests) {
    ZelLog::Error("Cannot find Ab Group because this game has no Ab Tests.");
    return std::nullopt;
  }
  for (const AbTest& test : *abTests) {
    // Leaving out the status doesn't leave out the filter. The search goes on after a test that
    // lacks the group, in case another has the same id.
    if (test.abTestId != abTestId || !(ignoreStatus || test.IsLive()) || !test.segmentFilter.Matches(segment)) continue;
    if (const AbGroup* group = FindById(test.groups, &AbGroup::groupId, abGroupId)) return FoundAbGroup{&test, group};
  }
  return std::nullopt;
}

// --- baselines ---

const Baseline* SegmentationFile::PickBaseline(const Segment& segment, Issues& issues) const {
  if (const auto forced = ForcedConfig::Baseline()) {
    issues.emplace_back("FORCING_BASELINE");
    if (!baselines) {
      ZelLog::Error("Cannot find Forced Baseline because this game has no Baselines.");
      issues.emplace_back("FORCED_BASELINE_NOT_FOUND_NULL_BASELINES");
      return nullptr;
    }
    // A forced baseline is taken whatever its filter says. If the id is unknown, the normal choice
    // below decides.
    if (const Baseline* baseline = TryGetBaseline(*forced)) return baseline;
    issues.emplace_back("FORCED_BASELINE_NOT_FOUND");
  } else if (!baselines) {
    ZelLog::Error("This game has no baseline setup. That's not normal.");
    issues.emplace_back("BASELINE_NOT_FOUND_NULL_BASELINES");
    return nullptr;
  }
  const Baseline* best = nullptr;
  for (const Baseline& baseline : *baselines) {
    // Among equal priorities the later one wins: of three matching baselines with 1, 5 and 5, the
    // third is taken. The result stays null when none matches.
    const bool isBetter = best == nullptr || baseline.priority >= best->priority;
    if (isBetter && baseline.segmentFilter.Matches(segment)) best = &baseline;
  }
  return best;
}

// Null stands both for an unknown id and for a file without baselines; the second is logged.
const Baseline* SegmentationFile::TryGetBaseline(std::string_view baselineId) const {
  if (baselines) return FindById(*baselines, &Baseline::baselineId, baselineId);
  ZelLog::Error("Cannot find this baseline because this game has no Baselines.");
  return nullptr;
}

}  // namespace vantor
