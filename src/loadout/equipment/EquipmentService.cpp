/*
 * Holds the gear catalogue and the player's gear, and tells the rest of the game what the worn
 * items bring into runs. On a reset it reads levels, categories and slots from the configuration,
 * lays the saved items over them, grants the first items and publishes the result. The save is the
 * source of truth for who wears what: a change is stored first, the links between items and slots
 * are rebuilt from it, and then events go out. The parameters of worn gear are summed up anew
 * before each impact is sent.
 */
#include "loadout/equipment/EquipmentService.h"

#include <algorithm>

#include "configuration/game/GameConfigDTO.h"
#include "configuration/game/GameConfigService.h"
#include "core/log/ZelLog.h"
#include "core/services/ConfigGetter.h"
#include "core/services/GetService.h"
#include "core/values/ListExtension.h"
#include "core/values/StringExtensions.h"
#include "engine/base/Format.h"
#include "engine/base/Uuid.h"
#include "engine/types/Describe.h"
#include "framework/events/EventDispatcherService.h"
#include "framework/storage/SavedTogether.h"
#include "loadout/conditions/GameplayInitialConditionsService.h"
#include "loadout/equipment/EquipmentProgression.h"
#include "loadout/items/LoadoutService.h"
#include "loadout/road/TrainRoadService.h"
#include "loadout/upgrades/UpgradeService.h"
#include "player/saves/GameProgressionService.h"
#include "progress/rewards/CurrencyService.h"
#include "progress/rewards/RewardHelper.h"

