/*
 * Fits the camera when enabled and again at each screen change. Fit derives the vertical field of
 * view from a fixed horizontal one, then tilts the camera until the target is at the wanted
 * height.
 */
#include "app/sample/Framing.h"

#include "engine/interface/ScreenWatch.h"
#include "engine/picture/Camera.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"

namespace vantor {

using namespace engine;

void Framing::Describe(TypeBuilder& type) {
  type.Class<Framing>("Game.Sample.Framing")
      .Base<Component>()
      .Field("target", &Framing::_target)
      .Field("width", &Framing::_width)
      .Field("height", &Framing::_height)
      .Requires<Camera>();
}

void Framing::OnEnable() {
  ScreenWatch::Current().Changed.Add(this, &Framing::Fit);
  Fit(Device::Current().screen);
}

void Framing::Fit(const Screen& screen) {
  if (!_target) return;
  // The tangent of half the picture's height, seen from the camera.
  const float reach =
      std::tan(_width * kRadians / 2) * static_cast<float>(screen.height) / static_cast<float>(screen.width);
  // With a width of 40 on a 1080 by 1920 screen, reach is 0.364 * 1.778 = 0.647, which gives about
  // 66 degrees.
  Get<Camera>()->SetFieldOfView(2 * std::atan(reach) * kDegrees);
  // A height of 0.5 gives no tilt. At 1 the tilt is half the field of view, which puts the target
  // on the upper edge.
  const float down = std::atan((2 * _height - 1) * reach) * kDegrees;
  Transform().SetRotation(Quaternion::Look(_target->Position() - Transform().Position()) *
                          Quaternion::FromAxis(kRight, down));
}

}  // namespace vantor
