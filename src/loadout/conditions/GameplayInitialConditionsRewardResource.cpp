/*
 * Turns configured initial conditions into rewards that can be shown and claimed. A reward holds
 * just an id and a count, and looks up its configuration row whenever it needs the priority, the
 * texts or the condition to raise. Claiming passes the count on to the conditions service, which
 * stores it for good.
 */
#include "loadout/conditions/GameplayInitialConditionsRewardResource.h"

#include "configuration/game/GameConfigDTO.h"
#include "configuration/game/GameConfigService.h"
#include "core/log/ZelLog.h"
#include "core/services/GetService.h"
#include "loadout/conditions/GameplayInitialConditionsService.h"
#include "progress/rewards/RewardHelper.h"

namespace vantor {

namespace {

const CombatConfigDTO& Combat() { return GetService<GameConfigService>()->GameConfig().combat; }
engine::Ref<GameplayInitialConditionsService> Conditions() { return GetService<GameplayInitialConditionsService>(); }

engine::Ptr<ARewardResource> Make(const std::string& id, int count) {
  return engine::New<GameplayInitialConditionsRewardResource>(id, count);
}

std::vector<std::string> AllIds() {
  std::vector<std::string> ids;
  for (const auto& config : Combat().gameplayInitialConditions) ids.push_back(config.id);
  return ids;
}

}  // namespace

const GameplayInitialConditionsConfigDTO* GameplayInitialConditionsRewardResource::Config() const {
  return Combat().GetGameplayInitialConditionsById(Id());
}

// An id without a configuration row sorts with priority 0.
int GameplayInitialConditionsRewardResource::SubGroupPriority() const {
  const GameplayInitialConditionsConfigDTO* config = Config();
  return config != nullptr ? config->priority : 0;
}

void GameplayInitialConditionsRewardResource::Claim() {
  const GameplayInitialConditionsConfigDTO* config = Config();
  // An unknown id is logged and gives nothing, so a wrong row in the data doesn't stop the other
  // rewards.
  if (config == nullptr) return ZelLog::Error("No run starts with " + Id());
  Conditions()->AddPersistentQuantity(config->GameplayInitialCondition(), _count);
}

// The row's name, description and icon replace those of the base; without a row the base's stay.
RewardVisualData GameplayInitialConditionsRewardResource::GetVisualData() const {
  RewardVisualData data = ACountableRewardResource::GetVisualData();
  if (const GameplayInitialConditionsConfigDTO* config = Config()) {
    data.name = config->name;
    data.description = config->description;
    data.icon = config->spriteId;
  }
  return data;
}

void RegisterInitialConditionRewards() {
  RewardKind kind = RewardKind::Counted(&Make, &AllIds);
  // The service is looked up when the state is asked for, so registering doesn't need it yet.
  kind.playerState = [] { return Conditions()->PersistentStateToReward(); };
  RewardHelper::Register(RewardGroup::InitialCondition, std::move(kind));
}

}  // namespace vantor
