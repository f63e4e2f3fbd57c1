#pragma once

#include "engine/content/DataAsset.h"

namespace vantor {

// What foreign money is worth, for reports. Players pay what the store says.
class IAPDeviseConverter : public engine::DataAsset {
 public:
  static void Describe(engine::TypeBuilder& type);
  // Without any rate, after a word to the log, when the asset is missing: players can buy all the same.
  static engine::Ptr<IAPDeviseConverter> Instance();

  // None when the currency has no rate.
  std::optional<float> TryGetValueInUsd(float amount, std::string_view currencyCode) const;
  // For authors who have a table with another base.
  void ChangeBaseCurrencyToUsd();

 private:
  struct Rate {
    static void Describe(engine::TypeBuilder& type);
    std::string currency;  // its code, as the store tells it
    float rate = 1;        // so many make one US dollar
  };
  std::vector<Rate> rates;
};

}  // namespace vantor
