#pragma once

#include "engine/scene/Component.h"

namespace engine {

// Hides what lies outside of its rectangle, of its object and below. It costs next to nothing.
class RectMask : public Component {
 public:
  static void Describe(TypeBuilder& type);
  void OnEnable() override;
  void OnDisable() override;
};

}  // namespace engine
