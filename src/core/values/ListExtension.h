#pragma once

#include <algorithm>
#include <cstdint>
#include <functional>
#include <iterator>
#include <numeric>
#include <vector>

#include "core/values/ObjectExtension.h"
#include "core/values/OrderedMap.h"
#include "engine/base/Random.h"

// Operations over lists: anything with an index, such as std::vector and std::span. Results are new and share what the
// items point to.
namespace vantor {

// --- by key ---

// A key that stands for "no key": an empty text, an absent pointer or an absent value.
template <class Key>
bool IsAbsent(const Key& key) {
  if constexpr (std::is_convertible_v<const Key&, std::string_view>) {
    return std::string_view(key).empty();
  } else if constexpr (requires { key.has_value(); }) {
    return !key.has_value() || IsAbsent(*key);
  } else if constexpr (requires { key == nullptr; }) {
    return key == nullptr;
  } else {
    return false;
  }
}

template <class Key>
struct KeyTypeOf : std::conditional<std::is_convertible_v<const Key&, std::string_view>, std::string, Key> {};
template <class Key>
struct KeyTypeOf<std::optional<Key>> : KeyTypeOf<Key> {};

template <class List, class Getter>
using KeyOf = typename KeyTypeOf<
    std::remove_cvref_t<std::invoke_result_t<Getter&, std::ranges::range_reference_t<const List>>>>::type;

template <class List, class Getter, class Add>
void ForEachKey(const List& list, Getter& idGetter, const Add& add) {
  for (const auto& item : list) {
    const auto& key = std::invoke(idGetter, item);
    if (IsAbsent(key)) continue;
    if constexpr (requires { key.has_value(); }) {
      add(KeyOf<List, Getter>(*key), item);
    } else {
      add(KeyOf<List, Getter>(key), item);
    }
  }
}

// The items by the key that the getter (a function or a member) answers. Those without a key are left out; of several
// with the same key the last one stays.
template <class List, class Getter>
auto ToDictionary(const List& list, Getter idGetter) {
  OrderedMap<KeyOf<List, Getter>, std::ranges::range_value_t<List>> result;
  result.reserve(std::size(list));
  ForEachKey(list, idGetter, [&](auto key, const auto& item) { result.insert_or_assign(std::move(key), item); });
  return result;
}

// The same with every item of a key, in their order.
template <class List, class Getter>
auto GroupBy(const List& list, Getter idGetter) {
  OrderedMap<KeyOf<List, Getter>, std::vector<std::ranges::range_value_t<List>>> result;
  result.reserve(std::size(list));
  ForEachKey(list, idGetter, [&](auto key, const auto& item) { result[key].push_back(item); });
  return result;
}

// --- by index ---

template <class List>
bool IsInRange(const List& list, int index) {
  return index >= 0 && index < std::ssize(list);
}

[[noreturn]] void ThrowOutOfRange();

template <class List>
decltype(auto) At(List& list, int index) {
  if (!IsInRange(list, index)) ThrowOutOfRange();
  return list[static_cast<size_t>(index)];
}
template <class List>
decltype(auto) RandomElement(List& list, engine::Random& random = engine::SharedRandom()) {
  return At(list, random.Range(0, static_cast<int>(std::size(list))));
}
template <class List>
decltype(auto) ClampElement(List& list, int index) {
  return At(list, std::max(0, std::min(index, static_cast<int>(std::ssize(list)) - 1)));
}
// Begins again after the last one.
template <class List>
decltype(auto) LoopElement(List& list, int index) {
  return At(list, std::empty(list) ? 0 : index % static_cast<int>(std::ssize(list)));
}
// Goes back after the last one and forth after the first; each end comes twice in a row.
template <class List>
decltype(auto) PingPongElement(List& list, int index) {
  if (std::empty(list)) ThrowOutOfRange();
  const int count = static_cast<int>(std::ssize(list)), rest = index % count;
  return At(list, index / count % 2 == 0 ? rest : count - 1 - rest);
}
template <class List>
auto GetFirstXItem(const List& list, int count) {
  const auto size = std::clamp<std::ptrdiff_t>(count, 0, std::ssize(list));
  return std::vector<std::ranges::range_value_t<List>>(std::begin(list), std::begin(list) + size);
}

// --- order ---

template <class List>
void Shuffle(List& list, engine::Random& random = engine::SharedRandom()) {
  for (int n = static_cast<int>(std::ssize(list)); n > 1;) {
    const int k = random.Range(0, n--);
    std::swap(list[static_cast<size_t>(k)], list[static_cast<size_t>(n)]);
  }
}
template <class Range>
auto Shuffled(const Range& range, engine::Random& random = engine::SharedRandom()) {
  std::vector<std::ranges::range_value_t<Range>> result(std::begin(range), std::end(range));
  Shuffle(result, random);
  return result;
}

// --- sums and text ---

// Whole numbers wrap around in the selector's type; floats are added in the order of the list.
template <class List, class Selector>
auto Sum(const List& list, Selector selector) {
  using T = std::remove_cvref_t<std::invoke_result_t<Selector&, std::ranges::range_reference_t<const List>>>;
  std::conditional_t<std::is_floating_point_v<T>, T, uint64_t> sum = 0;
  for (const auto& item : list) sum += static_cast<decltype(sum)>(std::invoke(selector, item));
  return static_cast<T>(sum);
}
template <class List, class Output, class Reducer>
Output Reduce(const List& list, Reducer reducer, Output initialValue) {
  return std::accumulate(std::begin(list), std::end(list), std::move(initialValue), std::move(reducer));
}

// "[2]:" and a line for each item.
template <class List>
std::string GetString(const List& list) {
  std::string text = "[" + std::to_string(std::size(list)) + "]:\n";
  bool first = true;
  for (const auto& item : list) {
    text += std::exchange(first, false) ? "\t" : ",\n\t";
    if constexpr (requires { item.has_value(); }) {
      text += ToStringInvariantCulture(item).value_or("");
    } else {
      text += ToStringInvariantCulture(item);
    }
  }
  return text;
}
void PrintText(std::string text);  // to the log console
template <class List>
void Print(const List& list) {
  PrintText(GetString(list));
}

}  // namespace vantor
