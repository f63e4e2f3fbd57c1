#pragma once

#include <cstdint>

#include "engine/base/Math.h"
#include "engine/scene/Component.h"
#include "engine/types/Enum.h"

namespace engine {

class RenderTexture;

// What a camera finds where it begins to draw.
ENGINE_ENUM(CameraClear, Sky = 1, Color, Depth, Nothing);
// Base cameras draw for themselves. Overlay cameras draw on top of the base cameras in whose stacks they are.
ENGINE_ENUM(CameraKind, Base, Overlay);

// Looks along its object's forward direction. Screen points are in pixels of the screen from its lower left corner,
// viewport points in [0, 1]; their z is the distance in front of the camera.
class Camera : public Component {
 public:
  static void Describe(TypeBuilder& type);
  // Of objects with this tag the first one with an enabled camera has the main one; none when there isn't one.
  static constexpr std::string_view kMainTag = "MainCamera";
  static Ref<Camera> Main();

  CameraKind Kind() const noexcept { return _kind; }
  void SetKind(CameraKind kind) { _kind = kind; }
  // Cameras on top of this base camera, the lowest first.
  std::vector<Ref<Camera>>& Stack() noexcept { return _stack; }
  const std::vector<Ref<Camera>>& Stack() const noexcept { return _stack; }
  // Base cameras draw by this number, the lowest first.
  float Order() const noexcept { return _order; }
  void SetOrder(float order) { _order = order; }

  // A bit for each layer that it shows.
  int CullingMask() const noexcept { return _cullingMask; }
  void SetCullingMask(int mask) { _cullingMask = mask; }
  bool Shows(int layer) const noexcept { return (static_cast<uint32_t>(_cullingMask) >> layer & 1) != 0; }
  CameraClear ClearFlags() const noexcept { return _clearFlags; }
  void SetClearFlags(CameraClear flags) { _clearFlags = flags; }
  Color BackgroundColor() const noexcept { return _backgroundColor; }
  void SetBackgroundColor(Color color) { _backgroundColor = color; }

  // Without shadows it is drawn much faster: pictures of single things can do without.
  bool ShowsShadows() const noexcept { return _shadows; }
  void SetShowsShadows(bool on) { _shadows = on; }

  // The height of what it sees: an angle in degrees, or half a length when it is orthographic.
  float FieldOfView() const noexcept { return _fieldOfView; }
  void SetFieldOfView(float degrees) { _fieldOfView = degrees; }
  bool IsOrthographic() const noexcept { return _orthographic; }
  void SetOrthographic(bool on) { _orthographic = on; }
  float OrthographicSize() const noexcept { return _orthographicSize; }
  void SetOrthographicSize(float size) { _orthographicSize = size; }
  float NearClipPlane() const noexcept { return _near; }
  void SetNearClipPlane(float distance) { _near = distance; }
  float FarClipPlane() const noexcept { return _far; }
  void SetFarClipPlane(float distance) { _far = distance; }

  // What it draws into; none for the screen.
  const Ptr<RenderTexture>& TargetTexture() const noexcept { return _targetTexture; }
  void SetTargetTexture(Ptr<RenderTexture> texture);
  // Of the screen or its texture.
  int PixelWidth() const;
  int PixelHeight() const;
  float Aspect() const { return static_cast<float>(PixelWidth()) / static_cast<float>(PixelHeight()); }

  Matrix4 WorldToCamera() const;
  Matrix4 Projection() const;
  Matrix4 ViewProjection() const { return Projection() * WorldToCamera(); }

  Vector3 WorldToViewportPoint(Vector3 world) const;
  Vector3 ViewportToWorldPoint(Vector3 viewport) const;
  Vector3 WorldToScreenPoint(Vector3 world) const { return ToScreen(WorldToViewportPoint(world)); }
  Vector3 ScreenToWorldPoint(Vector3 screen) const { return ViewportToWorldPoint(ToViewport(screen)); }
  Vector3 ViewportToScreenPoint(Vector3 viewport) const { return ToScreen(viewport); }
  // Begins on the near plane.
  Ray ViewportPointToRay(Vector3 viewport) const;
  Ray ScreenPointToRay(Vector3 screen) const { return ViewportPointToRay(ToViewport(screen)); }

  void OnEnable() override;
  void OnDisable() override;

 private:
  Vector3 ToScreen(Vector3 viewport) const;
  Vector3 ToViewport(Vector3 screen) const;
  Vector2 HalfSizeAt(float distance) const;

  CameraKind _kind = CameraKind::Base;
  std::vector<Ref<Camera>> _stack;
  float _order = 0;
  int _cullingMask = -1;
  CameraClear _clearFlags = CameraClear::Sky;
  Color _backgroundColor{0.2f, 0.3f, 0.45f, 1};
  bool _shadows = true;
  float _fieldOfView = 60;
  bool _orthographic = false;
  float _orthographicSize = 5;
  float _near = 0.3f, _far = 1000;
  Ptr<RenderTexture> _targetTexture;
};

}  // namespace engine
