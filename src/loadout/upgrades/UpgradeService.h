#pragma once

#include <optional>
#include <span>

#include "loadout/items/LoadoutService.h"
#include "loadout/upgrades/UpgradePicker.h"

namespace vantor {

class EntityController;
class Reward;
class StagesService;
class UpgradeBoxIdSO;
struct NewChapterUnlockedEvent;
enum class RewardGroup : int;

// Where a level comes from, and so how long it stays.
ENGINE_ENUM(EUpgradeType, Persistent, Equipment, RoguelikeChapter, RoguelikeIngame);

struct EntityLevel {
  EntityLevel(int current, int max) : current(std::clamp(current, 0, std::max(max, 0))), max(std::max(max, 0)) {}
  bool Exists() const { return current > 0; }
  bool IsMax() const { return current >= max; }

  int current, max;
};

// A level or an unlock has changed.
struct LoadoutUpgradesChangedEvent {};

// The levels of everything that a train can take along: who has which, what the next level-up offers, and what levels
// change about entities. Whoever adds a level during a run tells LoadoutService::UpdateLoadout.
class UpgradeService : public engine::Shared, public IService, public IServiceWithDependencies {
 public:
  using Counter = engine::Ptr<UpdgradePickerTimesShownCounter>;
  static void Describe(engine::TypeBuilder& type);

  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override;

  // --- levels ---
  EntityLevel GetEntityLevel(std::string_view entityId) const;
  int GetMaxEntityLevel(std::string_view entityId) const;  // without a limit the greatest number
  // Whether the player has as many of this kind as he can have.
  bool HasReachedMaxCount(const LoadoutsConfigDTO& loadout) const;
  // Levels below 1 are none. What was offered beside a choice is for analytics.
  void AddEntityLevel(std::string_view entityId, int level, EUpgradeType upgradeType,
                      std::vector<std::string> upgradesOffered = {});
  void ResetEntityLevels(std::string_view entityId);
  void ResetRoguelikeLevels();         // after a defeat, and for a new chapter
  void ResetRoguelikeIngameLevels();   // those of a run that was left or interrupted
  void CommitIngameLevelsToChapter();  // after a victory
  void ResetToInitialState();

  void Unlock(std::string_view entityId);
  void UnlockAll();

  ELoadoutMask EntityIdToMask(std::string_view entityId) const;
  // Perks, abilities or wagons that the player has, with their levels.
  Reward StateToReward(RewardGroup group) const;

  // --- what a level-up offers; none, after a word to the log, for a box that isn't there ---
  std::optional<UpgradePicker> GetUpgradePickerFromBoxId(const Counter& counter,
                                                         const engine::Ptr<UpgradeBoxIdSO>& box) const;
  std::optional<UpgradePicker> GetUpgradePickerFromBoxId(const Counter& counter, std::string_view boxConfigId) const;
  UpgradePicker GetUpgradePickerFromUpgradeIds(const Counter& counter, std::span<const std::string> upgradeIds) const;
  bool HasAvailableUpgrades(std::span<const engine::Ptr<UpgradeBoxIdSO>> boxes) const;

  // --- parameters of entities ---
  void ApplyBaseParameters(std::string_view parametersId, EntityController& entity) const;
  // Those of the level that the player has of this id.
  void ApplyUpgrades(std::string_view upgradeId, EntityController& entity) const;
  // Those of the actual stage's enemy level.
  void ApplyExponentialUpgrades(std::string_view upgradeId, EntityController& entity) const;

 private:
  void OnNewChapterUnlocked(const NewChapterUnlockedEvent&) { ResetRoguelikeLevels(); }
  void OnImpactRecalculationRequested(const ImpactRecalculationRequested& impact);
  void SetInitialPersistentUpgrades();
  void SetInitialUnlocks();
  void StoreUnlock(std::string_view entityId);
  void RaiseChanged() const;
  template <class Change>
  void ChangeItems(Change change);

  engine::Ref<StagesService> _stagesService;
  engine::Ref<EventDispatcherService> _eventDispatcherService;
  engine::Ref<LoadoutService> _loadoutService;
  engine::Ref<LoadoutProgression> _loadoutProgression;
  const CombatConfigDTO* _combat = nullptr;
  mutable bool _isZeroCycleTold = false;
};

}  // namespace vantor
