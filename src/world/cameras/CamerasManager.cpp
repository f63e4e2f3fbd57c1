/*
 * Keeps a stack of cameras, and turns and zooms the one on top. OnFrame first drops those that are
 * gone or switched off and adopts the one that the brain shows, so that the input which follows
 * reaches the right camera. Panning changes just _targetRotation, which the camera approaches
 * smoothly. The player's zoom sets the distance at once, while a new zoom range, from a train of
 * another length, is followed over time through _zoomToGo.
 */
#include "world/cameras/CamerasManager.h"

#include <algorithm>
#include <cmath>

#include "core/objects/UIHelper.h"
#include "core/values/MathHelper.h"
#include "engine/base/App.h"
#include "engine/cameras/CameraBrain.h"
#include "engine/cameras/VirtualCamera.h"
#include "engine/input/Input.h"
#include "engine/types/Describe.h"
#include "world/cameras/CameraTargeting.h"
#include "world/cameras/UICameraAnchors.h"

namespace vantor {
namespace {

bool IsUsable(const engine::Ref<engine::VirtualCamera>& camera) { return camera && camera->IsActiveAndEnabled(); }

void CopyView(const engine::VirtualCamera& from, engine::VirtualCamera& to) {
  to.Transform().SetPose(from.Transform().Position(), from.Transform().Rotation());
  to.SetDistance(from.Distance());
  to.SetLeastDistance(from.LeastDistance());
}

}  // namespace

void CamerasManager::Describe(engine::TypeBuilder& type) {
  type.Class<CamerasManager>()
      .Base<AManager>()
      .Field("_virtualCamera", &CamerasManager::_virtualCamera)
      .Option("Required")
      .Field("_panSpeed", &CamerasManager::_panSpeed)
      .Field("_zoomSpeed", &CamerasManager::_zoomSpeed)
      .Field("_maxVerticalAngle", &CamerasManager::_maxVerticalAngle)
      .Field("_minVerticalAngle", &CamerasManager::_minVerticalAngle)
      .Field("_smoothTime", &CamerasManager::_smoothTime)
      .Field("_initialZoomFraction", &CamerasManager::_initialZoomFraction)
      .Field("_minMaxZoomForSmallTrain", &CamerasManager::_minMaxZoomForSmallTrain)
      .Field("_minMaxZoomForBigTrain", &CamerasManager::_minMaxZoomForBigTrain)
      .Field("_smallTrainSize", &CamerasManager::_smallTrainSize)
      .Field("_bigTrainSize", &CamerasManager::_bigTrainSize)
      .Field("_autoPanningEnabled", &CamerasManager::_autoPanningEnabled)
      .Field("_autoPanDelay", &CamerasManager::_autoPanDelay)
      .Field("_autoPanSpeed", &CamerasManager::_autoPanSpeed)
      .Requires<CameraTargeting>();
}

CamerasManager::CamerasManager()
    : _pauseTokenFactory([this](bool isPaused) {
        if (isPaused) StopInput();
      }) {}

void CamerasManager::OnWake() {
  _cameraTargeting = Get<CameraTargeting>();
  // May be empty: the anchors aren't among the required components, so their users check for them.
  _uiCameraAnchors = Get<UICameraAnchors>();
}

void CamerasManager::OnStart() {
  _brain = engine::SceneWorld::Current().FindFirst<engine::CameraBrain>();
  // This comes first: SetZoom and the anchors' Init both work on the current camera.
  Push(_virtualCamera);
  const engine::Vector2 range = GetZoomRange();
  SetZoom(engine::Lerp(range.x, range.y, _initialZoomFraction), true);
  _zoomRange = range;
  if (_uiCameraAnchors) _uiCameraAnchors->Init(*this);
}

void CamerasManager::OnFrame() {
  if (_pauseTokenFactory.IsStateActive() || _simulationService->IsPaused()) {
    _isPanning = false;  // the finger may be elsewhere afterwards
    return;
  }
  RemoveEmptyCameras();
  AdoptLiveCamera();
  const auto camera = CurrentCamera();
  if (!camera) return;
  HandleInput();
  const float seconds = engine::Time().delta;
  if (_isPanning || _isZooming) {
    _timeSinceLastInput = 0;
  } else if (_autoPanningEnabled) {
    _timeSinceLastInput += seconds;
    // The yaw runs on at _autoPanSpeed degrees a second until the next pan or zoom sets the time
    // back to 0.
    if (_timeSinceLastInput >= _autoPanDelay) _targetRotation.y += _autoPanSpeed * seconds;
  }
  engine::Transform& place = camera->Transform();
  place.SetRotation(SmoothDamp(place.Rotation(), engine::Quaternion::FromEuler(_targetRotation),
                               _currentAngularVelocity, _smoothTime, seconds));
  FollowZoomRange(seconds);
}

void CamerasManager::FollowZoomRange(float seconds) {
  const engine::Vector2 range = GetZoomRange();
  const float distance = CurrentCamera()->Distance();
  // At 40 m in a range of 30 to 50 the share is 0.5; if the range becomes 35 to 65, the goal is 50
  // and 10 m are left to go. Adding _zoomToGo measures from the goal of an easing under way, so
  // that a second change doesn't lose the rest of the first. An old range without width has no
  // share to keep.
  if (range != _zoomRange && _zoomRange.y > _zoomRange.x) {
    const float share = engine::Clamp01((distance + _zoomToGo - _zoomRange.x) / (_zoomRange.y - _zoomRange.x));
    _zoomToGo = engine::Lerp(range.x, range.y, share) - distance;
  }
  _zoomRange = range;
  // The player's own zoom calls off the easing.
  if (_isZooming) _zoomToGo = 0;
  if (std::abs(_zoomToGo) < 0.01f) return ClampZoom();
  // The exponential makes the pace independent of the frame rate. The step isn't clamped, as the
  // distance may still lie outside the new range, and clamping would jump to its edge.
  const float step = _zoomToGo * (1 - std::exp(-3 * seconds));
  _zoomToGo -= step;
  SetZoom(distance + step, false);
}

// --- the cameras ---

engine::Ref<engine::VirtualCamera> CamerasManager::CurrentCamera() const {
  return _cameras.empty() ? nullptr : _cameras.back();
}

void CamerasManager::RemoveEmptyCameras() {
  std::erase_if(_cameras, [](const auto& camera) { return !IsUsable(camera); });
}

void CamerasManager::AdoptLiveCamera() {
  const auto live = _brain ? _brain->LiveCamera() : nullptr;
  // One that is already on the stack keeps its place there.
  if (IsUsable(live) && std::ranges::find(_cameras, live) == _cameras.end()) Push(live);
}

void CamerasManager::Push(engine::Ref<engine::VirtualCamera> camera) {
  // The goal starts at the camera's own rotation, or the camera would swing to that of the one
  // before.
  _targetRotation = camera->Transform().Rotation().ToEuler();
  _cameras.push_back(std::move(camera));
}

engine::Ref<engine::VirtualCamera> CamerasManager::CreateAndPushNewCamera() {
  RemoveEmptyCameras();
  const auto camera = engine::SceneObject::Instantiate(*_virtualCamera, _virtualCamera->Transform().Parent());
  if (const auto current = CurrentCamera()) {
    // The higher priority lets the brain choose the new camera. The view is copied before Push,
    // which reads the rotation.
    camera->SetPriority(current->Priority() + 1);
    CopyView(*current, *camera);
  }
  Push(camera);
  return camera;
}

void CamerasManager::PopAndDestroyCamera() {
  constexpr float kBlendingOut = 2;
  if (_cameras.size() < 2) return;
  const auto removed = std::move(_cameras.back());
  _cameras.pop_back();
  // The camera may have been destroyed elsewhere; then its entry goes and there is no view to hand
  // down.
  if (!removed) return;
  removed->Owner().SetActive(false);
  // _targetRotation stays as it is, so a turn that has begun goes on in the camera below.
  if (const auto& camera = _cameras.back()) CopyView(*removed, *camera);
  // The object outlives its removal by 2 s, so that the brain can still blend away from it.
  engine::Destroy(engine::Ref(&removed->Owner()), kBlendingOut);
}

// --- turning and zooming ---

engine::Vector2 CamerasManager::GetZoomRange() const {
  // With sizes 1 and 5, a train of 3 is halfway between the two ranges. Equal sizes give the range
  // of the small train.
  const int sizes = _bigTrainSize - _smallTrainSize;
  const auto beyondSmall = static_cast<float>(_cameraTargeting->TrainItemsCount() - _smallTrainSize);
  return engine::Lerp(_minMaxZoomForSmallTrain, _minMaxZoomForBigTrain,
                      sizes == 0 ? 0 : beyondSmall / static_cast<float>(sizes));
}

void CamerasManager::SetZoom(float distance, bool forceClamp) const {
  const auto camera = CurrentCamera();
  if (!camera) return;
  if (forceClamp) {
    const engine::Vector2 range = GetZoomRange();
    // std::clamp needs a lower bound that isn't above the upper one; std::max sees to that if the
    // range is set the wrong way round.
    distance = std::clamp(distance, range.x, std::max(range.x, range.y));
  }
  camera->SetDistance(distance);
  camera->SetLeastDistance(distance);
}

void CamerasManager::ZoomCamera(float increment) const {
  if (const auto camera = CurrentCamera()) SetZoom(camera->Distance() - increment, true);
}
void CamerasManager::ClampZoom() const { ZoomCamera(0); }

void CamerasManager::PanCamera(engine::Vector2 newPanPosition) {
  // At a speed of 6, 100 pixels are 10 degrees. The pitch is held between its limits, the yaw runs
  // freely.
  const engine::Vector2 moved = (newPanPosition - _lastPanPosition) * (_panSpeed / 60);
  _targetRotation.x = std::clamp(_targetRotation.x - moved.y, _minVerticalAngle, _maxVerticalAngle);
  _targetRotation.y += moved.x;
  _lastPanPosition = newPanPosition;
}

void CamerasManager::StopInput() {
  _timeSinceLastInput = 0;
  _isPanning = _isZooming = false;
}

void CamerasManager::HandleInput() {
  const engine::Input& input = engine::Input::Current();
  const engine::Pointer* mouse = nullptr;
  const engine::Pointer* fingers[2] = {};
  bool mayZoom = true;
  size_t count = 0;
  for (const engine::Pointer& pointer : input.Pointers()) {
    // This comes before BeganOverUI below, which relies on what is noted here, even for a press of
    // this very frame.
    if (pointer.phase == engine::PointerPhase::Began) NoteBeginning(pointer);
    if (pointer.finger == _panFingerId && !pointer.IsPressed()) _isPanning = false;
    if (pointer.finger == engine::Pointer::kMouse) {
      mouse = &pointer;
    } else if (count < 2) {
      fingers[count++] = &pointer;
      // One finger that began on the interface is enough to forbid the pinch.
      mayZoom = mayZoom && !BeganOverUI(pointer);
    }
  }

  _isZooming = false;
  if (count == 2) {
    const auto [a, b] = fingers;
    _lastPanPosition = a->position;  // the pan goes on from there when the other one is lifted
    if (!mayZoom) return;
    // Taking off the deltas gives the gap of the frame before. Fingers that go from 100 to 140
    // pixels apart bring the camera 4 m closer at a speed of 0.1.
    const float before = Distance(a->position - a->delta, b->position - b->delta);
    ZoomCamera((Distance(a->position, b->position) - before) * _zoomSpeed);
    _isZooming = true;
  } else if (count == 1) {
    HandlePan(*fingers[0]);
  } else if (mouse != nullptr) {
    HandlePan(*mouse);
    constexpr float kMetres = 10;  // a step of the wheel, at a speed of 1
    if (input.Wheel().y == 0 || IsPointerOverUI(mouse->position)) return;
    ZoomCamera(input.Wheel().y * kMetres * _zoomSpeed);
    _isZooming = true;
  }
}

void CamerasManager::NoteBeginning(const engine::Pointer& pointer) {
  // Finger numbers are used again, so the finding from an earlier press has to go first.
  std::erase(_fingersOverUI, pointer.finger);
  if (IsPointerOverUI(pointer.position)) _fingersOverUI.push_back(pointer.finger);
}
bool CamerasManager::BeganOverUI(const engine::Pointer& pointer) const {
  return std::ranges::find(_fingersOverUI, pointer.finger) != _fingersOverUI.end();
}

void CamerasManager::HandlePan(const engine::Pointer& pointer) {
  if (pointer.phase == engine::PointerPhase::Began) {
    _lastPanPosition = pointer.position;
    _panFingerId = pointer.finger;
    // HandlePan runs for a single finger or the mouse, so a finger that came down second isn't the
    // pan finger, and doesn't turn the camera when it is left alone.
    _isPanning = !BeganOverUI(pointer);
  } else if (_isPanning && pointer.finger == _panFingerId) {
    PanCamera(pointer.position);
  }
}

void CamerasManager::RegisterCameraOffsetAdjuster(UICameraAnchor& anchor) {
  if (_uiCameraAnchors) _uiCameraAnchors->Register(anchor);
}
void CamerasManager::UnregisterCameraOffsetAdjuster(UICameraAnchor& anchor) {
  if (_uiCameraAnchors) _uiCameraAnchors->Unregister(anchor);
}

void EditorCamera::Describe(engine::TypeBuilder& type) {
  type.Class<EditorCamera>().Base<engine::Component>().Order(-100);
}
// The whole object goes, with the camera and whatever else is on it.
void EditorCamera::OnWake() { engine::Destroy(engine::Ref(&Owner())); }

}  // namespace vantor
