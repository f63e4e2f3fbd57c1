/*
 * Adds up two sources for each initial condition: a lasting amount in the player's inventory and
 * an equipment amount held in memory. Start-up lifts the lasting amounts to their configured
 * minimum, and claimed rewards add to them. The equipment amounts come with the impact event,
 * which the service listens to from AsyncInit until ResetService.
 */
#include "loadout/conditions/GameplayInitialConditionsService.h"

#include "configuration/game/GameConfigDTO.h"
#include "configuration/game/GameConfigService.h"
#include "core/values/MathHelper.h"
#include "engine/types/Describe.h"
#include "framework/events/EventDispatcherService.h"
#include "inventory/resources/PlayerInventoryService.h"
#include "inventory/resources/ResourceKeys.h"
#include "loadout/items/LoadoutService.h"
#include "progress/rewards/RewardHelper.h"

namespace vantor {

namespace {

// Keeps these amounts apart from other resources in the same inventory. Saved games hold the
// prefix, so changing it would lose what players own.
constexpr PrefixedResourceKey kPrefix{"initialCondition_"};

}  // namespace

void GameplayInitialConditionsService::Describe(engine::TypeBuilder& type) {
  type.Class<GameplayInitialConditionsService>().Base<IService>().Base<IServiceWithDependencies>();
}

std::vector<const engine::TypeInfo*> GameplayInitialConditionsService::GetDependencyClasses() const {
  return ServiceTypes<PlayerInventoryService, GameConfigService, EventDispatcherService>();
}

engine::Task<ServiceInitializationResponse> GameplayInitialConditionsService::AsyncInit() {
  BindService(_playerInventoryService);
  BindService(_gameConfigService);
  BindService(_eventDispatcherService);
  _eventDispatcherService->AddListener(this, &GameplayInitialConditionsService::OnImpactRecalculationRequested);
  SetInitialValues();
  co_return ServiceInitializationResponse::Success;
}

void GameplayInitialConditionsService::ResetService() {
  // Before AsyncInit has bound the dispatcher there is no listener to remove.
  if (!_eventDispatcherService) return;
  _eventDispatcherService->RemoveListener(this, &GameplayInitialConditionsService::OnImpactRecalculationRequested);
  _equipmentQuantities.Clear();
}

void GameplayInitialConditionsService::SetInitialValues() {
  for (const auto& config : _gameConfigService->GameConfig().combat.gameplayInitialConditions) {
    const GameplayInitialCondition condition = config.GameplayInitialCondition();
    // The configured value is a floor and is not added again at each start. A player with 3 keeps
    // 3 when the configuration drops to 2, and gets 4 when it rises to 4.
    if (GetPersistentQuantity(condition) < config.initialValue) SetPersistentQuantity(condition, config.initialValue);
  }
}

int GameplayInitialConditionsService::GetQuantity(GameplayInitialCondition condition) const {
  // The addition is saturated, so huge amounts stop at the limit instead of wrapping to negative.
  return AddSaturated(GetPersistentQuantity(condition), GetEquipmentQuantity(condition));
}

int GameplayInitialConditionsService::GetPersistentQuantity(GameplayInitialCondition condition) const {
  return _playerInventoryService->GetQuantity(kPrefix.ToInventoryKey(condition));
}

void GameplayInitialConditionsService::SetPersistentQuantity(GameplayInitialCondition condition, int value) {
  _playerInventoryService->SetQuantity(kPrefix.ToInventoryKey(condition), value);
}

void GameplayInitialConditionsService::AddPersistentQuantity(GameplayInitialCondition condition, int value) {
  SetPersistentQuantity(condition, AddSaturated(GetPersistentQuantity(condition), value));
}

// Equipment is left out, since it is not the player's for good: with 7 lasting and 5 from
// equipment, the reward says 7. Conditions at zero are skipped.
Reward GameplayInitialConditionsService::PersistentStateToReward() const {
  Reward state;
  for (const auto& config : _gameConfigService->GameConfig().combat.gameplayInitialConditions) {
    const int quantity = GetPersistentQuantity(config.GameplayInitialCondition());
    if (quantity > 0) state.Add(RewardHelper::Create(RewardGroup::InitialCondition, config.id, quantity));
  }
  return state;
}

void GameplayInitialConditionsService::OnImpactRecalculationRequested(const ImpactRecalculationRequested& impact) {
  // Replaces the whole set instead of adding to it, so the same event raised twice doesn't count
  // the equipment double.
  _equipmentQuantities = impact.initialConditions;
}

}  // namespace vantor
