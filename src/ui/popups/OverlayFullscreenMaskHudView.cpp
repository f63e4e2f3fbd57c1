/*
 * Draws a dark cover with openings and decides which touches get through. On each frame the view
 * takes the strongest intensity among the service's holes as the alpha of the mask, and it hands
 * pointer events to the first open hole that contains them. The graphic gathers the bounds of the
 * open holes late in the frame and builds its mesh from them. Both rely on IsOpen, so what looks
 * open is also what can be touched.
 */
#include "ui/popups/OverlayFullscreenMaskHudView.h"

#include <algorithm>

#include "engine/interface/Canvas.h"
#include "engine/interface/CanvasGroup.h"
#include "engine/interface/GraphicMesh.h"
#include "engine/types/Describe.h"

namespace vantor {

using namespace engine;

namespace {

bool IsOpen(const Ref<OverlayMaskHole>& hole) {
  return hole && hole->IsActiveAndEnabled() && hole->Intensity() > 0 && hole->InputTarget();
}

}  // namespace

void OverlayFullscreenMaskHudView::Describe(TypeBuilder& type) {
  type.Class<OverlayFullscreenMaskHudView>()
      .Base<IHUD>()
      .Field("_mask", &OverlayFullscreenMaskHudView::_mask)
      .Option("Required");
}

void OverlayFullscreenMaskHudView::OnFrame() {
  // Without holes this stays zero, and the mask neither shows nor blocks. Intensities aren't added
  // up: 0.3 and 0.8 give 0.8.
  float intensity = 0;
  for (const auto& hole : _service->Holes()) {
    if (hole) intensity = std::max(intensity, hole->Intensity());
  }
  _mask->SetAlpha(intensity);
  _mask->SetInteractable(intensity > 0);
  _mask->SetBlocksPointers(intensity > 0);
}

void OverlayFullscreenMaskHudView::OnPointerClick(PointerEvent& event) {
  // A click that no hole takes is told to all registered holes, even those that aren't open.
  if (Forward(PointerEventKind::Click, event)) return;
  const auto holes = _service->Holes();  // they may go meanwhile
  for (const auto& hole : holes) {
    if (hole) hole->OverlayMaskMisclicked();
  }
}

bool OverlayFullscreenMaskHudView::Forward(PointerEventKind kind, PointerEvent& event) const {
  // Where holes overlap, the one registered first gets the event.
  for (const auto& hole : _service->Holes()) {
    if (!IsOpen(hole)) continue;
    const Ref<engine::RectTransform> target = hole->InputTarget();
    const auto point = ScreenToLocal(*target, event.position, event.pressCamera.Get());
    if (!point || !target->Rect().Contains(*point)) continue;
    SendPointerEvent(target->Owner(), kind, event);
    return true;
  }
  return false;
}

// --- the graphic ---

void OverlayMaskGraphic::Describe(TypeBuilder& type) { type.Class<OverlayMaskGraphic>().Base<Graphic>(); }

void OverlayMaskGraphic::OnLateFrame() {
  _present.clear();
  for (const auto& hole : _service->Holes()) {
    if (!IsOpen(hole)) continue;
    const auto target = hole->InputTarget();
    _present.push_back(BoundsOf(Transform().WorldToLocal() * target->LocalToWorld(), target->Rect()));
  }
  // Asks for a new mesh only when a rectangle has changed. Swapping lets both vectors keep their
  // memory.
  if (_present == _holes) return;
  std::swap(_present, _holes);
  MarkChanged();
}

// The edges of all holes part the rectangle into cells, each of which is in a hole or isn't.
void OverlayMaskGraphic::Draw(GraphicMesh& mesh) {
  const Rect all = RectTransform()->Rect();
  std::vector<float> x{all.x, all.MaxX()}, y{all.y, all.MaxY()};
  for (const Rect& hole : _holes) {
    // Edges outside are moved to the border, which may leave cells without width; those are
    // skipped below.
    for (const float edge : {hole.x, hole.MaxX()}) x.push_back(std::clamp(edge, all.x, all.MaxX()));
    for (const float edge : {hole.y, hole.MaxY()}) y.push_back(std::clamp(edge, all.y, all.MaxY()));
  }
  std::ranges::sort(x);
  std::ranges::sort(y);
  mesh.Use({});
  for (size_t row = 1; row < y.size(); ++row) {
    for (size_t column = 1; column < x.size(); ++column) {
      const Rect cell{x[column - 1], y[row - 1], x[column] - x[column - 1], y[row] - y[row - 1]};
      // No edge runs through a cell, so its centre speaks for all of it. One hole in the middle
      // makes nine cells, of which eight are drawn.
      const bool isOpen = std::ranges::any_of(_holes, [&](const Rect& hole) { return hole.Contains(cell.Center()); });
      if (!isOpen && cell.width > 0 && cell.height > 0) mesh.AddRect(cell, DrawnColor());
    }
  }
}

}  // namespace vantor
