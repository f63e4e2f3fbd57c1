/*
 * Finds parameters and tags by names written by hand, by trimming them and comparing in capitals.
 * Unknown names give an empty result and no error.
 */
#include "entities/model/EntityProviders.h"

#include <algorithm>

#include "core/values/StringExtensions.h"

namespace vantor {
namespace {

std::string Capitals(std::string_view text) {
  std::string capitals(text);
  // The unsigned type matters: toupper isn't defined for the negative numbers that bytes above 127
  // can become as plain char.
  std::ranges::transform(capitals, capitals.begin(), [](unsigned char c) { return std::toupper(c); });
  return capitals;
}

}  // namespace

const EntityParameter* EntityParameterProvider::GetParameter(std::string_view name) {
  return EntityParameters::Find(Capitals(Trimmed(name)));  // in which all of them are written
}

EntityTag EntityTagProvider::GetTag(std::string_view name) {
  const auto& tags = EntityTags::All();
  // Both sides are turned into capitals, as tags may be written in mixed case.
  const auto found =
      std::ranges::find(tags, Capitals(Trimmed(name)), [](const EntityTag& tag) { return Capitals(tag.Tag()); });
  return found != tags.end() ? *found : EntityTag();
}

EntityTagList EntityTagProvider::GetTags(const std::vector<std::string>& names) {
  EntityTagList tags;
  for (const std::string& name : names) {
    if (const EntityTag tag = GetTag(name); !tag.IsEmpty()) tags.Add(tag);
  }
  return tags;
}

}  // namespace vantor
