#pragma once

#include "engine/base/Event.h"
#include "inventory/resources/PlayerInventory.h"
#include "player/saves/AGameProgression.h"

namespace vantor {

// An inventory as one of the saves, for a game that has no PlayerInventoryService. Both are stored under the same key,
// so only such a game lists this class among its types.
class UserInventoryProgression : public AGameProgression {
 public:
  using ItemListener = engine::Delegate<void(int amount)>;
  using Listener = engine::Delegate<void(const std::string& token, int amount)>;
  static void Describe(engine::TypeBuilder& type);

  std::string SaveName() const override { return "inventory"; }
  std::string GetSerializedData() override;
  void LoadData(const std::string& data) override;
  void ResetData() override;

  bool HasToken(std::string_view token) const { return _inventory.Find(token) != nullptr; }
  int GetTokenCount(std::string_view token) const { return _inventory.GetQuantity(token); }
  // What would be less than nothing is nothing; listeners hear of the amount as it was asked for.
  void AddToken(const std::string& token, int amount);
  void RemoveToken(const std::string& token, int amount) { AddToken(token, -amount); }

  // They listen as long as the result is kept, and until the next load or reset.
  [[nodiscard]] engine::Subscription RegisterToItemChange(const std::string& token, const ItemListener& callback) {
    return _itemChanged[token].Subscribe(callback);
  }
  [[nodiscard]] engine::Subscription RegisterToAnyItemChange(const Listener& callback) {
    return _anyItemChanged.Subscribe(callback);
  }

 private:
  void DropListeners();

  PlayerInventory _inventory;
  OrderedMap<std::string, engine::Event<void(int)>> _itemChanged;
  engine::Event<void(const std::string&, int)> _anyItemChanged;
};

}  // namespace vantor
