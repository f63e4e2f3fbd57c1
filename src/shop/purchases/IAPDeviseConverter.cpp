/*
 * Converts store prices to US dollars with a table of rates from an asset, where each rate says
 * how many units make one dollar. A currency without a usable rate yields no value, and callers
 * decide what to do then.
 */
#include "shop/purchases/IAPDeviseConverter.h"

#include <algorithm>

#include "core/services/ConfigGetter.h"
#include "engine/base/LogConsole.h"
#include "engine/types/Describe.h"

namespace vantor {

void IAPDeviseConverter::Rate::Describe(engine::TypeBuilder& type) {
  type.Class<Rate>("Zelkor.IAP.Rate").Field("currency", &Rate::currency).Field("rate", &Rate::rate);
}

void IAPDeviseConverter::Describe(engine::TypeBuilder& type) {
  type.Class<IAPDeviseConverter>("Zelkor.IAP.IAPDeviseConverter")
      .Base<DataAsset>()
      .Field("rates", &IAPDeviseConverter::rates)
      .Operation("ChangeBaseCurrencyToUsd", &IAPDeviseConverter::ChangeBaseCurrencyToUsd);
}

engine::Ptr<IAPDeviseConverter> IAPDeviseConverter::Instance() {
  const auto asset =
      ConfigGetter::GetConfigOrCreateInEditor<IAPDeviseConverter>("ZelkorServices/IAP", "IapDeviseConverter");
  // An empty table finds no rate, so callers need no null check.
  return asset ? asset : engine::New<IAPDeviseConverter>();
}

std::optional<float> IAPDeviseConverter::TryGetValueInUsd(float amount, std::string_view currencyCode) const {
  const auto found = std::ranges::find(rates, currencyCode, &Rate::currency);
  if (found == rates.end() || found->rate <= 0) return std::nullopt;
  // With a rate of 0.9, an amount of 9 gives 10 dollars.
  return amount / found->rate;
}

void IAPDeviseConverter::ChangeBaseCurrencyToUsd() {
  const auto found = std::ranges::find(rates.rbegin(), rates.rend(), "USD", &Rate::currency);
  if (found == rates.rend()) return engine::LogError("No USD currency found");
  // Copied, because the loop also divides the USD entry and turns it into 1. With EUR 1 and USD
  // 1.25, the table becomes EUR 0.8 and USD 1.
  const float base = found->rate;
  for (Rate& rate : rates) rate.rate /= base;
}

}  // namespace vantor
