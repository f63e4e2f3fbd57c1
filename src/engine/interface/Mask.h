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

// Hides what lies outside of its object's graphic: a rounded image, or the part of a sprite that isn't transparent.
class Mask : public Component {
 public:
  static void Describe(TypeBuilder& type);

  // Whether the graphic itself is seen.
  bool ShowsGraphic() const noexcept { return _showGraphic; }
  void SetShowsGraphic(bool shows);

  void OnEnable() override;
  void OnDisable() override;

 private:
  bool _showGraphic = true;
};

}  // namespace engine
