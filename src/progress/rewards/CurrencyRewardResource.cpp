/*
 * Connects currencies to the rewards. A resource holds just an id and a count; its priority, its
 * texts and the place where it is claimed are looked up in the CurrencyService at each call. The
 * registration hands over functions that make a resource, list the configured ids and read what
 * the player has.
 */
#include "progress/rewards/CurrencyRewardResource.h"

#include "configuration/game/GameConfigDTO.h"
#include "configuration/game/GameConfigService.h"
#include "core/services/GetService.h"
#include "progress/rewards/CurrencyService.h"
#include "progress/rewards/RewardHelper.h"

namespace vantor {

namespace {

engine::Ref<CurrencyService> Currencies() { return GetService<CurrencyService>(); }

engine::Ptr<ARewardResource> Make(const std::string& id, int count) {
  return engine::New<CurrencyRewardResource>(id, count);
}

std::vector<std::string> AllIds() {
  std::vector<std::string> ids;
  const auto config = GetService<GameConfigService>();
  for (const CurrencyConfigDTO& currency : config->GameConfig().economy.currencies) ids.push_back(currency.id);
  return ids;
}

Reward PlayerState() { return Currencies()->StateToReward(); }

}  // namespace

int CurrencyRewardResource::SubGroupPriority() const { return Currencies()->GetPriority(Currency()); }

void CurrencyRewardResource::Claim() { Currencies()->Add(Currency(), _count); }

RewardVisualData CurrencyRewardResource::GetVisualData() const {
  RewardVisualData data = ACountableRewardResource::GetVisualData();
  // Without a configuration the data keeps what the base class filled in, and has no name or icon
  // from here.
  if (const CurrencyConfigDTO* config = Currencies()->GetConfig(Currency())) {
    data.name = config->name;
    data.description = config->description;
    data.icon = config->iconId;
  }
  return data;
}

void RegisterCurrencyRewards() {
  RewardKind kind = RewardKind::Counted(&Make, &AllIds);
  // Counted leaves this unset, and PlayerStateToReward skips kinds without it.
  kind.playerState = &PlayerState;
  RewardHelper::Register(RewardGroup::Currency, std::move(kind));
}

}  // namespace vantor
