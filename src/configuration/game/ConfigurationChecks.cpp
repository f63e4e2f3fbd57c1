/*
 * Walks the described fields of a configuration down to its texts and hands the caller a message
 * for the mistakes it finds, without stopping at the first. CollectIds goes first and gathers the
 * ids by list, because a text may refer to a list that comes later in the walk. Check then makes a
 * second walk, in which the options of a field decide how its text is judged, and goes on to rules
 * that span several rows or lists. Paths such as combat.wagons both name a list in messages and
 * serve as the key to look up its ids.
 */
#include "configuration/game/ConfigurationChecks.h"

#include <map>
#include <set>

#include "configuration/game/GameConfigDTO.h"
#include "configuration/types/EntityParameters.h"
#include "core/values/KeyToIndexMapper.h"
#include "engine/base/Format.h"
#include "engine/content/Content.h"
#include "engine/types/ValueTypes.h"

namespace vantor {

// Has to stand outside the unnamed namespace below: inside it would be another type, and
// KeyToIndexMapper<EntityTag> would count a separate set of tags.
class EntityTag;

namespace {

using engine::FieldInfo;
using engine::Format;

// Borrows all three for the length of one visit. The path is often a temporary of ForEachText, so
// a visitor that wants to keep something has to copy it.
struct Text {
  const std::string& value;
  const engine::Options& options;
  const std::string& path;  // such as combat.wagons[2].weaponId[0]

  bool Is(std::string_view option) const { return options.Has(option); }
};

// Goes down by the kind of type: a text is visited, a list is entered item by item, a record
// member by member, and other values such as numbers are passed over. The path grows on the way,
// from combat.wagons to combat.wagons[0] and combat.wagons[0].weaponId[1].
void ForEachText(const engine::ValueType& type, void* value, const FieldInfo& field, const std::string& path,
                 const std::function<void(const Text&)>& visit) {
  if (&type == &engine::TypeOf<std::string>()) {
    visit({*static_cast<std::string*>(value), field.options, path});
  } else if (const auto* list = dynamic_cast<const engine::ListType*>(&type)) {
    for (size_t i = 0; i < list->Size(value); ++i) {
      // The items get the field of the list itself, so an option on a list of texts holds for each
      // text in it.
      ForEachText(*list->Element(), list->At(value, i), field, Format("{0}[{1}]", path, i), visit);
    }
  } else if (const engine::TypeInfo* record = type.Record()) {
    record->ForEachField(value, [&](const FieldInfo& member, void* owner) {
      ForEachText(*member.type, member.In(owner), member, path + "." + member.name, visit);
    });
  }
}

void ForEachText(const GameConfigDTO& config, const std::function<void(const Text&)>& visit) {
  engine::TypeInfoOf<GameConfigDTO>().ForEachField(const_cast<GameConfigDTO*>(&config),  // it is only read
                                                   [&](const FieldInfo& field, void* owner) {
                                                     ForEachText(*field.type, field.In(owner), field, field.name,
                                                                 visit);
                                                   });
}

// The ids of each list, by the path of the list.
using Ids = std::map<std::string, std::set<std::string>, std::less<>>;

// The key is the path up to its last bracket: economy.currencies[2].id goes to economy.currencies.
// The first row with an id passes, and a later one is told with its own index. A Shared id is
// collected as well, so references to it are found, but its repetition isn't told.
Ids CollectIds(const GameConfigDTO& config, const TellMistake& tell) {
  Ids ids;
  ForEachText(config, [&](const Text& text) {
    if (!text.Is("Id")) return;
    const bool isNew = ids[text.path.substr(0, text.path.rfind('['))].insert(text.value).second;
    if (!isNew && !text.Is("Shared")) tell(text.path + ": Another row is named " + text.value + ", too.");
  });
  // Category and rarity together tell sell prices apart, so it is the joined pair that may not
  // repeat. Two rows for hats with an empty rarity both give "hats ", and the second is told.
  for (const EquipmentSellPriceConfigDTO& price : config.equipment.sellPrices) {
    const std::string pair = price.categoryId + " " + price.rarityId;
    const bool isNew = ids["equipment.sellPrices"].insert(pair).second;
    if (!isNew) tell("equipment.sellPrices: Another row is for " + pair + ", too.");
  }
  return ids;
}

// Keeps references to the configuration and the callback, so both have to outlive it. Repeated ids
// are told during construction, the rest in Run.
class Check {
 public:
  Check(const GameConfigDTO& config, const TellMistake& tell)
      : _config(config), _tell(tell), _ids(CollectIds(config, tell)) {}

