#pragma once

#include <unordered_map>

#include "configuration/game/CombatConfigDTO.h"
#include "configuration/game/EquipmentConfigDTO.h"
#include "core/services/ServicesManager.h"
#include "core/values/EnumArray.h"
#include "loadout/items/ELoadoutMask.h"
#include "loadout/items/LoadoutProgression.h"

namespace vantor {

class EventDispatcherService;
class GameConfigService;

// A companion that equipment brings along, and the parameters that it gets.
struct LoadoutConfigWithParameters {
  const SpawnableConfigDTO* config = nullptr;
  std::vector<EntityParameterBaseValue> parameters;
};

// Everything that the equipped items bring into a run, raised whenever that may have changed.
struct ImpactRecalculationRequested {
  std::vector<LoadoutConfigDTO> loadouts;
  EnumArray<int, GameplayInitialCondition> initialConditions;
  std::vector<LoadoutConfigWithParameters> spawnables;
  std::vector<EntityParameterBaseValue> playerParameters;  // of the train itself
};

// What the player has, in his order.
class LoadoutService : public engine::Shared, public IService, public IServiceWithDependencies {
 public:
  static void Describe(engine::TypeBuilder& type);

  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override;

  // Only one of them is a locomotive: what gear brings along takes the place of the player's own.
  std::vector<const WagonConfigDTO*> GetWagons(bool includeHidden) const;
  std::vector<const WeaponConfigDTO*> GetWeapons(bool includeHidden) const;
  std::vector<const PerkConfigDTO*> GetPerks(bool includeHidden) const;
  std::vector<const AbilityConfigDTO*> GetAbilities(bool includeHidden) const;
  const std::vector<LoadoutConfigWithParameters>& GetSpawnables() const { return _equipmentSpawnables; }
  // What the train gets from the equipped items in place of its own ones.
  const std::vector<EntityParameterBaseValue>& GetPlayerParameters() const { return _playerParameters; }

  // The limits for an entity; none when no kind lists it.
  const LoadoutsConfigDTO* TryGetLoadoutConfigForEntity(std::string_view entityId) const;

  int GetOrder(std::string_view id) const;  // -1 for what he doesn't have
  void ChangeOrder(std::string_view id, int newOrder, bool sendEvent);

  // Who shows or uses these kinds of things builds them anew.
  engine::Event<void(ELoadoutMask)> OnLoadoutChanged;
  void UpdateLoadout(ELoadoutMask mask) { OnLoadoutChanged.Raise(mask); }

  void ResetToInitialState();

 private:
  void OnImpactRecalculationRequested(const ImpactRecalculationRequested& impact);
  template <class Config>
  std::vector<const Config*> GetSortedAvailableEntityConfigs(const std::vector<Config>& configs,
                                                             bool includeHidden) const;

  engine::Ref<GameConfigService> _gameConfigService;
  engine::Ref<EventDispatcherService> _eventDispatcherService;
  engine::Ref<LoadoutProgression> _loadoutProgression;
  std::unordered_map<std::string_view, const LoadoutsConfigDTO*> _entityToLoadoutMap;  // the texts are the records'
  std::vector<LoadoutConfigWithParameters> _equipmentSpawnables;
  std::vector<EntityParameterBaseValue> _playerParameters;
};

}  // namespace vantor
