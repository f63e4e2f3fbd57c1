/*
 * Tells developers which remote configuration the device uses and offers commands to log, refresh,
 * force or delete it. The getters combine two sources: the choice stored in the local data cache,
 * which holds ids, and the service's segmentation file, where those ids are looked up for names
 * and module configs. When the service runs on the shipped asset, the type, id and name describe
 * the default baseline and the stored choice is passed over. A missing service or choice yields a
 * placeholder text in the getters, while the commands do nothing or log an error.
 */
#include "devtools/liveops/RemoteSettingsCommands.h"

#include <algorithm>

#include "configuration/remote/CachedRemoteFile.h"
#include "configuration/remote/ForcedConfig.h"
#include "configuration/remote/PickedConfig.h"
#include "configuration/remote/RemoteSettingsConfig.h"
#include "configuration/remote/RemoteSettingsService.h"
#include "core/services/GetService.h"
#include "core/values/StringExtensions.h"
#include "engine/base/App.h"
#include "engine/base/Format.h"
#include "engine/base/LogConsole.h"
#include "engine/types/Describe.h"
#include "framework/storage/DataCacheLocal.h"

namespace vantor {

using engine::Format;

namespace {

// Shown by the getters in place of a value that isn't there.
constexpr const char* kNothing = "Ø";

// A text in the document by which developers know it again.
struct DebugDto {
  static void Describe(engine::TypeBuilder& type) {
    type.Class<DebugDto>().Field("controlString", &DebugDto::controlString);
  }
  std::string controlString = kNothing;
};
struct RemoteSettingsDebugDto {
  static void Describe(engine::TypeBuilder& type) {
    type.Class<RemoteSettingsDebugDto>().Field("debug", &RemoteSettingsDebugDto::debug);
  }
  DebugDto debug;
};

// Without a service this is false, so the getters go on to the stored choice.
bool IsShipped() {
  const auto service = TryGetService<RemoteSettingsService>();
  return service && service->RemoteSettingsSource() == REMOTE_FILE_SOURCE::SHIPPED_ASSET;
}

// One of type NONE when there is none.
PickedConfig Picked() {
  const auto store = TryGetService<DataCacheLocal>();
  const auto picked = store ? PickedConfig::Get(*store) : nullptr;
  return picked ? *picked : PickedConfig();
}

// Where the choice stands in the file of all; none, when it has been taken out since.
const Baseline* FindBaseline(const PickedConfig& picked) {
  const auto service = TryGetService<RemoteSettingsService>();
  return service && service->SegmentationFile().baselines
             ? service->SegmentationFile().TryGetBaseline(picked.baselineId)
             : nullptr;
}
// Test and group are both set or both null. The pointers lead to the elements in the file and
// aren't copies.
SegmentationFile::FoundAbGroup FindAbGroup(const PickedConfig& picked) {
  const auto service = TryGetService<RemoteSettingsService>();
  if (!service || !service->SegmentationFile().abTests) return {};
  for (const AbTest& test : *service->SegmentationFile().abTests) {
    const auto group = std::ranges::find(test.groups, picked.abGroupId, &AbGroup::groupId);
    // The test must match as well as the group, since a group of the same id in another test isn't
    // the one picked.
    if (test.abTestId == picked.abTestId && group != test.groups.end()) return {&test, &*group};
  }
  return {};
}

// Empty without any bound, which NameOf then drops. With "1.2" and "2.0" it's "From 1.2 to 2.0",
// with only the lower one "After 1.2".
std::string VersionsOf(const SegmentFilter& filter) {
  if (filter.minVersion.empty()) return filter.maxVersion.empty() ? "" : "Before " + filter.maxVersion;
  return filter.maxVersion.empty() ? "After " + filter.minVersion
                                   : "From " + filter.minVersion + " to " + filter.maxVersion;
}

std::string CountriesOf(const SegmentFilter& filter) {
  if (filter.countries.empty()) return {};
  constexpr size_t kMostNamed = 3;
  return (filter.isCountriesWhitelist ? "" : "WW \\ ") + (filter.countries.size() <= kMostNamed
                                                              ? Joined(filter.countries, " & ")
                                                              : Format("{0} Countries", filter.countries.size()));
}

}  // namespace

void RemoteSettingsCommands::Describe(engine::TypeBuilder& type) {
  type.Class<RemoteSettingsCommands>("Zelkor.RemoteSettingsNS.RemoteSettingsCommands")
      .Base<Component>()
      .Option("ExposeClass")
      .Field("_selector", &RemoteSettingsCommands::_selector)
      .Option("Required")
      .Property("GetPickedConfigType", &RemoteSettingsCommands::GetPickedConfigType)
      .Option("ExposeProperty")
      .Property("PickedConfigId", &RemoteSettingsCommands::PickedConfigId)
      .Option("ExposeProperty")
      .Property("PickedConfigName", &RemoteSettingsCommands::PickedConfigName)
      .Option("ExposeProperty")
      .Property("IsConfigForced", &RemoteSettingsCommands::IsConfigForced)
      .Option("ExposeProperty")
      .Property("RemoteSettingsSource", &RemoteSettingsCommands::RemoteSettingsSource)
      .Option("ExposeProperty")
      .Property("ControlString", &RemoteSettingsCommands::ControlString)
      .Option("ExposeProperty")
      .Operation("LogConfigs", &RemoteSettingsCommands::LogConfigs)
      .Option("ExposeMethod")
      .Operation("ForceRefreshAndRestartGame", &RemoteSettingsCommands::ForceRefreshAndRestartGame)
      .Option("ExposeMethod")
      .Operation("DeleteCachedConfigsAndQuit", &RemoteSettingsCommands::DeleteCachedConfigsAndQuit)
      .Option("ExposeMethod")
      .Operation("ResetService", &RemoteSettingsCommands::ResetService)
      .Option("ExposeMethod")
      .Operation("ForceConfig", &RemoteSettingsCommands::ForceConfig)
      .Option("ExposeMethod")
      .Option("AutoCloseEditor");
}

std::string RemoteSettingsCommands::NameOf(const Baseline& baseline) {
  const SegmentFilter& filter = baseline.segmentFilter;
  const auto isFor = [&](const char* name) {
    return std::ranges::find(filter.environments, name) != filter.environments.end();
  };
  std::vector<std::string> parts;
  // One platform alone is worth naming, and any other than "ios" is called Android. With none or
  // several the part is left out.
  if (filter.platforms.size() == 1) parts.emplace_back(filter.platforms[0] == "ios" ? "iOS" : "Android");
  // A filter for neither environment is known by its tag alone, whatever was gathered before.
  if (!isFor("prod") && !isFor("dev")) return baseline.baselineTag;
  // A baseline for both environments gets no such part, as it would tell nothing apart.
  if (isFor("prod") != isFor("dev")) parts.emplace_back(isFor("prod") ? "Prod" : "Dev");
  parts.push_back(VersionsOf(filter));
  parts.push_back(CountriesOf(filter));
  // Parts without a restriction came back empty and would leave stray separators. If none remain,
  // the baseline is for "All".
  std::erase(parts, "");
  return parts.empty() ? "All" : Joined(parts, " | ");
}

// --- what the device has ---

std::string RemoteSettingsCommands::GetPickedConfigType() const {
  return IsShipped() ? "BASELINE" : Picked().ConfigTypeString();
}

std::string RemoteSettingsCommands::PickedConfigId() const {
  if (IsShipped()) return RemoteSettingsConfig::Instance()->defaultBaselineId;
  const PickedConfig picked = Picked();
  // An A/B test needs both ids to be found again, so they are shown as a pair.
  if (picked.configType == CONFIG_TYPE::AB_TEST) return picked.abTestId + " / " + picked.abGroupId;
  return picked.configType == CONFIG_TYPE::BASELINE ? picked.baselineId : kNothing;
}

std::string RemoteSettingsCommands::PickedConfigName() const {
  if (IsShipped()) return RemoteSettingsConfig::Instance()->defaultBaselineName;
  const PickedConfig picked = Picked();
  if (picked.configType == CONFIG_TYPE::AB_TEST) {
    const auto [test, group] = FindAbGroup(picked);
    // The choice is stored on the device, so its ids may be absent from the present file; that
    // gets a text of its own, apart from having no choice at all.
    return group != nullptr ? test->name + " / " + group->name : "Ab Test & Ab Group not found";
  }
  if (picked.configType != CONFIG_TYPE::BASELINE) return kNothing;
  const Baseline* baseline = FindBaseline(picked);
  return baseline != nullptr ? NameOf(*baseline) : "Baseline not found";
}

// Forcing either kind is enough.
bool RemoteSettingsCommands::IsConfigForced() const { return ForcedConfig::Baseline() || ForcedConfig::AbGroup(); }

std::string RemoteSettingsCommands::RemoteSettingsSource() const {
  const auto service = TryGetService<RemoteSettingsService>();
  return service ? engine::EnumText(service->RemoteSettingsSource()) : kNothing;
}

std::string RemoteSettingsCommands::ControlString() const {
  return IRemoteSettings::Get<RemoteSettingsDebugDto>().debug.controlString;
}

// --- commands ---

void RemoteSettingsCommands::LogConfigs() {
  // At most one of baseline and group is set, and the configs come from that one. A choice of
  // another type without a group isn't reported by itself but ends at "Configs not found".
  const PickedConfig picked = Picked();
  const bool isBaseline = picked.configType == CONFIG_TYPE::BASELINE;
  const Baseline* baseline = isBaseline ? FindBaseline(picked) : nullptr;
  const AbGroup* group = isBaseline ? nullptr : FindAbGroup(picked).group;
  if (isBaseline && baseline == nullptr) {
    return engine::LogError(Format("Baseline not found \"{0}\"", picked.baselineId));
  }
  if (picked.configType == CONFIG_TYPE::AB_TEST && group == nullptr) {
    return engine::LogError(
        Format("Ab Test & Ab Group not found \"{0}\" / \"{1}\"", picked.abTestId, picked.abGroupId));
  }
  const std::vector<ModuleConfigTuple> configs = baseline != nullptr ? baseline->configs
                                                 : group != nullptr  ? group->configs
                                                                     : std::vector<ModuleConfigTuple>();
  if (configs.empty()) return engine::LogError("Configs not found");
  std::string text;
  for (const ModuleConfigTuple& config : configs) {
    text += Format("Module : \"{0}\" // Config : \"{1}\" // Revision : \"{2}\"\n", config.moduleId,
                   config.moduleConfigId, config.moduleConfigRevision);
  }
  engine::LogInfo(text);
}

void RemoteSettingsCommands::ForceRefreshAndRestartGame() {
  // The refresh is a task that is let go here, so the command doesn't wait for its end.
  if (const auto service = GetService<RemoteSettingsService>()) service->ForceRefresh().Forget();
}

void RemoteSettingsCommands::DeleteCachedConfigsAndQuit() {
  const auto store = GetService<DataCacheLocal>();
  if (!store) return;
  std::vector<std::string> keys{"RemoteSettingsSegmentationFile", "RemoteSettingsAbGroupPickHistory",
                                "RemoteSettingsPickedConfig"};
  // The picked config is read before anything is deleted, because it tells the key under which its
  // own content is cached.
  if (const auto picked = PickedConfig::Get(*store)) keys.insert(keys.begin(), picked->localCacheKey);
  const auto deleted = std::ranges::count_if(keys, [&](const std::string& key) { return store->DeleteKey(key); });
  // The three fixed keys and the one of the picked config. The game quits only if each of the four
  // was deleted; without a picked config there are just three keys, so the error is logged
  // instead.
  constexpr int kFiles = 4;
  if (deleted == kFiles) return engine::App::Current().Quit();
  engine::LogError("Config cache not deleted. Resetting all the data is recommended.");
}

void RemoteSettingsCommands::ResetService() {
  if (const auto service = GetService<RemoteSettingsService>()) service->ResetService();
}

void RemoteSettingsCommands::ForceConfig() { engine::SceneObject::Instantiate(*_selector); }

}  // namespace vantor
