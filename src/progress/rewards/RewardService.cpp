/*
 * Turns the reward rows of the game configuration into one template per reward id, and makes a new
 * Reward from that template at each request. AsyncInit has to come first: it binds the
 * configuration that ParseConfig reads and sets _config, which the lookups of priorities and
 * settings dereference without a check. GetReward just reads the templates, so asking changes
 * nothing in them.
 */
#include "progress/rewards/RewardService.h"

#include <set>

#include "configuration/game/GameConfigDTO.h"
#include "configuration/game/GameConfigService.h"
#include "core/log/ZelLog.h"
#include "core/services/ServicesManager.h"
#include "engine/scene/Scene.h"
#include "engine/types/Describe.h"
#include "framework/startup/DeveloperTools.h"
#include "progress/rewards/CurrencyService.h"
#include "progress/rewards/RewardsConsoleCommands.h"

namespace vantor {

void RewardService::Describe(engine::TypeBuilder& type) {
  type.Class<RewardService>().Base<IService>().Base<IServiceWithDependencies>();
}

std::vector<const engine::TypeInfo*> RewardService::GetDependencyClasses() const {
  return ServiceTypes<GameConfigService, CurrencyService>();
}

engine::Task<ServiceInitializationResponse> RewardService::AsyncInit() {
  BindService(_gameConfigService);
  _config = RewardConfigSO::Instance();
  if (!_config) _config = engine::New<RewardConfigSO>();
  if (kDeveloperTools) {
    _consoleCommands = engine::SceneObject::Create("Rewards ConsoleCommands");
    _consoleCommands->Add<RewardsConsoleCommands>();
    engine::SceneWorld::Current().KeepForever(*_consoleCommands);
  }
  ParseConfig();
  co_return ServiceInitializationResponse::Success;
}

void RewardService::ResetService() {
  _configRewardTemplates.clear();
  if (_consoleCommands) engine::Destroy(_consoleCommands);
}

void RewardService::ParseConfig() {
  const EconomyConfigDTO& economy = _gameConfigService->GameConfig().economy;
  _configRewardTemplates.clear();
  std::set<std::string> groupsToCome;
  for (const RewardsConfigDTO& row : economy.rewards) {
    // Rows of one id share a template even when rows of others stand between them. try_emplace
    // leaves an existing one as it is, so the box is set by the first row. An id whose rows are
    // all skipped still has a template, and gives a reward without resources.
    RewardTemplate& reward = _configRewardTemplates.try_emplace(row.id, economy.GetRewardBoxById(row.id)).first->second;
    // A throw costs just this row; those before and after it stay.
    try {
      reward.AddRow(row);
    } catch (const engine::Error& error) {
      ZelLog::Error("A row of the reward " + row.id + " is left out: " + error.Message());
    }
    const auto group = RewardTemplate::FindGroup(row.group);
    if (group && *group != RewardGroup::Invalid && RewardHelper::FindKind(*group) == nullptr) {
      // The set names each such group once, however many rows ask for it.
      groupsToCome.insert(row.group);
    }
  }
  std::string names;
  for (const std::string& name : groupsToCome) names += (names.empty() ? "" : ", ") + name;
  if (!names.empty()) ZEL_LOG(INFO, "Rewards go without what nothing gives yet: " + names);
}

std::optional<Reward> RewardService::GetReward(std::string_view id) const {
  const auto found = _configRewardTemplates.find(id);
  return found != _configRewardTemplates.end() ? std::optional(found->second.Generate()) : std::nullopt;
}

int RewardService::CompareResources(const ARewardResource& a, const ARewardResource& b) const {
  // Compares instead of subtracting, which could overflow for priorities far apart.
  const auto compare = [](int left, int right) { return left < right ? -1 : left > right; };
  if (a.Key().group == b.Key().group) return compare(a.SubGroupPriority(), b.SubGroupPriority());
  return compare(GetGroupPriority(a.Key().group), GetGroupPriority(b.Key().group));
}

}  // namespace vantor
