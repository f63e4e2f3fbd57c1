/*
 * Moves the point of the screen at which the camera shows its target to where the interface has
 * room. Anchors sign on and off through CamerasManager, and OnFrame eases the current camera
 * towards the latest active one, or the default offset. Offsets count from the bottom here, the
 * camera's screen position from the top, so Offset and SetOffset both flip y.
 */
#include "world/cameras/UICameraAnchors.h"

#include <algorithm>
#include <ranges>

#include "engine/base/App.h"
#include "engine/cameras/VirtualCamera.h"
#include "engine/interface/Canvas.h"
#include "engine/types/Describe.h"
#include "world/cameras/CamerasManager.h"

namespace vantor {

void UICameraAnchor::Describe(engine::TypeBuilder& type) { type.Class<UICameraAnchor>().Base<engine::Component>(); }

void UICameraAnchor::Register() {
  if (const auto& manager = _managers.Cache()) manager->RegisterCameraOffsetAdjuster(*this);
}
void UICameraAnchor::OnDisable() {
  if (const auto& manager = _managers.Cache()) manager->UnregisterCameraOffsetAdjuster(*this);
}

engine::Vector2 UICameraAnchor::GetCameraOffset() const {
  // The anchor has to stand below a canvas. The result is a share of its size: pixel (960, 270) of
  // 1920 x 1080 gives (0.5, 0.25).
  const auto canvas = GetInParents<engine::Canvas>();
  const engine::Vector2 point = canvas->ToScreen(Transform().Position()), size = canvas->PixelSize();
  return {point.x / size.x, point.y / size.y};
}

void UICameraAnchors::Describe(engine::TypeBuilder& type) {
  type.Class<UICameraAnchors>()
      .Base<engine::Component>()
      .Field("_defaultOffset", &UICameraAnchors::_defaultOffset)
      .Field("_smoothTime", &UICameraAnchors::_smoothTime)
      .Field("_ignoreX", &UICameraAnchors::_ignoreX)
      .Requires<CamerasManager>();
}

void UICameraAnchors::Init(CamerasManager& camerasManager) {
  _camerasManager = engine::Ref(&camerasManager);
  // Needs a current camera, so the manager pushes its first one before it calls Init.
  SetOffset(_defaultOffset);
}

void UICameraAnchors::OnFrame() {
  if (!_camerasManager || !_camerasManager->CurrentCamera()) return;
  const float seconds = engine::Time().delta;
  const engine::Vector2 offset = Offset(), target = GetTarget();
  SetOffset({engine::SmoothDamp(offset.x, target.x, _offsetSpeed.x, _smoothTime, seconds),
             engine::SmoothDamp(offset.y, target.y, _offsetSpeed.y, _smoothTime, seconds)});
}

engine::Vector2 UICameraAnchors::Offset() const {
  const engine::Vector2 screen = _camerasManager->CurrentCamera()->ScreenPosition();
  return {screen.x, 1 - screen.y};
}

void UICameraAnchors::SetOffset(engine::Vector2 offset) {
  const auto camera = _camerasManager->CurrentCamera();
  // With _ignoreX the camera keeps the x it has.
  const float x = _ignoreX ? camera->ScreenPosition().x : std::clamp(offset.x, 0.0f, 1.0f);
  camera->SetScreenPosition({x, 1 - std::clamp(offset.y, 0.0f, 1.0f)});
}

engine::Vector2 UICameraAnchors::GetTarget() const {
  // The newest comes first; when it is switched off, the one before it counts again.
  for (const auto& anchor : std::views::reverse(_adjusters)) {
    if (anchor && anchor->Owner().IsActive()) return anchor->GetCameraOffset();
  }
  return _defaultOffset;
}

void UICameraAnchors::Register(UICameraAnchor& anchor) {
  const engine::Ref added(&anchor);
  // Registering twice neither adds an entry nor moves the anchor to the end.
  if (std::ranges::find(_adjusters, added) == _adjusters.end()) _adjusters.push_back(added);
}
void UICameraAnchors::Unregister(UICameraAnchor& anchor) { std::erase(_adjusters, engine::Ref(&anchor)); }

}  // namespace vantor
