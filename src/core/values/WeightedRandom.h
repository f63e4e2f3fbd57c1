/*
 * Picks things at random in proportion to their weights. Both pickers scale a random number to the
 * sum of the weights, then walk the list and take each weight off until what is left falls inside
 * an entry. WeightedRandom does this over a list that the caller keeps, and WeightedRandomizer
 * over a pool of its own that data can fill. The order of the entries decides which number leads
 * to which entry, but not their chances.
 */
#pragma once

#include <vector>

#include "core/values/ItemPointer.h"
#include "engine/base/Error.h"
#include "engine/base/Random.h"

namespace vantor {

// What WeightedRandom picks from: anything with a float Weight().
template <class T>
concept IWeightedRandomItem = requires(const T& item) { float{item.Weight()}; };

struct WeightedRandom {
  // An item by the share of its weight; none for an empty list. A value from 0 to 1 decides, or chance below 0.
  template <LastingItems List>
  static auto GetRandom(List&& items, float randomValue = -1) {
    // decltype doesn't evaluate its operand, so an empty list isn't dereferenced here.
    decltype(ItemPointer(*std::begin(items))) picked{};
    if (std::empty(items)) return picked;
    float total = 0;
    for (const auto& item : items) total += WeightOf(*ItemPointer(item));
    // With weights 1 and 3 and a value of 0.5 the target is 2: it isn't below 1, so 1 is taken
    // off, and the remaining 1 is below 3, which picks the second item.
    float target = total * engine::Clamp01(randomValue < 0 ? engine::SharedRandom().Value() : randomValue);
    for (const auto& item : items) {
      picked = ItemPointer(item);
      // The strict comparison passes over an item of weight 0 even when the target is 0. If no
      // item breaks the loop, as with a value of 1, picked is left at the last one.
      if (target < WeightOf(*picked)) break;
      target -= WeightOf(*picked);
    }
    return picked;
  }

 private:
  static float WeightOf(const IWeightedRandomItem auto& item) { return item.Weight(); }
};

// A bag of things with weights.
template <class T>
class WeightedRandomizer {
 public:
  struct Entry {
    template <class TypeBuilder>
    static void Describe(TypeBuilder& type) {
      type.template Class<Entry>().Field("Weight", &Entry::Weight).Field("Item", &Entry::Item);
    }
    double Weight = 0;
    T Item{};
  };
  template <class TypeBuilder>
  static void Describe(TypeBuilder& type) {
    type.template Class<WeightedRandomizer>().Field("pool", &WeightedRandomizer::pool);
  }

  void Add(double weight, T item) { pool.push_back({weight, std::move(item)}); }
  void AddRange(const std::vector<Entry>& entries) { pool.insert(pool.end(), entries.begin(), entries.end()); }
  void Clear() { pool.clear(); }
  auto begin() const { return pool.begin(); }
  auto end() const { return pool.end(); }

  float GetWeightsSum() const {
    double sum = 0;
    for (const Entry& entry : pool) sum += entry.Weight;
    return static_cast<float>(sum);
  }
  void Normalize() {
    const float sum = GetWeightsSum();
    for (Entry& entry : pool) entry.Weight /= sum;
  }
  double RandomDice(engine::Random& random = engine::SharedRandom()) const {
    // The sum passes through float here, so it can differ slightly from the sum of the double
    // weights that RandomElement takes off.
    return random.Value() * static_cast<double>(GetWeightsSum());
  }
  // The reference points into the pool, so it holds only until the pool is changed.
  const T& RandomElement(engine::Random& random = engine::SharedRandom()) const {
    if (pool.empty()) throw engine::InvalidOperationError("Cannot call next on a empty pool !");
    double dice = RandomDice(random);
    for (const Entry& entry : pool) {
      if (dice < entry.Weight) return entry.Item;
      dice -= entry.Weight;
    }
    // Reached when rounding leaves the dice at or above the last weight, or when all weights are
    // 0.
    return pool.back().Item;
  }

 private:
  std::vector<Entry> pool;
};

}  // namespace vantor
