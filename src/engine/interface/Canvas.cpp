#include "engine/interface/Canvas.h"

#include <algorithm>
#include <cmath>

#include "engine/base/App.h"
#include "engine/interface/CanvasDrawing.h"
#include "engine/interface/Graphic.h"
#include "engine/interface/ScreenWatch.h"
#include "engine/picture/Camera.h"
#include "engine/picture/RenderFeature.h"
#include "engine/picture/Rendering.h"
#include "engine/types/Describe.h"

namespace engine {

namespace {

constexpr int kOrder = -1000;           // canvases know their size before anything on them wakes
constexpr float kOverlayDepth = 10000;  // how far elements of overlays can turn towards the player and away

Vector2 ScreenSize() {
  const Screen& screen = Device::Current().screen;
  return {static_cast<float>(screen.width), static_cast<float>(screen.height)};
}

}  // namespace

void Canvas::Describe(TypeBuilder& type) {
  type.Class<Canvas>()
      .Base<Component>()
      .Field("mode", &Canvas::_mode)
      .Field("camera", &Canvas::_camera)
      .Field("planeDistance", &Canvas::_planeDistance)
      .Field("referenceSize", &Canvas::_referenceSize)
      .Field("match", &Canvas::_match)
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
  if (root._camera || root._mode == CanvasMode::Camera) return root._camera;
  return engine::Camera::Main();
}

Vector2 Canvas::PixelSize() const { return Root()._pixelSize; }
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
void Canvas::SetReference(Vector2 size, float match) {
  _referenceSize = size;
  _match = match;
  FitToScreen();
}

void Canvas::FitToScreen() {
  const auto rect = RectTransform();
  if (!rect || !Owner().IsActive() || !IsRoot()) return;
  if (_mode == CanvasMode::World) {
    _pixelSize = rect->Size();
    return;
  }
  const engine::Camera* camera = _mode == CanvasMode::Camera ? _camera.Get() : nullptr;
  _pixelSize = camera == nullptr
                   ? ScreenSize()
                   : Vector2{static_cast<float>(camera->PixelWidth()), static_cast<float>(camera->PixelHeight())};
  if (_pixelSize.x <= 0 || _pixelSize.y <= 0) return;
  const auto octaves = [](float size, float reference) { return reference > 0 ? std::log2(size / reference) : 0; };
  const float scale =
      std::exp2(Lerp(octaves(_pixelSize.x, _referenceSize.x), octaves(_pixelSize.y, _referenceSize.y), _match));
  if (scale != _scale) {
    _scale = scale;
    // Smooth edges are a pixel wide.
    for (const Ref<Graphic>& graphic : Owner().GetAllInChildren<Graphic>(true)) graphic->MarkChanged();
  }
  rect->SetPivot({0.5f, 0.5f});
  rect->SetSize(_pixelSize / scale);
  if (camera == nullptr) {
    rect->SetLocalScale(kOne * scale);
    rect->SetPosition(_pixelSize / 2);
    rect->SetRotation({});
    return;
  }
  const Vector3 low = camera->ViewportToWorldPoint({0.5f, 0, _planeDistance});
  const Vector3 high = camera->ViewportToWorldPoint({0.5f, 1, _planeDistance});
  rect->SetLocalScale(kOne * (Distance(low, high) / _pixelSize.y * scale));
  rect->SetPose((low + high) / 2, camera->Transform().Rotation());
}

float Canvas::DistanceFrom(const engine::Camera& camera) const {
  const engine::Transform& eye = camera.Transform();
  return Dot(Root().Transform().Position() - eye.Position(), eye.Forward());
}

Vector2 Canvas::ToScreen(Vector3 world) const {
  const auto camera = Camera();
  return camera ? camera->WorldToScreenPoint(world).XY() : world.XY();
}

std::optional<Vector2> ScreenToLocal(const Transform& transform, Vector2 point, const Camera* camera) {
  if (camera == nullptr) return PointOnPlane(transform.LocalToWorld(), point);
  const Ray ray = camera->ScreenPointToRay(point);
  const Vector3 normal = transform.Forward();
  const float towards = Dot(ray.direction, normal);
  if (std::abs(towards) < 1e-6f) return std::nullopt;
  const float distance = Dot(transform.Position() - ray.origin, normal) / towards;
  const Matrix4 toLocal = transform.WorldToLocal();
  if (distance < 0 || toLocal.m[3][3] == 0) return std::nullopt;
  return toLocal.Point(ray.At(distance)).XY();
}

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
    if (std::none_of(sorted.begin(), sorted.end(), [&](const Canvas* canvas) { return IsSeenBy(camera, *canvas); })) {
      return;
    }
    passes.Add(RenderPassEvent::AfterTransparents, [this](RenderContext& context) {
      if (!context.IsDrawn()) return;
      const Camera& camera = *context.Camera();
      std::vector<Canvas*> seen;
      std::copy_if(_canvases.Sorted().begin(), _canvases.Sorted().end(), std::back_inserter(seen),
                   [&](const Canvas* canvas) { return IsSeenBy(camera, *canvas); });
      std::stable_sort(seen.begin(), seen.end(), [&](const Canvas* a, const Canvas* b) {
        if (a->SortingOrder() != b->SortingOrder()) return a->SortingOrder() < b->SortingOrder();
        return a->DistanceFrom(camera) > b->DistanceFrom(camera);
      });
      const Matrix4 view = camera.ViewProjection();
      for (Canvas* canvas : seen) Draw(context, *canvas, view, true);
    });
  }

  void DrawOverScreen(RenderContext& context) override {
    if (!context.IsDrawn()) return;
    const Vector2 size = ScreenSize();
    const Matrix4 view = Matrix4::Orthographic(0, size.x, 0, size.y, -kOverlayDepth, kOverlayDepth);
    for (Canvas* canvas : _canvases.Sorted()) {
      if (IsOverlay(*canvas)) Draw(context, *canvas, view, false);
    }
  }

 private:
  static bool IsOverlay(const Canvas& canvas) { return canvas.Mode() != CanvasMode::World && !canvas.Camera(); }
  static bool IsSeenBy(const Camera& camera, const Canvas& canvas) {
    if (canvas.Mode() == CanvasMode::World) return camera.Shows(canvas.Owner().Layer());
    return canvas.Camera() == &camera;
  }
  static void Draw(RenderContext& context, Canvas& canvas, const Matrix4& view, bool depthTest) {
    context.Draw(canvas._drawing->Update(), view * canvas.Transform().LocalToWorld(), depthTest);
  }
  Canvases& _canvases;
};

Canvases& Canvases::Current() { return App::Current().Static<Canvases>(); }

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
  for (size_t i = 0; i < _all.size(); ++i) _all[i]->FitToScreen();
}

void Canvases::OrderChanged() {
  _sorted.clear();
  ++_revision;
}

void Canvases::ForEachShown(const std::function<void(Graphic&)>& function) {
  for (Canvas* canvas : std::vector(Sorted())) canvas->_drawing->ForEachShown(function);
}

const std::vector<Canvas*>& Canvases::Sorted() {
  if (!_sorted.empty()) return _sorted;
  std::copy_if(_all.begin(), _all.end(), std::back_inserter(_sorted),
               [](Canvas* canvas) { return canvas->IsSorted(); });
  std::stable_sort(_sorted.begin(), _sorted.end(),
                   [](const Canvas* a, const Canvas* b) { return a->_sortingOrder < b->_sortingOrder; });
  return _sorted;
}

}  // namespace engine
