/*
 * Ties a style to the category that lists it and announces its changes. Reading a style and
 * SetCategory both end in Style::OnEdited, which clears unfit tags, moves the registration and
 * raises OnStyleChanged, in that order. AddTag and the mutable Properties() change a style
 * quietly, so OnEdited has to be called after them.
 */
#include "ui/styles/Style.h"

#include <algorithm>

#include "core/log/ZelLog.h"
#include "engine/types/Describe.h"
#include "ui/styles/StyleUtils.h"

namespace vantor {

using namespace engine;

void AStyleProperty::Describe(TypeBuilder& type) { type.Class<AStyleProperty>("Game.Core.Styles.AStyleProperty"); }

void StyleCategory::Describe(TypeBuilder& type) {
  type.Class<StyleCategory>("Game.Core.Styles.StyleCategory").Base<DataAsset>();
}

void StyleTag::Describe(TypeBuilder& type) {
  type.Class<StyleTag>("Game.Core.Styles.StyleTag")
      .Base<DataAsset>()
      .Field("_category", &StyleTag::_category)
      .Option("Required");
}

void StyleProperties::Describe(TypeBuilder& type) {
  type.Class<StyleProperties>("Game.Core.Styles.StyleProperties").Field("properties", &StyleProperties::properties);
}

void TaggedStyleProperties::Describe(TypeBuilder& type) {
  type.Class<TaggedStyleProperties>("Game.Core.Styles.TaggedStyleProperties")
      .Field("tag", &TaggedStyleProperties::tag)
      .Option("Required")
      .Field("properties", &TaggedStyleProperties::properties);
}

void Style::Describe(TypeBuilder& type) {
  type.Class<Style>("Game.Core.Styles.Style")
      .Base<DataAsset>()
      .Field("_category", &Style::_category)
      .Option("Required")
      .Field("_properties", &Style::_properties)
      .AfterRead(&Style::OnEdited);
}

std::vector<Ptr<Style>> StyleCategory::RegisteredStyles() const {
  std::vector<Ptr<Style>> styles;
  for (const Ref<Style>& style : _registeredStyles) {
    if (Ptr<Style> loaded = style.Lock()) styles.push_back(std::move(loaded));
  }
  return styles;
}

void StyleCategory::RegisterStyle(const Ptr<Style>& style) {
  if (!style) return;
  // Null matches no living entry, so this just sweeps out references to styles that were unloaded.
  UnregisterStyle(nullptr);
  if (std::ranges::find(_registeredStyles, style.Get()) == _registeredStyles.end()) _registeredStyles.push_back(style);
}

void StyleCategory::UnregisterStyle(const Ptr<Style>& style) {
  std::erase_if(_registeredStyles, [&](const Ref<Style>& each) { return !each || each == style.Get(); });
}

void Style::SetCategory(Ptr<StyleCategory> category) {
  _category = std::move(category);
  OnEdited();
}

bool Style::HasTag(const Ptr<StyleTag>& tag) const {
  return std::ranges::find(_properties, tag, &TaggedStyleProperties::tag) != _properties.end();
}

void Style::AddTag(const Ptr<StyleTag>& tag) {
  // A tag without a category is turned away like a null one, since IsValid asks for the category
  // too.
  if (!StyleUtils::IsValid(tag)) return ZelLog::Error("Cannot add null tag!", this);
  if (!HasTag(tag)) _properties.push_back({tag, {}});
}

void Style::OnEdited() {
  StyleUtils::ClearTagsWithIncorrectCategory(*this);
  // _category may already hold the new value, so _registeredCategory remembers who lists the
  // style. Going from A to B, it still says A here: A drops the style, then B takes it.
  if (_category != _registeredCategory) {
    if (_registeredCategory) _registeredCategory->UnregisterStyle(this);
    _registeredCategory = _category;
    if (_registeredCategory) _registeredCategory->RegisterStyle(this);
  }
  // Raised even when the category stayed the same, as the properties may have changed.
  OnStyleChanged.Raise(*this);
}

}  // namespace vantor
