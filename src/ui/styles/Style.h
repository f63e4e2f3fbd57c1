#pragma once

#include "engine/base/Event.h"
#include "engine/content/DataAsset.h"
#include "ui/styles/AStyleProperty.h"

// The looks of widgets, as data. A category gathers looks of one kind of widget that can replace each other, such as
// those of buttons. Tags name the parts of that widget, and a style says how each of them looks. A Stylizer on the
// widget applies it; StylesList.h has the addresses of the game's styles.
namespace vantor {

class Style;

class StyleCategory : public engine::DataAsset {
 public:
  static void Describe(engine::TypeBuilder& type);

  // The styles of this category that are loaded, each once, in the order in which they came.
  std::vector<engine::Ptr<Style>> RegisteredStyles() const;
  void RegisterStyle(const engine::Ptr<Style>& style);
  void UnregisterStyle(const engine::Ptr<Style>& style);

 private:
  std::vector<engine::Ref<Style>> _registeredStyles;  // they leave by themselves when they are unloaded
};

class StyleTag : public engine::DataAsset {
 public:
  static void Describe(engine::TypeBuilder& type);
  const engine::Ptr<StyleCategory>& Category() const noexcept { return _category; }
  void SetCategory(engine::Ptr<StyleCategory> category) { _category = std::move(category); }

 private:
  engine::Ptr<StyleCategory> _category;
};

struct StyleProperties {
  static void Describe(engine::TypeBuilder& type);
  std::vector<engine::Ptr<AStyleProperty>> properties;
  auto begin() const noexcept { return properties.begin(); }
  auto end() const noexcept { return properties.end(); }
};

// How one part looks.
struct TaggedStyleProperties {
  static void Describe(engine::TypeBuilder& type);
  engine::Ptr<StyleTag> tag;
  StyleProperties properties;
};

class Style : public engine::DataAsset {
 public:
  static void Describe(engine::TypeBuilder& type);

  const engine::Ptr<StyleCategory>& Category() const noexcept { return _category; }
  void SetCategory(engine::Ptr<StyleCategory> category);
  const std::vector<TaggedStyleProperties>& Properties() const noexcept { return _properties; }
  std::vector<TaggedStyleProperties>& Properties() noexcept { return _properties; }

  // An empty entry for a part that has none yet.
  void AddTag(const engine::Ptr<StyleTag>& tag);
  bool HasTag(const engine::Ptr<StyleTag>& tag) const;

  // Its data was changed while widgets may wear it. Tags of another category are cleared.
  void OnEdited();
  engine::Event<void(const Style&)> OnStyleChanged;

 private:
  engine::Ptr<StyleCategory> _category, _registeredCategory;
  std::vector<TaggedStyleProperties> _properties;
};

}  // namespace vantor
