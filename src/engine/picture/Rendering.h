#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "engine/picture/Bitmap.h"

namespace engine {

class Camera;
class DrawingTime;
class Graphics;
class Light;
class MeshRenderer;
class RenderFeature;
class RenderPasses;
class RenderTexture;
class Visual;

// Draws a frame in its rendering stage: each base camera, those on top of it, and what features add. Without a window a
// frame is drawn only when somebody wants its picture; all events and passes come all the same.
class Rendering {
 public:
  static Rendering& Current();
  Rendering();
  ~Rendering();

  // At the beginning of every rendering stage, and before each camera of the frame, in the order in which they draw.
  Event<void()> BeforeFrame;
  Event<void(Camera&)> BeforeCamera;

  void AddFeature(Ptr<RenderFeature> feature);

  // The whole screen after the next rendering stage.
  Task<Bitmap> TakePicture();
  // Whether a frame without a window is also drawn for features that copy from it. A run that takes no pictures can do
  // without, and is much faster.
  void SetDrawsForFeatures(bool on) noexcept { _drawsForFeatures = on; }
  // Draws with rough edges and shadows from the first frame on, for tests that look at colours. A window on a machine
  // without a graphics card does so by itself.
  void SetRough(bool on) noexcept { _isRough = on; }
  // Whether the present frame is drawn.
  bool IsWanted() const;
  // Draws every frame, to see what that takes.
  void SetDrawsAlways(bool on) noexcept { _drawsAlways = on; }
  // What the graphics card worked on a frame, the latest of which it is known; none where its driver can't tell. It is
  // measured from the first question on.
  std::optional<double> DrawingMilliseconds();

  // The enabled ones, in the order in which they were enabled.
  const std::vector<Camera*>& Cameras() const noexcept { return _cameras; }
  const std::vector<MeshRenderer*>& Renderers() const noexcept { return _renderers; }
  const std::vector<Visual*>& Visuals() const noexcept { return _visuals; }
  Light* MainLight() const noexcept { return _lights.empty() ? nullptr : _lights.front(); }

 private:
  friend class Camera;
  friend class Light;
  friend class MeshRenderer;
  friend class Visual;
  void Add(Camera& camera);
  void Remove(Camera& camera);
  void Add(Light& light);
  void Remove(Light& light);
  void Add(MeshRenderer& renderer);
  void Remove(MeshRenderer& renderer);
  void Add(Visual& visual);
  void Remove(Visual& visual);

  void RunFrame();
  void DrawFrame(Graphics* graphics);
  bool IsRough() const;
  // None when this frame isn't drawn.
  Graphics* PrepareGraphics();
  void Render(Camera& camera, const Ptr<RenderTexture>& target, Graphics* graphics, bool onTop);
  void ListMeshes(const Camera& camera);
  void DrawShadows(Graphics& graphics, const Camera& camera);
  void MakeTargets();
  void BringWorldToScreen(Graphics& graphics);

  struct Meshes;
  std::vector<Camera*> _cameras;
  std::vector<Light*> _lights;
  std::vector<MeshRenderer*> _renderers;
  std::vector<Visual*> _visuals;
  std::vector<Ptr<RenderFeature>> _features;
  std::vector<TaskCompletionSource<Bitmap>> _pictures;
  bool _drawsForFeatures = true;
  bool _drawsAlways = false;
  bool _isRough = false;
  // What cameras draw into, and what lies over it; the same on most screens.
  Ptr<RenderTexture> _world, _screen;
  std::unique_ptr<Meshes> _meshes;
  bool _isTimed = false;
  std::unique_ptr<DrawingTime> _time;
  // Kept for their memory.
  std::vector<Ref<Camera>> _order;
  std::unique_ptr<RenderPasses> _passes;
};

}  // namespace engine
