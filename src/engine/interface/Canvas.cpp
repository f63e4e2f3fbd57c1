/*
 * Fits canvases to the screen or their camera, keeps them in drawing order, draws them, and
 * converts between screen points and their planes. Canvases lists the enabled ones; a change in
 * the tree or the sorting empties its sorted list and raises a revision, by which each Canvas
 * knows that its cached root is out of date. The Layout stage fits them again in each frame. Later
 * the render feature draws those seen by a camera after its transparents, and overlays over the
 * finished screen.
 */
#include "engine/interface/Canvas.h"

#include <algorithm>
#include <cmath>
#include <tuple>

#include "engine/base/App.h"
#include "engine/interface/CanvasDrawing.h"
#include "engine/interface/Graphic.h"
#include "engine/interface/ScreenWatch.h"
#include "engine/interface/WorldBatch.h"
#include "engine/picture/Camera.h"
#include "engine/picture/MeshList.h"
#include "engine/picture/RenderFeature.h"
#include "engine/picture/Rendering.h"
#include "engine/types/Describe.h"

namespace engine {

namespace {

constexpr int kOrder = -1000;           // canvases know their size before anything on them wakes
constexpr float kOverlayDepth = 10000;  // how far elements of overlays can turn towards the player and away

// What is drawn later is greater: overlays over all others, then by their cameras.
using Place = std::tuple<bool, float, std::ptrdiff_t, int, float>;
// Places compare from left to right, so a later member matters only when all before it are equal.
// The distance is negated to make the nearer canvas the greater: of 5 and 20 away, -5 is above
// -20.
Place PlaceOf(const Canvas& canvas) {
  const Ref<Camera> camera = canvas.Camera();
  if (!camera) return {true, 0, 0, canvas.SortingOrder(), 0};
  const auto with = [&](const Camera& base, std::ptrdiff_t height) {
    return Place{false, base.Order(), height, canvas.SortingOrder(), -canvas.DistanceFrom(*camera)};
  };
  for (const Camera* base : Rendering::Current().Cameras()) {
    const auto& stack = base->Stack();
    const auto found = std::find(stack.begin(), stack.end(), camera);
    // The base camera itself has height 0, so the first camera of its stack has 1 and the next 2.
    if (found != stack.end()) return with(*base, found - stack.begin() + 1);
  }
  // A camera in no stack counts as a base of its own.
  return with(*camera, 0);
}

}  // namespace

void Canvas::Describe(TypeBuilder& type) {
  type.Class<Canvas>()
      .Base<Component>()
      .Field("mode", &Canvas::_mode)
      .Field("camera", &Canvas::_camera)
      .Field("planeDistance", &Canvas::_planeDistance)
      .Field("referenceSize", &Canvas::_referenceSize)
      .Field("overrideSorting", &Canvas::_overrideSorting)
      .Field("sortingOrder", &Canvas::_sortingOrder)
      .Order(kOrder)
      .Single()
      .AfterRead(&Canvas::FieldsChanged);
}

Canvas::Canvas() : _drawing(std::make_unique<CanvasDrawing>(*this)) {}
Canvas::~Canvas() = default;

// --- the tree ---

Canvas& Canvas::Root() const {
  // The walk up the tree happens once for each revision. It doesn't stop at the first canvas above
  // but keeps the last one found, which is the topmost. Whatever changes which canvas is above
  // which has to call OrderChanged, or the cached pointer stays in use.
  const uint32_t revision = Canvases::Current()._revision;
  if (_root && _rootRevision == revision) return *_root;
  _rootRevision = revision;
  _root = const_cast<Canvas*>(this);
  for (const engine::Transform* at = Transform().Parent(); at != nullptr; at = at->Parent()) {
    if (const auto above = at->Owner().Get<Canvas>()) _root = above;
  }
  return *_root;
}

void Canvas::OnWake() { FitToScreen(); }
void Canvas::OnEnable() {
  Canvases::Current().Add(*this);
  // Comes before fitting, so that a root asked for meanwhile is looked up anew.
  MarkStructure();
  FitToScreen();
}
void Canvas::OnDisable() {
  Canvases::Current().Remove(*this);
  MarkStructure();
}
void Canvas::OnParentChanged() {
  MarkStructure();
  FitToScreen();
}

void Canvas::MarkStructure() {
  Canvases::Current().OrderChanged();
  Transform().CountStructureChange();
}

void Canvas::FieldsChanged() {
  // Reading writes the fields past their setters, so their work is done here; for an inactive
  // canvas OnEnable does it later.
  if (!Owner().IsActive()) return;
  MarkStructure();
  FitToScreen();
}

void Canvas::SetSortingOrder(int order) {
  if (order == _sortingOrder) return;
  _sortingOrder = order;
  MarkStructure();
}

void Canvas::SetOverridesSorting(bool overrides) {
  if (overrides == _overrideSorting) return;
  _overrideSorting = overrides;
  MarkStructure();
}

// --- places ---

Ref<engine::Camera> Canvas::Camera() const {
  const Canvas& root = Root();
  if (root._mode == CanvasMode::Overlay) return {};
  // In Camera mode a missing camera stays missing, and the canvas is then fitted and drawn as an
  // overlay. Only World mode falls back to the main camera.
  if (root._camera || root._mode == CanvasMode::Camera) return root._camera;
  return engine::Camera::Main();
}

Vector2 Canvas::PixelSize() const {
  const Canvas& root = Root();
  // FitToScreen never sets _pixelSize in World mode, so the rectangle's own size stands in for it.
  return root._mode == CanvasMode::World && root.RectTransform() ? root.RectTransform()->Size() : root._pixelSize;
}
float Canvas::Scale() const { return Root()._scale; }

void Canvas::SetMode(CanvasMode mode) {
  _mode = mode;
  FitToScreen();
}
void Canvas::SetCamera(Ref<engine::Camera> camera) {
  _camera = std::move(camera);
  FitToScreen();
}
void Canvas::SetPlaneDistance(float distance) {
  _planeDistance = distance;
  FitToScreen();
}
void Canvas::SetReferenceSize(Vector2 size) {
  _referenceSize = size;
  FitToScreen();
}

void Canvas::FitToScreen() {
  // Canvases in the world keep the size and place they were given.
  if (_mode == CanvasMode::World) return;
  const auto rect = RectTransform();
  if (!rect || !Owner().IsActive() || !IsRoot()) return;
  const engine::Camera* camera = _mode == CanvasMode::Camera ? _camera.Get() : nullptr;
  _pixelSize = camera == nullptr
                   ? Device::Current().screen.Size()
                   : Vector2{static_cast<float>(camera->PixelWidth()), static_cast<float>(camera->PixelHeight())};
  // A size of zero could make the scale zero, by which the size is divided below.
  if (_pixelSize.x <= 0 || _pixelSize.y <= 0) return;
  const auto fitting = [](float size, float reference) { return reference > 0 ? size / reference : 1; };
  // The smaller ratio wins, so that the whole reference size fits. A screen of 1600 x 900 with a
  // reference of 800 x 600 gives 2 and 1.5; at scale 1.5 the canvas is about 1067 x 600 units.
  // Without a reference a unit is a pixel.
  const float scale = std::min(fitting(_pixelSize.x, _referenceSize.x), fitting(_pixelSize.y, _referenceSize.y));
  if (scale != _scale) {
    _scale = scale;
    // Smooth edges are a pixel wide.
    for (const Ref<Graphic>& graphic : Owner().GetAllInChildren<Graphic>(true)) graphic->MarkChanged();
  }
  // The position set below is that of the pivot, so it must be in the centre for the rectangle to
  // cover the screen.
  rect->SetPivot({0.5f, 0.5f});
  rect->SetSize(_pixelSize / scale);
  // For an overlay one world unit is one pixel, with the screen's lower left corner at the origin.
  // ToScreen and DrawOverScreen rely on this.
  if (camera == nullptr) {
    rect->SetLocalScale(kOne * scale);
    rect->SetPosition(_pixelSize / 2);
    rect->SetRotation({});
    return;
  }
  const Vector3 low = camera->ViewportToWorldPoint({0.5f, 0, _planeDistance});
  const Vector3 high = camera->ViewportToWorldPoint({0.5f, 1, _planeDistance});
  // Low and high are the bottom and top of the view at the plane's distance. If they are 10 apart
  // over 1000 pixels at scale 2, the local scale is 0.02, and the canvas, 500 units high, fills
  // those 10.
  rect->SetLocalScale(kOne * (Distance(low, high) / _pixelSize.y * scale));
  rect->SetPose((low + high) / 2, camera->Transform().Rotation());
}

float Canvas::DistanceFrom(const engine::Camera& camera) const {
  const engine::Transform& eye = camera.Transform();
  // The depth along the camera's view, not the straight distance, and negative behind the camera.
  // Nested canvases share the depth of their root.
  return Dot(Root().Transform().Position() - eye.Position(), eye.Forward());
}

Vector2 Canvas::ToScreen(Vector3 world) const {
  const auto camera = Camera();
  return camera ? camera->WorldToScreenPoint(world).XY() : world.XY();
}

// Gives the point in the transform's own coordinates where the ray through a screen point meets
// its plane. There is none when the ray runs along the plane, when the plane lies behind the ray's
// origin, or when the matrix can't be used. Without a camera the point is taken as world x and y.
std::optional<Vector2> ScreenToLocal(const Transform& transform, Vector2 point, const Camera* camera) {
  if (camera == nullptr) return PointOnPlane(transform.LocalToWorld(), point);
  const Ray ray = camera->ScreenPointToRay(point);
  const Vector3 normal = transform.Forward();
  const float towards = Dot(ray.direction, normal);
  if (std::abs(towards) < 1e-6f) return std::nullopt;
  // With the plane 5 in front of the origin and a ray straight at it, this is 5 / 1 = 5.
  const float distance = Dot(transform.Position() - ray.origin, normal) / towards;
  const Matrix4 toLocal = transform.WorldToLocal();
  if (distance < 0 || toLocal.m[3][3] == 0) return std::nullopt;
  return toLocal.Point(ray.At(distance)).XY();
}

// Solves the matrix's x and y for the local point, leaving depth out. With a scale of 2 and an
// offset of {100, 50}, the point {110, 60} is {10, 10} away, size is 4, and the result is {20, 20}
// / 4 = {5, 5}. Size is zero when the plane is seen edge-on or has no extent.
std::optional<Vector2> PointOnPlane(const Matrix4& matrix, Vector2 point) {
  const auto& m = matrix.m;
  const float size = m[0][0] * m[1][1] - m[1][0] * m[0][1];
  if (size == 0) return std::nullopt;
  const Vector2 way = point - Vector2{m[3][0], m[3][1]};
  return Vector2{way.x * m[1][1] - way.y * m[1][0], way.y * m[0][0] - way.x * m[0][1]} / size;
}

bool ContainsScreenPoint(const RectTransform& rect, Vector2 point, const Camera* camera) {
  const auto local = ScreenToLocal(rect, point, camera);
  return local && rect.Rect().Contains(*local);
}

Rect BoundsOf(const Matrix4& matrix, const Rect& rect) {
  Vector2 min = matrix.Point(rect.Min()).XY(), max = min;
  // All four corners count, since a turned rectangle can have its extremes at any of them. A
  // square turned by 45 degrees has Min and Max right above each other, and those two alone would
  // give no width.
  for (const Vector2 corner : {rect.Max(), Vector2{rect.x, rect.MaxY()}, Vector2{rect.MaxX(), rect.y}}) {
    const Vector2 at = matrix.Point(corner).XY();
    min = {std::min(min.x, at.x), std::min(min.y, at.y)};
    max = {std::max(max.x, at.x), std::max(max.y, at.y)};
  }
  return {min.x, min.y, max.x - min.x, max.y - min.y};
}

// --- all of them ---

// Draws the canvases with the cameras that see them, and the overlays at the end.
class Canvases::Feature : public RenderFeature {
 public:
  explicit Feature(Canvases& canvases) : _canvases(canvases) {}

