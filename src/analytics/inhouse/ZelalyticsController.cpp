/*
 * Turns a record into a message for the queue: attributes, limited in number and length, beside
 * data that is a JSON object in Base64. The data is copied before the attributes are limited, so
 * the cuts don't reach it. Callers gather such messages in an array, which BodyOf wraps for one
 * request.
 */
#include "analytics/inhouse/ZelalyticsController.h"

#include <algorithm>

#include "analytics/inhouse/Keys.h"
#include "engine/base/Base64.h"
#include "engine/base/Utf8.h"

namespace vantor {

namespace {

constexpr size_t kMostAttributes = 97;  // one more may tell which of them were cut
constexpr int kLongestAttribute = 800;  // in units of UTF-16

// The text's beginning that isn't too long, in whole characters.
std::string_view Cut(std::string_view text) {
  int units = 0;
  for (size_t at = 0; at < text.size();) {
    const size_t begin = at;
    units += engine::NextCharacter(text, at) < 0x10000 ? 1 : 2;
    // The character that crosses the limit is left out whole. After "x" and 399 characters of two
    // units there are 799; the next would make 801, so the text ends at 799.
    if (units > kLongestAttribute) return text.substr(0, begin);
  }
  return text;
}

bool IsPublished(const AnalyticsAttribute& pair) {
  return !pair.value.empty() && !pair.key.empty() && !pair.key.starts_with("custom_");
}

JSONObject ObjectOf(const ParametersList& list) {
  JSONObject object;
  // A later pair replaces the value of an earlier one with the same key.
  for (const auto& [key, value] : list) object[key] = value;
  return object;
}

void LimitCount(ParametersList& attributes) {
  // Going backwards, an erased element doesn't shift those still to be visited. Of 100 attributes
  // whose last five are protected, the three before these go.
  for (size_t i = attributes.size(); i-- > 0 && attributes.size() > kMostAttributes;) {
    const bool isProtected = std::ranges::count(Keys::ProtectedEventParameters, attributes[i].key) > 0;
    if (!isProtected) attributes.erase(attributes.begin() + static_cast<std::ptrdiff_t>(i));
  }
}

void LimitLengths(ParametersList& attributes) {
  std::string trimmed;
  for (auto& [key, value] : attributes) {
    const size_t size = Cut(value).size();
    if (size == value.size()) continue;
    value.resize(size);
    trimmed += (trimmed.empty() ? "" : ";") + key;
  }
  // Added after the loop, since a growing list would invalidate its references. It makes 98
  // attributes at most, and its own text isn't cut.
  if (!trimmed.empty()) AddParameter(attributes, Keys::TRIMMED_ATTRIBUTES, trimmed);
}

}  // namespace

JSONObject ZelalyticsController::GenerateMessageAttributesFromList(AnalyticsRecord record) {
  // The record is a copy and may be changed. Without parameters the list is the attributes
  // themselves, so the filter below takes pairs out of both parts of the message.
  ParametersList& list = record._parameters.empty() ? record._attributes : record._parameters;
  std::erase_if(list, std::not_fn(IsPublished));
  // From the end, so that of two with the same name the first one's value stays.
  const ParametersList data(list.rbegin(), list.rend());
  LimitCount(record._attributes);
  LimitLengths(record._attributes);
  return MessageOf(record._attributes, data);
}

JSONObject ZelalyticsController::MessageOf(const ParametersList& attributes, const ParametersList& data) {
  return {{"attributes", ObjectOf(attributes)}, {"data", engine::ToBase64(ObjectOf(data).ToString())}};
}

std::string ZelalyticsController::BodyOf(const JSONArray& messages) {
  return JSONObject{{"messages", messages}}.ToString();
}

}  // namespace vantor
