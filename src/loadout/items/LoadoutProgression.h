#pragma once

#include "core/values/OrderedMap.h"
#include "player/saves/AGameProgression.h"

namespace vantor {

// What a player has reached with a wagon, weapon, perk or ability. Its level is the sum of four.
struct LoadoutItem {
  static void Describe(engine::TypeBuilder& type);
  int Level() const;
  int EarnedLevel() const;                     // without what equipment lends
  bool Exists() const { return Level() > 0; }  // he has it
  friend bool operator==(const LoadoutItem&, const LoadoutItem&) = default;

  std::string id;
  bool unlocked = false;          // it may be offered to him
  int persistentLevel = 0;        // for good
  int equipmentLevel = 0;         // lent by equipped items
  int roguelikeChapterLevel = 0;  // until the chapter ends, or the train is defeated
  int roguelikeIngameLevel = 0;   // of this run
  int order = 0;                  // of wagons on the train, and of perks and abilities on the screen; -1 for none
};

class LoadoutItems {
 public:
  static void Describe(engine::TypeBuilder& type);

  const OrderedMap<std::string, LoadoutItem>& Items() const { return _itemsMap; }
  // A new one when there is none; it isn't stored.
  LoadoutItem GetItem(std::string_view id) const;
  void SetItem(LoadoutItem item);
  void Clear();
  // The highest since the last load.
  int MaxOrder() const { return _maxOrder; }

 private:
  void ToList();
  void FromList();

  std::vector<LoadoutItem> _items;  // as they are stored
  OrderedMap<std::string, LoadoutItem> _itemsMap;
  int _maxOrder = 0;
};

// The save of all that a train can take along.
class LoadoutProgression : public AGameProgression {
 public:
  static void Describe(engine::TypeBuilder& type);
  std::string SaveName() const override { return "LoadoutProgression"; }
  void ResetData() override;

  const OrderedMap<std::string, LoadoutItem>& Items() const { return _items.Items(); }
  LoadoutItem GetItem(std::string_view id) const { return _items.GetItem(id); }
  const LoadoutItem* FindOwned(std::string_view id) const;  // none for what he doesn't have
  // What is new to the player goes to the end of the order, and what he has no longer leaves it.
  void SetItem(LoadoutItem item);
  int GetOwnedUpgradesCount() const;  // all levels that he has earned

 private:
  LoadoutItems _items;
};

}  // namespace vantor
