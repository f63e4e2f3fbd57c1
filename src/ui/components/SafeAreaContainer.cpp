/*
 * Anchors a rectangle to the part of the screen that is free, as fractions of the screen's size. A
 * derived class supplies the area in pixels; the base class widens its margins to the minimum,
 * drops the axes that don't count and sets the anchors. This happens on waking and again on each
 * frame, so a turned screen is followed. The last area is kept to answer GetSafeAreaOffset.
 */
#include "ui/components/SafeAreaContainer.h"

#include <algorithm>

#include "engine/base/LogConsole.h"
#include "engine/interface/Canvas.h"
#include "engine/types/Describe.h"

namespace vantor {

using namespace engine;

void Margins::Describe(TypeBuilder& type) {
  type.Class<Margins>("Zelkor.SafeArea.Margins")
      .Field("left", &Margins::left)
      .Field("right", &Margins::right)
      .Field("top", &Margins::top)
      .Field("bottom", &Margins::bottom);
}

void ASafeAreaContainer::Describe(TypeBuilder& type) {
  type.Class<ASafeAreaContainer>("Zelkor.SafeArea.ASafeAreaContainer")
      .Base<Component>()
      .Field("rectTransformTarget", &ASafeAreaContainer::rectTransformTarget)
      .Field("rectTransformCanvas", &ASafeAreaContainer::rectTransformCanvas)
      .Field("_conformX", &ASafeAreaContainer::_conformX)
      .Field("_conformY", &ASafeAreaContainer::_conformY)
      .Field("_minimumOffset", &ASafeAreaContainer::_minimumOffset);
}

void SimpleSafeAreaContainer::Describe(TypeBuilder& type) {
  type.Class<SimpleSafeAreaContainer>("Zelkor.SafeArea.SimpleSafeAreaContainer").Base<ASafeAreaContainer>();
}

void AdvancedSafeAreaContainer::Describe(TypeBuilder& type) {
  type.Class<AdvancedSafeAreaContainer>("Game.Core.Components.AdvancedSafeAreaContainer")
      .Base<ASafeAreaContainer>()
      .Field("_top", &AdvancedSafeAreaContainer::_top)
      .Field("_bottom", &AdvancedSafeAreaContainer::_bottom)
      .Field("_left", &AdvancedSafeAreaContainer::_left)
      .Field("_right", &AdvancedSafeAreaContainer::_right);
}

Rect AdvancedSafeAreaContainer::GetSafeArea() {
  const Rect& safe = Device::Current().screen.safeArea;
  const Vector2 screen = Device::Current().screen.Size();
  // A side that is switched off goes to the screen's edge. Width and height are measured from the
  // chosen left and bottom, so that the far sides stay put: with an area from 100 to 1800 and no
  // bottom, the height becomes 1800.
  const float left = _left ? safe.x : 0, bottom = _bottom ? safe.y : 0;
  return {left, bottom, (_right ? safe.MaxX() : screen.x) - left, (_top ? safe.MaxY() : screen.y) - bottom};
}

// Fills in only what is still empty, so references from the data win. A missing canvas is looked
// for again on each call.
bool ASafeAreaContainer::GetTargetAndRootCanvas() {
  if (!rectTransformTarget) rectTransformTarget = RectTransform();
  if (!rectTransformCanvas) {
    if (const auto canvas = GetInParents<Canvas>()) rectTransformCanvas = canvas->Root().RectTransform();
  }
  return static_cast<bool>(rectTransformCanvas);
}

// At once: a list that opens at one of its entries has to know how much of it is seen.
void ASafeAreaContainer::OnWake() {
  if (GetTargetAndRootCanvas()) Fit();
}

void ASafeAreaContainer::OnFrame() {
  // Waking passes over a missing canvas in silence; here it is logged, and disabling the component
  // keeps the message from coming on each frame.
  if (!GetTargetAndRootCanvas()) {
    LogException(NullReferenceError("RectTransform for target Canvas was null. Safe Area was ignored."));
    return SetEnabled(false);
  }
  Fit();
}

// The minimum comes before the axes are dropped, so an axis that doesn't count loses its minimum
// offsets too.
void ASafeAreaContainer::Fit() { ApplySafeArea(ApplyConform(ApplyMinimumOffset(GetSafeArea()))); }

Rect ASafeAreaContainer::ApplyMinimumOffset(Rect safeArea) const {
  const Vector2 screen = Device::Current().screen.Size();
  // The larger margin wins on each side; they are not added. On a screen 2000 high with an area
  // from 20 to 1800, minimums of 40 below and 100 above give margins of 40 and 200, and so a
  // height of 1760.
  const float left = std::max(safeArea.x, static_cast<float>(_minimumOffset.left));
  const float bottom = std::max(safeArea.y, static_cast<float>(_minimumOffset.bottom));
  const float right = std::max(screen.x - safeArea.MaxX(), static_cast<float>(_minimumOffset.right));
  const float top = std::max(screen.y - safeArea.MaxY(), static_cast<float>(_minimumOffset.top));
  return {left, bottom, screen.x - right - left, screen.y - bottom - top};
}

Rect ASafeAreaContainer::ApplyConform(Rect safeArea) const {
  const Vector2 screen = Device::Current().screen.Size();
  if (!_conformX) safeArea.x = 0, safeArea.width = screen.x;
  if (!_conformY) safeArea.y = 0, safeArea.height = screen.y;
  return safeArea;
}

void ASafeAreaContainer::ApplySafeArea(Rect safeArea) {
  _lastSafeArea = safeArea;
  const Vector2 screen = Device::Current().screen.Size();
  // A screen without a size would mean dividing by zero, so the anchors stay as they were. The
  // area above is stored even then.
  if (screen.x <= 0 || screen.y <= 0) return;
  rectTransformTarget->SetAnchors({safeArea.x / screen.x, safeArea.y / screen.y},
                                  {safeArea.MaxX() / screen.x, safeArea.MaxY() / screen.y});
}

// Tells the margins after minimum and axes have been applied, not those of the device. The casts
// cut off parts of a pixel.
Margins ASafeAreaContainer::GetSafeAreaOffset() const {
  const Vector2 screen = Device::Current().screen.Size();
  return {.left = static_cast<int>(_lastSafeArea.x),
          .right = static_cast<int>(screen.x - _lastSafeArea.MaxX()),
          .top = static_cast<int>(screen.y - _lastSafeArea.MaxY()),
          .bottom = static_cast<int>(_lastSafeArea.y)};
}

}  // namespace vantor
