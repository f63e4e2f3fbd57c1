#pragma once

#include "engine/scene/Component.h"
#include "engine/system/Device.h"

namespace vantor {

// Makes its camera see as much from left to right on every phone, with something at the same height of the screen.
class Framing : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnEnable() override;

 private:
  void Fit(const engine::Screen& screen);

  engine::Ref<engine::Transform> _target;
  float _width = 40;     // degrees
  float _height = 0.5f;  // of the target, from 0 at the lower edge to 1
};

}  // namespace vantor
