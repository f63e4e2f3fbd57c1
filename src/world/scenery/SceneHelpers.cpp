/*
 * Four small components for scenes that do not depend on each other: one turns decoration at
 * random, one sets the speed of a bridge's animation, one switches its object off and one logs
 * canvas drawing. Each does its work in an engine callback, except the bridge, which waits for its
 * Open operation.
 */
#include "world/scenery/SceneHelpers.h"

#include "engine/base/App.h"
#include "engine/base/Clock.h"
#include "engine/base/Format.h"
#include "engine/base/LogConsole.h"
#include "engine/base/Random.h"
#include "engine/interface/Canvas.h"
#include "engine/motion/Animator.h"
#include "engine/types/Describe.h"

namespace vantor {

void RandomizeRotation::Describe(engine::TypeBuilder& type) {
  type.Class<RandomizeRotation>()
      .Base<engine::Component>()
      .Field("minRotation", &RandomizeRotation::minRotation)
      .Field("maxRotation", &RandomizeRotation::maxRotation)
      .Field("rotationStep", &RandomizeRotation::rotationStep);
}

void RandomizeRotation::OnStart() {
  engine::Random& random = engine::SharedRandom();
  engine::Vector3 angles = Transform().Rotation().ToEuler();
  // A step below 1 means a free choice, and also keeps the division below from meeting a zero.
  if (rotationStep < 1) {
    angles.y = random.Range(minRotation, maxRotation);
  } else {
    // Rounding down keeps the largest angle within maxRotation: from 0 to 180 in steps of 50 there
    // are 3 steps, so 150 is the last angle.
    const int steps = static_cast<int>(std::floor((maxRotation - minRotation) / static_cast<float>(rotationStep)));
    // The upper end of the whole-number range is left out, hence the + 1. With steps of 45 up to
    // 180, Range(0, 5) gives 0 to 4 and so 0, 45, 90, 135 or 180.
    angles.y = minRotation + static_cast<float>(random.Range(0, steps + 1) * rotationStep);
  }
  Transform().SetRotation(engine::Quaternion::FromEuler(angles));
}

void BridgeView::Describe(engine::TypeBuilder& type) {
  type.Class<BridgeView>()
      .Base<engine::Component>()
      .Field("_blockDuration", &BridgeView::_blockDuration)
      .Field("_openDuration", &BridgeView::_openDuration)
      .Field("_animator", &BridgeView::_animator)
      .Option("Required")
      .Operation("Open", &BridgeView::Open);
}

// An open duration of 3 seconds and a block duration of 1.5 give speed 2. The block duration must
// not be 0.
void BridgeView::Open() { _animator->SetFloat("speed", _openDuration / _blockDuration); }

void DebugGameObject::Describe(engine::TypeBuilder& type) { type.Class<DebugGameObject>().Base<engine::Component>(); }
void DebugGameObject::OnWake() { Owner().SetActive(false); }

void CanvasRebuildLogger::Describe(engine::TypeBuilder& type) {
  type.Class<CanvasRebuildLogger>().Base<engine::Component>();
}
void CanvasRebuildLogger::OnEnable() {
  engine::Canvases::Current().BeforeRendering.Add(this, &CanvasRebuildLogger::Log);
}
// Takes the same pair of object and method that OnEnable added, so nothing is logged while the
// component is off.
void CanvasRebuildLogger::OnDisable() {
  engine::Canvases::Current().BeforeRendering.Remove(this, &CanvasRebuildLogger::Log);
}
void CanvasRebuildLogger::Log() {
  engine::LogInfo(engine::Format("{0} Canvas rebuilt at {1:F2}s", LogTag, engine::App::Current().Clock().RealTime()));
}

}  // namespace vantor
