/*
 * Writes the properties of styles into the components of a widget's tagged parts. TryFillCache
 * searches the parts once and keeps a list of components for each pair of tag and property kind;
 * ApplyStyles then goes through the styles and looks up those lists. Invalidate has to be called
 * before the next TryFillCache when parts or tags change, or the old lists stay in use.
 */
#include "ui/styles/CachedStyleComponents.h"

#include <algorithm>

#include "ui/styles/StyleUtils.h"
#include "ui/styles/Stylizer.h"

namespace vantor {

using namespace engine;

namespace {

// Goes in the order of the styles, so where two set the same thing, the later one wins.
template <class F>
void ForEachProperty(const CachedStyleComponents::Styles& styles, const F& function) {
  for (const Ptr<Style>& style : styles) {
    if (!StyleUtils::IsValid(style)) continue;
    for (const auto& [tag, properties] : style->Properties()) {
      if (!StyleUtils::IsValid(tag)) continue;
      for (const auto& property : properties) {
        if (property) function(tag, *property);
      }
    }
  }
}

}  // namespace

// The pointer leads into _targets and holds only until that list grows or is cleared.
CachedStyleComponents::Targets* CachedStyleComponents::Find(const Ptr<StyleTag>& tag, const TypeInfo& kind) {
  const auto found =
      std::ranges::find_if(_targets, [&](const Targets& each) { return each.tag == tag && each.kind == &kind; });
  return found != _targets.end() ? &*found : nullptr;
}

void CachedStyleComponents::TryFillCache(const SceneObject& root, const Styles& styles) {
  if (!std::exchange(_isDirty, false)) return;
  _targets.clear();
  // Parts that are switched off count too: they may come on at any time.
  const auto parts = root.GetAllInChildren<StyleTagReference>(true);
  ForEachProperty(styles, [&](const Ptr<StyleTag>& tag, const AStyleProperty& property) {
    // The first property of a tag and kind does the search for all later ones. An entry that found
    // no components stays as well.
    if (Find(tag, property.Kind()) != nullptr) return;
    Targets& targets = _targets.emplace_back(tag, &property.Kind());
    for (const Ref<StyleTagReference>& part : parts) {
      if (part->Tag() != tag) continue;
      const auto& components = part->Owner().Components();
      for (const TypeInfo* kind : property.SupportedComponents()) {
        // Takes the first fitting component of a part for each supported kind; further ones are
        // left alone.
        const auto found = std::ranges::find_if(components, [&](Component* one) { return one->Type().Is(*kind); });
        if (found != components.end()) targets.components.push_back(*found);
      }
    }
  });
}

void CachedStyleComponents::ApplyStyles(const Styles& styles) {
  ForEachProperty(styles, [&](const Ptr<StyleTag>& tag, const AStyleProperty& property) {
    const Targets* targets = Find(tag, property.Kind());
    // This tag or kind wasn't there at the last search, so it is skipped until the cache is filled
    // anew.
    if (targets == nullptr) return;
    for (const Ref<Component>& component : targets->components) property.Apply(component.Get());
  });
}

}  // namespace vantor
