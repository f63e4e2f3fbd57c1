/*
 * Runs what features add to a camera's drawing and gives their passes a context to draw with.
 * Passes run even in frames that aren't drawn; the context then holds no graphics, and its methods
 * return at once. Those that switch to another target set the camera's own again, because the
 * drawing that follows a pass goes on without choosing one.
 */
#include "engine/picture/RenderFeature.h"

#include "engine/base/Event.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Drawing.h"
#include "engine/picture/InterfaceBatch.h"
#include "engine/picture/Material.h"
#include "engine/picture/MeshList.h"
#include "engine/picture/MeshRenderer.h"
#include "engine/picture/Rendering.h"
#include "engine/picture/Texture.h"
#include "engine/types/Describe.h"

namespace engine {

void RenderFeature::Describe(TypeBuilder& type) {
  type.Class<RenderFeature>().Base<DataAsset>().Field("active", &RenderFeature::_active);
}

void RenderPasses::Run(RenderPassEvent event, RenderContext& context) const {
  for (const auto& [when, pass] : _passes) {
    if (when != event) continue;
    // A pass that throws is logged and the next ones still run, so it doesn't cost the rest of the
    // frame.
    try {
      pass(context);
    } catch (...) {
      LogCallbackError();
    }
  }
}

void RenderContext::CopyTarget(const Rect& region, RenderTexture& to) const {
  if (!IsDrawn()) return;
  CopyRegion(*_graphics, _target, region, to);
  _graphics->SetTarget(*_target);
}

void RenderContext::Draw(const Material& material, size_t pass, const Ptr<Texture>& from, RenderTexture& to) const {
  if (!IsDrawn()) return;
  _graphics->SetTarget(to);
  ShaderGlobals& globals = ShaderGlobals::Current();
  globals.SetTexture("_MainTex", from);
  DrawScreen(*_graphics, material, pass);
  // Globals outlive this call, so the texture is taken out again.
  globals.SetTexture("_MainTex", nullptr);
  _graphics->SetTarget(*_target);
}

void RenderContext::DrawRenderers(int layers, const Ptr<Material>& material) const {
  if (!IsDrawn() || _camera == nullptr) return;
  MeshList list;
  Sight sight(*_camera);
  // The layers given here stand in for the camera's culling mask.
  for (const MeshRenderer* renderer : Rendering::Current().Renderers()) {
    if (renderer->GetMesh() && sight.Sees(*renderer, layers)) list.Add(*renderer, *material, sight.Eye());
  }
  list.Prepare(false);
  list.Draw(*_graphics);
}

void RenderContext::Draw(InterfaceBatch& batch, const Matrix4& matrix, bool depthTest) const {
  if (IsDrawn()) batch.Draw(*_graphics, matrix, depthTest);
}

}  // namespace engine
