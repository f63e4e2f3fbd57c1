#pragma once

#include "ui/styles/Style.h"

namespace vantor {

// The components that a widget's styles write into, found once. Styles of the same categories then change only values;
// tags and kinds of properties that none of the styles had wait for the next search.
class CachedStyleComponents {
 public:
  using Styles = std::vector<engine::Ptr<Style>>;
  void TryFillCache(const engine::SceneObject& root, const Styles& styles);
  void ApplyStyles(const Styles& styles);
  void Invalidate() noexcept { _isDirty = true; }

 private:
  // Where the properties of a kind go that styles have for a tag.
  struct Targets {
    engine::Ptr<StyleTag> tag;
    const engine::TypeInfo* kind = nullptr;
    std::vector<engine::Ref<engine::Component>> components;
  };
  Targets* Find(const engine::Ptr<StyleTag>& tag, const engine::TypeInfo& kind);

  std::vector<Targets> _targets;
  bool _isDirty = true;
};

}  // namespace vantor
