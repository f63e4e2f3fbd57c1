#pragma once

#include "core/services/ServicesManager.h"
#include "engine/scene/AuthoredEvent.h"
#include "engine/scene/SceneObject.h"

namespace engine {
class CanvasGroup;
}

namespace vantor {

class OverlayFullscreenMaskHudView;
class OverlayMaskHole;
class UIService;

// Darkens the screen around what players should look at, as long as there is such a thing. Only that can be touched.
class OverlayFullscreenMaskService : public engine::Shared, public IService, public IServiceWithDependencies {
 public:
  static void Describe(engine::TypeBuilder& type);

  // In the order in which they came.
  const std::vector<engine::Ref<OverlayMaskHole>>& Holes() const noexcept { return _holes; }
  void Register(const engine::Ref<OverlayMaskHole>& hole);
  void Unregister(const engine::Ref<OverlayMaskHole>& hole);

  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override {}

 private:
  engine::Task<> ShowHud();
  void HideHud();

  std::vector<engine::Ref<OverlayMaskHole>> _holes;
  engine::Ref<UIService> _uiService;
  engine::Ref<OverlayFullscreenMaskHudView> _overlayHudView;
  bool _overlayHudViewLoading = false;
};

// Makes its object the thing to look at while it is enabled. The alpha of its canvas group tells how dark it is around.
class OverlayMaskHole : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  float Intensity() const;
  void SetIntensity(float intensity);
  // What gets the touches within the hole.
  engine::Ref<engine::RectTransform> InputTarget() const { return _inputTarget ? _inputTarget : RectTransform(); }
  // Players have touched the mask instead.
  void OverlayMaskMisclicked() const { _onMisclick.Raise(); }

  void OnWake() override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  engine::Ref<engine::CanvasGroup> _canvasGroup;
  engine::Ref<engine::RectTransform> _inputTarget;
  engine::AuthoredEvent<> _onMisclick;
  CachedService<OverlayFullscreenMaskService> _service;
};

}  // namespace vantor
