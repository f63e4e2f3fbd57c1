#pragma once

#include "core/services/ServicesManager.h"
#include "core/values/OrderedMap.h"
#include "engine/content/AssetReference.h"
#include "engine/content/DataAsset.h"
#include "loadout/equipment/EquipmentEvents.h"
#include "loadout/equipment/EquipmentItem.h"
#include "loadout/equipment/EquipmentSlot.h"
#include "progress/missions/MissionTracker.h"
#include "progress/missions/MissionTypes.h"

namespace vantor {

class CurrencyService;
class EquipmentProgression;
class EventDispatcherService;
class GameConfigService;
class TrainRoadService;
struct ImpactRecalculationRequested;

// The settings asset "EquipmentConfigSO": what stands behind and in front of items among rewards.
class EquipmentConfigSO : public engine::DataAsset {
 public:
  static void Describe(engine::TypeBuilder& type);
  const engine::AssetReference& RewardBackground() const noexcept { return _rewardBackground; }
  const engine::AssetReference& RewardForeground() const noexcept { return _rewardForeground; }

 private:
  engine::AssetReference _rewardBackground, _rewardForeground;
};

// What gear and the train road add up to.
struct EquippedParametersGroup {
  EquipmentParameters Train, Escort, TrainRoad, Total;
};

// The gear of the player's train between runs: what he has, what he wears and at which levels. Each change reaches the
// disk at once, and runs hear of it by ImpactRecalculationRequested.
//
//   for (const auto& item : _equipment->GetEquippedItems()) item->TryUpgrade();
class EquipmentService : public engine::Shared, public IService, public IServiceWithDependencies {
 public:
  using Items = std::vector<engine::Ref<EquipmentItem>>;
  using Slots = std::vector<engine::Ref<EquipmentSlot>>;
  static void Describe(engine::TypeBuilder& type);

  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override;
  void ResetData();  // the save was changed from outside

  // --- the catalogue; look-ups answer none, after a word to the log ---
  const engine::Ptr<EquipmentConfigSO>& Config() const noexcept { return _config; }
  int MaxLevel() const { return static_cast<int>(_levels.size()) - 1; }
  const std::vector<const EquipmentCategoryConfigDTO*>& GetCategories() const noexcept { return _categories; }
  const EquipmentCategoryConfigDTO* GetCategory(std::string_view id) const;
  const EquipmentRarityConfigDTO* GetRarity(std::string_view id) const;
  std::vector<const EquipmentItemConfigDTO*> GetItemConfigs(const EquipmentRarityConfigDTO& rarity,
                                                            const EquipmentCategoryConfigDTO& category) const;
  // Those of them that the player doesn't have.
  std::vector<const EquipmentItemConfigDTO*> GetMissingItemConfigs(const EquipmentRarityConfigDTO& rarity,
                                                                   const EquipmentCategoryConfigDTO& category) const;
  EquipmentItemKind FindKind(std::string_view itemId, std::string_view rarityId) const;
  // At a level from 0 on.
  EquipmentParameters GetParameters(const EquipmentItemRarityConfigDTO& item, int level) const;
  CurrencyPrice GetUpgradePrice(const EquipmentCategoryConfigDTO& category, int level) const;
  engine::Ptr<ARewardResource> GetSellReward(const EquipmentItemKind& kind) const;

  // --- what the player has ---
  Slots GetSlots() const { return {_slots.begin(), _slots.end()}; }
  Slots GetSlotsByCategory(const EquipmentCategoryConfigDTO& category, bool unlockedOnly) const;
  engine::Ref<EquipmentSlot> GetSlot(std::string_view id) const;
  Items GetItems() const;
  Items GetEquippedItems() const;
  bool HasItem(const EquipmentItemKind& kind) const;
  // From better to worse; of all categories when none is given.
  Items GetFilteredAndSortedItems(const EquipmentCategoryConfigDTO* category, bool unequippedOnly) const;
  // An item that he doesn't have yet; none, after a word to the log, when there is no such item.
  engine::Ptr<EquipmentItem> CreateItem(std::string_view itemId, std::string_view rarityId, int level = 0);
  // For developers: every item in every rarity, none at all, and those of the first start once more.
  void DebugAddAllEquipment();
  void DeleteAllItems();
  void DebugAddInitialEquipment() { GrantInitialItems(); }
  void SendDebugEvents();  // tells everybody all of it again

  // --- what asks for his attention ---
  bool HasNewEquipment() const;
  void MarkNewEquipmentAsSeen(bool seen = true);
  bool CanAffordEquipmentUpgrades() const;

  // --- while he chooses a slot for an item ---
  const engine::Ref<EquipmentItem>& EquippingSequenceItem() const noexcept { return _equippingSequenceItem; }
  void StartEquippingSequenceForItem(const engine::Ref<EquipmentItem>& item);
  void CancelEquippingSequence();

  // --- what it brings into runs ---
  const vantor::EquippedParametersGroup& EquippedParametersGroup() const noexcept { return _equippedParametersGroup; }
  ImpactRecalculationRequested GetCurrentImpact() const;
  // Whoever has changed the train road calls it, too.
  void RequestImpactRecalculation();

 private:
  friend EquipmentItem;
  friend EquipmentSlot;
  const EquipmentConfigDTO& Configuration() const;
  void ReadCatalogue();
  void ReadSave();
  void GrantInitialItems();
  void AddPersistentItem(EquipmentItem& item);
  void SetLevel(EquipmentItem& item, int level);
  // Stores what lies in a slot, and in the one that the item leaves for it; then tells everybody.
  void Equip(EquipmentSlot& slot, EquipmentItem* item);
  void UpdateEquippedItems();
  void Announce(const EquipmentSlot& slot) const;
  void Announce(EquipmentItem& item);
  void FillParametersGroup();

  engine::Ref<GameConfigService> _gameConfigService;
  engine::Ref<EventDispatcherService> _eventDispatcherService;
  engine::Ref<CurrencyService> _currencyService;
  engine::Ref<TrainRoadService> _trainRoadService;
  engine::Ref<EquipmentProgression> _progression;
  engine::Ptr<EquipmentConfigSO> _config;
  MissionTracker _missionTracker{MissionTypes::UpgradeEquipment};

  std::vector<const EquipmentLevelConfigDTO*> _levels;
  std::vector<const EquipmentCategoryConfigDTO*> _categories;
  std::vector<engine::Ptr<EquipmentSlot>> _slots;
  OrderedMap<std::string, engine::Ptr<EquipmentItem>> _items;  // by their uuids
  mutable Items _sortedItemsCache;                             // empty until somebody asks
  vantor::EquippedParametersGroup _equippedParametersGroup;
  engine::Ref<EquipmentItem> _equippingSequenceItem;
};

}  // namespace vantor
