/*
 * Finds and repairs what keeps the styles of a category from replacing each other. Within one
 * style, FixTagDuplications joins entries of the same tag through MergeProperties. Across a
 * category, CheckTemplatesEquality breaks the loaded styles into pairs of tag and property kind
 * with FlattenStyle and compares them, and its partsToAddWhileFixing is what FixTemplateEquality
 * takes. The repairs raise no event, so Style::OnEdited has to follow for listeners to hear of
 * them.
 */
#include "ui/styles/StyleUtils.h"

#include <algorithm>

namespace vantor {

using namespace engine;

std::string StyleUtils::ApplyColor(std::string_view text, std::string_view color) {
  return "<color=" + std::string(color) + ">" + std::string(text) + "</color>";
}

std::string StyleUtils::ShortName(const DataAsset& asset, const Ptr<StyleCategory>& category) {
  std::string name = asset.Name();
  if (!category) return name;
  const std::string prefix = category->Name() + "_";
  // Takes out the prefix wherever it stands: with the category ButtonActions, ButtonActions_Common
  // becomes Common. The prefix holds at least the underscore, so every round shortens the name and
  // the loop ends.
  for (size_t at; (at = name.find(prefix)) != std::string::npos;) name.erase(at, prefix.size());
  return name;
}

void StyleUtils::ClearTagsWithIncorrectCategory(Style& style) {
  if (!style.Category()) return;
  for (auto& [tag, properties] : style.Properties()) {
    // The entry loses its tag but keeps its properties. A tag without a category is cleared as
    // well.
    if (tag && tag->Category() != style.Category()) tag = nullptr;
  }
}

// --- entries about the same part ---

bool StyleUtils::CheckTagDuplications(const Style& style) {
  std::set<Ptr<StyleTag>> seen;
  // insert reports false for a tag seen before. Entries without a valid tag don't count, however
  // many there are.
  return std::ranges::any_of(style.Properties(),
                             [&](const auto& entry) { return IsValid(entry.tag) && !seen.insert(entry.tag).second; });
}

void StyleUtils::FixTagDuplications(Style& style) {
  std::vector<TaggedStyleProperties> kept;
  for (TaggedStyleProperties& entry : style.Properties()) {
    const auto first = std::ranges::find(kept, entry.tag, &TaggedStyleProperties::tag);
    // Entries without a valid tag stay apart, as two cleared ones need not be about the same part.
    if (IsValid(entry.tag) && first != kept.end()) {
      MergeProperties(first->properties, entry.properties);
    } else {
      kept.push_back(std::move(entry));
    }
  }
  style.Properties() = std::move(kept);
}

void StyleUtils::MergeProperties(StyleProperties& existing, const StyleProperties& added) {
  std::set<const TypeInfo*> kinds;
  for (const auto& property : existing) {
    if (property) kinds.insert(&property->Kind());
  }
  for (const auto& property : added) {
    if (property && !kinds.contains(&property->Kind())) existing.properties.push_back(property);
  }
}

// --- styles of a category ---

StyleUtils::TagParts StyleUtils::FlattenStyle(const Style& style) {
  TagParts parts;
  for (const auto& [tag, properties] : style.Properties()) {
    if (!IsValid(tag)) continue;
    for (const auto& property : properties) {
      if (property) parts.insert({tag, &property->Kind()});
    }
  }
  return parts;
}

StyleUtils::Differences StyleUtils::CheckTemplatesEquality(const Ptr<Style>& style) {
  Differences differences;
  if (!IsValid(style)) return differences;
  std::vector<std::pair<Ptr<Style>, TagParts>> styles;
  std::map<FlattenedTagPart, size_t> counts;
  for (const Ptr<Style>& each : style->Category()->RegisteredStyles()) {
    styles.emplace_back(each, FlattenStyle(*each));
    for (const FlattenedTagPart& part : styles.back().second) ++counts[part];
  }
  // With three styles, a part that two have goes into missingParts and partsToAddWhileFixing for
  // the third. A part that one alone has goes into addedParts for that one, and just into
  // partsToAddWhileFixing for the other two.
  for (const auto& [part, count] : counts) {
    if (count == styles.size()) continue;
    for (const auto& [each, parts] : styles) {
      const FlattenedStylePart its{each, part.tag, part.propertyType};
      if (!parts.contains(part)) {
        differences.partsToAddWhileFixing.insert(its);
        if (count > 1) differences.missingParts.insert(its);
      } else if (count == 1) {
        differences.addedParts.insert(its);
      }
    }
  }
  return differences;
}

std::map<Ptr<Style>, StyleUtils::TagParts> StyleUtils::GroupStyleParts(const StyleParts& parts) {
  std::map<Ptr<Style>, TagParts> groups;
  for (const auto& [style, tag, propertyType] : parts) groups[style].insert({tag, propertyType});
  return groups;
}

void StyleUtils::FixTemplateEquality(const StyleParts& partsToAddWhileFixing) {
  for (const auto& [style, tag, propertyType] : partsToAddWhileFixing) {
    if (!IsValid(style) || !IsValid(tag)) continue;
    style->AddTag(tag);
    // AddTag has made sure that there is an entry to find. The property is added without a look at
    // those present, so the same set must not be applied twice.
    const auto entry = std::ranges::find(style->Properties(), tag, &TaggedStyleProperties::tag);
    entry->properties.properties.push_back(As<AStyleProperty>(propertyType->Create()));
  }
}

}  // namespace vantor
