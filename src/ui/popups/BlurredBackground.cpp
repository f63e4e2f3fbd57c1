/*
 * Draws a blurred copy of what lies behind it. OnEnable starts Request, which skips some frames,
 * asks for a blur and waits for the copy. TakeShot enables the component and hides a group
 * meanwhile; _shot links the two, and EndShot completes it when the copy is there or the component
 * is disabled. Later OnLateFrame either follows the rectangle in real time or lets KeepFitting
 * renew a copy that no longer fits the screen.
 */
#include "ui/popups/BlurredBackground.h"

#include "engine/base/App.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/CanvasGroup.h"
#include "engine/interface/GraphicMesh.h"
#include "engine/picture/Texture.h"
#include "engine/system/Device.h"
#include "engine/types/Describe.h"
#include "ui/popups/BlurBackgroundRenderFeature.h"

namespace vantor {

using namespace engine;

void BlurredBackground::Describe(TypeBuilder& type) {
  type.Class<BlurredBackground>().Base<Graphic>().Field("_settings", &BlurredBackground::_settings).Option("Required");
}

// Until the copy is grabbed the texture has nothing to show, so the graphic stays clear.
engine::Color BlurredBackground::Color() const { return _request && _request->IsGrabbed() ? Graphic::Color() : kClear; }

Ptr<Texture> BlurredBackground::MainTexture() const {
  return _request ? Ptr<Texture>(_request->Texture()) : Ptr<Texture>();
}

// A screen that has got another shape since cuts the picture, rather than squeezing it.
void BlurredBackground::Draw(GraphicMesh& mesh) {
  const Ptr<Texture> picture = MainTexture();
  if (!picture) return;
  const Rect place = RectTransform()->Rect();
  // The shape of the place relative to that of the picture. A place of 320 by 160 and a picture of
  // 40 by 40 give 2, so the full width and the middle half of the height are used.
  const float shape = place.width * static_cast<float>(picture->Height()) /
                      (std::max(place.height, 1.0f) * static_cast<float>(picture->Width()));
  const Vector2 part{std::min(shape, 1.0f), std::min(1 / std::max(shape, 0.01f), 1.0f)};
  mesh.Use(picture);
  mesh.AddRect(place, DrawnColor(), {(1 - part.x) / 2, (1 - part.y) / 2, part.x, part.y});
}

void BlurredBackground::OnEnable() {
  Graphic::OnEnable();
  StartRoutine(&BlurredBackground::Request).Forget();
}

void BlurredBackground::OnDisable() {
  StopAllRoutines();
  _request = nullptr;
  Graphic::OnDisable();
  // Whoever waits in TakeShot must go on, or the group it hid would stay at alpha 0.
  EndShot();
}

Task<> BlurredBackground::Request() {
  co_await Frames(_settings->skipFirstFrames);
  _request = BlurBackgroundRenderFeature::RequestBlur(_settings, GetScreenUv());
  // The lambda holds the request itself, so the wait doesn't depend on _request, which may be
  // dropped meanwhile.
  co_await Until([request = _request] { return request->IsGrabbed(); });
  MarkChanged();
  EndShot();
}

void BlurredBackground::EndShot() {
  // _shot is emptied first, because the waiting coroutine may go on within TrySetResult.
  if (const auto shot = std::exchange(_shot, std::nullopt)) shot->TrySetResult();
}

Task<> BlurredBackground::TakeShot(Ref<CanvasGroup> canvasGroupToHide) {
  // Lets an earlier shot give its group the alpha back before it's read below; otherwise 0 could
  // be taken for the group's own value.
  EndShot();
  _inFront = canvasGroupToHide;
  if (_request && _request->IsGrabbed()) co_return;
  SetEnabled(true);
  if (!IsActiveAndEnabled()) co_return;  // nobody sees it
  const float alpha = canvasGroupToHide ? canvasGroupToHide->Alpha() : 1;
  if (canvasGroupToHide) canvasGroupToHide->SetAlpha(0);
  _shot.emplace();
  co_await _shot->GetTask();
  if (canvasGroupToHide) canvasGroupToHide->SetAlpha(alpha);
}

Rect BlurredBackground::GetScreenUv() const {
  // Fractions of the screen that enclose all four corners, even of a turned rectangle. Pixels (40,
  // 40) to (120, 80) on a screen of 160 by 160 give {0.25, 0.25, 0.5, 0.25}.
  if (_settings->alwaysUseFullscreen) return {0, 0, 1, 1};
  const Vector2 screen = Device::Current().screen.Size();
  Vector3 corners[4];
  RectTransform()->WorldCorners(corners);
  Vector2 min{INFINITY, INFINITY}, max = -min;
  for (const Vector3& corner : corners) {
    const Vector2 pixel = Canvas()->ToScreen(corner);
    const Vector2 point{pixel.x / screen.x, pixel.y / screen.y};
    min = {std::min(min.x, point.x), std::min(min.y, point.y)};
    max = {std::max(max.x, point.x), std::max(max.y, point.y)};
  }
  return {min.x, min.y, max.x - min.x, max.y - min.y};
}

// A window that gets another size shows the old picture until it has kept that size for a moment.
void BlurredBackground::KeepFitting() {
  constexpr double kMoment = 0.2;
  const Screen& screen = Device::Current().screen;
  const std::pair size(screen.width, screen.height);
  // Each change of size starts the moment again. Unscaled time also passes while the game's time
  // is slowed or stopped.
  if (std::exchange(_screenSize, size) != size) _sizedAt = Time().unscaledTime;
  if (!_request->IsGrabbed() || _request->FitsScreen() || Time().unscaledTime - _sizedAt < kMoment) return;
  Renew().Forget();
}

// By now there is more in front: what dims the screen, and perhaps other popups. All of them have a group together.
Task<> BlurredBackground::Renew() {
  const engine::Transform* parent = _inFront ? _inFront->Transform().Parent() : nullptr;
  const Ref<CanvasGroup> popups = parent != nullptr ? parent->Owner().GetInParents<CanvasGroup>() : Ref<CanvasGroup>();
  if (popups) popups->SetAlpha(0);
  // Makes the graphic clear, so the old picture isn't in the new one, and keeps OnLateFrame from
  // starting another renewal.
  _request = nullptr;
  StartRoutine(&BlurredBackground::Request).Forget();
  co_await _shot.emplace().GetTask();
  if (popups) popups->SetAlpha(1);  // of several popups each does this
}

void BlurredBackground::OnLateFrame() {
  if (!_request) return;
  if (!_settings->realtimeBlur) return KeepFitting();
  const Rect place = GetScreenUv();
  if (place == _request->ScreenUv()) return;
  const Ptr<RenderTexture> texture = _request->Texture();
  _request->SetScreenUv(place);
  // The texture is replaced only when its size in pixels changes; then the mesh, which uses the
  // old one, must be drawn anew.
  if (_request->Texture() != texture) MarkChanged();
}

}  // namespace vantor
