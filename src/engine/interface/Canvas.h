#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "engine/base/Event.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Enum.h"

namespace engine {

class Camera;
class CanvasDrawing;
class Graphic;

// Overlay canvases lie over everything else; Camera ones are in front of their camera and move with it; World ones
// stand in the scene where their object is; nothing of it covers those in a layer that only an overlay camera shows.
ENGINE_ENUM(CanvasMode, Overlay, Camera, World);

// Shows the interface elements below it, in the order of the tree: children over their parents, later ones over earlier
// ones.
//
// A canvas without another one above it is a root. It sets its own rectangle: all of the screen, in units of which at
// least as many fit on every screen as on the one that it was designed for. A canvas below another one is a part of it,
// unless it has an order of its own: then it's drawn by that order among all canvases, and masks above it don't matter.
class Canvas : public Component {
 public:
  static void Describe(TypeBuilder& type);
  Canvas();
  ~Canvas() override;

  bool IsRoot() const { return &Root() == this; }
  Canvas& Root() const;

  // These are the root's, whichever canvas is asked.
  CanvasMode Mode() const { return Root()._mode; }
  // None for an overlay. A canvas in the world is seen and touched with the main camera when it has none.
  Ref<engine::Camera> Camera() const;
  Vector2 PixelSize() const;
  float Scale() const;  // pixels of a unit; 1 in the world

  // These are for roots.
  void SetMode(CanvasMode mode);
  void SetCamera(Ref<engine::Camera> camera);
  void SetPlaneDistance(float distance);
  // The screen that it was designed for, in units. All of it fits on every screen; one with other proportions has room
  // to spare along one side.
  void SetReferenceSize(Vector2 size);

  // Canvases with higher numbers are drawn later, and of those with the same one that a camera shows the nearer.
  int SortingOrder() const noexcept { return _sortingOrder; }
  void SetSortingOrder(int order);
  bool OverridesSorting() const noexcept { return _overrideSorting; }
  void SetOverridesSorting(bool overrides);

  // From the plane of a camera to the root.
  float DistanceFrom(const engine::Camera& camera) const;
  // Where a point of the world lies on the screen, in pixels, as this canvas sees it.
  Vector2 ToScreen(Vector3 world) const;

  void OnWake() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnParentChanged() override;

 private:
  friend class Canvases;
  bool IsSorted() const { return _overrideSorting || IsRoot(); }
  void FitToScreen();
  void MarkStructure();
  void FieldsChanged();

  CanvasMode _mode = CanvasMode::Overlay;
  Ref<engine::Camera> _camera;
  float _planeDistance = 100;  // from the camera
  Vector2 _referenceSize{1080, 1920};
  bool _overrideSorting = false;
  int _sortingOrder = 0;
  Vector2 _pixelSize;
  float _scale = 1;
  mutable Ref<Canvas> _root;
  mutable uint32_t _rootRevision = 0;  // of all canvases, when the root was looked for
  std::unique_ptr<CanvasDrawing> _drawing;
};

// All canvases of the application.
class Canvases {
 public:
  static Canvases& Current();
  Canvases();
  ~Canvases();

  // Once a frame, before canvases are drawn; also in frames that nobody looks at.
  Event<void()> BeforeRendering;

  // Those that are drawn by themselves, the lowest first.
  const std::vector<Canvas*>& Sorted();
  // Those that can be seen, in the order in which they are drawn.
  std::vector<Canvas*> Shown();
  // Graphics of which something can be seen, as far as alpha and masks say; some may be covered by others.
  void ForEachShown(const std::function<void(Graphic&)>& function);
  // Whether a graphic is seen at a point of the screen where it is, and nothing hides it there.
  bool IsSeen(const Graphic& graphic, Vector2 point);

 private:
  friend class Canvas;
  friend class EventSystem;
  class Feature;
  void Add(Canvas& canvas);
  void Remove(Canvas& canvas);
  void OrderChanged();
  void FitToScreen();
  static CanvasDrawing& DrawingOf(Canvas& canvas) { return *canvas._drawing; }

  std::vector<Canvas*> _all;     // in the order in which they were enabled
  std::vector<Canvas*> _sorted;  // empty when it has to be made anew
  uint32_t _revision = 1;        // of what lies on what
};

// Where a point of the screen, in pixels, lies in the plane of an object, in its coordinates. Seen with a camera, or on
// an overlay canvas without one; none when nothing of the plane can be seen there.
std::optional<Vector2> ScreenToLocal(const Transform& transform, Vector2 point, const Camera* camera);
// The same for a matrix from the object's coordinates to others, in which the plane is seen along z.
std::optional<Vector2> PointOnPlane(const Matrix4& matrix, Vector2 point);
// The smallest upright rectangle there around one of the object.
Rect BoundsOf(const Matrix4& matrix, const Rect& rect);
bool ContainsScreenPoint(const RectTransform& rect, Vector2 point, const Camera* camera);

}  // namespace engine
