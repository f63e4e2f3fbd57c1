#pragma once

#include "framework/managers/Managers.h"

namespace vantor {

class CamerasManager;

// Brings the camera to the face of the locomotive. Together with a UICameraAnchor, that is where its element is.
class HeroCamera : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnStart() override;

 private:
  float _distance = 20;
  engine::Vector3 _direction;  // Euler angles, against that in which the train goes
  CachedManager<CamerasManager> _camerasManager;
};

}  // namespace vantor
