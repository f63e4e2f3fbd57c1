#pragma once

#include <string>

namespace vantor {

// The id of a currency.
struct CurrencyKey {
  CurrencyKey() = default;
  explicit CurrencyKey(std::string id) : id(std::move(id)) {}
  operator const std::string&() const { return id; }
  friend bool operator==(const CurrencyKey&, const CurrencyKey&) = default;

  std::string id;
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
