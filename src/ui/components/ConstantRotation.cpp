/*
 * Rewrites the object's Euler angles in every frame and replaces those whose flag is set.
 */
#include "ui/components/ConstantRotation.h"

#include "engine/scene/Transform.h"
#include "engine/types/Describe.h"

namespace vantor {

using namespace engine;

void ConstantRotation::Describe(TypeBuilder& type) {
  type.Class<ConstantRotation>("Game.Core.Components.ConstantRotation")
      .Base<Component>()
      .Field("_constantX", &ConstantRotation::_constantX)
      .Field("_constantY", &ConstantRotation::_constantY)
      .Field("_constantZ", &ConstantRotation::_constantZ)
      .Field("_xConstant", &ConstantRotation::_xConstant)
      .Field("_yConstant", &ConstantRotation::_yConstant)
      .Field("_zConstant", &ConstantRotation::_zConstant);
}

void ConstantRotation::OnFrame() {
  // All three are read first, so an axis without its flag is written back as it was read. With
  // only _constantZ set and _zConstant at 0, (10, 20, 30) becomes (10, 20, 0).
  Vector3 angles = Transform().EulerAngles();
  if (_constantX) angles.x = _xConstant;
  if (_constantY) angles.y = _yConstant;
  if (_constantZ) angles.z = _zConstant;
  Transform().SetEulerAngles(angles);
}

}  // namespace vantor
