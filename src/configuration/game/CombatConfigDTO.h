#pragma once

#include <span>

#include "configuration/game/ConfigRows.h"
#include "configuration/types/EntityParameterBaseValue.h"
#include "configuration/types/GameplayInitialCondition.h"
#include "configuration/types/LevelUpgrade.h"
#include "configuration/types/LoadoutUpgradeLevel.h"

namespace vantor {

// What all have in common that a train takes along: wagons, weapons, abilities and perks.
struct ILoadoutConfig {
  std::string id;
  std::string name;
  std::string styleId;
  std::string description;
  int priority = 0;  // the lowest is shown first
  bool hiddenLoadout = false;
};

struct AbilityConfigDTO : ILoadoutConfig {
  static void Describe(engine::TypeBuilder& type);

  std::string category;
  std::string spawnerTag;  // of the spawner that brings it into the world
  std::string iconId;
  // For each level, the last one also for those above.
  std::vector<std::string> entityId;
  std::vector<int> cost;
  std::vector<float> cooldown;
};

struct PerkConfigDTO : ILoadoutConfig {
  // The traits of one level, by address.
  struct TraitsGroup {
    static void Describe(engine::TypeBuilder& type);
    std::vector<std::string> traits;
  };
  static void Describe(engine::TypeBuilder& type);

  std::string targetTags;
  LevelUpgrade parameters;
  std::string iconId;
  std::vector<TraitsGroup> traits;
  std::string category;
};

struct WagonConfigDTO : ILoadoutConfig {
  static void Describe(engine::TypeBuilder& type);
  bool IsLocomotive() const { return category == "locomotive"; }

  std::string category;
  std::string wagonId;                // address of its template
  std::vector<std::string> iconId;    // for each level
  std::vector<std::string> weaponId;  // address of what stands on its roof, for each level
};

// A weapon that takes the place of the locomotive's own one.
struct WeaponConfigDTO : ILoadoutConfig {
  static void Describe(engine::TypeBuilder& type);

  std::vector<std::string> entityIds;  // addresses, for each level

 private:
  void NameAfterId() { name = styleId = id; }
};

struct SpawnableConfigDTO {
  static void Describe(engine::TypeBuilder& type);

  std::string id;
  std::string gameplaySpawnerTag;
  std::string menuSpawnerTag;
  std::string entityId;  // address
};

// Limits for a kind of things that a train takes along.
struct LoadoutsConfigDTO {
  static void Describe(engine::TypeBuilder& type);

  std::string id;
  int maxCount = 0;
  int maxLevel = 0;
  std::string upgradeButtonId;  // address
  std::vector<std::string> entityIds;
};

// What one offer of a level-up is drawn from.
struct UpgradesConfigDTO {
  static void Describe(engine::TypeBuilder& type);

  std::string id;
  std::string name;
  std::string iconTitleId;
  int baseWeight = 0;
  float biasMultiplier = 0;
  int maxOptions = 0;
  std::vector<std::string> upgradesList;
};

struct UpgradeBoxesDTO {
  static void Describe(engine::TypeBuilder& type);

  std::string id;
  std::vector<std::string> availableUpgrades;
};

// One level of one entity: all that differs from the first level.
struct EntityLevelUpgardeConfigDTO {
  static void Describe(engine::TypeBuilder& type);

  std::string entityId;
  int level = 0;
  std::string description;
  std::vector<LevelUpgrade> levelUpgrade;
};

struct EntityParameterConfigDTO {
  static void Describe(engine::TypeBuilder& type);

  std::string entityId;
  std::vector<EntityParameterBaseValue> parameters;
};

// How a parameter grows with the enemy level n: value * growthFactor ^ ((n - 1) / cyclesToMultiply) + linearGrowth * (n
// - 1).
struct EntityExponentialUpgradeConfigDTO {
  static void Describe(engine::TypeBuilder& type);
  vantor::EntityParameter EntityParameter() const { return vantor::EntityParameter(parameterId); }

  std::string upgradeId;
  std::string parameterId;
  float linearGrowth = 0;
  float growthFactor = 1;
  float cyclesToMultiply = 1;
};

struct GameplayInitialConditionsConfigDTO {
  static void Describe(engine::TypeBuilder& type);
  // Unknown when enumValue names none.
  vantor::GameplayInitialCondition GameplayInitialCondition() const { return _condition; }

