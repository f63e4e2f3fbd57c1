/*
 * Makes the types of this folder known to the type registry and adds a check of style assets to
 * the content checks. The types have to be registered before content that names them is read.
 */
#include "engine/content/ContentChecks.h"
#include "ui/styles/FractionModifiers.h"
#include "ui/styles/StyleProperties.h"
#include "ui/styles/StyleUtils.h"
#include "ui/styles/Stylizer.h"
#include "ui/styles/UIUberParameters.h"

namespace vantor {

using namespace engine;

namespace {

// Tells of two faults: a tag with two entries, and a property that one style of a category has and
// another lacks.
void CheckStyle(const Style& style, const ContentChecks::Tell& tell) {
  if (StyleUtils::CheckTagDuplications(style)) tell("Two entries are about the same tag.");
  // Compared with those that were checked before.
  for (const auto& part :
       StyleUtils::CheckTemplatesEquality(Ptr<Style>(const_cast<Style*>(&style))).partsToAddWhileFixing) {
    // The style named is the one that lacks the property, which may be another than the one being
    // checked.
    tell(part.style->Name() + " has no " + std::string(part.propertyType->ShortName()) + " for " + part.tag->Name() +
         ", as others of its category have.");
  }
}

}  // namespace

void RegisterUiStylesTypes() {
  TypeRegistry& types = TypeRegistry::Current();
  types.Add<StyleCategory, StyleTag, Style, Stylizer, StyleTagReference>();
  types.Add<AlphaStyleProperty, ColorStyleProperty, LayoutElementProperty, FontSizeStyleProperty>();
  types.Add<CornersStyleProperty, ShadowColorStyleProperty, SpriteStyleProperty>();
  types.Add<UIGradientColorsStyleProperty, SkewStyleProperty>();
  types.Add<UISkew, UIUberParameters, FreeFractionModifier, UniformFractionModifier>();
  ContentChecks::Current().Add<Style>(&CheckStyle);
}

}  // namespace vantor
