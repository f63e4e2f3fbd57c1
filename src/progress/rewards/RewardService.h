#pragma once

#include <optional>

#include "core/services/Service.h"
#include "core/values/OrderedMap.h"
#include "progress/rewards/RewardConfigSO.h"
#include "progress/rewards/RewardTemplate.h"

namespace vantor {

class GameConfigService;

// Makes the rewards that the configuration names.
class RewardService : public engine::Shared, public IService, public IServiceWithDependencies {
 public:
  static void Describe(engine::TypeBuilder& type);

  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override;

  bool HasReward(std::string_view id) const { return _configRewardTemplates.contains(id); }
  // A new one, with new luck; none when there is no such reward.
  std::optional<Reward> GetReward(std::string_view id) const;

  int GetGroupPriority(RewardGroup group) const { return _config->GetPriority(group); }
  const RewardConfigSO::GroupSettings& GetGroupSettings(RewardGroup group) const { return _config->GetSettings(group); }
  // Below 0 when the first one is shown first, and 0 when it doesn't matter.
  int CompareResources(const ARewardResource& a, const ARewardResource& b) const;

 private:
  void ParseConfig();

  engine::Ref<GameConfigService> _gameConfigService;
  engine::Ptr<RewardConfigSO> _config;
  OrderedMap<std::string, RewardTemplate> _configRewardTemplates;
  engine::Ref<engine::SceneObject> _consoleCommands;
};

}  // namespace vantor