  std::string id;
  std::string name;
  std::string description;
  int priority = 0;
  std::string spriteId;
  int initialValue = 0;
  std::string enumValue;

 private:
  void ReadCondition();
  vantor::GameplayInitialCondition _condition = vantor::GameplayInitialCondition::Unknown;
};

struct CommonConfigDTO {
  static void Describe(engine::TypeBuilder& type);
  // How much agents care for each other's ways, from 0 for not at all to 4.
  int ObstacleAvoidanceQuality() const;

  std::string agentsObstacleAvoidanceQuality;
  float energyAmountPerSecond = 0;
  int energyMaxAmount = 0;
  int energyPerAd = 0;
  int respawnCountdownSeconds = 0;
  std::vector<LoadoutUpgradeLevel> initialEntities;
  std::vector<std::string> initialUnlockedEntities;
  // Shares of a stage's reward, in percent.
  float stageCompletionRewardPercentage = 0;
  float stageWayRewardPercentage = 0;
  float stageEnemyRewardPercentage = 0;
  float stageDefeatRewardPercentage = 0;
  float addEnergyRewardedButtonDelay = 0;
  int addEnergyRewardedShowAmount = 0;
  int addEnergyRewardedHideAmount = 0;
};

// Look-ups answer none when there is no such row. Those by id do it without a word.
struct CombatConfigDTO {
  static void Describe(engine::TypeBuilder& type);

  const AbilityConfigDTO* GetAbilityById(std::string_view id) const { return GetById(abilities, id); }
  const PerkConfigDTO* GetPerkById(std::string_view id) const { return GetById(perks, id); }
  const WagonConfigDTO* GetWagonById(std::string_view id) const { return GetById(wagons, id); }
  const WeaponConfigDTO* GetWeaponById(std::string_view id) const { return GetById(weapons, id); }
  const SpawnableConfigDTO* GetSpawnableById(std::string_view id) const { return GetById(spawnables, id); }
  const UpgradesConfigDTO* GetUpgradeConfigById(std::string_view id) const { return GetById(upgradesConfig, id); }
  const UpgradeBoxesDTO* GetUpgradeBoxById(std::string_view id) const { return GetById(upgradeBoxes, id); }
  const LoadoutsConfigDTO* GetLoadoutConfigById(std::string_view id) const { return GetById(loadouts, id); }
  const GameplayInitialConditionsConfigDTO* GetGameplayInitialConditionsById(std::string_view id) const {
    return GetById(gameplayInitialConditions, id);
  }
  // Among wagons, abilities, perks and weapons, in this order.
  const ILoadoutConfig* GetLoadoutById(std::string_view id) const;

  // That the first level has no row is not worth a word.
  const EntityLevelUpgardeConfigDTO* GetUpgradeByEntityLevel(std::string_view entityId, int level) const;
  const EntityParameterConfigDTO* GetEntityParameterByEntityId(std::string_view entityId) const;
  // Empty, after a word to the log, when there are none.
  std::span<const EntityExponentialUpgradeConfigDTO> GetExponentialUpgrades(std::string_view upgradeId) const;

  std::vector<AbilityConfigDTO> abilities;
  std::vector<PerkConfigDTO> perks;
  std::vector<WagonConfigDTO> wagons;
  std::vector<EntityLevelUpgardeConfigDTO> entityLevelUpgrades;
  std::vector<EntityParameterConfigDTO> entityParameters;
  std::vector<EntityExponentialUpgradeConfigDTO> entityExponentialUpgrades;  // those of one id together
  std::vector<UpgradesConfigDTO> upgradesConfig;
  std::vector<UpgradeBoxesDTO> upgradeBoxes;
  std::vector<GameplayInitialConditionsConfigDTO> gameplayInitialConditions;
  CommonConfigDTO common;
  std::vector<WeaponConfigDTO> weapons;
  std::vector<SpawnableConfigDTO> spawnables;
  std::vector<LoadoutsConfigDTO> loadouts;

 private:
  void GroupExponentialUpgrades();
};

}  // namespace vantor
