#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace vantor {

// The id of a currency.
struct CurrencyKey {
  CurrencyKey() = default;
  explicit CurrencyKey(std::string id) : id(std::move(id)) {}
  operator const std::string&() const { return id; }
  friend bool operator==(const CurrencyKey&, const CurrencyKey&) = default;

  // Under which the inventory keeps the amount: gems are "currency.gems".
  std::string InventoryKey() const { return std::string(kPrefix) + id; }
  // None for what is no currency.
  static std::optional<CurrencyKey> FromInventoryKey(std::string_view key) {
    if (!key.starts_with(kPrefix)) return {};
    return CurrencyKey(std::string(key.substr(kPrefix.size())));
  }

  std::string id;

 private:
  static constexpr std::string_view kPrefix = "currency.";
};

// Those that the game itself knows. The configuration may have more.
struct CurrencyKeys {
  inline static const CurrencyKey trainParts{"trainParts"};
  inline static const CurrencyKey gems{"gems"};
  inline static const CurrencyKey missionPoints{"missionPoints"};
  inline static const CurrencyKey upgradeMaterialLocomotive{"upgradeMaterial_locomotive"};
  inline static const CurrencyKey upgradeMaterialDriver{"upgradeMaterial_driver"};
  inline static const CurrencyKey upgradeMaterialMelee{"upgradeMaterial_melee"};
  inline static const CurrencyKey upgradeMaterialUtility{"upgradeMaterial_utility"};
  inline static const CurrencyKey upgradeMaterialEscort{"upgradeMaterial_escort"};
  inline static const CurrencyKey keyChestCommon{"key_chest_common"};
  inline static const CurrencyKey keyChestUncommon{"key_chest_uncommon"};
  inline static const CurrencyKey keyChestRare{"key_chest_rare"};
  inline static const CurrencyKey keyChestEpic{"key_chest_epic"};
};

}  // namespace vantor
