/*
 * Plays random deeds on the real equipment game and on a plain model, and compares the two as
 * text. Read turns the game's state into a Model, and Do applies one deed to the model and, if
 * given, to the game. The first test restarts the game between batches of deeds. The second kills
 * the process that plays and checks that what was stored is the state after a whole number of
 * deeds.
 */
#include <gtest/gtest.h>

#include <map>
#include <set>

#include "engine/base/Random.h"
#include "engine/system/Testing.h"
#include "framework/storage/KilledProcess.h"
#include "loadout/equipment/EquipmentRewardResource.h"
#include "loadout/equipment/Testing.h"

namespace vantor {
namespace {

using engine::Format;

// What a player has of the shipped gear, as plainly as it can be told.
struct Model {
  using Kind = std::pair<std::string, std::string>;  // item and rarity

  // The containers are sorted, so equal models give equal text, and a failed comparison shows both
  // states in full.
  std::string ToString() const {
    std::string text;
    for (const auto& [currency, count] : purse) text += Format("{0}={1} ", currency, count);
    for (const auto& [category, level] : levels) text += Format("{0}:{1} ", category, level);
    for (const std::string& slot : unlocked) text += slot + " ";
    for (const auto& [slot, kind] : worn) text += Format("{0}<{1}.{2} ", slot, kind.first, kind.second);
    for (const auto& [item, rarity] : items) text += Format("{0}.{1} ", item, rarity);
    return text;
  }