  void AddPasses(const Camera& camera, RenderPasses& passes) override {
    const auto& sorted = _canvases.Sorted();
    // Only decides whether a pass is needed. The pass asks for the sorted list again when it runs,
    // as the order may have changed by then.
    if (std::none_of(sorted.begin(), sorted.end(), [&](const Canvas* canvas) { return IsSeenBy(camera, *canvas); })) {
      return;
    }
    passes.Add(RenderPassEvent::AfterTransparents, [this](RenderContext& context) {
      if (!context.IsDrawn()) return;
      const Camera& camera = *context.Camera();
      const Matrix4 view = camera.ViewProjection();
      _seen.clear();
      for (Canvas* canvas : _canvases.Sorted()) {
        if (!IsSeenBy(camera, *canvas)) continue;
        InterfaceBatch& batch = canvas->_drawing->Update();
        const Matrix4& toWorld = canvas->Transform().LocalToWorld();
        if (!Sight(camera, view * toWorld).Sees(canvas->_drawing->Area())) continue;
        _seen.push_back({canvas->SortingOrder(), -canvas->DistanceFrom(camera), _seen.size(), &batch, &toWorld});
      }
      // Sorting order comes first, then the farther canvas before the nearer. std::sort doesn't
      // keep the order of equals, so place, the index at which each was added, settles ties.
      std::sort(_seen.begin(), _seen.end());
      _world.Begin(view);
      for (const Seen& each : _seen) _world.Add(context, *each.batch, *each.toWorld);
      _world.End(context);
    });
  }

