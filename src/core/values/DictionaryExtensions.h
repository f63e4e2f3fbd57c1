#pragma once

#include "core/values/ObjectExtension.h"
#include "core/values/OrderedMap.h"
#include "engine/types/Enum.h"

namespace vantor {

// Adds the entries of the other. Keys that are there keep their value unless told to replace it.
template <class Map>
void Add(Map& dictionary, const Map& other, bool replace = false) {
  for (const auto& [key, value] : other) {
    if (replace) {
      dictionary.insert_or_assign(key, value);
    } else {
      dictionary.try_emplace(key, value);
    }
  }
}
// Of a key that several have, the first one's value.
template <class Maps>
auto Merge(const Maps& dictionaries) {
  std::remove_cvref_t<decltype(*std::begin(dictionaries))> result;
  for (const auto& dictionary : dictionaries) Add(result, dictionary);
  return result;
}
// Empties the lists and keeps the keys.
template <class Map>
void DeepClear(Map& dictionary) {
  for (auto& [key, list] : dictionary) list.clear();
}
template <class K, class V>
std::string GetString(const OrderedMap<K, V>& dictionary) {
  std::string text = "Directory<" + engine::TypeNameOf<K>() + ", " + engine::TypeNameOf<V>() + "> :";
  for (const auto& [key, value] : dictionary) {
    text += "\nKey : " + ToStringInvariantCulture(key) + " - Value : " + ToStringInvariantCulture(value);
  }
  return text;
}

}  // namespace vantor
