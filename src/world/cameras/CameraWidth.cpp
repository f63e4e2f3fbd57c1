#include "world/cameras/CameraWidth.h"

#include <algorithm>
#include <cmath>

#include "engine/picture/Camera.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"

namespace vantor {

void CameraWidth::Describe(engine::TypeBuilder& type) {
  type.Class<CameraWidth>().Base<Component>().Requires<engine::Camera>();
}

void CameraWidth::OnWake() { _fieldOfView = Get<engine::Camera>()->FieldOfView(); }

void CameraWidth::OnFrame() {
  constexpr float kAspect = 9.0f / 16;
  const auto camera = Get<engine::Camera>();
  const float height = std::tan(_fieldOfView * engine::kRadians / 2) * std::max(1.0f, kAspect / camera->Aspect());
  camera->SetFieldOfView(2 * std::atan(height) * engine::kDegrees);
}

}  // namespace vantor
