/*
 * Tells the engine's type system how the combat tables are read and answers look-ups in them. Each
 * Describe ties field names to members and adds options that say what a text refers to. Some types
 * also name a step to run after reading, which derives values or puts rows in order. The look-ups
 * of CombatConfigDTO rely on that for the exponential upgrades, which have to be sorted before
 * they are searched. They return pointers or spans into the tables' own vectors, so changing a
 * vector can leave earlier results dangling.
 */
#include "configuration/game/CombatConfigDTO.h"

#include <algorithm>

#include "engine/base/Format.h"
#include "engine/base/LogConsole.h"
#include "engine/types/Describe.h"

// What the options say of a text is told in ConfigurationChecks.h.
namespace vantor {

using engine::TypeBuilder;

namespace {

// The tables in which an id of something a train takes along may have its row, separated by
// spaces. GetLoadoutById searches the same four, so a new kind has to be added in both places.
constexpr const char* kLoadout = "combat.wagons combat.abilities combat.perks combat.weapons";

}  // namespace

// An option belongs to the field named just before it, so the order of these calls matters. The
// fields inherited from ILoadoutConfig are listed again for each kind, because each describes its
// whole row itself.
void AbilityConfigDTO::Describe(TypeBuilder& type) {
  type.Class<AbilityConfigDTO>()
      .Field("id", &AbilityConfigDTO::id)
      .Option("Id")
      .Field("name", &AbilityConfigDTO::name)
      .Field("styleId", &AbilityConfigDTO::styleId)
      .Option("Address")
      .Field("description", &AbilityConfigDTO::description)
      .Field("priority", &AbilityConfigDTO::priority)
      .Field("hiddenLoadout", &AbilityConfigDTO::hiddenLoadout)
      .Field("category", &AbilityConfigDTO::category)
      .Field("spawnerTag", &AbilityConfigDTO::spawnerTag)
      .Option("Tag")
      .Field("entityId", &AbilityConfigDTO::entityId)
      .Option("Address")
      .Field("iconId", &AbilityConfigDTO::iconId)
      .Option("Address")
      .Field("cost", &AbilityConfigDTO::cost)
      .Field("cooldown", &AbilityConfigDTO::cooldown);
}

// Perks hold a list of these groups, one for each level, so the address option stands here, at the
// inner list, and not at the perk's own traits field.
void PerkConfigDTO::TraitsGroup::Describe(TypeBuilder& type) {
  type.Class<TraitsGroup>().Field("traits", &TraitsGroup::traits).Option("Address");
}

void PerkConfigDTO::Describe(TypeBuilder& type) {
  type.Class<PerkConfigDTO>()
      .Field("id", &PerkConfigDTO::id)
      .Option("Id")
      .Field("targetTags", &PerkConfigDTO::targetTags)
      .Field("parameters", &PerkConfigDTO::parameters)
      .Field("iconId", &PerkConfigDTO::iconId)
      .Option("Address")
      .Field("traits", &PerkConfigDTO::traits)
      .Field("name", &PerkConfigDTO::name)
      .Field("styleId", &PerkConfigDTO::styleId)
      .Option("Address")
      .Field("description", &PerkConfigDTO::description)
      .Field("priority", &PerkConfigDTO::priority)
      .Field("hiddenLoadout", &PerkConfigDTO::hiddenLoadout)
      .Field("category", &PerkConfigDTO::category);
}

// The id is the key that other tables refer to, while wagonId is the address of a template. The
// category is plain text, but IsLocomotive compares it with "locomotive" exactly, so a different
// spelling makes an ordinary wagon.
void WagonConfigDTO::Describe(TypeBuilder& type) {
  type.Class<WagonConfigDTO>()
      .Field("id", &WagonConfigDTO::id)
      .Option("Id")
      .Field("name", &WagonConfigDTO::name)
      .Field("styleId", &WagonConfigDTO::styleId)
      .Option("Address")
      .Field("description", &WagonConfigDTO::description)
      .Field("priority", &WagonConfigDTO::priority)
      .Field("category", &WagonConfigDTO::category)
      .Field("wagonId", &WagonConfigDTO::wagonId)
      .Option("Address")
      .Field("hiddenLoadout", &WagonConfigDTO::hiddenLoadout)
      .Field("iconId", &WagonConfigDTO::iconId)
      .Option("Address")
      .Field("weaponId", &WagonConfigDTO::weaponId)
      .Option("Address");
}

// Reads fewer of the shared fields than the other kinds. Priority and hiddenLoadout keep their
// defaults of 0 and false, and NameAfterId copies the id into name and styleId, which is why it
// has to run after the id has been read.
void WeaponConfigDTO::Describe(TypeBuilder& type) {
  type.Class<WeaponConfigDTO>()
      .Field("id", &WeaponConfigDTO::id)
      .Option("Id")
      .Field("entityIds", &WeaponConfigDTO::entityIds)
      .Option("Address")
      .Field("description", &WeaponConfigDTO::description)
      .AfterRead(&WeaponConfigDTO::NameAfterId);
}

void SpawnableConfigDTO::Describe(TypeBuilder& type) {
  type.Class<SpawnableConfigDTO>()
      .Field("id", &SpawnableConfigDTO::id)
      .Option("Id")
      .Field("gameplaySpawnerTag", &SpawnableConfigDTO::gameplaySpawnerTag)
      .Option("Tag")
      .Field("menuSpawnerTag", &SpawnableConfigDTO::menuSpawnerTag)
      .Option("Tag")
      .Field("entityId", &SpawnableConfigDTO::entityId)
      .Option("Address");
}

// The entityIds here are ids of rows in the loadout tables, unlike those of a weapon, which are
// addresses.
void LoadoutsConfigDTO::Describe(TypeBuilder& type) {
  type.Class<LoadoutsConfigDTO>()
      .Field("id", &LoadoutsConfigDTO::id)
      .Option("Id")
      .Field("maxCount", &LoadoutsConfigDTO::maxCount)
      .Field("maxLevel", &LoadoutsConfigDTO::maxLevel)
      .Field("upgradeButtonId", &LoadoutsConfigDTO::upgradeButtonId)
      .Option("Address")
      .Field("entityIds", &LoadoutsConfigDTO::entityIds)
      .Option("RowOf", kLoadout);
}

void UpgradesConfigDTO::Describe(TypeBuilder& type) {
  type.Class<UpgradesConfigDTO>()
      .Field("id", &UpgradesConfigDTO::id)
      .Option("Id")
      .Field("name", &UpgradesConfigDTO::name)
      .Field("iconTitleId", &UpgradesConfigDTO::iconTitleId)
      .Option("Address")
      .Field("baseWeight", &UpgradesConfigDTO::baseWeight)
      .Field("biasMultiplier", &UpgradesConfigDTO::biasMultiplier)
      .Field("maxOptions", &UpgradesConfigDTO::maxOptions)
      .Field("upgradesList", &UpgradesConfigDTO::upgradesList)
      .Option("RowOf", kLoadout);
}

// First link of a chain: a box names rows of upgradesConfig, and the upgradesList of each of those
// names wagons, abilities, perks or weapons.
void UpgradeBoxesDTO::Describe(TypeBuilder& type) {
  type.Class<UpgradeBoxesDTO>()
      .Field("id", &UpgradeBoxesDTO::id)
      .Option("Id")
      .Field("availableUpgrades", &UpgradeBoxesDTO::availableUpgrades)
      .Option("RowOf", "combat.upgradesConfig");
}

// No field is marked as an id, because entityId repeats from level to level. A row is found by
// entityId and level together, in GetUpgradeByEntityLevel.
void EntityLevelUpgardeConfigDTO::Describe(TypeBuilder& type) {
  type.Class<EntityLevelUpgardeConfigDTO>()
      .Field("entityId", &EntityLevelUpgardeConfigDTO::entityId)
      .Option("RowOf", kLoadout)
      .Field("level", &EntityLevelUpgardeConfigDTO::level)
      .Field("description", &EntityLevelUpgardeConfigDTO::description)
      .Field("levelUpgrade", &EntityLevelUpgardeConfigDTO::levelUpgrade);
}

// Here entityId is the row's own key, and the exponential upgrades refer to it by their upgradeId.
void EntityParameterConfigDTO::Describe(TypeBuilder& type) {
  type.Class<EntityParameterConfigDTO>()
      .Field("entityId", &EntityParameterConfigDTO::entityId)
      .Option("Id")
      .Field("parameters", &EntityParameterConfigDTO::parameters);
}

// Several rows may share an upgradeId, one for each parameter that grows, so none of the fields is
// marked as an id.
void EntityExponentialUpgradeConfigDTO::Describe(TypeBuilder& type) {
  type.Class<EntityExponentialUpgradeConfigDTO>()
      .Field("upgradeId", &EntityExponentialUpgradeConfigDTO::upgradeId)
      .Option("RowOf", "combat.entityParameters")
      .Field("parameterId", &EntityExponentialUpgradeConfigDTO::parameterId)
      .Option("Parameter")
      .Field("linearGrowth", &EntityExponentialUpgradeConfigDTO::linearGrowth)
      .Field("growthFactor", &EntityExponentialUpgradeConfigDTO::growthFactor)
      .Field("cyclesToMultiply", &EntityExponentialUpgradeConfigDTO::cyclesToMultiply);
}

// The condition is read as text into enumValue and turned into the enum afterwards. Code that
// changes enumValue later has to run ReadCondition again, or the accessor goes on giving the old
// condition.
void GameplayInitialConditionsConfigDTO::Describe(TypeBuilder& type) {
  type.Class<GameplayInitialConditionsConfigDTO>()
      .Field("id", &GameplayInitialConditionsConfigDTO::id)
      .Option("Id")
      .Field("name", &GameplayInitialConditionsConfigDTO::name)
      .Field("description", &GameplayInitialConditionsConfigDTO::description)
      .Field("priority", &GameplayInitialConditionsConfigDTO::priority)
      .Field("spriteId", &GameplayInitialConditionsConfigDTO::spriteId)
      .Option("Address")
      .Field("initialValue", &GameplayInitialConditionsConfigDTO::initialValue)
      .Field("enumValue", &GameplayInitialConditionsConfigDTO::enumValue)
      .AfterRead(&GameplayInitialConditionsConfigDTO::ReadCondition);
}

void GameplayInitialConditionsConfigDTO::ReadCondition() {
  using enum vantor::GameplayInitialCondition;
  // The enum needs its namespace here, since the accessor of the same name hides it inside the
  // struct. A text that can't be parsed gives Unknown instead of an error.
  _condition = ParseRowEnum<vantor::GameplayInitialCondition>(enumValue).value_or(Unknown);
}

// Unlike the other parts of the combat configuration this is a single object and not a table, so
// it has no id.
void CommonConfigDTO::Describe(TypeBuilder& type) {
  type.Class<CommonConfigDTO>()
      .Field("agentsObstacleAvoidanceQuality", &CommonConfigDTO::agentsObstacleAvoidanceQuality)
      .Field("energyAmountPerSecond", &CommonConfigDTO::energyAmountPerSecond)
      .Field("energyMaxAmount", &CommonConfigDTO::energyMaxAmount)
      .Field("energyPerAd", &CommonConfigDTO::energyPerAd)
      .Field("respawnCountdownSeconds", &CommonConfigDTO::respawnCountdownSeconds)
      .Field("initialEntities", &CommonConfigDTO::initialEntities)
      .Field("initialUnlockedEntities", &CommonConfigDTO::initialUnlockedEntities)
      .Option("RowOf", kLoadout)
      .Field("stageCompletionRewardPercentage", &CommonConfigDTO::stageCompletionRewardPercentage)
      .Field("stageWayRewardPercentage", &CommonConfigDTO::stageWayRewardPercentage)
      .Field("stageEnemyRewardPercentage", &CommonConfigDTO::stageEnemyRewardPercentage)
      .Field("stageDefeatRewardPercentage", &CommonConfigDTO::stageDefeatRewardPercentage)
      .Field("addEnergyRewardedButtonDelay", &CommonConfigDTO::addEnergyRewardedButtonDelay)
      .Field("addEnergyRewardedShowAmount", &CommonConfigDTO::addEnergyRewardedShowAmount)
      .Field("addEnergyRewardedHideAmount", &CommonConfigDTO::addEnergyRewardedHideAmount);
}

int CommonConfigDTO::ObstacleAvoidanceQuality() const {
  // The position of a name is its quality, so the order must stay: "Good" gives 3.
  constexpr std::string_view kNames[] = {"None", "Low", "Medium", "Good", "High"};
  const auto found = std::ranges::find(kNames, agentsObstacleAvoidanceQuality);
  // A name that isn't listed, an empty one or one in other letter case counts as 2, the same as
  // "Medium".
  return found != std::end(kNames) ? static_cast<int>(found - kNames) : 2;
}

// The names given here are also the second part of the paths in the RowOf options, such as
// "combat.upgradesConfig", so a table renamed here has to be renamed there as well.
void CombatConfigDTO::Describe(TypeBuilder& type) {
  type.Class<CombatConfigDTO>()
      .Field("abilities", &CombatConfigDTO::abilities)
      .Field("perks", &CombatConfigDTO::perks)
      .Field("wagons", &CombatConfigDTO::wagons)
      .Field("entityLevelUpgrades", &CombatConfigDTO::entityLevelUpgrades)
      .Field("entityParameters", &CombatConfigDTO::entityParameters)
      .Field("entityExponentialUpgrades", &CombatConfigDTO::entityExponentialUpgrades)
      .Field("upgradesConfig", &CombatConfigDTO::upgradesConfig)
      .Field("upgradeBoxes", &CombatConfigDTO::upgradeBoxes)
      .Field("gameplayInitialConditions", &CombatConfigDTO::gameplayInitialConditions)
      .Field("common", &CombatConfigDTO::common)
      .Field("weapons", &CombatConfigDTO::weapons)
      .Field("spawnables", &CombatConfigDTO::spawnables)
      .Field("loadouts", &CombatConfigDTO::loadouts)
      .AfterRead(&CombatConfigDTO::GroupExponentialUpgrades);
}

// The first table that has the id wins, so a wagon hides an ability with the same id. The result
// is only the shared part of the row, and null comes from the last look-up, that of the weapons.
const ILoadoutConfig* CombatConfigDTO::GetLoadoutById(std::string_view id) const {
  if (const ILoadoutConfig* wagon = GetWagonById(id)) return wagon;
  if (const ILoadoutConfig* ability = GetAbilityById(id)) return ability;
  if (const ILoadoutConfig* perk = GetPerkById(id)) return perk;
  return GetWeaponById(id);
}

const EntityLevelUpgardeConfigDTO* CombatConfigDTO::GetUpgradeByEntityLevel(std::string_view entityId,
                                                                            int level) const {
  // Goes through the rows in table order, so the first of two rows for the same entity and level
  // counts.
  for (const EntityLevelUpgardeConfigDTO& row : entityLevelUpgrades) {
    if (row.entityId == entityId && row.level == level) return &row;
  }
  // For a missing row, level 1 returns null silently, while level 2 returns null and logs an
  // error.
  if (level > 1) {
    engine::LogError(engine::Format("EntityLevelUpgarde with entityId {0} and level {1} not found", entityId, level));
  }
  return nullptr;
}

const EntityParameterConfigDTO* CombatConfigDTO::GetEntityParameterByEntityId(std::string_view entityId) const {
  // A linear search that needs no order in the table; with duplicate ids the first row is taken.
  const auto row = std::ranges::find(entityParameters, entityId, &EntityParameterConfigDTO::entityId);
  if (row != entityParameters.end()) return &*row;
  engine::LogError(engine::Format("EntityParameter with entityId {0} not found", entityId));
  return nullptr;
}

void CombatConfigDTO::GroupExponentialUpgrades() {
  // Brings the rows of one upgradeId together for the binary search in GetExponentialUpgrades. The
  // stable sort keeps their order within an id: b, a, b becomes a, b, b, with the two b rows as
  // they followed each other in the table.
  std::ranges::stable_sort(entityExponentialUpgrades, {}, &EntityExponentialUpgradeConfigDTO::upgradeId);
}

std::span<const EntityExponentialUpgradeConfigDTO> CombatConfigDTO::GetExponentialUpgrades(
    std::string_view upgradeId) const {
  // Works only while the table is sorted by upgradeId, with the same comparison as in
  // GroupExponentialUpgrades. In a, b, b, asking for b gives a view of the last two rows without
  // copying them.
  const auto found =
      std::ranges::equal_range(entityExponentialUpgrades, upgradeId, {}, &EntityExponentialUpgradeConfigDTO::upgradeId);
  if (found.empty()) {
    engine::LogError(engine::Format("EntityExponentialUpgrade with upgradeId {0} not found", upgradeId));
  }
  // May be empty, so callers have to check before they take the first row.
  return found;
}

}  // namespace vantor
