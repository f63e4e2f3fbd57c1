/*
 * Keeps the levels and unlocks of loadout items, and works out from them what a level-up offers
 * and how entities change. AsyncInit has to run first, since it binds the progression, the
 * configuration and the services that the other methods use. A change takes a LoadoutItem, alters
 * the copy and hands it back with SetItem; RaiseChanged then tells the listeners. For an offer, a
 * box leads to its upgrade configurations, each of these to a group, and the groups to a picker.
 * The Apply methods write configured values into an EntityController and leave the progression
 * alone.
 */
#include "loadout/upgrades/UpgradeService.h"

#include <climits>
#include <cmath>

#include "configuration/game/GameConfigDTO.h"
#include "configuration/game/GameConfigService.h"
#include "core/log/ZelLog.h"
#include "core/services/GetService.h"
#include "core/values/MathHelper.h"
#include "engine/types/Describe.h"
#include "entities/model/EntityController.h"
#include "framework/events/EventDispatcherService.h"
#include "loadout/upgrades/AnalyticsElementEvents.h"
#include "loadout/upgrades/UpgradeBoxIdSO.h"
#include "player/saves/GameProgressionService.h"
#include "progress/chapters/StagesService.h"
#include "progress/rewards/RewardHelper.h"

namespace vantor {

void UpgradeService::Describe(engine::TypeBuilder& type) {
  type.Class<UpgradeService>().Base<IService>().Base<IServiceWithDependencies>();
}

void UpgradeBoxIdSO::Describe(engine::TypeBuilder& type) {
  type.Class<UpgradeBoxIdSO>().Base<DataAsset>().Field("_configId", &UpgradeBoxIdSO::_configId);
}

// Names each service that AsyncInit fetches; one that is added there belongs here too.
std::vector<const engine::TypeInfo*> UpgradeService::GetDependencyClasses() const {
  return ServiceTypes<GameConfigService, StagesService, EventDispatcherService, GameProgressionService,
                      LoadoutService>();
}

engine::Task<ServiceInitializationResponse> UpgradeService::AsyncInit() {
  BindService(_stagesService);
  BindService(_eventDispatcherService);
  BindService(_loadoutService);
  // A plain pointer into the configuration of GameConfigService, which therefore has to stay in
  // place as long as this service is used.
  _combat = &GetService<GameConfigService>()->GameConfig().combat;
  _loadoutProgression = GetService<GameProgressionService>()->GetProgression<LoadoutProgression>();
  _eventDispatcherService->AddListener(this, &UpgradeService::OnNewChapterUnlocked);
  _eventDispatcherService->AddListener(this, &UpgradeService::OnImpactRecalculationRequested);

  // These two store without an event. The reset that follows raises one through ChangeItems, so it
  // comes last and listeners then find the initial levels and unlocks in place.
  SetInitialPersistentUpgrades();
  SetInitialUnlocks();
  ResetRoguelikeIngameLevels();
  co_return ServiceInitializationResponse::Success;
}

void UpgradeService::ResetService() {
  // Without a dispatcher AsyncInit hasn't bound anything, and there are no listeners to remove.
  if (!_eventDispatcherService) return;
  _eventDispatcherService->RemoveListener(this, &UpgradeService::OnNewChapterUnlocked);
  _eventDispatcherService->RemoveListener(this, &UpgradeService::OnImpactRecalculationRequested);
}

void UpgradeService::RaiseChanged() const { _eventDispatcherService->Raise<LoadoutUpgradesChangedEvent>(); }

// Applies the change to a copy of each item and stores it, then raises a single event for all of
// them rather than one per item.
template <class Change>
void UpgradeService::ChangeItems(Change change) {
  for (const auto& [id, item] : _loadoutProgression->Items()) {
    LoadoutItem changed = item;
    change(changed);
    _loadoutProgression->SetItem(std::move(changed));
  }
  RaiseChanged();
}

// --- levels ---

EntityLevel UpgradeService::GetEntityLevel(std::string_view entityId) const {
  const LoadoutItem* item = _loadoutProgression->FindOwned(entityId);
  // EntityLevel clamps the level to the maximum: a stored 7 with a maxLevel of 5 is reported as 5.
  // An item that isn't owned has level 0.
  return {item != nullptr ? item->Level() : 0, GetMaxEntityLevel(entityId)};
}

int UpgradeService::GetMaxEntityLevel(std::string_view entityId) const {
  const LoadoutsConfigDTO* loadout = _loadoutService->TryGetLoadoutConfigForEntity(entityId);
  return loadout != nullptr ? loadout->maxLevel : INT_MAX;
}

// Counts the ids of this kind that the progression finds as owned. With a maxCount of 0 the limit
// is reached at once.
bool UpgradeService::HasReachedMaxCount(const LoadoutsConfigDTO& loadout) const {
  const auto exists = [this](const std::string& id) { return _loadoutProgression->FindOwned(id) != nullptr; };
  return std::ranges::count_if(loadout.entityIds, exists) >= loadout.maxCount;
}

void UpgradeService::AddEntityLevel(std::string_view entityId, int level, EUpgradeType upgradeType,
                                    std::vector<std::string> upgradesOffered) {
  if (level < 1) return;
  // Indexed by the value of EUpgradeType, so the order here must be that of the enum.
  static constexpr int LoadoutItem::* kLevels[] = {&LoadoutItem::persistentLevel, &LoadoutItem::equipmentLevel,
                                                   &LoadoutItem::roguelikeChapterLevel,
                                                   &LoadoutItem::roguelikeIngameLevel};
  LoadoutItem item = _loadoutProgression->GetItem(entityId);
  int& source = item.*kLevels[static_cast<size_t>(upgradeType)];
  source = AddSaturated(source, level);
  // Equipment gives a level without unlocking the item; the other sources unlock it. An earlier
  // unlock is kept in either case.
  item.unlocked |= upgradeType != EUpgradeType::Equipment;
  // Read after the level was added and before the item is moved away. It is the item's level from
  // all sources, not only the one that has changed.
  const int newLevel = item.Level();
  _loadoutProgression->SetItem(std::move(item));
  if (upgradeType == EUpgradeType::RoguelikeIngame) {
    const std::string id(entityId);
    _eventDispatcherService->Raise(
        AnalyticsElementUpgradedEvent{id, "upgrade", newLevel, "level", "", id, std::move(upgradesOffered)});
  }
  RaiseChanged();
}

// Clears the levels of all four sources but not the unlock, so a level-up can still offer the
// item.
void UpgradeService::ResetEntityLevels(std::string_view entityId) {
  LoadoutItem item = _loadoutProgression->GetItem(entityId);
  item.persistentLevel = item.equipmentLevel = item.roguelikeChapterLevel = item.roguelikeIngameLevel = 0;
  _loadoutProgression->SetItem(std::move(item));
  RaiseChanged();
}

// Persistent and equipment levels stay. OnNewChapterUnlocked comes here too.
void UpgradeService::ResetRoguelikeLevels() {
  ChangeItems([](LoadoutItem& item) { item.roguelikeChapterLevel = item.roguelikeIngameLevel = 0; });
}

void UpgradeService::ResetRoguelikeIngameLevels() {
  ChangeItems([](LoadoutItem& item) { item.roguelikeIngameLevel = 0; });
}

void UpgradeService::CommitIngameLevelsToChapter() {
  ChangeItems([](LoadoutItem& item) {
    // The exchange reads the in-game level and clears it in one step, so that it can't count
    // twice: chapter 2 and in-game 3 become 5 and 0.
    item.roguelikeChapterLevel = AddSaturated(item.roguelikeChapterLevel, std::exchange(item.roguelikeIngameLevel, 0));
  });
}

void UpgradeService::ResetToInitialState() {
  // Has to come before the initial levels are set, because SetInitialPersistentUpgrades only
  // raises a level and would leave a higher old one as it is.
  ChangeItems([](LoadoutItem& item) {
    item.persistentLevel = item.equipmentLevel = item.roguelikeChapterLevel = item.roguelikeIngameLevel = 0;
  });
  SetInitialPersistentUpgrades();
  SetInitialUnlocks();
  RaiseChanged();
}

void UpgradeService::SetInitialPersistentUpgrades() {
  for (const LoadoutUpgradeLevel& initial : _combat->common.initialEntities) {
    LoadoutItem item = _loadoutProgression->GetItem(initial.Id);
    item.unlocked = true;
    // Runs at each initialization, so it mustn't take away progress: a saved level 3 with an
    // initial 1 stays 3, a saved 0 becomes 1.
    item.persistentLevel = std::max(item.persistentLevel, initial.Level);
    _loadoutProgression->SetItem(std::move(item));
  }
}

void UpgradeService::SetInitialUnlocks() {
  // StoreUnlock rather than Unlock, so that the initial unlocks don't reach analytics and raise no
  // event for each id.
  for (const std::string& id : _combat->common.initialUnlockedEntities) StoreUnlock(id);
}

void UpgradeService::StoreUnlock(std::string_view entityId) {
  LoadoutItem item = _loadoutProgression->GetItem(entityId);
  item.unlocked = true;
  _loadoutProgression->SetItem(std::move(item));
}

void UpgradeService::Unlock(std::string_view entityId) {
  // Stored before the events, so that a listener that looks the item up finds it unlocked.
  StoreUnlock(entityId);
  _eventDispatcherService->Raise(AnalyticsElementUnlockedEvent{std::string(entityId)});
  RaiseChanged();
}

void UpgradeService::UnlockAll() {
  for (const UpgradesConfigDTO& upgrades : _combat->upgradesConfig) {
    for (const std::string& id : upgrades.upgradesList) StoreUnlock(id);
  }
}

void UpgradeService::OnImpactRecalculationRequested(const ImpactRecalculationRequested& impact) {
  // Collects the new equipment level of each affected id. Items that have one now start at 0, so
  // those missing from the impact lose it.
  OrderedMap<std::string, int> levels;
  for (const auto& [id, item] : _loadoutProgression->Items()) {
    if (item.equipmentLevel != 0) levels[id] = 0;
  }
  for (const LoadoutConfigDTO& loadout : impact.loadouts) {
    int& level = levels[loadout.entityId];
    // Entries with the same id add up, and a negative level counts as 0: levels 1, 2 and -4 give
    // 3.
    level = AddSaturated(level, std::max(loadout.level, 0));
  }
  // Each item is stored once, with its new level: one that the player keeps doesn't lose its place in the order.
  ELoadoutMask changed = ELoadoutMask::NONE;
  for (const auto& [id, level] : levels) {
    LoadoutItem item = _loadoutProgression->GetItem(id);
    item.equipmentLevel = level;
    _loadoutProgression->SetItem(std::move(item));
    // Includes the kinds of items that have just lost their equipment level, so that UpdateLoadout
    // hears of them as well.
    changed |= EntityIdToMask(id);
  }
  RaiseChanged();
  for (const LoadoutConfigDTO& loadout : impact.loadouts) {
    if (loadout.isStartingLoadout) Unlock(loadout.entityId);
  }
  // Comes last, when the levels and the starting unlocks are stored.
  _loadoutService->UpdateLoadout(changed);
}

// The first kind that knows the id wins, in this order. An unknown id gives NONE, which adds
// nothing to a combined mask.
ELoadoutMask UpgradeService::EntityIdToMask(std::string_view entityId) const {
  if (_combat->GetWagonById(entityId) != nullptr) return ELoadoutMask::WAGON;
  if (_combat->GetAbilityById(entityId) != nullptr) return ELoadoutMask::ABILITY;
  if (_combat->GetPerkById(entityId) != nullptr) return ELoadoutMask::PERK;
  return _combat->GetWeaponById(entityId) != nullptr ? ELoadoutMask::WEAPON : ELoadoutMask::NONE;
}

// A group other than these three gives an empty reward.
Reward UpgradeService::StateToReward(RewardGroup group) const {
  Reward state;
  const auto add = [&](const auto& configs) {
    for (const auto* config : configs) {
      state.Add(RewardHelper::Create(group, config->id, GetEntityLevel(config->id).current));
    }
  };
  if (group == RewardGroup::Perk) add(_loadoutService->GetPerks(false));
  if (group == RewardGroup::Ability) add(_loadoutService->GetAbilities(false));
  if (group == RewardGroup::Wagon) add(_loadoutService->GetWagons(false));
  return state;
}

// --- what a level-up offers ---

std::optional<UpgradePicker> UpgradeService::GetUpgradePickerFromBoxId(const Counter& counter,
                                                                       const engine::Ptr<UpgradeBoxIdSO>& box) const {
  if (box && !box->ConfigId().empty()) return GetUpgradePickerFromBoxId(counter, box->ConfigId());
  ZEL_LOG(WARNING, "UpgradeBoxIdSO is null or ConfigId is empty.");
  return std::nullopt;
}

std::optional<UpgradePicker> UpgradeService::GetUpgradePickerFromBoxId(const Counter& counter,
                                                                       std::string_view boxConfigId) const {
  const UpgradeBoxesDTO* box = _combat->GetUpgradeBoxById(boxConfigId);
  if (box != nullptr) return GetUpgradePickerFromUpgradeIds(counter, box->availableUpgrades);
  ZEL_LOG(WARNING, "UpgradeBox with ID " + std::string(boxConfigId) + " not found in game data.");
  return std::nullopt;
}

UpgradePicker UpgradeService::GetUpgradePickerFromUpgradeIds(const Counter& counter,
                                                             std::span<const std::string> upgradeIds) const {
  UpgradePicker picker;
  for (const std::string& upgradeId : upgradeIds) {
    const UpgradesConfigDTO* config = _combat->GetUpgradeConfigById(upgradeId);
    // An unknown upgrade id is passed over without a log entry, and the other ids still make their
    // groups.
    if (config == nullptr) continue;
    // The group keeps a pointer to this configuration and copies the levels as they are now. A
    // picker therefore doesn't notice levels that are added later.
    UpgradePickerGroup group(counter, *config, _loadoutProgression);
    for (const std::string& id : config->upgradesList) {
      if (const LoadoutsConfigDTO* loadout = _loadoutService->TryGetLoadoutConfigForEntity(id)) {
        // The limit is looked up for each id, because the ids of one upgrade list may belong to
        // different loadouts.
        group.TryAddItem(_loadoutProgression->GetItem(id), loadout->maxLevel, HasReachedMaxCount(*loadout));
      } else {
        ZEL_LOG(WARNING, "Loadout config not found for upgrade: " + id);
      }
    }
    picker.TryAddGroup(std::move(group));
  }
  return picker;
}

bool UpgradeService::HasAvailableUpgrades(std::span<const engine::Ptr<UpgradeBoxIdSO>> boxes) const {
  // A new counter will do, as only emptiness matters here and nothing is drawn. The search ends at
  // the first box with something to offer; without boxes the answer is false.
  const auto counter = engine::New<UpdgradePickerTimesShownCounter>();
  return std::ranges::any_of(boxes, [&](const engine::Ptr<UpgradeBoxIdSO>& box) {
    const auto picker = GetUpgradePickerFromBoxId(counter, box);
    return picker && !picker->IsEmpty();
  });
}

// --- parameters of entities ---

void UpgradeService::ApplyBaseParameters(std::string_view parametersId, EntityController& entity) const {
  const EntityParameterConfigDTO* config = _combat->GetEntityParameterByEntityId(parametersId);
  // Without a row for this id the entity keeps its parameters as they are.
  if (config == nullptr) return;
  for (const EntityParameterBaseValue& value : config->parameters) {
    entity.InitializeParameter(value.Resolved(), value.Value);
  }
}

void UpgradeService::ApplyUpgrades(std::string_view upgradeId, EntityController& entity) const {
  const EntityLevelUpgardeConfigDTO* config =
      _combat->GetUpgradeByEntityLevel(upgradeId, GetEntityLevel(upgradeId).current);
  if (config == nullptr) return;
  const ParameterChangeInfo info = ParameterChangeInfo::Service();
  for (const LevelUpgrade& upgrade : config->levelUpgrade) {
    const EntityParameter* parameter = EntityParameters::Find(upgrade.Parameter);
    // A parameter name that isn't known skips only this one change. Likewise a Type other than the
    // three below changes nothing.
    if (parameter == nullptr) continue;
    if (upgrade.Type == "ADD") entity.AddParameter(*parameter, upgrade.Value, info);
    if (upgrade.Type == "MULTIPLY") entity.MultiplyParameter(*parameter, upgrade.Value, info);
    if (upgrade.Type == "SET") entity.SetParameter(*parameter, upgrade.Value, info);
  }
}

void UpgradeService::ApplyExponentialUpgrades(std::string_view upgradeId, EntityController& entity) const {
  const auto levels =
      static_cast<float>(_stagesService->GetCurrentStageConfig(EStageVisibility::Actual).enemyLevel - 1);
  for (const EntityExponentialUpgradeConfigDTO& upgrade : _combat->GetExponentialUpgrades(upgradeId)) {
    float factor = 1;
    // Guards the division. With 0 the factor stays 1 and the linear part still applies; the flag
    // lets only the first such case reach the log, however many entities follow.
    if (upgrade.cyclesToMultiply != 0) {
      factor = std::pow(upgrade.growthFactor, levels / upgrade.cyclesToMultiply);
    } else if (!std::exchange(_isZeroCycleTold, true)) {
      ZelLog::Error("Parameters of " + upgrade.upgradeId + " don't grow: cyclesToMultiply is 0");
    }
    const EntityParameter parameter = upgrade.EntityParameter();
    // Grows the value that the entity has at this moment, so base parameters have to be set
    // before, and a second call would grow the result again.
    const float value = entity.GetParameterValue(parameter);
    // With growthFactor 1.5, cyclesToMultiply 2, linearGrowth 3 and enemy level 5, levels is 4 and
    // the factor 1.5 squared, 2.25; a value of 100 becomes 12 + 225 = 237.
    entity.SetParameter(parameter, upgrade.linearGrowth * levels + value * factor, ParameterChangeInfo::Service());
  }
}

}  // namespace vantor