namespace vantor {

using engine::Format;
using engine::Ptr;
using engine::Ref;

namespace {

// A look-up has found nothing.
void WarnOfMissing(std::string_view what, std::string_view id) {
  ZEL_LOG(WARNING, id.empty() ? Format("Equipment {0} id is null or empty", what)
                              : Format("Equipment {0} with id '{1}' not found", what, id));
}

}  // namespace

void EquipmentConfigSO::Describe(engine::TypeBuilder& type) {
  type.Class<EquipmentConfigSO>()
      .Base<DataAsset>()
      .Field("_rewardBackground", &EquipmentConfigSO::_rewardBackground)
      .Field("_rewardForeground", &EquipmentConfigSO::_rewardForeground);
}

void EquipmentService::Describe(engine::TypeBuilder& type) {
  type.Class<EquipmentService>("Game.Meta.Equipment.EquipmentService")
      .Base<IService>()
      .Base<IServiceWithDependencies>();
}

// The last three listen to what gear brings into runs, and have to be there when it is told first.
std::vector<const engine::TypeInfo*> EquipmentService::GetDependencyClasses() const {
  return ServiceTypes<GameConfigService, GameProgressionService, EventDispatcherService, CurrencyService,
                      TrainRoadService, GameplayInitialConditionsService, UpgradeService, LoadoutService>();
}

// The services are bound and the progression fetched before ResetData, which already reads the
// configuration, writes the save and raises events.
engine::Task<ServiceInitializationResponse> EquipmentService::AsyncInit() {
  BindService(_gameConfigService);
  BindService(_eventDispatcherService);
  BindService(_currencyService);
  BindService(_trainRoadService);
  _progression = GetService<GameProgressionService>()->GetProgression<EquipmentProgression>();
  _config = ConfigGetter::GetConfigOrCreateInEditor<EquipmentConfigSO>("", "EquipmentConfigSO");
  ResetData();
  co_return ServiceInitializationResponse::Success;
}

// Empties what is held in memory and leaves the save alone. The lists have to be empty before they
// are read again, because ReadCatalogue appends to them.
void EquipmentService::ResetService() {
  _sortedItemsCache.clear();
  _items.clear();
  _slots.clear();
  _categories.clear();
  _levels.clear();
  // Goes through pointers to members, so the same call clears each of the four sums. A new sum in
  // the group has to be added here and in FillParametersGroup.
  for (auto parameters : {&EquippedParametersGroup::Train, &EquippedParametersGroup::Escort,
                          &EquippedParametersGroup::TrainRoad, &EquippedParametersGroup::Total}) {
    (_equippedParametersGroup.*parameters).Clear();
  }
}

// The order matters. Items find their category among those that ReadCatalogue has accepted, and
// are put into the slots it has made. First items come after the save, so that they go only into
// slots still empty. The impact is sent once the gear is complete, even if nothing was granted.
// The mark for new gear is dealt with last, because granting first items sets it.
void EquipmentService::ResetData() {
  const SavedTogether save;
  ResetService();
  ReadCatalogue();
  ReadSave();
  GrantInitialItems();
  RequestImpactRecalculation();
  MarkNewEquipmentAsSeen();
}

const EquipmentConfigDTO& EquipmentService::Configuration() const { return _gameConfigService->GameConfig().equipment; }

void EquipmentService::ReadCatalogue() {
  // Keeps pointers into the configuration, as the categories do too. They hold only as long as
  // that configuration does, so another one calls for a new ResetData.
  for (const EquipmentLevelConfigDTO& level : Configuration().levels) _levels.push_back(&level);
  std::ranges::stable_sort(_levels, {}, &EquipmentLevelConfigDTO::index);
  if (_levels.empty()) {
    ZelLog::Error("No levels found in equipment config");
  } else {
    if (_levels.front()->index != 1) ZelLog::Error(Format("First level index is not 1: {0}", _levels.front()->index));
    // Indexes are to run from 1 to the number of levels. With 1, 2 and 4 the last is 4 but there
    // are three levels, so an error is logged; the list is used all the same.
    if (_levels.back()->index != std::ssize(_levels)) ZelLog::Error("Has incorrect levels in level list!");
  }

  // What can't be upgraded or worn is left out, and whatever the player has of it stays in his save.
  for (const EquipmentCategoryConfigDTO& category : Configuration().categories) {
    // GetUpgradePrice relies on this check: it reads the prices of a category without asking
    // whether there are any.
    const EquipmentUpgradePriceConfigDTO* prices = Configuration().GetUpgradePriceByCategoryId(category.id);
    if (prices == nullptr || prices->prices.empty()) {
      ZelLog::Error("Equipment category '" + category.id + "' has no upgrade prices");
    } else if (&category == Configuration().GetCategoryById(category.id)) {
      // Of several rows with one id, only the one that the look-up returns is taken. This compares
      // addresses, so the loop has to go by reference.
      _categories.push_back(&category);
    }
  }
  for (const EquipmentSlotConfigDTO& slot : Configuration().slots) {
    const EquipmentCategoryConfigDTO* category = GetCategory(slot.categoryId);
    // A slot falls away together with its category, and so does a second row with the same id.
    if (category == nullptr || &slot != Configuration().GetSlotById(slot.id)) continue;
    _slots.push_back(engine::New<EquipmentSlot>(*this, slot, *category));
    auto saved = _progression->GetSlot(slot.id);
    // Writes only when the slot is still locked, so a later start finds it unlocked and stores
    // nothing.
    if (!saved.unlocked &&
        std::ranges::count(Configuration().initial.slots, slot.id, &EquipmentInitialSlotConfigDTO::id) > 0) {
      saved.unlocked = true;
      _progression->SetSlot(std::move(saved));
    }
  }
}

void EquipmentService::ReadSave() {
  for (const auto& [uuid, saved] : _progression->Items()) {
    const EquipmentItemKind kind = FindKind(saved.id, saved.rarityId);
    if (!kind) {
      // The item is skipped but not removed from the save, so it is back once the configuration
      // knows it again.
      ZelLog::Error("Item config not found item with uuid " + uuid + " and id " + saved.id);
      continue;
    }
    const auto item = engine::New<EquipmentItem>(*this, kind, uuid, 0);
    // Set directly and not through MarkAsPersistent, which would write to the save while this loop
    // goes through it, mark the gear as new and report it as just received. The creation level of
    // 0 has no effect for such an item.
    item->_isPersistent = true;
    _items[uuid] = item;
  }
  UpdateEquippedItems();
}

// Items are remembered by id once they are given, so a first item isn't granted again after the
// player has lost it. If it can't be created, it isn't remembered and the next reset tries again.
// Whether it finds an empty slot makes no difference: it is his either way.
void EquipmentService::GrantInitialItems() {
  for (const EquipmentInitialItemConfigDTO& initial : Configuration().initial.items) {
    if (initial.id.empty() || _progression->IsInitialItemGained(initial.id)) continue;
    const Ptr<EquipmentItem> item = CreateItem(initial.id, initial.rarityId);
    if (!item) continue;
    item->MarkAsPersistent();
    item->TryEquipInSuitableSlot(ItemEquippingPolicy::ToEmptySlot);
    _progression->SetInitialItemGained(initial.id);
  }
}

// --- the catalogue ---

const EquipmentCategoryConfigDTO* EquipmentService::GetCategory(std::string_view id) const {
  // Searches the accepted categories and not the configuration, so one without upgrade prices
  // counts as not found everywhere.
  const auto found =
      std::ranges::find(_categories, id, [](const auto* category) { return std::string_view(category->id); });
  if (found != _categories.end()) return *found;
  WarnOfMissing("category", id);
  return nullptr;
}

const EquipmentRarityConfigDTO* EquipmentService::GetRarity(std::string_view id) const {
  const EquipmentRarityConfigDTO* rarity = Configuration().GetRarityById(id);
  if (rarity == nullptr) WarnOfMissing("rarity", id);
  return rarity;
}

std::vector<const EquipmentItemConfigDTO*> EquipmentService::GetItemConfigs(
    const EquipmentRarityConfigDTO& rarity, const EquipmentCategoryConfigDTO& category) const {
  std::vector<const EquipmentItemConfigDTO*> configs;
  for (const EquipmentItemConfigDTO& item : Configuration().items) {
    if (item.categoryId == category.id && item.HasRarity(rarity.id)) configs.push_back(&item);
  }
  if (configs.empty()) {
    ZEL_LOG(WARNING, Format("No item configs found for category '{0}' and rarity '{1}'", category.id, rarity.id));
  }
  return configs;
}

// Has an item in another rarity doesn't count as having it here: who owns it as order 1 still
// misses it as order 2.
std::vector<const EquipmentItemConfigDTO*> EquipmentService::GetMissingItemConfigs(
    const EquipmentRarityConfigDTO& rarity, const EquipmentCategoryConfigDTO& category) const {
  auto configs = GetItemConfigs(rarity, category);
  std::erase_if(configs, [&](const auto* item) { return HasItem(FindKind(item->id, rarity.id)); });
  return configs;
}

// An item in a rarity that it doesn't come in any more is taken for the lowest of those that it has.
EquipmentItemKind EquipmentService::FindKind(std::string_view itemId, std::string_view rarityId) const {
  const EquipmentItemConfigDTO* config = Configuration().GetItemById(itemId);
  const EquipmentCategoryConfigDTO* category = config != nullptr ? GetCategory(config->categoryId) : nullptr;
  // Callers test the kind before they use it: it is empty for an unknown item, for a category left
  // out, and when the item has no known rarity.
  if (category == nullptr) return {};
  EquipmentItemKind kind;
  for (const EquipmentItemRarityConfigDTO& embedded : config->rarities) {
    const EquipmentRarityConfigDTO* rarity = Configuration().GetRarityById(embedded.rarityId);
    if (rarity == nullptr) continue;
    const bool isIt = EqualsIgnoringCase(embedded.rarityId, rarityId);
    // Takes a rarity if it is the wanted one, the first known one, or lower than the best so far.
    // For an item in orders 2 and 1, asked for a rarity it lacks, order 2 is taken first and then
    // replaced by 1. An exact match returns at once, whatever came before.
    if (isIt || !kind || rarity->order < kind.rarity->order) kind = {config, &embedded, rarity, category};
    if (isIt) return kind;
  }
  ZelLog::Error(Format("Rarity {0} not found in config {1}", rarityId, itemId));
  return kind;
}

EquipmentParameters EquipmentService::GetParameters(const EquipmentItemRarityConfigDTO& item, int level) const {
  using Level = EquipmentLevelConfigDTO;
  EquipmentParameters parameters;
  const auto add = [&](EquipmentParameterType type, float base, float Level::* percentage) {
    // A base of 0 or less means that the item doesn't have this parameter, so it isn't listed at
    // all. Without levels there is no percentage to read.
    if (base <= 0 || _levels.empty()) return;
    const auto at = [&](int index) {  // whole numbers stay whole
      // Multiplies before it divides: a base of 50 at 10 percent gives 50 + 500 / 100 = 55.
      return base + base * (ClampElement(_levels, index)->*percentage) / 100;
    };
    // Passes the value now and the one after the next upgrade. Levels count from 0, so level 0
    // reads the first row. At the highest level the index is clamped and both values are the same.
    parameters.Add(type, at(level), at(level + 1));
  };
  add(EquipmentParameterType::Power, item.basePower, &Level::powerPercentage);
  add(EquipmentParameterType::Health, item.baseHealth, &Level::healthPercentage);
  add(EquipmentParameterType::Attack, item.baseAttack, &Level::attackPercentage);
  return parameters;
}

CurrencyPrice EquipmentService::GetUpgradePrice(const EquipmentCategoryConfigDTO& category, int level) const {
  const auto& prices = Configuration().GetUpgradePriceByCategoryId(category.id)->prices;
  // The row at the current level is the price of the step to the next one, so level 0 pays the
  // first row. Past the end the last row goes on: with three rows, level 5 pays the third.
  const auto& price = ClampElement(prices, level);
  CurrencyPrice inCurrencies(CurrencyKeys::trainParts, price.trainParts);
  inCurrencies.Add(CurrencyKey(category.currencyId), price.upgradeMaterial);
  return inCurrencies;
}

// A missing price isn't an error here; the reward is then made with an amount of 0.
Ptr<ARewardResource> EquipmentService::GetSellReward(const EquipmentItemKind& kind) const {
  const auto* price = Configuration().GetSellPriceByCategoryAndRarity(kind.category->id, kind.rarity->id);
  return RewardHelper::Currency(CurrencyKey(kind.category->currencyId),
                                price != nullptr ? price->priceUpgradeMaterial : 0);
}

// --- what the player has ---

EquipmentService::Slots EquipmentService::GetSlotsByCategory(const EquipmentCategoryConfigDTO& category,
                                                             bool unlockedOnly) const {
  Slots slots;
  for (const Ptr<EquipmentSlot>& slot : _slots) {
    if (slot->Category() == category && (!unlockedOnly || slot->IsUnlocked())) slots.emplace_back(slot);
  }
  return slots;
}

// An unknown id gives an empty reference after a warning, so callers have to test it.
Ref<EquipmentSlot> EquipmentService::GetSlot(std::string_view id) const {
  for (const Ptr<EquipmentSlot>& slot : _slots) {
    if (slot->Id() == id) return slot;
  }
  WarnOfMissing("slot", id);
  return {};
}

EquipmentService::Items EquipmentService::GetItems() const {
  Items items;
  for (const auto& [uuid, item] : _items) items.emplace_back(item);
  return items;
}

EquipmentService::Items EquipmentService::GetEquippedItems() const {
  Items items;
  for (const Ptr<EquipmentSlot>& slot : _slots) {
    if (slot->IsEquipped()) items.push_back(slot->Item());
  }
  return items;
}

// Compares rarities by their order and not by id. Two rarities with the same order would count as
// one here.
bool EquipmentService::HasItem(const EquipmentItemKind& kind) const {
  return std::ranges::any_of(_items, [&](const auto& item) {
    return item.second->Id() == kind.config->id && item.second->Rarity().order == kind.rarity->order;
  });
}

EquipmentService::Items EquipmentService::GetFilteredAndSortedItems(const EquipmentCategoryConfigDTO* category,
                                                                    bool unequippedOnly) const {
  // The whole list is sorted once and filtered at each call. Whatever changes the set of items or
  // their levels has to clear the cache; wearing an item doesn't, since the rank leaves it out.
  if (_sortedItemsCache.empty()) {
    _sortedItemsCache = GetItems();
    const auto rank = [](const Ref<EquipmentItem>& item) {
      // Negated numbers put high rarities and levels first, and the id and uuid settle ties, so
      // the order is the same each time. Order 2 at level 0 comes before order 1 at level 7. The
      // views point into the items, which stay where they are while the references are sorted.
      return std::tuple(-item->Rarity().order, -item->Level(), std::string_view(item->Id()),
                        std::string_view(item->Uuid()));
    };
    std::ranges::sort(_sortedItemsCache, {}, rank);
  }
  Items items;
  for (const Ref<EquipmentItem>& item : _sortedItemsCache) {
    if (unequippedOnly && item->IsEquipped()) continue;
    if (category == nullptr || item->Category() == *category) items.push_back(item);
  }
  return items;
}

// Makes an item that isn't the player's yet: it is in neither the save nor _items until
// MarkAsPersistent. Failures are logged and give nullptr.
Ptr<EquipmentItem> EquipmentService::CreateItem(std::string_view itemId, std::string_view rarityId, int level) {
  const EquipmentItemConfigDTO* config = Configuration().GetItemById(itemId);
  if (config == nullptr) {
    ZEL_LOG(WARNING, Format("Item config not found for id '{0}'", itemId));
  } else if (GetRarity(rarityId) == nullptr || !config->HasRarity(rarityId)) {
    ZEL_LOG(WARNING, Format("Item config '{0}' does not have rarity '{1}'", itemId, rarityId));
  } else if (level > MaxLevel()) {
    ZEL_LOG(WARNING, Format("Item level '{0}' exceeds max level '{1}'", level, MaxLevel()));
  } else if (const EquipmentItemKind kind = FindKind(itemId, rarityId)) {
    return engine::New<EquipmentItem>(*this, kind, engine::NewUuid(true), level);
  }
  return nullptr;
}

// Comes from MarkAsPersistent. Item, cache and save are up to date before the first event, so
// listeners that ask for the list find the new item in it. The creation level isn't stored, as the
// item now has the level of its category.
void EquipmentService::AddPersistentItem(EquipmentItem& item) {
  const SavedTogether save;
  _items[item.Uuid()] = Ptr<EquipmentItem>(&item);
  _sortedItemsCache.clear();
  _progression->SetItem({item.Id(), item.Uuid(), item.Rarity().id});
  MarkNewEquipmentAsSeen(false);
  _eventDispatcherService->Raise(CategoryFilterChanged{&item.Category()});
  _eventDispatcherService->Raise(AnalyticsElementReceivedEvent{item});
}

void EquipmentService::DebugAddAllEquipment() {
  const SavedTogether save;
  for (const EquipmentItemConfigDTO& config : Configuration().items) {
    for (const EquipmentItemRarityConfigDTO& embedded : config.rarities) {
      const EquipmentItemKind kind = FindKind(config.id, embedded.rarityId);
      // HasItem is asked after each addition, so an item gained a moment ago isn't given twice.
      if (kind && !HasItem(kind)) CreateItem(config.id, embedded.rarityId)->MarkAsPersistent();
    }
  }
}

// Slots are emptied while the items still exist. After the save is cleared, the links are rebuilt
// from it, and the categories are announced last, when screens that read them find nothing left.
void EquipmentService::DeleteAllItems() {
  const SavedTogether save;
  for (const Ptr<EquipmentSlot>& slot : _slots) slot->TryUnequip();
  _sortedItemsCache.clear();
  _items.clear();
  _progression->ClearItems();
  UpdateEquippedItems();
  for (const auto* category : _categories) _eventDispatcherService->Raise(CategoryContentChanged{*category});
}

// Rebuilds the links from the save and tells listeners the current state again, without changing
// what the player has.
void EquipmentService::SendDebugEvents() {
  UpdateEquippedItems();
  RequestImpactRecalculation();
  for (const Ptr<EquipmentSlot>& slot : _slots) Announce(*slot);
  _eventDispatcherService->Raise<ItemEquippingCanceled>();
  for (const auto* category : _categories) _eventDispatcherService->Raise(CategoryContentChanged{*category});
}

// The level belongs to the category, so this raises all its items at once, although just one is
// named in ItemChanged. The caller has paid and kept to the maximum already.
void EquipmentService::SetLevel(EquipmentItem& item, int level) {
  auto saved = _progression->GetSlot(item.Category().id);
  saved.level = level;
  _progression->SetSlot(std::move(saved));
  // The level is part of the sort rank, so the old order may no longer hold.
  _sortedItemsCache.clear();
  _eventDispatcherService->Raise(ItemChanged{item});
  _eventDispatcherService->Raise(CategoryContentChanged{item.Category()});
  // The upgraded item needn't be worn itself. Another one of its category that is worn gains the
  // same level, and then the impact changes too.
  const auto isAffected = [&](const Ref<EquipmentItem>& worn) { return worn->Category() == item.Category(); };
  if (std::ranges::any_of(GetEquippedItems(), isAffected)) {
    RequestImpactRecalculation();
    _eventDispatcherService->Raise<EquipmentAttentionChanged>();
  }
  // Counts calls and not levels: going from level 2 to 5 at once is one step.
  _missionTracker.AddProgress(1);
}

// --- what he wears ---

void EquipmentService::UpdateEquippedItems() {
  // All links are cut first, since the loop below takes an item that has a slot as already placed.
  for (const auto& [uuid, item] : _items) item->_slot = {};
  for (const Ptr<EquipmentSlot>& slot : _slots) {
    slot->_item = {};
    // A slot without a stored item, or with one that isn't among the loaded items, simply stays
    // empty.
    const auto found = _items.find(_progression->GetSlot(slot->Id()).equippedItemUuid);
    if (found == _items.end() || found->second->IsEquipped()) continue;  // an item lies in the first of its slots
    slot->_item = found->second;
    found->second->_slot = slot;
  }
}

// Puts an item into a slot, or empties the slot for nullptr. The change goes into the save first,
// and the links in memory follow from it.
void EquipmentService::Equip(EquipmentSlot& slot, EquipmentItem* item) {
  const SavedTogether save;
  const auto store = [&](const EquipmentSlot& changed, std::string uuid) {
    auto saved = _progression->GetSlot(changed.Id());
    saved.equippedItemUuid = std::move(uuid);
    _progression->SetSlot(std::move(saved));
  };
  // Both are read before the save changes, because UpdateEquippedItems overwrites the links that
  // they come from.
  const Ref<EquipmentItem> previous = slot.Item();
  const Ref<EquipmentSlot> former = item != nullptr ? item->Slot() : Ref<EquipmentSlot>();
  // An item can be in one slot only. The former slot is emptied before the new one is stored, so
  // if both are the same slot, the item still ends up in it.
  if (former) store(*former, "");
  store(slot, item != nullptr ? item->Uuid() : "");
  UpdateEquippedItems();

  // Events wait until the links are rebuilt, so listeners see the final state. When an item moves
  // from slot A to B, they hear of A as empty, then of B, then of the item that B held, and last
  // of the moved one.
  if (former) Announce(*former);
  Announce(slot);
  if (previous) Announce(*previous);
  if (item != nullptr) Announce(*item);
  _eventDispatcherService->Raise<EquipmentAttentionChanged>();
  RequestImpactRecalculation();
  if (item != nullptr) _eventDispatcherService->Raise(AnalyticsElementEquippedEvent{*item});
}

void EquipmentService::Announce(const EquipmentSlot& slot) const {
  _eventDispatcherService->Raise(SlotEquipped{slot, slot.IsEquipped()});
}

void EquipmentService::Announce(EquipmentItem& item) {
  _eventDispatcherService->Raise(ItemEquipped{item, item.IsEquipped()});
  // Once the chosen item is worn, by whatever way, there is no slot left to choose for it.
  if (&item == _equippingSequenceItem.Get() && item.IsEquipped()) CancelEquippingSequence();
}

void EquipmentService::StartEquippingSequenceForItem(const Ref<EquipmentItem>& item) {
  // A sequence still running is ended first, so listeners get its cancellation before the next
  // start. An empty or worn item thus just ends the old one.
  CancelEquippingSequence();
  if (!item || item->IsEquipped()) return;
  _equippingSequenceItem = item;
  _eventDispatcherService->Raise(ItemEquippingStarted{*item});
}

void EquipmentService::CancelEquippingSequence() {
  // The item is taken out before the event is raised. A listener that cancels again finds nothing
  // and raises no second event.
  if (std::exchange(_equippingSequenceItem, {})) _eventDispatcherService->Raise<ItemEquippingCanceled>();
}

// --- what asks for his attention ---

bool EquipmentService::HasNewEquipment() const { return _progression->HasNewItems(); }

void EquipmentService::MarkNewEquipmentAsSeen(bool seen) {
  // The flag says "new" and the parameter "seen", so equal values mean that something has to
  // change: seen gear with the flag set clears it, unseen gear with the flag unset sets it.
  // Otherwise there is neither a save nor an event.
  if (HasNewEquipment() != seen) return;
  _progression->SetHasNewItems(!seen);
  _eventDispatcherService->Raise<EquipmentAttentionChanged>();
}

bool EquipmentService::CanAffordEquipmentUpgrades() const {
  return std::ranges::any_of(GetEquippedItems(), [](const auto& item) { return item->CheckIsUpgradeAvailable(); });
}

// --- what it brings into runs ---

void EquipmentService::FillParametersGroup() {
  // The names are bound by position, so they have to follow the order of the members in the group.
  auto& [train, escort, trainRoad, total] = _equippedParametersGroup;
  for (EquipmentParameters* parameters : {&train, &escort, &trainRoad, &total}) parameters->Clear();
  for (const Ref<EquipmentItem>& item : GetEquippedItems()) {
    (item->Category().propertiesApplyToSelf ? escort : train).Add(item->Parameters());
    // Each item counts in one of the two groups and in the total. With power 50 for the train, 20
    // for the escort and 5 from the road, the total is 75.
    total.Add(item->Parameters());
  }
  trainRoad.Add(_trainRoadService->StateToEquipmentParameters());
  total.Add(trainRoad);
}

// Collects what the worn items bring. The player's parameters come from the stored sums, so
// FillParametersGroup has to run first. An id that the combat configuration doesn't know is logged
// and left out, and the rest of the item still counts.
ImpactRecalculationRequested EquipmentService::GetCurrentImpact() const {
  const CombatConfigDTO& combat = _gameConfigService->GameConfig().combat;
  ImpactRecalculationRequested impact;
  for (const Ref<EquipmentItem>& item : GetEquippedItems()) {
    const EquipmentItemRarityConfigDTO& config = item->EmbeddedRarityConfig();
    for (const LoadoutConfigDTO& loadout : config.loadouts) {
      if (!loadout.entityId.empty()) impact.loadouts.push_back(loadout);
    }
    if (const std::string& id = config.initialCondition.id; !id.empty()) {
      if (const auto* condition = combat.GetGameplayInitialConditionsById(id)) {
        // Items with the same condition add up: 5 from one and 10 from another make 15.
        impact.initialConditions[condition->GameplayInitialCondition()] += config.initialCondition.value;
      } else {
        ZEL_LOG(WARNING, "Gameplay initial condition config not found for id '" + id + "'");
      }
    }
    if (const std::string& id = config.spawnable.id; !id.empty()) {
      if (const SpawnableConfigDTO* spawnable = combat.GetSpawnableById(id)) {
        // A spawnable gets the parameters of the item that brings it, at its present level, and
        // not the sums of all gear.
        impact.spawnables.push_back({spawnable, item->Parameters().ToEntityParameters()});
      } else {
        ZEL_LOG(WARNING, "Spawnable config not found for id '" + id + "'");
      }
    }
  }
  // Only the train's share goes here. Gear of categories that apply to themselves, and the road,
  // are kept in sums of their own.
  impact.playerParameters = _equippedParametersGroup.Train.ToEntityParameters();
  return impact;
}

// To be called after each change to worn gear or its level, since listeners get the whole impact
// and not the difference.
void EquipmentService::RequestImpactRecalculation() {
  FillParametersGroup();
  _eventDispatcherService->Raise(GetCurrentImpact());
}

}  // namespace vantor
