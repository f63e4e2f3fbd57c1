/*
 * Carries one save between its fields and its stored text, and keeps the dirty mark that tells
 * GameProgression what to write.
 */
#include "player/saves/AGameProgression.h"

#include "engine/types/Describe.h"
#include "engine/types/StoredRecords.h"
#include "framework/storage/SavedTogether.h"

namespace vantor {

void AGameProgression::Describe(engine::TypeBuilder& type) {
  type.Class<AGameProgression>("Zelkor.GameProgressionNS.AGameProgression");
}

// This can also clear the mark: a locked save outside a SavedTogether becomes clean until
// UnlockSaves marks it again.
void AGameProgression::Save() { dirty = !savesLocked || SavedTogether::IsAny(); }

std::string AGameProgression::GetSerializedData() {
  std::string data = engine::RecordToJson(Type(), Type().From(this));
  // Only after the text is made, so a failure leaves it dirty.
  dirty = false;
  return data;
}

void AGameProgression::LoadData(const std::string& data) { engine::RecordFromStored(Type(), Type().From(this), data); }

void AGameProgression::Load(const std::string& data) {
  if (data.empty()) return Reset();
  // Fields that the text lacks keep these values.
  ResetData();
  LoadData(data);
}

void AGameProgression::LoadAndMigrate(const std::string& data) {
  Load(data);
  Migrate(data);
}

void AGameProgression::Reset() {
  ResetData();
  UnlockSaves();
}

}  // namespace vantor
