/*
 * Keeps token counts in a PlayerInventory that is saved as JSON, and tells listeners of changes.
 * Loading and resetting replace the inventory and drop the listeners, so whoever listens must
 * register again afterwards.
 */
#include "inventory/resources/UserInventoryProgression.h"

#include <algorithm>

#include "core/values/MathHelper.h"
#include "engine/types/Describe.h"
#include "engine/types/StoredRecords.h"

namespace vantor {

void UserInventoryProgression::Describe(engine::TypeBuilder& type) {
  type.Class<UserInventoryProgression>("Zelkor.GameProgressionNS.UserInventoryProgression").Base<AGameProgression>();
}

std::string UserInventoryProgression::GetSerializedData() {
  dirty = false;
  return engine::ToJson(_inventory);
}

void UserInventoryProgression::LoadData(const std::string& data) {
  _inventory = engine::FromStored<PlayerInventory>(data);
  DropListeners();
}

void UserInventoryProgression::ResetData() {
  _inventory = {};
  DropListeners();
}

void UserInventoryProgression::DropListeners() {
  _itemChanged.clear();
  _anyItemChanged.Clear();
}

void UserInventoryProgression::AddToken(const std::string& token, int amount) {
  // The inventory gets the difference that is really possible: with 3 owned and -5 asked, after is
  // 0 and -3 is added.
  const int before = GetTokenCount(token), after = std::max(AddSaturated(before, amount), 0);
  _inventory.Add(token, after - before);
  Save();
  // Raised after the change, so that listeners already read the new count.
  _anyItemChanged.Raise(token, amount);
  if (const auto item = _itemChanged.find(token); item != _itemChanged.end()) item->second.Raise(amount);
}

}  // namespace vantor
