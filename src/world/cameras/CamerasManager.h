#pragma once

#include "entities/simulation/SimulationService.h"
#include "framework/managers/Managers.h"

namespace engine {
class CameraBrain;
class VirtualCamera;
struct Pointer;
}  // namespace engine

namespace vantor {

class CameraTargeting;
class UICameraAnchor;
class UICameraAnchors;

// Turns and zooms the camera of a run, as the player wants it. Other cameras can take over for a while: the last one
// that came is moved in their place.
class CamerasManager : public AManager {
 public:
  static void Describe(engine::TypeBuilder& type);
  CamerasManager();
  void OnWake() override;
  void OnStart() override;
  void OnFrame() override;

  // While the token lives the camera keeps its view, whatever the player does.
  engine::Ptr<IToken> PauseCamera() { return _pauseTokenFactory.RequestToken(); }

  // None when all cameras are gone or switched off.
  engine::Ref<engine::VirtualCamera> CurrentCamera() const;
  // Another one, which begins with the present view. It belongs to the scene until it is popped.
  engine::Ref<engine::VirtualCamera> CreateAndPushNewCamera();
  // The camera below takes the view over. The last one stays.
  void PopAndDestroyCamera();

  // The least and the greatest distance from the train, by its length.
  engine::Vector2 GetZoomRange() const;
  void SetZoom(float distance, bool forceClamp) const;
  void ZoomCamera(float increment) const;  // closer by so many metres
  void ClampZoom() const;
  void PanCamera(engine::Vector2 newPanPosition);

  void RegisterCameraOffsetAdjuster(UICameraAnchor& anchor);
  void UnregisterCameraOffsetAdjuster(UICameraAnchor& anchor);

 private:
  // A train that grows or loses a part is seen at the same share of its range.
  void FollowZoomRange(float seconds);
  void RemoveEmptyCameras();
  void AdoptLiveCamera();
  void Push(engine::Ref<engine::VirtualCamera> camera);
  void StopInput();
  void HandleInput();
  void NoteBeginning(const engine::Pointer& pointer);
  bool BeganOverUI(const engine::Pointer& pointer) const;
  void HandlePan(const engine::Pointer& pointer);

  engine::Ref<engine::VirtualCamera> _virtualCamera;
  float _panSpeed = 0.1f, _zoomSpeed = 0.1f;
  float _maxVerticalAngle = 80, _minVerticalAngle = 10;
  float _smoothTime = 0.1f;
  float _initialZoomFraction = 0;
  engine::Vector2 _minMaxZoomForSmallTrain, _minMaxZoomForBigTrain;
  int _smallTrainSize = 0, _bigTrainSize = 0;
  engine::Vector2 _zoomRange;
  float _zoomToGo = 0;  // in metres
  bool _autoPanningEnabled = true;
  float _autoPanDelay = 3, _autoPanSpeed = 10;

  engine::Ref<CameraTargeting> _cameraTargeting;
  engine::Ref<UICameraAnchors> _uiCameraAnchors;
  engine::Ref<engine::CameraBrain> _brain;
  std::vector<engine::Ref<engine::VirtualCamera>> _cameras;  // the last one is the current one
  engine::Vector2 _lastPanPosition;
  std::vector<int> _fingersOverUI;  // those whose last press began there
  int _panFingerId = 0;
  bool _isPanning = false, _isZooming = false;
  engine::Vector3 _targetRotation;
  engine::Quaternion _currentAngularVelocity{0, 0, 0, 0};
  float _timeSinceLastInput = 0;
  CachedService<SimulationService> _simulationService;
  TokenFactory _pauseTokenFactory;
};

// On a camera that only serves to edit scenes: it isn't there in the game.
class EditorCamera : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnWake() override;
};

}  // namespace vantor