  void Run() {
    // Has to come before the count below, as CheckText hands the tags of the configuration to the
    // mapper during this walk.
    ForEachText(_config, [this](const Text& text) { CheckText(text); });
    if (const int tags = KeyToIndexMapper<EntityTag>::Count(); tags > 64) {
      _tell(Format("There are {0} tags of entities, and masks have room for 64.", tags));
    }
    CheckLoadouts();
    CheckUpgrades();
    Need(_config.combat.GetUpgradeBoxById("perk") != nullptr, "combat.upgradeBoxes", "perk", "is missing");
    CheckRewards();
    CheckStages();
    CheckEquipment();
    for (const auto& row : _config.combat.gameplayInitialConditions) {
      Need(row.GameplayInitialCondition() != GameplayInitialCondition::Unknown, "combat.gameplayInitialConditions",
           row.id, "has no known enumValue");
    }
    for (const char* id : {"health", "damage"}) {
      Need(_config.economy.GetTrainRoadResourceById(id) != nullptr, "economy.trainRoadResources", id, "is missing");
    }
    // A row that leaves out its cost has the default 0 and is told here as well.
    for (const TrainRoadConfigDTO& waypoint : _config.economy.trainRoad) {
      Need(waypoint.cost > 0, "economy.trainRoad", waypoint.id, "costs nothing, so nobody would get its reward");
    }
  }

 private:
  // Callers build the last argument even when the check holds, so building it must not depend on
  // the failure.
  void Need(bool isTrue, std::string_view list, std::string_view id, std::string_view otherwise) {
    if (!isTrue) _tell(Format("{0}: {1} {2}.", list, id, otherwise));
  }

  // Takes paths separated by single spaces; a row in one of them is enough. In "combat.wagons
  // combat.perks" the first part ends at 13 and the next begins at 14. After the last part begin
  // lies beyond the size, which ends the loop. A list without rows has no entry in _ids and
  // matches nothing.
  bool IsRowOf(std::string_view lists, const std::string& id) const {
    for (size_t begin = 0; begin < lists.size();) {
      const size_t end = std::min(lists.find(' ', begin), lists.size());
      const auto list = _ids.find(lists.substr(begin, end - begin));
      if (list != _ids.end() && list->second.contains(id)) return true;
      begin = end + 1;
    }
    return false;
  }

  // An empty text is judged first, and is a mistake where an option requires content and Optional
  // is absent. Of the other branches the first that fits decides, so a text with RowOf or Address
  // isn't looked at as a parameter or tag.
  void CheckText(const Text& text) {
    const std::string lists = text.options.Get<std::string>("RowOf", {});
    const bool isAddress = text.Is("Address");
    if (text.value.empty()) {
      const bool isNeeded = !lists.empty() || isAddress || text.Is("Id") || text.Is("Parameter") || text.Is("Tag");
      if (isNeeded && !text.Is("Optional")) _tell(text.path + " is empty.");
    } else if (!lists.empty() || isAddress) {
      // With both options, a row or existing content will do. With Address alone lists is empty,
      // IsRowOf answers false and the content decides.
      if (!IsRowOf(lists, text.value) && !(isAddress && engine::Content::Current().Exists(text.value))) {
        _tell(Format("{0}: There is no {1}{2}.", text.path, text.value, lists.empty() ? "" : " in " + lists));
      }
    } else if (text.Is("Parameter")) {
      if (EntityParameters::Find(text.value) == nullptr) {
        _tell(Format("{0}: The game has no parameter {1}.", text.path, text.value));
      }
    } else if (text.Is("Tag")) {
      // No tag is told as wrong by itself. The index is dropped, as the call matters for the count
      // that Run reads after the walk.
      KeyToIndexMapper<EntityTag>::NameToIndex(text.value);
    }
  }

