#pragma once

#include "backend/clients/OverridableRemoteSettingsAsset.h"
#include "engine/types/Enum.h"

namespace vantor {

// Whose value stays when the device and the server know different ones.
ENGINE_ENUM(OnlineDataAuthorityType, CLIENT_AUTHORITY, SERVER_AUTHORITY);
ENGINE_ENUM(OverrideAuthorityType, CLIENT_AUTHORITY, SERVER_AUTHORITY, CUSTOM_AUTHORITY);

// Decides it for a key by looking at both values.
class AKeyComparer : public engine::DataAsset {
 public:
  static void Describe(engine::TypeBuilder& type);
  virtual bool ShouldKeepRemote(const std::string& localValue, const std::string& remoteValue) const = 0;
};

// The rule for a key.
struct KeyComparerEntry {
  static void Describe(engine::TypeBuilder& type);
  bool IsSame(const KeyComparerEntry& other) const noexcept {
    return AuthorityOverride == other.AuthorityOverride && Comparer == other.Comparer;
  }
  std::string ToString() const;

  std::string Key;
  OverrideAuthorityType AuthorityOverride = OverrideAuthorityType::CLIENT_AUTHORITY;
  engine::Ptr<AKeyComparer> Comparer;
  bool IsReadOnly = false;  // the server's alone: this device never sends it
};

// Names a key that belongs to the server alone. The settings need the rule that it answers, or what the server writes
// there later would never replace the first value: the check of content tells of one that is missing.
class ADataCacheReadOnlyKeySpecifier : public engine::Object {
 public:
  static void Describe(engine::TypeBuilder& type);
  virtual KeyComparerEntry GetReadOnlyKey() const = 0;
};

// The settings asset "ZelkorServices/AccountProgression/OnlineDataCache".
class DataCacheOnlineConfig : public OverridableRemoteSettingsAsset {
 public:
  static void Describe(engine::TypeBuilder& type);
  // None, after a word to the log, when there is no such asset.
  static engine::Ptr<DataCacheOnlineConfig> Instance();

  bool OfflineMode() const noexcept { return _offlineMode; }
  bool FetchOnlineDataAtStart() const noexcept { return _fetchOnlineDataAtStart; }
  bool UploadDataAfterUnfocus() const noexcept { return _uploadDataAfterUnfocus; }
  int DebounceWindowMs() const noexcept { return _debounceWindowMs; }
  int DebounceMaxDelayMs() const noexcept { return _debounceMaxDelayMs; }
  bool IgnoreInventory() const noexcept { return _ignoreInventory; }
  OnlineDataAuthorityType AuthorityType() const noexcept { return _authorityType; }
  const std::vector<KeyComparerEntry>& GameKeyComparers() const noexcept { return _gameKeyComparers; }
  const KeyComparerEntry* FindRule(std::string_view key) const;  // none when the key has no rule of its own

 private:
  const std::string& OverridableUrl(const ModuleUrls& urls) const override { return urls.data_cache; }

  bool _offlineMode = false;            // nothing is sent or fetched
  bool _fetchOnlineDataAtStart = true;  // and merged with what the device has
  bool _uploadDataAfterUnfocus = true;  // when the focus changes, and at the end
  int _debounceWindowMs = 15'000;       // from the last change to the upload
  int _debounceMaxDelayMs = 30'000;     // from the first one
  bool _ignoreInventory = false;        // fetches leave it out once the device has one
  OnlineDataAuthorityType _authorityType = OnlineDataAuthorityType::CLIENT_AUTHORITY;
  std::vector<KeyComparerEntry> _gameKeyComparers;
};

}  // namespace vantor
