#pragma once

#include "engine/types/Object.h"

namespace vantor {

// One kind of a player's lasting progress, such as his equipment. It is in memory, and is stored as a whole:
//
//   const auto equipment = _progressions->GetProgression<EquipmentProgression>();
//   equipment->Equip(item);
//   equipment->Save();
//
// Classes describe the fields that are stored, and list themselves among the types of their room.
class AGameProgression : public engine::Object {
 public:
  static void Describe(engine::TypeBuilder& type);

  virtual std::string SaveName() const = 0;  // the key that it is stored under
  // After the load of what another version of the game has stored; it is stored anew afterwards. A kill may come
  // between, so it has to bear what it has migrated already.
  virtual void Migrate(const std::string& data) {}
  virtual std::string GetSerializedData();         // as it will be stored, after which it isn't dirty any more
  virtual void LoadData(const std::string& data);  // throws FormatError when a field has a value of another kind
  virtual void ResetData() = 0;                    // to what a new player has

  bool IsDirty() const noexcept { return dirty; }
  bool IsLocked() const noexcept { return savesLocked; }
  // Within a second it is stored. While saves are locked nothing happens, but for what is SavedTogether.
  void Save();
  void LockSaves() noexcept { savesLocked = true; }
  void UnlockSaves() noexcept { dirty = true, savesLocked = false; }

  void Load(const std::string& data);
  void LoadAndMigrate(const std::string& data);
  void Reset();

 protected:
  bool dirty = false;
  bool savesLocked = false;
};

}  // namespace vantor
