/*
 * Turns presses from PointerInputListener into reports of a wagon being touched, moved and
 * released. A press on a wagon is first only kept in _deferredPointerDownData while the Hold
 * routine waits. If the pointer is still near its start when the time is up, the wagon becomes
 * _selectedWagonView, and further moves are projected to the height where it was touched. Release
 * ends both stages, whether the pointer goes up, a popup opens or the component is disabled.
 */
#include "meta/wagons/WagonInputRaycaster.h"

#include <cmath>

#include "core/log/ZelLog.h"
#include "core/objects/UIHelper.h"
#include "core/values/MathHelper.h"
#include "engine/base/Waits.h"
#include "engine/collision/Collider.h"
#include "engine/picture/Camera.h"
#include "engine/scene/Scene.h"
#include "engine/system/Device.h"
#include "engine/types/Describe.h"
#include "meta/wagons/PointerInputListener.h"
#include "run/train/WagonView.h"
#include "ui/views/UIService.h"

namespace vantor {

using engine::Ray;
using engine::Vector2;
using engine::Vector3;

namespace {

// Pixels by dots per inch give inches, and an inch has 2.54 cm: 48 pixels at 96 DPI are 1.27 cm,
// too far for the default limit of 1.
float ScreenSpaceToCM(float pixels) {
  float dpi = engine::Device::Current().screen.dpi;
  if (dpi <= 0) {
    ZEL_LOG(WARNING, "Screen DPI is not available. Defaulting to 96 DPI.");
    dpi = 96;
  }
  return pixels / dpi * 2.54f;
}

}  // namespace

void WagonInputRaycaster::Describe(engine::TypeBuilder& type) {
  type.Class<WagonInputRaycaster>("Game.Meta.WagonsOrdering.WagonInputRaycaster")
      .Base<Component>()
      .Requires<PointerInputListener>()
      .Field("_touchDurationToSelect", &WagonInputRaycaster::_touchDurationToSelect)
      .Field("_touchMoveDistanceToIgnoreSelectionInCM", &WagonInputRaycaster::_touchMoveDistanceToIgnoreSelectionInCM);
}

void WagonInputRaycaster::OnWake() {
  _pointerInputListener = Get<PointerInputListener>();
  _pointerInputListener->PointerDown.Add(this, &WagonInputRaycaster::OnPointerDown);
  _pointerInputListener->PointerDownMoving.Add(this, &WagonInputRaycaster::OnPointerDownMoving);
  _pointerInputListener->PointerUp.Add(this, &WagonInputRaycaster::OnPointerUp);
}

void WagonInputRaycaster::OnFrame() {
  if ((_deferredPointerDownData || _selectedWagonView) && _uiService->GetPopupCount() > 0) Release();
}

void WagonInputRaycaster::OnPointerDown(Vector2 position) {
  _lastPointerPosition = position;
  if (_deferredPointerDownData || _selectedWagonView || IsPointerOverUI(position)) return;
  _deferredPointerDownData = TryRaycast(position);
  if (_deferredPointerDownData) _hold = StartRoutine(&WagonInputRaycaster::Hold);
}

engine::Task<> WagonInputRaycaster::Hold() {
  co_await engine::RealSeconds(_touchDurationToSelect);
  // Taking the press out ends the waiting stage whatever follows; one that fails the checks below
  // selects nothing until the pointer goes down again.
  const std::optional<RaycastData> press = std::exchange(_deferredPointerDownData, std::nullopt);
  if (!press || !press->wagonView) co_return;
  // Only start and end count, so a finger that wandered off and came back passes.
  const float way = (_lastPointerPosition - press->screenPosition).Length();
  if (ScreenSpaceToCM(way) > _touchMoveDistanceToIgnoreSelectionInCM) co_return;
  _selectedWagonView = press->wagonView;
  _lastHitPoint = press->hit;
  WagonTouched.Raise(*press);
  // This needs the selected wagon and _lastHitPoint set above. Whoever keeps only the last report
  // ends up with the original touch, raised next.
  OnPointerDownMoving(_lastPointerPosition);
  WagonMoved.Raise(*press);  // the wagon stays until the finger moves on
}

void WagonInputRaycaster::OnPointerDownMoving(Vector2 position) {
  _lastPointerPosition = position;
  if (!_selectedWagonView) return;
  const Vector3 ground = FindGroundPosition(ScreenPositionToWorldRay(position));
  WagonMoved.Raise({position, {_lastHitPoint.point, ground}, _selectedWagonView});
}

void WagonInputRaycaster::OnPointerUp(Vector2 position) {
  _lastPointerPosition = position;
  Release();
}

void WagonInputRaycaster::Release() {
  // Hold has already taken the data out when it raises its events, so a Release from one of their
  // handlers doesn't stop the routine that is running.
  if (std::exchange(_deferredPointerDownData, std::nullopt)) StopRoutine(_hold);
  if (const auto wagon = std::exchange(_selectedWagonView, {})) WagonReleased.Raise(wagon);
}

// --- places ---

Ray WagonInputRaycaster::ScreenPositionToWorldRay(Vector2 position) const {
  if (const auto camera = engine::Camera::Main()) return camera->ScreenPointToRay({position, 0});
  ZelLog::Error("No main camera found.");
  return {};
}

// The wagon that is nearest to the camera.
std::optional<RaycastData> WagonInputRaycaster::TryRaycast(Vector2 position) const {
  const Ray ray = ScreenPositionToWorldRay(position);
  if (ray.direction == Vector3{}) return {};
  std::optional<RaycastData> nearest;
  float distance = engine::kAnyDistance;
  for (const auto& wagon : engine::SceneWorld::Current().FindAll<WagonView>()) {
    if (!wagon->EntityWagonView()->IsEnabled()) continue;
    const auto hit = wagon->Collider()->Raycast(ray, distance);
    // The reach shrinks with every hit, so a farther wagon can't replace a nearer one, and at
    // equal distance the first one found stays.
    if (!hit || hit->distance >= distance) continue;
    distance = hit->distance;
    nearest = RaycastData{position, {hit->point, {hit->point.x, 0, hit->point.z}}, wagon};
  }
  return nearest;
}

// Where the ray meets the height at which the wagon was touched.
Vector3 WagonInputRaycaster::FindGroundPosition(const Ray& ray) const {
  // A level ray doesn't meet the plane, and one that points away meets it behind the camera. Both
  // give the ground position of the first touch. Otherwise, from a height of 10 to a touched
  // height of 2 with a direction.y of -0.5, the distance is 16.
  if (FastApproximately(ray.direction.y, 0)) return _lastHitPoint.groundPosition;
  const float distance = (_lastHitPoint.point.y - ray.origin.y) / ray.direction.y;
  return distance > 0 ? ray.At(distance) : _lastHitPoint.groundPosition;
}

}  // namespace vantor
