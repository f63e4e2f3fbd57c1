/*
 * Turns a wheel in each late frame by the distance it has moved since the last one, divided by the
 * radius of its mesh.
 */
#include "run/train/WheelView.h"

#include "engine/picture/MeshRenderer.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"

namespace vantor {

void WheelView::Describe(engine::TypeBuilder& type) {
  type.Class<WheelView>().Base<Component>().Requires<engine::MeshRenderer>().Field("_reversed", &WheelView::_reversed);
}

void WheelView::OnWake() { _renderer = Get<engine::MeshRenderer>(); }

// Starts afresh, so that a move made while the wheel was disabled doesn't spin it at once.
void WheelView::OnEnable() { _previousPosition = Transform().Position(); }

void WheelView::OnLateFrame() {
  const engine::Vector3 position = Transform().Position();
  const float way = (position - std::exchange(_previousPosition, position)).Length();
  const engine::Ptr<engine::Mesh>& mesh = _renderer->GetMesh();
  if (way == 0 || !mesh) return;
  const float radius = mesh->LocalBounds().extents.y * Transform().LossyScale().y;
  if (radius <= 0) return;
  // Distance over radius gives radians: 0.5 moved at radius 0.5 is 1 radian, about 57 degrees.
  Transform().Rotate({(_reversed ? -way : way) / radius * engine::kDegrees, 0, 0});
}

}  // namespace vantor
