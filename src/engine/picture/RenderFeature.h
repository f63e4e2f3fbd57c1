#pragma once

#include <functional>
#include <vector>

#include "engine/content/DataAsset.h"
#include "engine/types/Enum.h"

namespace engine {

class Camera;
class Graphics;
class InterfaceBatch;
class Material;
class RenderTexture;
class Texture;

// When, within a camera's drawing, a pass runs. Passes of the same moment run in the order in which they were added.
ENGINE_ENUM(RenderPassEvent, BeforeOpaques, AfterOpaques, AfterTransparents, AfterRendering);

// What a pass can do. In frames that nobody looks at, as most are without a display, passes run all the same, and
// nothing here does anything.
class RenderContext {
 public:
  RenderContext(Graphics* graphics, const Ptr<RenderTexture>& target, const engine::Camera* camera)
      : _graphics(graphics), _target(target), _camera(camera) {}

  bool IsDrawn() const noexcept { return _graphics != nullptr; }
  // None over the finished screen.
  const engine::Camera* Camera() const noexcept { return _camera; }

  // Copies a region of what was drawn so far, in viewport coordinates, to all of a texture; finely when it is smaller.
  void CopyTarget(const Rect& region, RenderTexture& to) const;
  // Draws over all of a texture; the shader finds the other texture as _MainTex.
  void Draw(const Material& material, size_t pass, const Ptr<Texture>& from, RenderTexture& to) const;
  // Draws what the camera sees of some layers once more, with this material.
  void DrawRenderers(int layers, const Ptr<Material>& material) const;
  // Draws triangles of the interface, see InterfaceBatch::Draw.
  void Draw(InterfaceBatch& batch, const Matrix4& matrix, bool depthTest = false) const;

 private:
  Graphics* _graphics;
  const Ptr<RenderTexture>& _target;
  const engine::Camera* _camera;
};

// The passes of one camera in one frame.
class RenderPasses {
 public:
  using Pass = std::function<void(RenderContext&)>;
  void Add(RenderPassEvent event, Pass pass) { _passes.emplace_back(event, std::move(pass)); }

 private:
  friend class Rendering;
  void Clear() { _passes.clear(); }
  void Run(RenderPassEvent event, RenderContext& context) const;
  std::vector<std::pair<RenderPassEvent, Pass>> _passes;
};

// Adds to what cameras draw. It is asked for its passes before each camera renders, while it is active.
class RenderFeature : public DataAsset {
 public:
  static void Describe(TypeBuilder& type);

  bool IsActive() const noexcept { return _active; }
  void SetActive(bool active) { _active = active; }

  virtual void AddPasses(const Camera& camera, RenderPasses& passes) {}
  // After all cameras, on top of the whole screen.
  virtual void DrawOverScreen(RenderContext& context) {}
  // Whether a pass of this frame needs a picture to copy from, so that it is drawn although nobody looks.
  virtual bool WantsPicture() const { return false; }

 private:
  bool _active = true;
};

}  // namespace engine
