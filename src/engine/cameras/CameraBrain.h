#pragma once

#include "engine/base/Math.h"
#include "engine/scene/Component.h"

namespace engine {

class VirtualCamera;

// Shows virtual cameras through the real camera of its object. Another one takes over smoothly: what was seen last
// moves along with it, and turns into its view.
class CameraBrain : public Component {
 public:
  static void Describe(TypeBuilder& type);

  // The one that it shows; none while there is none to show. Then the real camera stays as it is.
  const Ref<VirtualCamera>& LiveCamera() const noexcept { return _live; }
  bool IsBlending() const noexcept { return _passed < _blendTime; }

  void OnLateFrame() override;

 private:
  struct View {
    Vector3 position;
    Quaternion rotation;
    float fieldOfView = 0;
  };

  float _blendTime = 1;
  Ref<VirtualCamera> _live;
  bool _hasShown = false;
  float _passed = 1e9f;
  View _shown;       // without what shakes it
  View _difference;  // from the live camera to what was seen before it
};

}  // namespace engine
