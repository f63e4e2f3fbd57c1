#include "core/json/JSONExtensions.h"

namespace vantor {

JSONObject Merge(std::span<const JSONObject> objects) {
  JSONObject merged;
  for (const JSONObject& object : objects) {
    for (const auto& [key, value] : object) merged.Add(key, value);
  }
  return merged;
}

JSONObject DeepMerge(const JSONObject& target, const JSONObject& source, bool overwrite) {
  for (const auto& [key, value] : source) {
    const JSONNode present = target[key];
    if (present.IsObject() && value.IsObject()) {
      DeepMerge(present.AsObject(), value.AsObject(), overwrite);
    } else if (present.IsArray() && value.IsArray()) {
      DeepMerge(present.AsArray(), value.AsArray(), overwrite);
    } else if (present == nullptr || overwrite) {
      target[key] = value;
    }
  }
  return target;
}

JSONArray DeepMerge(const JSONArray& target, const JSONArray& source, bool overwrite) {
  const int count = source.Count();
  for (int i = 0; i < count; ++i) {
    const JSONNode present = target[i], value = source[i];
    if (present.IsObject() && value.IsObject()) {
      DeepMerge(present.AsObject(), value.AsObject(), overwrite);
    } else if (present != nullptr && overwrite) {
      target[i] = value;
    } else {
      target.Add(value);
    }
  }
  return target;
}

}  // namespace vantor
