#pragma once

#include "framework/managers/Managers.h"

namespace vantor {

class CamerasManager;

// Marks an element of the interface whose place on the screen is where the camera shall show the train.
class UICameraAnchor : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnEnable() override { Register(); }
  void OnStart() override { Register(); }  // the manager may have come later
  void OnDisable() override;

  engine::Vector2 GetCameraOffset() const;  // as viewport points are

 private:
  void Register();
  CachedManager<CamerasManager> _managers;
};

// Moves the picture of the current camera to the last anchor that can be seen. Offsets are viewport points, from the
// lower left corner.
class UICameraAnchors : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnFrame() override;

  void Init(CamerasManager& camerasManager);
  engine::Vector2 Offset() const;
  void SetOffset(engine::Vector2 offset);
  engine::Vector2 GetTarget() const;

  void Register(UICameraAnchor& anchor);
  void Unregister(UICameraAnchor& anchor);

 private:
  engine::Vector2 _defaultOffset{0.5f, 0.5f};
  float _smoothTime = 0.1f;
  bool _ignoreX = false;

  engine::Vector2 _offsetSpeed;
  std::vector<engine::Ref<UICameraAnchor>> _adjusters;
  engine::Ref<CamerasManager> _camerasManager;
};

}  // namespace vantor
