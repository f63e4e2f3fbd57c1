#pragma once

#include <functional>

#include "engine/scene/Component.h"

namespace engine {
class Camera;
class VirtualCamera;
}  // namespace engine

namespace vantor {

// Makes a camera of a scene known to the camera service, while it is switched on. The camera is a real one, a virtual
// one, or both.
class CameraHandle : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnWake() override;
  void OnEnable() override;
  void OnDisable() override;

  const std::string& CameraName() const noexcept { return _cameraName; }
  const engine::Ref<engine::Camera>& Camera() const noexcept { return _camera; }
  const engine::Ref<engine::VirtualCamera>& VirtualCamera() const noexcept { return _virtualCamera; }
  bool IsMainCamera() const;
  bool IsUICamera() const noexcept { return _isUICamera; }
  bool IsAdditive() const noexcept { return _isAdditive; }
  int AdditivePriority() const noexcept { return _additivePriority; }

  // Of the virtual camera; -1 without one.
  int Priority() const;
  void SetPriority(int priority);
  // The scale of what the virtual camera sees, else the real one's angle or size.
  float ZoomValue() const;
  void SetZoomValue(float value);
  void EnableCamera(bool enable);

  // Comes to the value within so many seconds.
  void Zoom(float value, float time, std::function<void()> onFinished = {});
  // A virtual camera trembles so many times a second. Another one jolts, and rests for `frequency` seconds between.
  void Shake(float time, float amplitude, float frequency);

 private:
  engine::Task<> Register();
  engine::Task<> RunZoom(float value, float time, std::function<void()> onFinished);
  engine::Task<> Tremble(float time, float amplitude, float frequency);
  engine::Task<> Jolt(float time, float amplitude, float pause);

  bool _isUICamera = false;
  bool _isAdditive = false;
  int _additivePriority = 0;
  std::string _cameraName;  // its object's unless told
  engine::Ref<engine::Camera> _camera;
  engine::Ref<engine::VirtualCamera> _virtualCamera;
};

}  // namespace vantor
