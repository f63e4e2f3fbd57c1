/*
 * Widens the camera's vertical angle on screens narrower than 9:16.
 */
#include "world/cameras/CameraWidth.h"

#include <algorithm>
#include <cmath>

#include "engine/picture/Camera.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"

namespace vantor {

void CameraWidth::Describe(engine::TypeBuilder& type) {
  constexpr int kAfterBrain = 10001;  // which has shown its view by then
  type.Class<CameraWidth>().Base<Component>().Requires<engine::Camera>().Order(kAfterBrain);
}

void CameraWidth::OnLateFrame() {
  constexpr float kAspect = 9.0f / 16;
  const auto camera = Get<engine::Camera>();
  // An angle other than the one set here is a new one from elsewhere. Without this check the
  // widening would pile up frame by frame.
  if (camera->FieldOfView() != _shown) _fieldOfView = camera->FieldOfView();
  // At an aspect of 0.45 the factor is 1.25: 60 degrees become about 71.6.
  const float height = std::tan(_fieldOfView * engine::kRadians / 2) * std::max(1.0f, kAspect / camera->Aspect());
  _shown = 2 * std::atan(height) * engine::kDegrees;
  camera->SetFieldOfView(_shown);
}

}  // namespace vantor