  // Each level has to bring something, or a level-up changes nothing.
  void CheckLoadouts() {
    const CombatConfigDTO& combat = _config.combat;
    for (const PerkConfigDTO& perk : combat.perks) {
      Need(IsInLoadouts(perk.id), "combat.loadouts", perk.id, "is in none, so nobody can have it");
    }
    for (const LoadoutsConfigDTO& loadout : combat.loadouts) {
      const auto levels = static_cast<size_t>(loadout.maxLevel);
      for (const std::string& id : loadout.entityIds) {
        Need(IsInSuitcases(id), "combat.upgradesConfig", id, "is in no upgradesList, so it is never offered");
        // The id is tried in four lists in turn, and a list that has no such row asks nothing of
        // it.
        if (const WagonConfigDTO* wagon = combat.GetWagonById(id)) {
          // Repeated weapons count once: train/Gun twice gives one, which is too few for maxLevel
          // 2.
          const std::set<std::string> different(wagon->weaponId.begin(), wagon->weaponId.end());
          Need(different.size() >= levels, "combat.wagons", id, "needs a weaponId of its own for each level");
        }
        if (const WeaponConfigDTO* weapon = combat.GetWeaponById(id)) {
          Need(weapon->entityIds.size() >= levels, "combat.weapons", id, "needs entityIds for all levels");
        }
        if (const PerkConfigDTO* perk = combat.GetPerkById(id)) {
          Need(perk->traits.size() >= levels, "combat.perks", id, "needs traits for all levels");
        }
        if (const AbilityConfigDTO* ability = combat.GetAbilityById(id)) {
          Need(std::min({ability->entityId.size(), ability->cost.size(), ability->cooldown.size()}) >= levels,
               "combat.abilities", id, "needs entityId, cost and cooldown for all levels");
        }
        // Level 1 needs no upgrade row, so maxLevel 1 asks for none. A missing row and a doubled
        // one both fail the count.
        for (int level = 2; level <= loadout.maxLevel; ++level) {
          const auto isRow = [&](const auto& row) { return row.entityId == id && row.level == level; };
          Need(std::ranges::count_if(combat.entityLevelUpgrades, isRow) == 1, "combat.entityLevelUpgrades", id,
               Format("needs one row for level {0}", level));
        }
      }
    }
  }

  void CheckUpgrades() {
    const CombatConfigDTO& combat = _config.combat;
    for (const EntityLevelUpgardeConfigDTO& row : combat.entityLevelUpgrades) {
      for (const LevelUpgrade& upgrade : row.levelUpgrade) {
        // The type is compared exactly, so "multiply" is refused where "MULTIPLY" passes.
        Need(EntityParameters::Find(upgrade.Parameter) != nullptr &&
                 (upgrade.Type == "ADD" || upgrade.Type == "MULTIPLY" || upgrade.Type == "SET"),
             "combat.entityLevelUpgrades", row.entityId,
             Format("can't {0} {1} at level {2}", upgrade.Type, upgrade.Parameter, row.level));
      }
    }
    for (const EntityParameterConfigDTO& row : combat.entityParameters) {
      for (const EntityParameterBaseValue& value : row.parameters) {
        Need(EntityParameters::Find(value.Parameter) != nullptr, "combat.entityParameters", row.entityId,
             "has the unknown parameter " + value.Parameter);
      }
    }
    for (const UpgradesConfigDTO& group : combat.upgradesConfig) {
      for (const std::string& id : group.upgradesList) {
        Need(IsInLoadouts(id), "combat.loadouts", id, "is offered and has no limits");
        Need(IsUnlocked(id), "combat.common.initialUnlockedEntities", id,
             "is missing, and neither a reward nor gear unlocks it, so it is never offered");
      }
    }
  }

