#pragma once

#include "engine/content/DataAsset.h"

namespace engine {
class FontMaterial;
}

namespace vantor {

// Fire, frost and the like: how the damage of an element looks.
class ElementaryDamageType : public engine::DataAsset {
 public:
  static void Describe(engine::TypeBuilder& type);
  using Pointer = engine::Ptr<ElementaryDamageType>;

  // Either may be none. The second one wins a tie.
  static const Pointer& TakeMostImportant(const Pointer& a, const Pointer& b) {
    return !a ? b : !b || a->_priority > b->_priority ? a : b;
  }
  // All that aren't default types count as one type, and none counts as default.
  static bool IsSameType(const Pointer& a, const Pointer& b) { return a == b || IsDefault(a) == IsDefault(b); }

  engine::Color LabelColor() const noexcept { return _labelColor; }
  const engine::Ptr<engine::FontMaterial>& LabelMaterial() const noexcept { return _labelMaterial; }
  int Priority() const noexcept { return _priority; }  // labels with a higher one lie above the others

 private:
  static bool IsDefault(const Pointer& type) { return !type || type->_isDefault; }

  engine::Color _labelColor;
  bool _isDefault = false;
  engine::Ptr<engine::FontMaterial> _labelMaterial;
  int _priority = 0;
};

}  // namespace vantor
