/*
 * Moves the player along a list of priced upgrades and keeps the bonuses that these bring.
 * Progress lives in the inventory as the sum of parts spent, from which the current upgrade is
 * worked out anew at each call; each bonus has an inventory amount of its own. A purchase goes
 * through the affordability check, reward lookup, payment, claim and progress, and then the
 * events. The bonuses read at start serve both RewardsFor, for single entities, and the totals for
 * equipment. AsyncInit has to come before these calls, since it binds the services that they use.
 */
#include "loadout/road/TrainRoadService.h"

#include "configuration/game/GameConfigDTO.h"
#include "configuration/game/GameConfigService.h"
#include "core/log/ZelLog.h"
#include "core/values/MathHelper.h"
#include "engine/types/Describe.h"
#include "entities/model/EntityController.h"
#include "entities/model/EntityProviders.h"
#include "framework/events/EventDispatcherService.h"
#include "framework/storage/SavedTogether.h"
#include "inventory/resources/PlayerInventoryService.h"
#include "inventory/resources/ResourceKeys.h"
#include "progress/rewards/CurrencyService.h"
#include "progress/rewards/RewardHelper.h"
#include "progress/rewards/RewardService.h"

namespace vantor {

namespace {

// Reading and adding amounts must share this prefix, or what was added under an id wouldn't be
// found again.
constexpr PrefixedResourceKey kPrefix{"train_road_"};

}  // namespace

void TrainRoadService::Describe(engine::TypeBuilder& type) {
  type.Class<TrainRoadService>("Game.Meta.TrainRoad.TrainRoadService")
      .Base<IService>()
      .Base<IServiceWithDependencies>();
}

std::vector<const engine::TypeInfo*> TrainRoadService::GetDependencyClasses() const {
  return ServiceTypes<GameConfigService, PlayerInventoryService, EventDispatcherService, CurrencyService, RewardService,
                      EntityService>();
}

engine::Task<ServiceInitializationResponse> TrainRoadService::AsyncInit() {
  BindService(_gameConfigService);
  BindService(_playerInventoryService);
  BindService(_eventDispatcherService);
  BindService(_currencyService);
  BindService(_rewardService);
  BindService(_entityService);
  ReadBonuses();
  // Comes after ReadBonuses, because RewardsFor answers from the list that it fills.
  _entityService->SetTrainRoad(engine::Ref<ITrainRoadRewards>(this));
  co_return ServiceInitializationResponse::Success;
}

void TrainRoadService::ResetService() {
  // The check covers a reset that comes before AsyncInit has bound the service.
  if (_entityService) _entityService->SetTrainRoad({});
}

const EconomyConfigDTO& TrainRoadService::Economy() const { return _gameConfigService->GameConfig().economy; }

void TrainRoadService::ReadBonuses() {
  // Emptied first, so that a second AsyncInit doesn't double the bonuses. The entries point into
  // the configuration's records.
  _bonuses.clear();
  for (const TrainRoadResourceConfigDTO& resource : Economy().trainRoadResources) {
    const EntityParameter* parameter = EntityParameterProvider::GetParameter(resource.linkedParameter);
    // A record with any other parameter is logged and left out, so it reaches neither entities nor
    // the equipment totals. StateToReward still walks it, as that goes by the configuration.
    if (parameter == nullptr ||
        (*parameter != EntityParameters::MAX_HEALTH && *parameter != EntityParameters::ATTACK)) {
      ZelLog::Error("The train road raises health and attack, not " + resource.linkedParameter);
      continue;
    }
    _bonuses.push_back({&resource, *parameter, EntityTagProvider::GetTags(resource.entityTags)});
  }
}

// --- the way ---

int TrainRoadService::GetCurrentProgress() const {
  return _playerInventoryService->GetQuantity(ResourceKeys::trainRoadProgress);
}

int TrainRoadService::GetCurrentUpgradeIndex() const {
  // Each cost is taken off the spent parts until one isn't covered. With costs of 100, 150 and
  // 200, 249 parts give index 1 and 250 give 2; anything from 450 up gives 3, the size of the
  // road.
  int64_t left = GetCurrentProgress();
  int index = 0;
  for (const TrainRoadConfigDTO& upgrade : Economy().trainRoad) {
    left -= upgrade.cost;
    if (left < 0) break;
    ++index;
  }
  return index;
}

int TrainRoadService::GetTotalUpgradeCount() const { return static_cast<int>(Economy().trainRoad.size()); }

int TrainRoadService::GetTotalProgress() const {
  int total = 0;
  for (const TrainRoadConfigDTO& upgrade : Economy().trainRoad) total = AddSaturated(total, upgrade.cost);
  return total;
}

int TrainRoadService::FindUpgradeWith(const RewardKey& key) const {
  const auto& road = Economy().trainRoad;
  // Several rows can share a reward id, so one matching row is enough. The amount in the row isn't
  // compared.
  const auto brings = [&](const TrainRoadConfigDTO& upgrade) {
    return std::ranges::any_of(Economy().rewards, [&](const RewardsConfigDTO& row) {
      return row.id == upgrade.rewardId && row.group == engine::EnumText(key.group) && row.parameter1 == key.id;
    });
  };
  const auto found = std::ranges::find_if(road, brings);
  return found != road.end() ? static_cast<int>(found - road.begin()) : -1;
}

const TrainRoadConfigDTO* TrainRoadService::TryGetCurrentRewardConfig() const {
  const auto index = static_cast<size_t>(GetCurrentUpgradeIndex());
  const std::vector<TrainRoadConfigDTO>& road = Economy().trainRoad;
  // Once all upgrades are had, the index equals the size of the road, which gives null here; an
  // empty road does so from the start.
  return index < road.size() ? &road[index] : nullptr;
}

int TrainRoadService::GetCurrentUpgradeCost() const {
  const TrainRoadConfigDTO* upgrade = TryGetCurrentRewardConfig();
  // 0 also stands for a finished road, so CanAffordCurrentUpgrade tests the pointer and not this
  // cost.
  return upgrade != nullptr ? upgrade->cost : 0;
}

bool TrainRoadService::CanAffordCurrentUpgrade() const {
  const TrainRoadConfigDTO* upgrade = TryGetCurrentRewardConfig();
  return upgrade != nullptr && _currencyService->IsEnough(CurrencyKeys::trainParts, upgrade->cost);
}

Reward TrainRoadService::GetCurrentReward() const {
  const TrainRoadConfigDTO* upgrade = TryGetCurrentRewardConfig();
  return upgrade != nullptr ? _rewardService->GetReward(upgrade->rewardId).value_or(Reward()) : Reward();
}

void TrainRoadService::BuyCurrentUpgrade() {
  if (!CanAffordCurrentUpgrade()) return;
  // Lives until the method returns, and so spans the payment, the claim and the progress.
  const SavedTogether save;
  if (!TryGrantCurrentUpgrade(true)) return;
  if (const TrainRoadConfigDTO* next = TryGetCurrentRewardConfig()) _elementUpgradedEvent.type = next->rewardId;
  _elementUpgradedEvent.source = "upgradeTab";
  _elementUpgradedEvent.id = "trainRoad";
  // Read after the grant, so the level already counts the upgrade just bought.
  _elementUpgradedEvent.level = GetCurrentUpgradeIndex();
  _eventDispatcherService->Raise(_elementUpgradedEvent);
  _eventDispatcherService->Raise<TrainRoadChanged>();
  _missionTracker.AddProgress(1);
}

void TrainRoadService::ApplyNextUpgrade() {
  const SavedTogether save;
  // Listeners hear of the change, but there is no analytics event and no mission progress as with
  // a purchase.
  if (TryGrantCurrentUpgrade(false)) _eventDispatcherService->Raise<TrainRoadChanged>();
}

bool TrainRoadService::TryGrantCurrentUpgrade(bool forParts) {
  const TrainRoadConfigDTO* upgrade = TryGetCurrentRewardConfig();
  if (upgrade == nullptr) return false;
  // Looked up before anything is paid: an upgrade whose reward is missing costs nothing, and the
  // road stops there.
  const std::optional<Reward> reward = _rewardService->GetReward(upgrade->rewardId);
  if (!reward) {
    ZelLog::Error("Nobody can buy " + upgrade->id + " of the train road: there is no reward " + upgrade->rewardId);
    return false;
  }
  // The last check that can refuse, so nothing is claimed unless the parts are paid.
  if (forParts && !_currencyService->TrySpend(CurrencyKeys::trainParts, upgrade->cost)) return false;
  reward->Claim();
  // The full cost is added even when nothing was paid, because the index follows from this sum;
  // otherwise the same upgrade would be granted again.
  _playerInventoryService->AddQuantity(ResourceKeys::trainRoadProgress, upgrade->cost);
  return true;
}

// --- its lasting bonuses ---

int TrainRoadService::GetResourceValue(std::string_view resourceId) const {
  const TrainRoadResourceConfigDTO* resource = Economy().GetTrainRoadResourceById(resourceId);
  // A base of 5 with 3 collected gives 8. An id without a record has a base of 0, but its
  // inventory amount still counts.
  return AddSaturated(resource != nullptr ? resource->baseValue : 0,
                      _playerInventoryService->GetQuantity(kPrefix.ToInventoryKey(resourceId)));
}

void TrainRoadService::AddResourceValue(std::string_view resourceId, int count) {
  _playerInventoryService->AddQuantity(kPrefix.ToInventoryKey(resourceId), count);
}

std::vector<EntityParameterBaseValue> TrainRoadService::RewardsFor(const EntityController& entity) {
  std::vector<EntityParameterBaseValue> rewards;
  for (const Bonus& bonus : _bonuses) {
    const auto has = [&](const EntityTag& tag) { return entity.Tags().Contains(tag); };
    // One shared tag is enough, and the bonus comes once however many match. A bonus without tags
    // reaches nobody, since none_of holds for an empty list.
    if (std::ranges::none_of(bonus.tags, has)) continue;
    rewards.emplace_back(bonus.parameter, static_cast<float>(GetResourceValue(bonus.resource->id)));
  }
  return rewards;
}

Reward TrainRoadService::StateToReward() const {
  Reward state;
  for (const TrainRoadResourceConfigDTO& resource : Economy().trainRoadResources) {
    // The amounts include the base values, so this is what the player has in total and not just
    // what he has claimed.
    state.Add(RewardHelper::Create(RewardGroup::TrainRoadResource, resource.id, GetResourceValue(resource.id)));
  }
  return state;
}

EquipmentParameters TrainRoadService::StateToEquipmentParameters() const {
  using enum EquipmentParameterType;
  EquipmentParameters parameters;
  for (const Bonus& bonus : _bonuses) {
    // Entity tags play no part here, so bonuses for different entities add up under the same
    // parameter.
    parameters.Add(ToEquipmentParameter(bonus.parameter), static_cast<float>(GetResourceValue(bonus.resource->id)));
  }
  const auto powerOf = [&](const char* resourceId, EquipmentParameterType type) {
    const TrainRoadResourceConfigDTO* resource = Economy().GetTrainRoadResourceById(resourceId);
    return resource != nullptr ? resource->powerMultiplier * parameters.GetValue(type) : 0;
  };
  // Has to follow the loop, as it multiplies the finished totals. With totals of 18 health and 4
  // attack and multipliers of 0.5 and 2, Power gains 9 + 8 = 17. Only the two named records lend
  // their multipliers.
  parameters.Add(Power,
                 powerOf(ResourceKeys::healthParameterId, Health) + powerOf(ResourceKeys::damageParameterId, Attack));
  return parameters;
}

}  // namespace vantor
