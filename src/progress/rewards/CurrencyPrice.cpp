/*
 * Keeps the amounts in a short unsorted list that is searched from the front. Both ways to add end
 * in Set, which alone inserts, overwrites or erases single entries, so that no currency is there
 * twice and no amount is below 1. GetLack builds on this: when its result is empty, nothing is
 * missing.
 */
#include "progress/rewards/CurrencyPrice.h"

#include <algorithm>

#include "core/services/GetService.h"
#include "core/values/MathHelper.h"
#include "progress/rewards/CurrencyService.h"

namespace vantor {

int CurrencyPrice::Get(const CurrencyKey& currency) const {
  const auto found = std::ranges::find(_currencyPrices, currency, &std::pair<CurrencyKey, int>::first);
  return found != _currencyPrices.end() ? found->second : 0;
}

void CurrencyPrice::Set(const CurrencyKey& currency, int amount) {
  const auto found = std::ranges::find(_currencyPrices, currency, &std::pair<CurrencyKey, int>::first);
  if (found == _currencyPrices.end()) {
    if (amount > 0) _currencyPrices.emplace_back(currency, amount);
  } else if (amount > 0) {
    found->second = amount;
  } else {
    _currencyPrices.erase(found);
  }
}

void CurrencyPrice::Add(const CurrencyKey& currency, int amount) {
  // A plain int sum that overflows would be undefined, hence AddSaturated.
  if (amount > 0) Set(currency, AddSaturated(Get(currency), amount));
}

void CurrencyPrice::Add(const CurrencyPrice& other) {
  for (const auto& [currency, amount] : other._currencyPrices) Add(currency, amount);
}

std::vector<CurrencyKey> CurrencyPrice::GetSortedKeys() const {
  std::vector<CurrencyKey> keys;
  for (const auto& [currency, amount] : _currencyPrices) keys.push_back(currency);
  // One key or none has no order to find, so the service isn't asked for.
  if (keys.size() < 2) return keys;
  const auto service = GetService<CurrencyService>();
  std::ranges::stable_sort(keys, {}, [&](const CurrencyKey& key) { return service->GetPriority(key); });
  return keys;
}

CurrencyPrice CurrencyPrice::GetLack(const CurrencyPrice& available, const CurrencyPrice& required) {
  CurrencyPrice lack;
  // With 30 required and 20 available, 10 are added; with 50 available the difference is -20,
  // which Add ignores.
  for (const auto& [currency, amount] : required) lack.Add(currency, amount - available.Get(currency));
  return lack;
}

std::string CurrencyPrice::ToString() const {
  std::string text;
  for (const auto& [currency, amount] : _currencyPrices) {
    text += (text.empty() ? "" : ", ") + currency.id + ": " + std::to_string(amount);
  }
  return "Price: {" + text + "}";
}

}  // namespace vantor
