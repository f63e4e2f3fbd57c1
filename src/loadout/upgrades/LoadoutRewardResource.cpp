/*
 * Turns perks, abilities and wagons into rewards. A loadout reward carries a level that claiming
 * passes to UpgradeService, while an unlock reward has just an id and finds its kind in the
 * configuration, from which it borrows priority and looks. Registration hands RewardHelper
 * functions that look up the services when called, so these must be available by then.
 */
#include "loadout/upgrades/LoadoutRewardResource.h"

#include "configuration/game/GameConfigDTO.h"
#include "configuration/game/GameConfigService.h"
#include "core/log/ZelLog.h"
#include "core/services/GetService.h"
#include "core/values/MathHelper.h"
#include "loadout/upgrades/UpgradeService.h"
#include "progress/rewards/RewardHelper.h"
#include "progress/rewards/RewardService.h"

namespace vantor {

using engine::Ptr;

namespace {

const CombatConfigDTO& Combat() { return GetService<GameConfigService>()->GameConfig().combat; }
engine::Ref<UpgradeService> Upgrades() { return GetService<UpgradeService>(); }

std::string GetIconId(const std::string& id, int level) {
  const CombatConfigDTO& combat = Combat();
  // Perks come first, then abilities, then wagons, so an id found in two lists shows the icon of
  // the earlier one. Only a wagon's icon depends on the level, and an unknown id gives an empty
  // text.
  if (const PerkConfigDTO* perk = combat.GetPerkById(id)) return perk->iconId;
  if (const AbilityConfigDTO* ability = combat.GetAbilityById(id)) return ability->iconId;
  const WagonConfigDTO* wagon = combat.GetWagonById(id);
  return wagon != nullptr ? AtLevel(wagon->iconId, level) : "";
}

template <class Config>
void AddShownIds(const std::vector<Config>& configs, std::vector<std::string>& ids) {
  for (const Config& config : configs) {
    // Hidden entries are just not listed; the makers below don't check the flag.
    if (!config.hiddenLoadout) ids.push_back(config.id);
  }
}

template <auto... lists>
std::vector<std::string> ShownIds() {
  std::vector<std::string> ids;
  (AddShownIds(Combat().*lists, ids), ...);
  return ids;
}

template <RewardGroup group, auto list>
void RegisterKind() {
  RewardKind kind = RewardKind::Levelled(
      [](const std::string& id, int level) {
        return Ptr<ARewardResource>(engine::New<LoadoutRewardResource>(group, id, level));
      },
      &ShownIds<list>);
  kind.playerState = [] { return Upgrades()->StateToReward(group); };
  RewardHelper::Register(group, std::move(kind));
}

}  // namespace

LoadoutRewardResource::LoadoutRewardResource(RewardGroup group, const std::string& id, int level)
    : ARewardResource({group, id}), _level(std::max(level, 1)) {}

std::string LoadoutRewardResource::ToString() const { return Id() + ": " + std::to_string(_level); }

int LoadoutRewardResource::SubGroupPriority() const {
  const ILoadoutConfig* config = Combat().GetLoadoutById(Id());
  return config != nullptr ? config->priority : 0;
}

void LoadoutRewardResource::Claim() { Upgrades()->AddEntityLevel(Id(), _level, EUpgradeType::Persistent); }

RewardVisualData LoadoutRewardResource::GetVisualData() const {
  RewardVisualData data = ARewardResource::GetVisualData();
  if (const ILoadoutConfig* config = Combat().GetLoadoutById(Id())) {
    data.name = config->name;
    data.description = config->description;
    data.icon = GetIconId(Id(), _level);
  }
  return data;
}

EntityUnlockRewardResource::EntityUnlockRewardResource(const std::string& entityId)
    : ARewardResource({RewardGroup::EntityUnlock, entityId}) {}

Ptr<ARewardResource> EntityUnlockRewardResource::FindUnlocked() const {
  const CombatConfigDTO& combat = Combat();
  if (combat.GetPerkById(Id()) != nullptr) return RewardHelper::Create(RewardGroup::Perk, Id());
  if (combat.GetAbilityById(Id()) != nullptr) return RewardHelper::Create(RewardGroup::Ability, Id());
  if (combat.GetWagonById(Id()) != nullptr) return RewardHelper::Create(RewardGroup::Wagon, Id());
  ZelLog::Error("EntityUnlockRewardResource: Entity with id " + Id() + " not found in gamedata");
  return nullptr;
}

// By the kind of what is unlocked, and then by its own priority.
int EntityUnlockRewardResource::SubGroupPriority() const {
  const Ptr<ARewardResource> unlocked = FindUnlocked();
  if (!unlocked) return 0;
  const auto rewards = GetService<RewardService>();
  return ClampToInt(int64_t{rewards->GetGroupPriority(unlocked->Key().group)} * 10000 + unlocked->SubGroupPriority());
}

void EntityUnlockRewardResource::Claim() { Upgrades()->Unlock(Id()); }

RewardVisualData EntityUnlockRewardResource::GetVisualData() const {
  RewardVisualData data = ARewardResource::GetVisualData();
  if (const Ptr<ARewardResource> unlocked = FindUnlocked()) {
    RewardVisualData inner = unlocked->GetVisualData();
    data.name = std::move(inner.name);
    data.description = std::move(inner.description);
    data.icon = std::move(inner.icon);
    data.background = std::move(inner.background);
  }
  return data;
}

void RegisterLoadoutRewards() {
  RegisterKind<RewardGroup::Perk, &CombatConfigDTO::perks>();
  RegisterKind<RewardGroup::Ability, &CombatConfigDTO::abilities>();
  RegisterKind<RewardGroup::Wagon, &CombatConfigDTO::wagons>();
  RewardHelper::Register(
      RewardGroup::EntityUnlock,
      RewardKind::Levelled(
          [](const std::string& id, int) { return Ptr<ARewardResource>(engine::New<EntityUnlockRewardResource>(id)); },
          &ShownIds<&CombatConfigDTO::wagons, &CombatConfigDTO::perks, &CombatConfigDTO::abilities>));
}

}  // namespace vantor
