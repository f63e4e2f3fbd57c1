#pragma once

#include "engine/scene/Component.h"

namespace vantor {

// Holds angles of its object in the world, in degrees, whatever its parent does; the others follow the parent.
class ConstantRotation : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnFrame() override;

 private:
  bool _constantX = false, _constantY = false, _constantZ = false;
  float _xConstant = 0, _yConstant = 0, _zConstant = 0;
};

}  // namespace vantor