  bool IsInLoadouts(const std::string& id) const {
    return std::ranges::any_of(_config.combat.loadouts, [&](const LoadoutsConfigDTO& loadout) {
      return std::ranges::count(loadout.entityIds, id) > 0;
    });
  }
  bool IsInSuitcases(const std::string& id) const {
    return std::ranges::any_of(_config.combat.upgradesConfig, [&](const UpgradesConfigDTO& group) {
      return std::ranges::count(group.upgradesList, id) > 0;
    });
  }
  bool IsUnlocked(const std::string& id) const {
    return IsUnlockedWithoutReward(id) ||
           std::ranges::count(_config.economy.rewards, id, &RewardsConfigDTO::parameter1) > 0;
  }
  // Leaves rewards out, which lets CheckRewards find EntityUnlock lines for something the player
  // has anyway.
  bool IsUnlockedWithoutReward(const std::string& id) const {
    const CommonConfigDTO& common = _config.combat.common;
    return std::ranges::count(common.initialUnlockedEntities, id) > 0 ||
           std::ranges::count(common.initialEntities, id, &LoadoutUpgradeLevel::Id) > 0 || IsBroughtByGear(id);
  }
  bool IsBroughtByGear(const std::string& id) const {
    const auto brings = [&](const LoadoutConfigDTO& row) { return row.isStartingLoadout && row.entityId == id; };
    for (const EquipmentItemConfigDTO& item : _config.equipment.items) {
      for (const EquipmentItemRarityConfigDTO& rarity : item.rarities) {
        if (std::ranges::any_of(rarity.loadouts, brings)) return true;
      }
    }
    return false;
  }

  void CheckRewards() {
    struct Group {
      std::string_view lists;  // where parameter1 comes from
      bool isCounted;          // by parameter2
    };
    // A new reward group needs an entry here, or its lines are told as unknown. The lists have the
    // form that IsRowOf splits, so EntityUnlock accepts a wagon, an ability or a perk.
    static const std::map<std::string, Group, std::less<>> kGroups = {
        {"Currency", {"economy.currencies", true}},
        {"TrainRoadResource", {"economy.trainRoadResources", true}},
        {"Perk", {"combat.perks", false}},
        {"InitialCondition", {"combat.gameplayInitialConditions", true}},
        {"EntityUnlock", {"combat.wagons combat.abilities combat.perks", false}},
        {"Ability", {"combat.abilities", false}},
        {"Wagon", {"combat.wagons", false}},
        {"Equipment", {"equipment.rarities", false}},
        {"EquipmentSlotUnlock", {"equipment.slots", false}},
    };
    for (const RewardsConfigDTO& row : _config.economy.rewards) {
      const auto group = kGroups.find(row.group);
      if (group == kGroups.end()) {
        Need(false, "economy.rewards", row.id, "has the unknown group " + row.group);
        continue;
      }
      Need(IsRowOf(group->second.lists, row.parameter1), "economy.rewards", row.id,
           Format("gives the unknown {0} {1}", row.group, row.parameter1));
      // Digits alone, at most nine of them, so the largest is 999999999 and fits a 32-bit int. A
      // sign, a blank or "many" fails, while 0 passes.
      const bool isNumber = !row.parameter2.empty() && row.parameter2.size() < 10 &&
                            row.parameter2.find_first_not_of("0123456789") == std::string::npos;
      Need(!group->second.isCounted || isNumber, "economy.rewards", row.id, "doesn't tell how many in parameter2");
      Need(row.group != "Equipment" || IsOffered(row.parameter1, row.parameter2), "economy.rewards", row.id,
           Format("finds no {0} item of {1}", row.parameter1, row.parameter2));
      // The weight is asked of lines that take part in a draw; without a randomizationGroup it may
      // stay 0.
      Need(row.randomizationGroup.empty() || row.weight > 0, "economy.rewards", row.id, "has a line without weight");
      Need(row.group != "EntityUnlock" || !IsUnlockedWithoutReward(row.parameter1), "economy.rewards", row.id,
           Format("brings nothing to who has {0} from the beginning or from gear", row.parameter1));
    }
  }
  bool IsOffered(std::string_view rarityId, std::string_view categoryId) const {
    return std::ranges::any_of(_config.equipment.items, [&](const EquipmentItemConfigDTO& item) {
      return item.categoryId == categoryId && item.weight > 0 && item.HasRarity(rarityId);
    });
  }

