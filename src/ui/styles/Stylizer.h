#pragma once

#include <map>

#include "engine/content/AssetReference.h"
#include "ui/styles/CachedStyleComponents.h"
#include "ui/styles/Style.h"

namespace vantor {

// Dresses a widget: it stands on the widget's root, has at most one style of each category, and writes their properties
// into the parts below that carry a StyleTagReference.
//
//   stylizer->ApplyStyle(StylesList::ButtonActions::ad);
class Stylizer : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  const std::vector<engine::Ptr<Style>>& Styles() const noexcept { return _styles; }
  bool HasStyle(const engine::Ptr<Style>& style) const;
  bool HasCategory(const engine::Ptr<StyleCategory>& category) const {
    return static_cast<bool>(TryGetStyleInCategory(category));
  }
  // None when there is none.
  engine::Ptr<Style> TryGetStyleInCategory(const engine::Ptr<StyleCategory>& category) const;

  // They take the places of the styles of the same categories.
  void ApplyStyle(const engine::Ptr<Style>& style);
  void ApplyStyles(const std::vector<engine::Ptr<Style>>& styles);
  // By address or reference; several load together. A style that was asked for later isn't replaced by one that comes
  // late. What isn't there is logged, and changes nothing.
  engine::Task<> ApplyStyleAsync(std::string address);
  engine::Task<> ApplyStyleAsync(engine::AssetReference reference);
  engine::Task<> ApplyStylesAsync(std::vector<std::string> addresses);
  engine::Task<> ApplyStylesAsync(std::vector<engine::AssetReference> references);
  void ApplyStyle(std::string address) { ApplyStyleAsync(std::move(address)).Forget(); }
  void ApplyStyles(std::vector<std::string> addresses) { ApplyStylesAsync(std::move(addresses)).Forget(); }
  // For a state of the widget, such as disabled: what was asked for before and still loads isn't outdated by it.
  void ApplyStateStyle(const engine::Ptr<Style>& style);

  // After each application that somebody asked for.
  engine::Event<void()> OnStylesChanged;

  // Finds the parts anew, among them one that has come since the stylizer was switched on.
  void ApplyStyleForNewTag();
  std::string ToString() const;

  void OnEnable() override;
  void OnDisable() override { _listening.clear(); }

 private:
  using Request = int;
  void SetStyle(const engine::Ptr<Style>& style, Request request);
  void Apply(bool triggerEvent);
  void Listen();
  void StyleEdited(const Style&) { Apply(false); }
  static std::string Checked(const engine::AssetReference& reference);

  std::vector<engine::Ptr<Style>> _styles, _applied;
  bool _isApplying = false, _isOutdated = false;
  CachedStyleComponents _components;
  std::vector<engine::Subscription> _listening;
  Request _lastRequest = 0;
  std::map<engine::Ptr<StyleCategory>, Request> _requests;  // those whose styles are worn
};

// Marks a part of a widget for the styles.
class StyleTagReference : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  const engine::Ptr<StyleTag>& Tag() const noexcept { return _tag; }
  // For a part that came after its widget was switched on: the nearest stylizer with a style for it takes it in.
  void TryApplyStyle();
  std::string ToString() const;

 private:
  engine::Ptr<StyleTag> _tag;
};

}  // namespace vantor