  void DrawOverScreen(RenderContext& context) override {
    if (!context.IsDrawn()) return;
    const Vector2 size = Device::Current().screen.Size();
    // One unit is one pixel here, to match how FitToScreen lays out overlays.
    const Matrix4 view = Matrix4::Orthographic(0, size.x, 0, size.y, -kOverlayDepth, kOverlayDepth);
    for (Canvas* canvas : _canvases.Sorted()) {
      if (IsOverlay(*canvas)) context.Draw(canvas->_drawing->Update(), view * canvas->Transform().LocalToWorld());
    }
  }

 private:
  static bool IsOverlay(const Canvas& canvas) { return canvas.Mode() != CanvasMode::World && !canvas.Camera(); }
  static bool IsSeenBy(const Camera& camera, const Canvas& canvas) {
    // A canvas in the world is drawn by each camera that shows its layer, not just by the one that
    // Camera returns for it.
    if (canvas.Mode() == CanvasMode::World) return camera.Shows(canvas.Owner().Layer());
    return canvas.Camera() == &camera;
  }

  // In the order in which they are drawn.
  struct Seen {
    int order;
    float nearness;
    size_t place;  // among equals
    InterfaceBatch* batch;
    const Matrix4* toWorld;
    bool operator<(const Seen& other) const {
      return std::tie(order, nearness, place) < std::tie(other.order, other.nearness, other.place);
    }
  };