  void CheckStages() {
    const Level_designConfigDTO& design = _config.level_design;
    for (const StageConfigDTO& stage : design.stages) {
      Need(ParseRowEnum<EBiome>(stage.biome).has_value(), "level_design.stages", stage.stageId,
           "lies in the unknown biome " + stage.biome);
      Need(!stage.stagePools.empty(), "level_design.stages", stage.stageId, "has no tiles");
    }
    for (const ChapterConfigDTO& chapter : design.chapters) {
      Need(std::ranges::count(design.stages, chapter.id, &StageConfigDTO::chapterId) > 0, "level_design.chapters",
           chapter.id, "has no stage");
    }
    for (const TilePoolsConfigDTO& pool : design.tilePools) {
      Need(!pool.tiles.empty(), "level_design.tilePools", pool.poolId, "is empty");
    }
  }

  void CheckEquipment() {
    const EquipmentConfigDTO& equipment = _config.equipment;
    // With n rows, the indexes 1 to n must each occur once, in any order, which leaves no room for
    // a gap or an index beyond n. Indexes 1, 2, 2 give two messages: one for 2, which is there
    // twice, and one for 3, which is missing.
    for (size_t i = 0; i < equipment.levels.size(); ++i) {
      Need(std::ranges::count(equipment.levels, static_cast<int>(i) + 1, &EquipmentLevelConfigDTO::index) == 1,
           "equipment.levels", std::to_string(i + 1), "has to be there once");
    }
    for (const EquipmentCategoryConfigDTO& category : equipment.categories) {
      const EquipmentUpgradePriceConfigDTO* price = equipment.GetUpgradePriceByCategoryId(category.id);
      Need(price != nullptr && !price->prices.empty(), "equipment.upgradePrices", category.id, "has no prices");
    }
    for (const EquipmentItemConfigDTO& item : equipment.items) {
      Need(!item.rarities.empty(), "equipment.items", item.id, "has no rarities");
      for (const EquipmentItemRarityConfigDTO& rarity : item.rarities) {
        // Asks for the pair as items use it, so two items with the same category and rarity give
        // the same message twice.
        Need(equipment.GetSellPriceByCategoryAndRarity(item.categoryId, rarity.rarityId) != nullptr,
             "equipment.sellPrices", item.categoryId, "has no price for " + rarity.rarityId);
      }
    }
    for (const EquipmentInitialItemConfigDTO& initial : equipment.initial.items) {
      const EquipmentItemConfigDTO* item = equipment.GetItemById(initial.id);
      Need(item == nullptr || item->HasRarity(initial.rarityId), "equipment.initial.items", initial.id,
           "doesn't come as " + initial.rarityId);
    }
  }

  const GameConfigDTO& _config;
  const TellMistake& _tell;
  const Ids _ids;
};

}  // namespace

void CheckConfiguration(const GameConfigDTO& config, const TellMistake& tell) { Check(config, tell).Run(); }

// The collected ids are dropped; what counts is that CollectIds tells the repeated ones, pairs of
// sell prices included.
void TellRepeatedIds(const GameConfigDTO& config, const TellMistake& tell) { CollectIds(config, tell); }

}  // namespace vantor
