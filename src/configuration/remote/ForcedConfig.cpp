/*
 * Stores a forced choice in the Preferences, under one key for a baseline and two for an A/B
 * group. Both Force methods clear all three keys before they write, so a baseline and a group are
 * not in force together.
 */
#include "configuration/remote/ForcedConfig.h"

#include "engine/system/Preferences.h"

namespace vantor {

namespace {

constexpr const char* kBaselineKey = "RemoteSettingsForcedBaseline";
constexpr const char* kAbTestKey = "RemoteSettingsForcedAbTest";
constexpr const char* kAbGroupKey = "RemoteSettingsForcedAbGroup";

engine::Preferences& Preferences() { return engine::Preferences::Current(); }

}  // namespace

std::optional<std::string> ForcedConfig::Baseline() {
  if (!Preferences().HasKey(kBaselineKey)) return std::nullopt;
  return Preferences().GetString(kBaselineKey);
}

std::optional<ForcedConfig::AbGroupIds> ForcedConfig::AbGroup() {
  // Half a pair counts as no choice.
  if (!Preferences().HasKey(kAbTestKey) || !Preferences().HasKey(kAbGroupKey)) return std::nullopt;
  return AbGroupIds{Preferences().GetString(kAbTestKey), Preferences().GetString(kAbGroupKey)};
}

void ForcedConfig::ForceBaseline(std::string baselineId) {
  // Without this, a group forced earlier would still be found by AbGroup() next to the new
  // baseline.
  ClearForced();
  Preferences().SetString(kBaselineKey, std::move(baselineId));
}

void ForcedConfig::ForceAbGroup(std::string abTestId, std::string abGroupId) {
  ClearForced();
  Preferences().SetString(kAbTestKey, std::move(abTestId));
  Preferences().SetString(kAbGroupKey, std::move(abGroupId));
}

void ForcedConfig::ClearForced() {
  for (const char* key : {kBaselineKey, kAbTestKey, kAbGroupKey}) Preferences().DeleteKey(key);
}

}  // namespace vantor
