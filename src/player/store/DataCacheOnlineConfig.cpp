/*
 * Ties the settings types to the engine's type system and finds the rule of a key. The Describe
 * functions give the fields the text names by which settings in JSON reach them, such as
 * "_authorityType" or "Key". Instance gets the asset, and FindRule then searches the rules that
 * were read into it.
 */
#include "player/store/DataCacheOnlineConfig.h"

#include <algorithm>

#include "core/services/ConfigGetter.h"
#include "engine/base/Format.h"
#include "engine/types/Describe.h"

namespace vantor {

void AKeyComparer::Describe(engine::TypeBuilder& type) {
  type.Class<AKeyComparer>("Zelkor.DataCacheNS.AKeyComparer").Base<engine::DataAsset>();
}

void KeyComparerEntry::Describe(engine::TypeBuilder& type) {
  // The text names are what the JSON has to spell: {"Key": "level", "AuthorityOverride":
  // "SERVER_AUTHORITY"} fills the first two fields, and the other two keep their defaults.
  type.Class<KeyComparerEntry>()
      .Field("Key", &KeyComparerEntry::Key)
      .Field("AuthorityOverride", &KeyComparerEntry::AuthorityOverride)
      .Field("Comparer", &KeyComparerEntry::Comparer)
      .Field("IsReadOnly", &KeyComparerEntry::IsReadOnly);
}

std::string KeyComparerEntry::ToString() const {
  return engine::Format("Key: {0}, Authority: {1}, ReadOnly: {2}, Comparer: {3}", Key,
                        engine::EnumText(AuthorityOverride), IsReadOnly,
                        Comparer ? Comparer->Type().ShortName() : "null");
}

void ADataCacheReadOnlyKeySpecifier::Describe(engine::TypeBuilder& type) {
  type.Class<ADataCacheReadOnlyKeySpecifier>("Zelkor.DataCacheNS.ADataCacheReadOnlyKeySpecifier");
}

void DataCacheOnlineConfig::Describe(engine::TypeBuilder& type) {
  type.Class<DataCacheOnlineConfig>("Zelkor.DataCacheNS.DataCacheOnlineConfig")
      .Base<OverridableRemoteSettingsAsset>()
      .Field("_offlineMode", &DataCacheOnlineConfig::_offlineMode)
      .Field("_fetchOnlineDataAtStart", &DataCacheOnlineConfig::_fetchOnlineDataAtStart)
      .Field("_uploadDataAfterUnfocus", &DataCacheOnlineConfig::_uploadDataAfterUnfocus)
      .Field("_debounceWindowMs", &DataCacheOnlineConfig::_debounceWindowMs)
      .Field("_debounceMaxDelayMs", &DataCacheOnlineConfig::_debounceMaxDelayMs)
      .Field("_ignoreInventory", &DataCacheOnlineConfig::_ignoreInventory)
      .Field("_authorityType", &DataCacheOnlineConfig::_authorityType)
      .Field("_gameKeyComparers", &DataCacheOnlineConfig::_gameKeyComparers);
}

engine::Ptr<DataCacheOnlineConfig> DataCacheOnlineConfig::Instance() {
  return ConfigGetter::GetConfigOrCreateInEditor<DataCacheOnlineConfig>("ZelkorServices/AccountProgression",
                                                                        "OnlineDataCache");
}

// Goes through the rules in their order, so of two with the same key the first one counts. The
// comparison is exact, capitals included. The pointer leads into the vector itself and is good
// only until the rules change.
const KeyComparerEntry* DataCacheOnlineConfig::FindRule(std::string_view key) const {
  const auto rule = std::ranges::find(_gameKeyComparers, key, &KeyComparerEntry::Key);
  return rule != _gameKeyComparers.end() ? &*rule : nullptr;
}

}  // namespace vantor
