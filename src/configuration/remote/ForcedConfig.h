#pragma once

#include <optional>
#include <string>

namespace vantor {

// A developer's choice in place of the one that fits the device: one baseline, or one group of an A/B test. It lasts
// over restarts until it is cleared.
struct ForcedConfig {
  struct AbGroupIds {
    std::string abTestId, abGroupId;
  };
  static std::optional<std::string> Baseline();
  static std::optional<AbGroupIds> AbGroup();

  static void ForceBaseline(std::string baselineId);
  static void ForceAbGroup(std::string abTestId, std::string abGroupId);
  static void ClearForced();
};

}  // namespace vantor
