#pragma once

#include <set>
#include <string>

#include "ui/styles/Style.h"

namespace vantor {

class StyleTagReference;

// Checks and repairs of styles. A widget changes between the styles of a category by writing other values into parts
// that it found once, so all of them have the same tags with the same kinds of properties.
class StyleUtils {
 public:
  static bool IsValid(const engine::Ptr<StyleCategory>& category) { return static_cast<bool>(category); }
  static bool IsValid(const engine::Ptr<Style>& style) { return style && style->Category(); }
  static bool IsValid(const engine::Ptr<StyleTag>& tag) { return tag && tag->Category(); }

  static constexpr std::string_view kErrorColor = "#fc036f";
  static std::string ApplyColor(std::string_view text, std::string_view color);
  // Without the name of the category in front.
  static std::string ShortName(const engine::DataAsset& asset, const engine::Ptr<StyleCategory>& category);

  static void ClearTagsWithIncorrectCategory(Style& style);

  // Whether two entries are about the same part; the later ones go into the first, which keeps what it has.
  static bool CheckTagDuplications(const Style& style);
  static void FixTagDuplications(Style& style);
  static void MergeProperties(StyleProperties& existing, const StyleProperties& added);

  struct FlattenedTagPart {
    engine::Ptr<StyleTag> tag;
    const engine::TypeInfo* propertyType = nullptr;
    friend auto operator<=>(const FlattenedTagPart&, const FlattenedTagPart&) = default;
  };
  struct FlattenedStylePart {
    engine::Ptr<Style> style;
    engine::Ptr<StyleTag> tag;
    const engine::TypeInfo* propertyType = nullptr;
    friend auto operator<=>(const FlattenedStylePart&, const FlattenedStylePart&) = default;
  };
  using TagParts = std::set<FlattenedTagPart>;
  using StyleParts = std::set<FlattenedStylePart>;
  static TagParts FlattenStyle(const Style& style);

  // How the loaded styles of a category differ: what only one of them has, what some lack, and what would make them
  // alike.
  struct Differences {
    StyleParts addedParts, missingParts, partsToAddWhileFixing;
    bool AreEqual() const noexcept { return partsToAddWhileFixing.empty(); }
  };
  static Differences CheckTemplatesEquality(const engine::Ptr<Style>& style);
  static std::map<engine::Ptr<Style>, TagParts> GroupStyleParts(const StyleParts& parts);
  // With the values that such properties have by default.
  static void FixTemplateEquality(const StyleParts& partsToAddWhileFixing);
};

}  // namespace vantor