  Canvases& _canvases;
  std::vector<Seen> _seen;  // kept for its memory
  WorldBatch _world;
};

Canvases& Canvases::Current() { return App::Current().Static<Canvases>(); }

// The handlers hold a plain pointer to this object, which therefore has to live as long as they
// can be called.
Canvases::Canvases() {
  // Canvases have their new size when others hear that the screen has changed.
  ScreenWatch::Current().Changed.Add([this](const Screen&) { FitToScreen(); });
  // They also follow their cameras, which stand still from now on.
  App::Current().On(Stage::Layout, [this] { FitToScreen(); });
  Rendering& rendering = Rendering::Current();
  rendering.BeforeFrame.Add([this] { BeforeRendering.Raise(); });
  rendering.AddFeature(New<Feature>(*this));
}

Canvases::~Canvases() = default;

void Canvases::Add(Canvas& canvas) { _all.push_back(&canvas); }
void Canvases::Remove(Canvas& canvas) { std::erase(_all, &canvas); }
void Canvases::FitToScreen() {
  // Goes by index and reads the size anew, so a canvas added meanwhile can't invalidate an
  // iterator.
  for (size_t i = 0; i < _all.size(); ++i) _all[i]->FitToScreen();
}

void Canvases::OrderChanged() {
  _sorted.clear();
  ++_revision;
}

std::vector<Canvas*> Canvases::Shown() {
  // A copy, as the list is filtered and sorted differently below while the shared one must stay as
  // it is.
  std::vector<Canvas*> shown = Sorted();
  std::erase_if(shown, [](const Canvas* canvas) {
    const Ref<Camera> camera = canvas->Camera();
    // No camera means an overlay, which stays, or a canvas in the world that nobody looks at,
    // which goes.
    return camera ? !camera->IsActiveAndEnabled() : canvas->Mode() == CanvasMode::World;
  });
  // Stable, so that canvases with equal places, such as two overlays with the same sorting order,
  // stay as Sorted has them.
  std::stable_sort(shown.begin(), shown.end(),
                   [](const Canvas* a, const Canvas* b) { return PlaceOf(*a) < PlaceOf(*b); });
  return shown;
}

void Canvases::ForEachShown(const std::function<void(Graphic&)>& function) {
  for (Canvas* canvas : Shown()) canvas->_drawing->ForEachShown(function);
}

bool Canvases::IsSeen(const Graphic& graphic, Vector2 point) {
  const std::vector<Canvas*> shown = Shown();
  // From the topmost down. A canvas without an answer for this point leaves it to the one below;
  // the first answer, yes or no, is final.
  for (size_t i = shown.size(); i-- > 0;) {
    const auto local = ScreenToLocal(shown[i]->Transform(), point, shown[i]->Camera().Get());
    const auto answer = local ? shown[i]->_drawing->Shows(graphic, *local) : std::nullopt;
    if (answer) return *answer;
  }
  return false;
}

const std::vector<Canvas*>& Canvases::Sorted() {
  // Empty means out of date. While there is nothing to sort, the list is simply built again with
  // each call.
  if (!_sorted.empty()) return _sorted;
  for (Canvas* canvas : _all) {
    if (!canvas->IsSorted()) continue;
    // Inserting after equals keeps them in the order in which they were enabled: 0, 5, 0 becomes
    // first 0, second 0, 5.
    _sorted.insert(std::ranges::upper_bound(_sorted, canvas->_sortingOrder, {}, &Canvas::_sortingOrder), canvas);
  }
  return _sorted;
}

}  // namespace engine
