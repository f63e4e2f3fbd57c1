#pragma once

#include "engine/interface/Graphic.h"
#include "engine/interface/PointerEvents.h"
#include "ui/popups/OverlayFullscreenMaskService.h"
#include "ui/views/Views.h"

namespace vantor {

class OverlayFullscreenMaskConfig : public AAssetConfig {
 public:
  std::string PrefabAddress() const override { return "OverlayFullscreenMaskHudView"; }
  bool IsReusable() const override { return false; }
};

// The mask itself. It's as dark as the strongest hole wants, and hands touches within a hole on.
class OverlayFullscreenMaskHudView : public ZelTweenAnimatedHUDView<OverlayFullscreenMaskConfig>,
                                     public engine::IPointerDownHandler,
                                     public engine::IPointerUpHandler,
                                     public engine::IPointerClickHandler {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnFrame() override;
  void OnPointerDown(engine::PointerEvent& event) override { Forward(engine::PointerEventKind::Down, event); }
  void OnPointerUp(engine::PointerEvent& event) override { Forward(engine::PointerEventKind::Up, event); }
  void OnPointerClick(engine::PointerEvent& event) override;

 private:
  bool Forward(engine::PointerEventKind kind, engine::PointerEvent& event) const;

  engine::Ref<engine::CanvasGroup> _mask;
  CachedService<OverlayFullscreenMaskService> _service;
};

// Its rectangle without the holes.
class OverlayMaskGraphic : public engine::Graphic {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnLateFrame() override;

 protected:
  void Draw(engine::GraphicMesh& mesh) override;

 private:
  CachedService<OverlayFullscreenMaskService> _service;
  std::vector<engine::Rect> _holes, _present;  // as they are drawn, and as they are found
};

}  // namespace vantor
