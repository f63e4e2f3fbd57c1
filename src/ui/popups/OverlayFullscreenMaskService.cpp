/*
 * Keeps the list of holes and shows the darkening HUD while there are any. Holes register when
 * enabled and leave when disabled; a hole that finds neither a view nor a load under way starts
 * one, and the last to leave hides the view. Since holes may go during the load, ShowHud looks at
 * the list again afterwards.
 */
#include "ui/popups/OverlayFullscreenMaskService.h"

#include <algorithm>

#include "engine/interface/CanvasGroup.h"
#include "engine/types/Describe.h"
#include "ui/popups/OverlayFullscreenMaskHudView.h"
#include "ui/views/UIService.h"

namespace vantor {

using namespace engine;

void OverlayFullscreenMaskService::Describe(TypeBuilder& type) {
  type.Class<OverlayFullscreenMaskService>().Base<IService>();
}

std::vector<const TypeInfo*> OverlayFullscreenMaskService::GetDependencyClasses() const {
  return ServiceTypes<UIService>();
}

Task<ServiceInitializationResponse> OverlayFullscreenMaskService::AsyncInit() {
  BindService(_uiService);
  co_return ServiceInitializationResponse::Success;
}

void OverlayFullscreenMaskService::Register(const Ref<OverlayMaskHole>& hole) {
  if (!hole || std::ranges::find(_holes, hole) != _holes.end()) return;
  _holes.push_back(hole);
  // After a failed load neither is set, so the next hole tries again.
  if (!_overlayHudView && !_overlayHudViewLoading) ShowHud().Forget();
}

void OverlayFullscreenMaskService::Unregister(const Ref<OverlayMaskHole>& hole) {
  std::erase(_holes, hole);
  if (_holes.empty()) HideHud();
}

Task<> OverlayFullscreenMaskService::ShowHud() {
  _overlayHudViewLoading = true;
  // Runs when the coroutine ends, also by an exception, so a failed load doesn't block later ones.
  const Subscription end([this] { _overlayHudViewLoading = false; });
  _overlayHudView =
      co_await _uiService->ShowHUDAsync<OverlayFullscreenMaskHudView>(New<OverlayFullscreenMaskHudView::Config>());
  if (_holes.empty()) HideHud();  // all have gone meanwhile
}

void OverlayFullscreenMaskService::HideHud() {
  // The member is emptied before the call, so a second call finds nothing to hide.
  if (_overlayHudView) _uiService->HideHUD(std::exchange(_overlayHudView, {}));
}

// --- holes ---

void OverlayMaskHole::Describe(TypeBuilder& type) {
  type.Class<OverlayMaskHole>()
      .Base<Component>()
      .Requires<CanvasGroup>()
      .Field("_inputTarget", &OverlayMaskHole::_inputTarget)
      .Field("_onMisclick", &OverlayMaskHole::_onMisclick);
}

void OverlayMaskHole::OnWake() { _canvasGroup = Get<CanvasGroup>(); }
void OverlayMaskHole::OnEnable() { _service->Register(Ref(this)); }
void OverlayMaskHole::OnDisable() {
  // The service may be gone before the hole is, and then there is no list to leave.
  if (_service.TryCache()) _service->Unregister(Ref(this));
}
float OverlayMaskHole::Intensity() const { return _canvasGroup->Alpha(); }
void OverlayMaskHole::SetIntensity(float intensity) { _canvasGroup->SetAlpha(intensity); }

}  // namespace vantor
