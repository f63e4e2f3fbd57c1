/*
 * Picks the enabled virtual camera of the highest priority and gives its view to the real camera.
 * When the choice changes, the difference to the view shown last is stored and then faded out on
 * top of the new camera, which may go on moving meanwhile.
 */
#include "engine/cameras/CameraBrain.h"

#include <algorithm>

#include "engine/base/App.h"
#include "engine/cameras/CameraImpulse.h"
#include "engine/cameras/VirtualCamera.h"
#include "engine/picture/Camera.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"

namespace engine {

void CameraBrain::Describe(TypeBuilder& type) {
  type.Class<CameraBrain>()
      .Base<Component>()
      .Field("blendTime", &CameraBrain::_blendTime)
      .Requires<Camera>()
      .Single()
      .Order(10000);  // when everything has moved
}

void CameraBrain::OnLateFrame() {
  VirtualCamera* best = nullptr;
  for (VirtualCamera* camera : VirtualCamera::Enabled()) {
    // Among equals the last in the list wins.
    if (best == nullptr || camera->Priority() >= best->Priority()) best = camera;
  }
  const Ref<VirtualCamera> before = std::exchange(_live, Ref<VirtualCamera>(best));
  if (best == nullptr) return;
  const Ref<Camera> camera = Get<Camera>();
  if (!camera) return;

  best->Follow(*camera);
  View view{best->Transform().Position(), best->Transform().Rotation(), best->SeenAngle()};
  if (_live != before) {
    // The first camera has nothing to come from, so it starts at the end of the blend.
    _passed = _hasShown ? 0 : _blendTime;
    _difference = {_shown.position - view.position, view.rotation.Inverse() * _shown.rotation,
                   _shown.fieldOfView - view.fieldOfView};
  } else {
    _passed += std::min(Time().unscaledDelta, Time().maximumDelta);
  }
  if (IsBlending()) {
    const float t = _passed / _blendTime;
    // Falls smoothly from 1 to 0: a quarter of the way in, 1 - 0.0625 * 2.5 = 0.84 of the
    // difference is left.
    const float left = 1 - t * t * (3 - 2 * t);
    view.position += _difference.position * left;
    view.rotation = view.rotation * Slerp({}, _difference.rotation, left);
    view.fieldOfView += _difference.fieldOfView * left;
  }
  _shown = view;
  _hasShown = true;
  Transform().SetPose(view.position + CameraImpulse::OffsetAt(view.position), view.rotation * best->Noise());
  camera->SetFieldOfView(view.fieldOfView);
}

}  // namespace engine