  std::map<std::string, int> purse, levels;  // without zeros
  std::set<std::string> unlocked;
  std::map<std::string, Kind> worn;
  std::set<Kind> items;
};

Model Read(const EquipmentGame& game) {
  Model model;
  for (const auto& [currency, count] : game.currencies->CurrentAmounts()) model.purse[currency] = count;
  for (const auto& item : game.equipment->GetItems()) {
    model.items.emplace(item->Id(), item->Rarity().id);
    // Items of one category share their level, so they write the same number here. Level 0 is left
    // out because Do adds a category only with its first upgrade.
    if (item->Level() > 0) model.levels[item->Category().id] = item->Level();
    if (item->IsEquipped()) model.worn[item->Slot()->Id()] = {item->Id(), item->Rarity().id};
  }
  for (const auto& slot : game.equipment->GetSlots()) {
    if (slot->IsUnlocked()) model.unlocked.insert(slot->Id());
  }
  return model;
}

// The number of a deed decides what it is. It is done to the model, and to the game where there is one.
void Do(int deed, Model& model, const EquipmentConfigDTO& config, const EquipmentGame* game) {
  // Seeded with the deed's number, so the same deed on an equal model makes the same choices
  // again, with or without a game. Draws must therefore never depend on whether there is a game.
  engine::Random random(deed);
  // The list mustn't be empty, since the result is dereferenced.
  const auto any = [&](const auto& list) {
    return *std::next(list.begin(), random.Range(0, static_cast<int>(list.size())));
  };
  // An unknown currency starts at 0, and one that comes to 0 is erased: 3 and then -3 leave no
  // entry, as the model keeps no zeros.
  const auto pay = [&](const std::string& currency, int count) {
    if ((model.purse[currency] += count) == 0) model.purse.erase(currency);
  };
  // The first slot of the category, which must exist. Equipping and unequipping in the model
  // concern this slot alone.
  const auto slotOf = [&](const std::string& category) {
    return *std::ranges::find(config.slots, category, &EquipmentSlotConfigDTO::categoryId);
  };
  const Model::Kind kind = any(model.items);
  const std::string category = config.GetItemById(kind.first)->categoryId;
  const std::string material = config.GetCategoryById(category)->currencyId;
  const EquipmentSlotConfigDTO slot = slotOf(category);
  switch (random.Range(0, 6)) {
    case 0: {
      const int parts = random.Range(1, 3000);
      pay(CurrencyKeys::trainParts, parts);
      pay(material, 3);
      if (game != nullptr) {
        Reward()
            .Add(RewardHelper::Currency(CurrencyKeys::trainParts, parts))
            .Add(RewardHelper::Currency(CurrencyKey(material), 3))
            .Claim();
      }
      break;
    }
    case 1: {
      const EquipmentItemConfigDTO item = any(config.items);
      const std::string rarity = any(item.rarities).rarityId;
      // The second copy of an item in the same rarity isn't kept: its sell price is paid in the
      // category's material instead.
      if (!model.items.emplace(item.id, rarity).second) {
        pay(config.GetCategoryById(item.categoryId)->currencyId,
            config.GetSellPriceByCategoryAndRarity(item.categoryId, rarity)->priceUpgradeMaterial);
      }
      if (game != nullptr) {
        Reward().Add(engine::New<EquipmentRewardResource>(game->equipment->FindKind(item.id, rarity))).Claim();
      }
      break;
    }
    case 2: {
      const std::string id = any(config.slots).id;
      // Opening a slot that is open already changes nothing, as this is a set.
      model.unlocked.insert(id);
      if (game != nullptr) RewardHelper::Create(RewardGroup::EquipmentSlotUnlock, id)->Claim();
      break;
    }
    case 3:
      // Replaces what was worn there. In a locked slot nothing changes, and the game is still
      // asked, so that its refusal is compared too.
      if (model.unlocked.contains(slot.id)) model.worn[slot.id] = kind;
      if (game != nullptr)
        game->Find(kind.first, kind.second)->TryEquipInSuitableSlot(ItemEquippingPolicy::ToEmptyOrSingleSlot);
      break;
    case 4:
      if (slot.emptyAllowed) model.worn.erase(slot.id);
      if (game != nullptr) game->equipment->GetSlot(slot.id)->TryUnequip();
      break;
    default: {
      const auto found = model.levels.find(category);
      const int level = found != model.levels.end() ? found->second : 0;
      const auto& prices = config.GetUpgradePriceByCategoryId(category)->prices;
      // Beyond the end of the table the last price goes on: with 3 prices, level 5 takes index
      // min(5, 2) = 2.
      const auto price = prices[std::min(static_cast<size_t>(level), prices.size() - 1)];
      // Looks with contains() first, since the index operator would add a zero entry to the purse.
      const auto has = [&](const std::string& currency, int count) {
        return count == 0 || (model.purse.contains(currency) && model.purse[currency] >= count);
      };
      // Levels count from 0, so with 10 configured levels the last upgrade leads from 8 to 9. Both
      // currencies must suffice before either is paid.
      if (level + 1 < std::ssize(config.levels) && has(CurrencyKeys::trainParts, price.trainParts) &&
          has(material, price.upgradeMaterial)) {
        pay(CurrencyKeys::trainParts, -price.trainParts);
        if (price.upgradeMaterial > 0) pay(material, -price.upgradeMaterial);
        model.levels[category] = level + 1;
      }
      if (game != nullptr) game->Find(kind.first, kind.second)->TryUpgrade();
    }
  }
}

// More of them with DEEDS=100000 in the environment.
TEST(RandomDeedsTest, AgreeWithAPlainModel) {
  const engine::TestFolder folder;
  const int deeds = engine::Asked("DEEDS", 600);
  std::optional<Model> model;
  // Each round starts the game anew on the same folder and does a tenth of the deeds: 600 make ten
  // rounds of 60.
  for (int deed = 0; deed < deeds;) {
    const EquipmentGame game(folder);
    // Read from the game only at the first start. Later starts have to bring back what the model
    // has carried on.
    if (!model) model = Read(game);
    ASSERT_EQ(Read(game).ToString(), model->ToString()) << "after a restart before " << deed;
    for (const int end = std::min(deed + deeds / 10, deeds); deed < end; ++deed) {
      Do(deed, *model, game.config->equipment, &game);
      ASSERT_EQ(Read(game).ToString(), model->ToString()) << deed;
    }
    const_cast<EquipmentGame&>(game).test.log.clear();
  }
  // Shows that the deeds really did give items, so that the comparisons weren't between nearly
  // empty states.
  EXPECT_GT(model->items.size(), 20u);
}

// More of them with KILLS=200.
TEST(RandomDeedsTest, OutliveAKillAtAnyMoment) {
  const engine::TestFolder folder;
  const int kills = engine::Asked("KILLS", 6);
  engine::Random random(kills);
  EquipmentConfigDTO config;
  Model model;
  {
    const EquipmentGame game(folder);
    config = game.config->equipment;
    model = Read(game);
  }
  int done = 0;
  for (int kill = 0; kill < kills; ++kill) {
    // What this process does to the model is lost with it, so the test repeats the reported deeds
    // on its own model below.
    KilledProcess process([&](const KilledProcess::Report& report) {
      const EquipmentGame game(folder);
      // The number of the next deed equals the count of those done. If the stored state isn't the
      // model's, exactly one more deed is tried: with done at 12, deed 12 may have been stored
      // unreported, and 13 is then reported. Any other difference ends the process before it
      // reports.
      int deed = done;
      if (Read(game).ToString() != model.ToString()) {
        Do(deed++, model, config, nullptr);  // the kill came after the last one had been stored, and before its report
        if (Read(game).ToString() != model.ToString()) {
          std::cerr << Read(game).ToString() << "\ninstead of\n" << model.ToString() << "\n";
          return;
        }
      }
      report(deed);
      // Reports only after a deed is finished: once deed 7 is done, 8 is reported, the count of
      // finished deeds.
      for (;; report(++deed)) Do(deed, model, config, &game);
    });
    const int64_t last = process.Kill(random.Range(0, 100'000));
    // A lower number would mean that deeds confirmed before the kill were lost.
    ASSERT_GE(last, done) << "after " << kill;
    // Brings the model up to the last report without touching the game.
    for (; done < last; ++done) Do(done, model, config, nullptr);
  }
  // On average more than one deed per kill was done, so the kills met a game at work.
  EXPECT_GT(done, kills);
}

}  // namespace
}  // namespace vantor
