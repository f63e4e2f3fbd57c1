#pragma once

#include "engine/interface/Graphic.h"

namespace vantor {

// Shows what the cameras see behind it, blurred. It has to lie on an overlay canvas, and covers the screen.
class Backdrop : public engine::Graphic {
 public:
  static void Describe(engine::TypeBuilder& type);
  engine::Ptr<engine::Texture> MainTexture() const override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  class Blur;
  engine::Ptr<Blur> _blur;
};

}  // namespace vantor
