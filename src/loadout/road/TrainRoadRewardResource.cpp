/*
 * Lets a train road bonus be handed out as a reward with a count: claiming it adds the count to
 * what TrainRoadService holds for that id. Priority and texts are looked up in the economy
 * configuration at each call.
 */
#include "loadout/road/TrainRoadRewardResource.h"

#include "configuration/game/GameConfigDTO.h"
#include "configuration/game/GameConfigService.h"
#include "core/services/GetService.h"
#include "loadout/road/TrainRoadService.h"
#include "progress/rewards/RewardHelper.h"

namespace vantor {

namespace {

const EconomyConfigDTO& Economy() { return GetService<GameConfigService>()->GameConfig().economy; }
engine::Ref<TrainRoadService> Road() { return GetService<TrainRoadService>(); }

engine::Ptr<ARewardResource> Make(const std::string& id, int count) {
  return engine::New<TrainRoadRewardResource>(id, count);
}

std::vector<std::string> AllIds() {
  std::vector<std::string> ids;
  for (const TrainRoadResourceConfigDTO& resource : Economy().trainRoadResources) ids.push_back(resource.id);
  return ids;
}

}  // namespace

const TrainRoadResourceConfigDTO* TrainRoadRewardResource::Config() const {
  return Economy().GetTrainRoadResourceById(Id());
}

int TrainRoadRewardResource::SubGroupPriority() const {
  const TrainRoadResourceConfigDTO* config = Config();
  // An id without a record sorts as 0 instead of failing.
  return config != nullptr ? config->priority : 0;
}

void TrainRoadRewardResource::Claim() { Road()->AddResourceValue(Id(), _count); }

RewardVisualData TrainRoadRewardResource::GetVisualData() const {
  RewardVisualData data = ACountableRewardResource::GetVisualData();
  // Without a record, the base class's data stay as they are.
  if (const TrainRoadResourceConfigDTO* config = Config()) {
    data.name = config->name;
    data.description = config->description;
    data.icon = config->spriteId;
  }
  return data;
}

void RegisterTrainRoadRewards() {
  RewardKind kind = RewardKind::Counted(&Make, &AllIds);
  // The lambda looks the service up when it is called, so registering doesn't need a running
  // TrainRoadService.
  kind.playerState = [] { return Road()->StateToReward(); };
  RewardHelper::Register(RewardGroup::TrainRoadResource, std::move(kind));
}

}  // namespace vantor
