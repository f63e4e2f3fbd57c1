#pragma once

#include <utility>
#include <vector>

#include "progress/rewards/CurrencyKey.h"

namespace vantor {

// Amounts of several currencies: a price, what a player has, or what he lacks. They are at least 1; a currency that
// isn't there counts as 0.
class CurrencyPrice {
 public:
  CurrencyPrice() = default;
  CurrencyPrice(const CurrencyKey& currency, int amount) { Add(currency, amount); }

  int Get(const CurrencyKey& currency) const;
  bool Contains(const CurrencyKey& currency) const { return Get(currency) > 0; }
  // Takes the currency away when the amount is below 1.
  void Set(const CurrencyKey& currency, int amount);
  // Only an amount above 0 counts.
  void Add(const CurrencyKey& currency, int amount);
  void Add(const CurrencyPrice& other);
  void Clear() { _currencyPrices.clear(); }

  bool IsEmpty() const { return _currencyPrices.empty(); }
  int Count() const { return static_cast<int>(_currencyPrices.size()); }
  auto begin() const { return _currencyPrices.begin(); }
  auto end() const { return _currencyPrices.end(); }
  // In the order in which currencies are shown.
  std::vector<CurrencyKey> GetSortedKeys() const;

  static bool IsEnough(const CurrencyPrice& available, const CurrencyPrice& required) {
    return GetLack(available, required).IsEmpty();
  }
  static CurrencyPrice GetLack(const CurrencyPrice& available, const CurrencyPrice& required);
  friend CurrencyPrice operator+(CurrencyPrice a, const CurrencyPrice& b) {
    a.Add(b);
    return a;
  }
  std::string ToString() const;  // "Price: {gems: 5, trainParts: 10}"

 private:
  std::vector<std::pair<CurrencyKey, int>> _currencyPrices;
};

}  // namespace vantor
