/*
 * Shows a blurred copy of the screen as a graphic. While enabled it keeps a Blur feature
 * registered with Rendering, which fills a small picture after each camera that draws to the
 * screen, and MainTexture hands that picture on.
 */
#include "app/sample/Backdrop.h"

#include "engine/picture/Camera.h"
#include "engine/picture/Material.h"
#include "engine/picture/RenderFeature.h"
#include "engine/picture/Rendering.h"
#include "engine/picture/Texture.h"
#include "engine/types/Describe.h"

namespace vantor {

using namespace engine;

void Backdrop::Describe(TypeBuilder& type) { type.Class<Backdrop>("Game.Sample.Backdrop").Base<Graphic>(); }

// Copies the picture in each frame, a little of it for each pixel of the screen, and smooths the copy.
class Backdrop::Blur : public RenderFeature {
 public:
  void AddPasses(const Camera& camera, RenderPasses& passes) override {
    // A camera that draws into a texture is left out, or its image would replace the screen's in
    // the picture.
    if (camera.TargetTexture()) return;
    passes.Add(RenderPassEvent::AfterRendering, [this](RenderContext& context) {
      context.CopyTarget({0, 0, 1, 1}, *picture);
      // Each round goes from picture to _other and back, so no texture is read and written at once
      // and the result ends in picture.
      for (int i = 0; i < 3; ++i) {
        context.Draw(_step, 0, picture, *_other);
        context.Draw(_step, 1, _other, *picture);
      }
    });
  }

  const Ptr<RenderTexture> picture = New<RenderTexture>(kWidth, kHeight);

 private:
  static constexpr int kWidth = 135, kHeight = 240;
  const Ptr<RenderTexture> _other = New<RenderTexture>(kWidth, kHeight);
  const engine::Material _step{"Blur"};
};

Ptr<Texture> Backdrop::MainTexture() const { return _blur ? Ptr<Texture>(_blur->picture) : Ptr<Texture>(); }

void Backdrop::OnEnable() {
  // Made before the base class is enabled, so MainTexture has something to give by then.
  _blur = New<Blur>();
  Rendering::Current().AddFeature(_blur);
  Graphic::OnEnable();
}

void Backdrop::OnDisable() {
  Rendering::Current().RemoveFeature(_blur);
  _blur = nullptr;
  Graphic::OnDisable();
}

}  // namespace vantor
