/*
 * Lists what the player can take along, in his order, and passes on changes of it. AsyncInit binds
 * the services and maps entities to their loadout configuration. The lists join the configuration
 * with the saved progression, which decides what is owned and where it stands. What equipment adds
 * to a run arrives by event, is kept here and is announced with UpdateLoadout.
 */
#include "loadout/items/LoadoutService.h"

#include <algorithm>

#include "configuration/game/GameConfigDTO.h"
#include "configuration/game/GameConfigService.h"
#include "core/services/GetService.h"
#include "engine/types/Describe.h"
#include "framework/events/EventDispatcherService.h"
#include "player/saves/GameProgressionService.h"

namespace vantor {

void LoadoutService::Describe(engine::TypeBuilder& type) {
  type.Class<LoadoutService>().Base<IService>().Base<IServiceWithDependencies>();
}

std::vector<const engine::TypeInfo*> LoadoutService::GetDependencyClasses() const {
  return ServiceTypes<GameConfigService, GameProgressionService, EventDispatcherService>();
}

engine::Task<ServiceInitializationResponse> LoadoutService::AsyncInit() {
  BindService(_gameConfigService);
  BindService(_eventDispatcherService);
  _loadoutProgression = GetService<GameProgressionService>()->GetProgression<LoadoutProgression>();
  _eventDispatcherService->AddListener(this, &LoadoutService::OnImpactRecalculationRequested);
  ResetToInitialState();  // it has records of the last configuration
  _entityToLoadoutMap.clear();
  for (const LoadoutsConfigDTO& loadout : _gameConfigService->GameConfig().combat.loadouts) {
    // The map points into the game configuration, so it has to be rebuilt when that is replaced.
    // An id in several loadouts belongs to the last of them.
    for (const std::string& id : loadout.entityIds) _entityToLoadoutMap[id] = &loadout;
  }
  co_return ServiceInitializationResponse::Success;
}

void LoadoutService::ResetService() {
  // Not bound before AsyncInit, in which case there is no listener to remove.
  if (_eventDispatcherService) {
    _eventDispatcherService->RemoveListener(this, &LoadoutService::OnImpactRecalculationRequested);
  }
}

// Leaves at most one locomotive. The first in order is taken, but a lent one replaces it: if the
// player has earned level 3 with one and equipment lends another, the lent one stays. Among
// several lent ones the last in order wins. Other wagons keep their places.
std::vector<const WagonConfigDTO*> LoadoutService::GetWagons(bool includeHidden) const {
  auto wagons = GetSortedAvailableEntityConfigs(_gameConfigService->GameConfig().combat.wagons, includeHidden);
  // FindOwned can't be null here, as the list holds only what the player owns.
  const auto isLent = [this](const std::string& id) { return _loadoutProgression->FindOwned(id)->EarnedLevel() == 0; };
  const WagonConfigDTO* locomotive = nullptr;
  for (const WagonConfigDTO* wagon : wagons) {
    if (wagon->IsLocomotive() && (locomotive == nullptr || isLent(wagon->id))) locomotive = wagon;
  }
  std::erase_if(wagons, [&](const WagonConfigDTO* wagon) { return wagon->IsLocomotive() && wagon != locomotive; });
  return wagons;
}
std::vector<const WeaponConfigDTO*> LoadoutService::GetWeapons(bool includeHidden) const {
  return GetSortedAvailableEntityConfigs(_gameConfigService->GameConfig().combat.weapons, includeHidden);
}
std::vector<const PerkConfigDTO*> LoadoutService::GetPerks(bool includeHidden) const {
  return GetSortedAvailableEntityConfigs(_gameConfigService->GameConfig().combat.perks, includeHidden);
}
std::vector<const AbilityConfigDTO*> LoadoutService::GetAbilities(bool includeHidden) const {
  return GetSortedAvailableEntityConfigs(_gameConfigService->GameConfig().combat.abilities, includeHidden);
}

template <class Config>
std::vector<const Config*> LoadoutService::GetSortedAvailableEntityConfigs(const std::vector<Config>& configs,
                                                                           bool includeHidden) const {
  std::vector<const Config*> available;
  for (const Config& config : configs) {
    if (_loadoutProgression->FindOwned(config.id) != nullptr && (includeHidden || !config.hiddenLoadout))
      available.push_back(&config);
  }
  // Items with the same order stay as the configuration lists them, since the sort is stable.
  // Those that aren't owned have been filtered out, so the projection may dereference FindOwned.
  std::ranges::stable_sort(available, {},
                           [this](const Config* config) { return _loadoutProgression->FindOwned(config->id)->order; });
  return available;
}

const LoadoutsConfigDTO* LoadoutService::TryGetLoadoutConfigForEntity(std::string_view entityId) const {
  const auto found = _entityToLoadoutMap.find(entityId);
  return found != _entityToLoadoutMap.end() ? found->second : nullptr;
}

int LoadoutService::GetOrder(std::string_view id) const {
  const LoadoutItem* item = _loadoutProgression->FindOwned(id);
  return item != nullptr ? item->order : -1;
}

// Moves this item alone. Others aren't shifted, so two can share an order until the caller changes
// the other as well. An item that isn't owned or is there already causes neither a save nor an
// event.
void LoadoutService::ChangeOrder(std::string_view id, int newOrder, bool sendEvent) {
  LoadoutItem item = _loadoutProgression->GetItem(id);
  if (!item.Exists() || item.order == newOrder) return;
  item.order = newOrder;
  _loadoutProgression->SetItem(std::move(item));
  // The id doesn't tell the kind, so all three kinds that have an order are announced.
  if (sendEvent) UpdateLoadout(ELoadoutMask::WAGON | ELoadoutMask::ABILITY | ELoadoutMask::PERK);
}

// Drops only what equipment has contributed. The saved progression isn't touched.
void LoadoutService::ResetToInitialState() {
  _equipmentSpawnables.clear();
  _playerParameters.clear();
}

void LoadoutService::OnImpactRecalculationRequested(const ImpactRecalculationRequested& impact) {
  // Both replace the former values instead of adding to them, and they are set before the update,
  // so that whoever reacts to it finds the new ones.
  _equipmentSpawnables = impact.spawnables;
  _playerParameters = impact.playerParameters;
  UpdateLoadout(ELoadoutMask::SPAWNABLE);
}

}  // namespace vantor
