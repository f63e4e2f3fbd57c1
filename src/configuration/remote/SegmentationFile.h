#pragma once

#include <optional>

#include "configuration/remote/AbGroupPickHistory.h"
#include "configuration/remote/Segment.h"
#include "engine/base/Clock.h"

namespace vantor {

class ADateService;

// Which revision of which part a settings document was put together from.
struct ModuleConfigTuple {
  static void Describe(engine::TypeBuilder& type);

  std::string moduleId, moduleConfigId;
  int moduleConfigRevision = 0;
};

// The settings of everybody whom its filter fits, unless he takes part in an A/B test.
struct Baseline {
  static void Describe(engine::TypeBuilder& type);

  std::string baselineId;
  SegmentFilter segmentFilter;
  int priority = 0;
  std::vector<ModuleConfigTuple> configs;
  std::string url;  // of the settings document
  std::string baselineTag;
};

struct AbGroup {
  static void Describe(engine::TypeBuilder& type);

  std::string groupId, name;
  int weight = 0;  // its chance among the test's groups
  std::vector<ModuleConfigTuple> configs;
  std::string url;  // of the settings document
};

struct AbTest {
  static void Describe(engine::TypeBuilder& type);
  bool IsLive() const { return status.empty() || status == "live"; }
  std::optional<engine::UtcTime> LaunchDate() const;
  const AbGroup* DrawGroup() const;  // none when no group has a weight

  std::string abTestId, name;
  bool onlyNewUsers = false;
  SegmentFilter segmentFilter;
  int affectedPopulationRate = 0;  // per cent of those whom it is offered to
  std::vector<AbGroup> groups;
  std::string status;
  std::string launchDate;  // ISO 8601, of the device's time zone when it names none; empty for no date
};

// Decides which settings document a device gets. What is unusual goes to the issues, by codes that analytics counts.
struct SegmentationFile {
  using Issues = std::vector<std::string>;
  struct FoundAbGroup {
    const AbTest* test;
    const AbGroup* group;
  };
  static void Describe(engine::TypeBuilder& type);

  // The forced baseline, or of those that match the last one with the highest priority.
  const Baseline* PickBaseline(const Segment& segment, Issues& issues) const;
  // The forced group; or one roll decides over all tests that the player hasn't been offered yet, each of which is
  // written into his history. He joins one at most.
  std::optional<AbGroupPick> PickAbGroup(DataCache& dataCache, ADateService& dateService, const Segment& segment,
                                         Issues& issues) const;
  // Whether the test of a pick is still there for this device, running or not.
  bool IsAbStillValid(const AbGroupPick& pick, const Segment& segment, Issues& issues) const;
  std::optional<FoundAbGroup> TryGetAbGroup(std::string_view abTestId, std::string_view abGroupId,
                                            const Segment& segment, bool ignoreStatus) const;
  const Baseline* TryGetBaseline(std::string_view baselineId) const;

  std::optional<std::vector<Baseline>> baselines;
  std::optional<std::vector<AbTest>> abTests;
};

}  // namespace vantor
