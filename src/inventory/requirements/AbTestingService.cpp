/*
 * Draws the player into a group of each A/B test and keeps the result across starts. AsyncInit
 * reads the tests from the remote settings and the earlier picks from the cache, draws where a
 * valid pick is lacking, and then injects one requirement for each group. The controller at the
 * end answers such a requirement by comparing its group with the player's pick. All access to
 * picks needs AsyncInit to have run, since it creates the list.
 */
#include "inventory/requirements/AbTestingService.h"

#include <algorithm>

#include "configuration/remote/IRemoteSettings.h"
#include "core/services/GetService.h"
#include "core/services/ServicesManager.h"
#include "core/values/ListExtension.h"
#include "core/values/WeightedRandom.h"
#include "engine/types/Describe.h"
#include "framework/analytics/AnalyticsService.h"
#include "inventory/requirements/RequirementsService.h"
#include "player/store/DataCache.h"

namespace vantor {

namespace {

// Together with the struct below this mirrors the nesting in the settings: "scheduler" holds
// "abTests", which lists one entry for each group, not for each test.
struct AbTestingModuleDto {
  static void Describe(engine::TypeBuilder& type) {
    type.Class<AbTestingModuleDto>().Field("abTests", &AbTestingModuleDto::abTests);
  }
  std::vector<AbTestingAbTestDto> abTests;
};

struct AbTestingRemoteSettingsDto {
  static void Describe(engine::TypeBuilder& type) {
    type.Class<AbTestingRemoteSettingsDto>().Field("scheduler", &AbTestingRemoteSettingsDto::scheduler);
  }
  AbTestingModuleDto scheduler;
};

// ["first", "second"]
std::string ListText(const std::vector<AbTestingPick>& picks, std::string AbTestingPick::* text) {
  std::string list = "[";
  for (const AbTestingPick& pick : picks) {
    // Only the opening bracket is there before the first entry, so that one gets no comma. Without
    // picks the result is [].
    if (list.size() > 1) list += ", ";
    list += '"' + pick.*text + '"';
  }
  return list + "]";
}

}  // namespace

void AbTestingAbTestDto::Describe(engine::TypeBuilder& type) {
  type.Class<AbTestingAbTestDto>("Zelkor.Scheduler.AbTestingAbTestDto")
      .Field("abTestId", &AbTestingAbTestDto::abTestId)
      .Field("abGroupId", &AbTestingAbTestDto::abGroupId)
      .Field("weight", &AbTestingAbTestDto::weight);
}

void AbTestingPick::Describe(engine::TypeBuilder& type) {
  type.Class<AbTestingPick>("Zelkor.Scheduler.AbTestingPick")
      .Field("abTestId", &AbTestingPick::abTestId)
      .Field("abGroupId", &AbTestingPick::abGroupId);
}

void AbTestingService::Describe(engine::TypeBuilder& type) {
  type.Class<AbTestingService>("Zelkor.Scheduler.AbTestingService").Base<IService>().Base<IServiceWithDependencies>();
}

std::vector<const engine::TypeInfo*> AbTestingService::GetDependencyClasses() const {
  auto classes = ServiceTypes<AnalyticsService, DataCache, RequirementsService>();
  // AsyncInit also reads the remote settings, so whatever they depend on has to be started before
  // this service too.
  std::ranges::copy(IRemoteSettings::DependencyClasses(), std::back_inserter(classes));
  return classes;
}

engine::Task<ServiceInitializationResponse> AbTestingService::AsyncInit() {
  engine::Ref<RequirementsService> requirements;
  BindService(_analytics);
  BindService(_dataCache);
  BindService(requirements);
  _abTests = IRemoteSettings::Get<AbTestingRemoteSettingsDto>().scheduler.abTests;
  _picks = _dataCache->GetObject<std::vector<AbTestingPick>>(PICKS_KEY);
  // From here on _picks is never null; the other methods dereference it without a check.
  if (!_picks) _picks = std::make_shared<std::vector<AbTestingPick>>();

  AssignGroups();
  for (const AbTestingAbTestDto& abTest : _abTests) {
    // The id of a requirement is joined from both names, so a group that lacks one of them gets
    // none.
    if (abTest.abTestId.empty() || abTest.abGroupId.empty()) continue;
    requirements->InjectRequirement(AbTestingRequirementDto(abTest));
  }
  co_return ServiceInitializationResponse::Success;
}

// Keeps a pick as long as its group is still in the settings, even if weights have changed. A
// player in B stays there with groups A and B; if the settings now list A and C, the pick is
// dropped and a new one drawn. Picks of tests that are no longer listed aren't touched.
void AbTestingService::AssignGroups() {
  bool isChanged = false;
  for (const auto& [abTestId, groups] : GroupBy(_abTests, &AbTestingAbTestDto::abTestId)) {
    if (const AbTestingPick* pick = FindPick(abTestId)) {
      if (std::ranges::count(groups, pick->abGroupId, &AbTestingAbTestDto::abGroupId) > 0) continue;
      // Removes every pick of the test, not just the one that was found. pick points into this
      // vector and must not be used afterwards.
      std::erase_if(*_picks, [&](const AbTestingPick& old) { return old.abTestId == abTestId; });
    }
    _picks->push_back({abTestId, WeightedRandom::GetRandom(groups)->abGroupId});
    isChanged = true;
  }
  // Sent at each start, whether or not something was drawn. Both lists run over the same picks in
  // the same order, so the entries at one position belong together.
  _analytics->SendEvent("ab_testing_init_end", {{"ab_test_names", ListText(*_picks, &AbTestingPick::abTestId)},
                                                {"ab_group_names", ListText(*_picks, &AbTestingPick::abGroupId)}});
  if (isChanged) StorePicks();
}

void AbTestingService::StorePicks() { _dataCache->SetObject(PICKS_KEY, _picks, true); }

// The pointer leads into the list of picks and holds only until something is added or erased. The
// caller may change the pick through it, although the method is const, because the list lies
// behind a shared pointer.
AbTestingPick* AbTestingService::FindPick(std::string_view abTestId) const {
  // Of several the last one counts.
  const auto found = std::find_if(_picks->rbegin(), _picks->rend(),
                                  [&](const AbTestingPick& pick) { return pick.abTestId == abTestId; });
  return found != _picks->rend() ? &*found : nullptr;
}

std::optional<std::string> AbTestingService::GetAbGroupId(std::string_view abTestId) const {
  const AbTestingPick* pick = FindPick(abTestId);
  return pick != nullptr ? std::optional(pick->abGroupId) : std::nullopt;
}

// Changes the pick that counts, or adds one, and stores it at once. The group isn't checked
// against the settings here: at the next start AssignGroups replaces it if the test is listed
// without that group.
void AbTestingService::ForceAbGroupId(const std::string& abTestId, const std::string& abGroupId) {
  if (abTestId.empty() || abGroupId.empty()) return;
  if (AbTestingPick* pick = FindPick(abTestId)) {
    pick->abGroupId = abGroupId;
  } else {
    _picks->push_back({abTestId, abGroupId});
  }
  StorePicks();
}

// --- requirements ---

AbTestingRequirementDto::AbTestingRequirementDto(AbTestingAbTestDto abTest)
    : RequirementDto(abTest.abTestId + "_" + abTest.abGroupId, AbTestRequirementController::REQUIREMENT_TYPE),
      AbTest(std::move(abTest)) {}

void AbTestingRequirementDto::Describe(engine::TypeBuilder& type) {
  type.Class<AbTestingRequirementDto>("Zelkor.Scheduler.AbTestingRequirementDto").Base<RequirementDto>();
}

void AbTestRequirementController::Describe(engine::TypeBuilder& type) {
  type.Class<AbTestRequirementController>("Zelkor.Scheduler.AbTestRequirementController")
      .Base<IRequirementController>();
}

// Called when all services have started, and before the first question reaches GetValidity below.
void AbTestRequirementController::OnDependenciesInitialized() { _abTesting = &*GetService<AbTestingService>(); }

// For a player in group B of "shop", "shop_B" is fulfilled and "shop_A" isn't. Without a pick the
// optional is empty, which equals no group, so no requirement of that test is fulfilled.
RequirementValidity AbTestRequirementController::GetValidity(const AbTestingRequirementDto& requirement) {
  return requirement.Answer(_abTesting->GetAbGroupId(requirement.AbTest.abTestId) == requirement.AbTest.abGroupId);
}

}  // namespace vantor
