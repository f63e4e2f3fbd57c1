/*
 * Turns rows of the reward configuration into gear or unlocked slots. A row is parsed once into a
 * template, and the item is drawn when that template is called, so the draw can take into account
 * what the player has by then. Whether an item is a duplicate is decided again when it is claimed:
 * the equipment service either creates it and makes it persistent, or its sell price is given
 * instead. Both rewards reach configuration and gear through the service look-ups at the top.
 */
#include "loadout/equipment/EquipmentRewardResource.h"

#include "configuration/game/GameConfigDTO.h"
#include "configuration/game/GameConfigService.h"
#include "core/services/GetService.h"
#include "core/values/ListExtension.h"
#include "core/values/RandomHelper.h"
#include "engine/base/Uuid.h"
#include "framework/events/EventDispatcherService.h"
#include "loadout/equipment/EquipmentService.h"
#include "progress/rewards/RewardHelper.h"

namespace vantor {

using engine::Ptr;
using engine::Ref;

namespace {

const EquipmentConfigDTO& Configuration() { return GetService<GameConfigService>()->GameConfig().equipment; }
Ref<EquipmentService> Equipment() { return GetService<EquipmentService>(); }

// Any of the items that a category has in a rarity, by their weights. A new one is drawn among those that the player
// doesn't have, as long as there are any.
Ptr<ARewardResource> Draw(const std::string& rarityId, const std::string& categoryId, bool isNew) {
  // An unknown rarity or category gives no reward. So does a category that the service has left
  // out of its catalogue, even if the configuration lists it.
  const EquipmentRarityConfigDTO* rarity = Equipment()->GetRarity(rarityId);
  const EquipmentCategoryConfigDTO* category = Equipment()->GetCategory(categoryId);
  if (rarity == nullptr || category == nullptr) return nullptr;
  auto items =
      isNew ? Equipment()->GetMissingItemConfigs(*rarity, *category) : std::vector<const EquipmentItemConfigDTO*>();
  // Reached for ordinary draws, and for new ones when the player has everything that fits. Such a
  // draw then gives a duplicate, which pays the sell price.
  if (items.empty()) items = Equipment()->GetItemConfigs(*rarity, *category);
  if (items.empty()) return nullptr;
  const EquipmentItemConfigDTO* item = PickByWeight(items, &EquipmentItemConfigDTO::weight).first;
  return engine::New<EquipmentRewardResource>(Equipment()->FindKind(item->id, rarityId));
}

template <class Row>
std::string RandomIdOf(const std::vector<Row>& rows) {
  // Picking from an empty list isn't possible, so that case is answered first.
  return rows.empty() ? "" : RandomElement(rows).id;
}

// Reads the configuration and not the service, so it can name a slot that the service has left
// out. The reward for such a slot copes with not finding it.
std::vector<std::string> AllSlotIds() {
  std::vector<std::string> ids;
  for (const EquipmentSlotConfigDTO& slot : Configuration().slots) ids.push_back(slot.id);
  return ids;
}

}  // namespace

// Two of one item are two things, so none of them is merged.
EquipmentRewardResource::EquipmentRewardResource(const EquipmentItemKind& kind)
    : ARewardResource({RewardGroup::Equipment, engine::NewUuid(true)}), _kind(kind) {}

std::string EquipmentRewardResource::ToString() const { return _kind.config->id + "=" + _kind.rarity->id; }

// Without the flag, a reward would see its own item among the player's gear after claiming and
// call itself a duplicate.
bool EquipmentRewardResource::IsDuplicate() const { return !_itemClaimed && Equipment()->HasItem(_kind); }

void EquipmentRewardResource::Claim() {
  // Asked now and not when the reward was made: of two rewards with the same item, the first gives
  // the item and the second its price.
  if (Equipment()->HasItem(_kind)) {
    Equipment()->GetSellReward(_kind)->Claim();
    GetService<EventDispatcherService>()->Raise(AnalyticsDuplicateEquipmentRewardClaimedEvent{_kind.AnalyticsName()});
  } else if (const Ptr<EquipmentItem> item = Equipment()->CreateItem(_kind.config->id, _kind.rarity->id)) {
    // Set before the item becomes persistent, because that raises events, and a listener may ask
    // this reward whether it is a duplicate.
    _itemClaimed = true;
    item->MarkAsPersistent();
  }
}

RewardVisualData EquipmentRewardResource::GetVisualData() const {
  RewardVisualData data = ARewardResource::GetVisualData();
  data.name = _kind.embedded->name;
  data.description = _kind.embedded->description;
  data.icon = _kind.embedded->iconId;
  data.category = _kind.category->iconId;
  data.showAsSeparateStep = true;
  if (const Ptr<EquipmentConfigSO>& config = Equipment()->Config()) {
    data.background = config->RewardBackground();
    data.foreground = config->RewardForeground();
  }
  data.backgroundStyles = data.foregroundStyles = {_kind.rarity->styleId};
  data.rarity = _kind.rarity->name;
  // Orders count from 0 and pips from 1: the rarity of order 0 shows one pip, that of order 2
  // shows three.
  data.pips = _kind.rarity->order + 1;
  // A duplicate still shows the item itself and carries the look of its sell price along as the
  // replacement.
  if (IsDuplicate()) {
    data.replacement = std::make_shared<RewardVisualData>(Equipment()->GetSellReward(_kind)->GetVisualData());
  }
  return data;
}

// A slot that the service doesn't know sorts with priority 0, and claiming it does nothing.
int EquipmentSlotUnlockRewardResource::SubGroupPriority() const {
  const Ref<EquipmentSlot> slot = Equipment()->GetSlot(Id());
  return slot ? slot->Config().priority : 0;
}

void EquipmentSlotUnlockRewardResource::Claim() {
  if (const Ref<EquipmentSlot> slot = Equipment()->GetSlot(Id())) slot->TryUnlock();
}

RewardVisualData EquipmentSlotUnlockRewardResource::GetVisualData() const {
  RewardVisualData data = ARewardResource::GetVisualData();
  if (const Ref<EquipmentSlot> slot = Equipment()->GetSlot(Id())) {
    data.name = slot->Config().name;
    data.description = slot->Config().description;
    data.icon = slot->Category().iconId;
  }
  return data;
}

void RegisterEquipmentRewards() {
  RewardHelper::Register(RewardGroup::Equipment,
                         {.parse = [](const RewardsConfigDTO& row) -> RewardResourceTemplate {
                            // The outer function runs once for a row, the inner one for each
                            // reward made from it. The strings are copied into the inner one, so
                            // it doesn't depend on the row staying alive. Only the exact word
                            // "new" asks for an item that the player lacks.
                            return [rarity = row.parameter1, category = row.parameter2,
                                    isNew = row.parameter3 == "new"] { return Draw(rarity, category, isNew); };
                          },
                          .createRandomDebugConfig =
                              [] {
                                return RewardsConfigDTO::CreateDebug(RandomIdOf(Configuration().rarities),
                                                                     RandomIdOf(Configuration().categories), "", "");
                              }});
  // The number that comes with a row is ignored, since a slot is either unlocked or not.
  RewardHelper::Register(
      RewardGroup::EquipmentSlotUnlock,
      RewardKind::Levelled([](const std::string& id,
                              int) { return Ptr<ARewardResource>(engine::New<EquipmentSlotUnlockRewardResource>(id)); },
                           &AllSlotIds));
}

}  // namespace vantor
