#pragma once

#include <span>

#include "core/json/JSONNode.h"
#include "core/values/ObjectExtension.h"

namespace vantor {

// The entries of a map in its order. Values are plain ones, nodes or boxed ones.
template <class Map>
JSONObject ConvertToJson(const Map& map) {
  JSONObject object;
  for (const auto& [key, value] : map) object.Add(key, JSONNode::FromObject(value));
  return object;
}

// The same with every value as its text, which doesn't depend on the machine's language.
template <class Map>
JSONObject ConvertToSafeStringJSON(const Map& map) {
  JSONObject object;
  for (const auto& [key, value] : map) {
    const std::optional<std::string> text = ToStringInvariantCulture(value);
    if (text) object.Add(key, *text);
  }
  return object;
}

// A new object with the members of all; the last one of a name counts.
JSONObject Merge(std::span<const JSONObject> objects);
// Adds to the target what only the source has, at every level, and answers the target. What both have stays unless it
// is to be overwritten; of arrays it is appended.
JSONObject DeepMerge(const JSONObject& target, const JSONObject& source, bool overwrite);
JSONArray DeepMerge(const JSONArray& target, const JSONArray& source, bool overwrite);

}  // namespace vantor
