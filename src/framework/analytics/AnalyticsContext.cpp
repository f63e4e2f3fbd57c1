/*
 * Keeps parameters as a list of name and text pairs in the order of their last change. The adding
 * methods of the context end in the free AddParameter, which leaves one entry per name, and
 * lookups compare names exactly, with case.
 */
#include "framework/analytics/AnalyticsContext.h"

#include <algorithm>

#include "engine/types/Describe.h"

namespace vantor {

void AnalyticsAttribute::Describe(engine::TypeBuilder& type) {
  type.Class<AnalyticsAttribute>("Zelkor.Analytics.AnalyticsAttribute")
      .Field("_key", &AnalyticsAttribute::key)
      .Field("_value", &AnalyticsAttribute::value);
}

void AnalyticsContext::Describe(engine::TypeBuilder& type) {
  type.Class<AnalyticsContext>("Zelkor.Analytics.AnalyticsContext").Field("attributes", &AnalyticsContext::attributes);
}

bool AddParameter(ParametersList& list, std::string_view key, const ParameterValue& value, MODE mode) {
  if (!value.text) return false;
  const auto existing = std::ranges::find(list, key, &AnalyticsAttribute::key);
  if (existing != list.end()) {
    const bool isKept = mode == MODE::KEEP_EXISTING && !existing->value.empty();
    // An equal text leaves the entry at its place, whatever the mode.
    if (isKept || existing->value == *value.text) return false;
    // The replacement goes to the end: level=3, place=x becomes place=x, level=4.
    list.erase(existing);
  }
  list.push_back({std::string(key), *value.text});
  return true;
}

bool ContainsParameter(const ParametersList& list, std::string_view key) {
  return std::ranges::find(list, key, &AnalyticsAttribute::key) != list.end();
}

void AnalyticsContext::Add(std::initializer_list<Entry> entries) {
  for (const Entry& entry : entries) {
    // An absent value counts as an empty text here, so neither can replace an earlier entry.
    if (!entry.key.empty() && !entry.value.text.value_or("").empty()) AddParameter(entry.key, entry.value);
  }
}

void AnalyticsContext::Add(const AnalyticsContext& context) {
  for (const AnalyticsAttribute& attribute : context.attributes) AddParameter(attribute.key, attribute.value);
}

std::optional<std::string> AnalyticsContext::operator[](std::string_view key) const {
  const auto found = std::ranges::find(attributes, key, &AnalyticsAttribute::key);
  return found != attributes.end() ? std::optional(found->value) : std::nullopt;
}

bool AnalyticsContext::IsSame(const AnalyticsContext& other) const {
  // With one entry per name, equal sizes and a match for each entry here leave nothing extra in
  // the other.
  return attributes.size() == other.attributes.size() && std::ranges::all_of(attributes, [&](const auto& attribute) {
           return other[attribute.key] == attribute.value;
         });
}

}  // namespace vantor
