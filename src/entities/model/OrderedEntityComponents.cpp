/*
 * Ranks components by where their class name stands in a fixed table. Sort puts a list into that
 * order, and CountFirst then tells from its first element whether it opens with the class at place
 * 0. Classes that the table lacks are logged and go last.
 */
#include "entities/model/OrderedEntityComponents.h"

#include <algorithm>
#include <climits>

#include "core/log/ZelLog.h"
#include "entities/model/EntityComponent.h"

namespace vantor {
namespace {

// The position is the rank, so moving a line changes when that component begins, updates and ends.
// Names stand without their namespace. The first line has a meaning of its own for CountFirst, so
// nothing may be put before it.
constexpr std::string_view kOrder[] = {
    "EntityParameterInitializer",
    "EntityView",
    "EntityPoolableSpawner",
    "EntityThrowable",
    "EntitySpawner",
    "EntityAbility",
    "GameplayCompletionController",
    "EntityEnergy",
    "EntityInteractableSpawner",
    "EntityRailwayPickable",
    "EntityAttackToDamageInjector",
    "EntityAttackToCustomInjector",
    "EntityUpgrade",
    "EntityWeapon",
    "EntityInteractableArea",
    "EntityInteractableParameterChange",
    "EntityRailsMovement",
    "EntityRailsSlopeEffectApplier",
    "EntityAnimationSpeed",
    "EntityHealth",
    "EntityBallisticShield",
    "EntityProjectile",
    "EntityPlayer",
    "LoadoutPerkApplier",
    "LoadoutAbilityApplier",
    "LoadoutSpawnableApplier",
    "CustomTraitsApplier",
    "DamageListener",
    "StrikeBeams",
    "EntityAttackAnimation",
    "EntityHealthConditions",
    "NavMeshAgentWrapper",
    "EntityMovement",
    "EntityRespawnable",
    "EntityMeleeWeapon",
    "EntityRamHandler",
    "EntityRotationToTarget",
    "EntityRangeModifier",
    "EntityTapableTarget",
    "EntityMainMenuPlayer",
    "EntityDisallowMultiple",
    "EntityBaseUpgradeView",
    "EntityLevelUpgradeView",
    "EntityExponentialUpgradeView",
    "EntityHealing",
    "EntityVehicleAgentRotation",
    "EntityMaterialReplacer",
    "EntityWeight",
    "EntityNavMeshJumper",
    "EntityReward",
    "EntityWayRewardsSpawner",
    "EntityDeathRewardSpawner",
    "KillCounter",
    "TrainDerailment",
    "EntityWagonTargetView",
    "EntityRailwayObstacle",
    "EntityImpactDecelerator",
    "EntityNavmeshTarget",
};

}  // namespace

int OrderedEntityComponents::GetOrder(const EntityComponent& component) {
  const std::string& type = component.Type().FullName();
  // Compares what follows the last dot: "Test.EntityWeapon" becomes "EntityWeapon", place 13.
  // Without a dot rfind gives npos, which plus 1 is 0, and the whole name is compared.
  const auto place = std::ranges::find(kOrder, std::string_view(type).substr(type.rfind('.') + 1));
  if (place != std::end(kOrder)) return static_cast<int>(place - std::begin(kOrder));
  ZelLog::Error("Type " + type + " is not in the ordered list of components", &component);
  return INT_MAX;
}

// Looks each place up once before sorting, so an unknown class is logged once per call and not at
// every comparison. The stable sort keeps components with equal places, the unknown ones among
// them, in the order they came in.
void OrderedEntityComponents::Sort(std::vector<engine::Ptr<EntityComponent>>& components) {
  std::vector<std::pair<int, engine::Ptr<EntityComponent>>> places;
  for (const auto& component : components) places.emplace_back(GetOrder(*component), component);
  std::ranges::stable_sort(places, {}, [](const auto& place) { return place.first; });
  std::ranges::transform(places, components.begin(), [](const auto& place) { return place.second; });
}

// Needs a sorted list, as it looks only at the first element. The result is 0 or 1, and 0 for an
// empty list.
size_t OrderedEntityComponents::CountFirst(const std::vector<engine::Ptr<EntityComponent>>& components) {
  return !components.empty() && GetOrder(*components[0]) == 0 ? 1 : 0;
}

}  // namespace vantor
