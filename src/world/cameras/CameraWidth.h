#pragma once

#include "engine/scene/Component.h"

namespace vantor {

// Its camera sees as much from left to right on tall screens as on those that pictures are made for, and more above and
// below.
class CameraWidth : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnLateFrame() override;

 private:
  float _fieldOfView = 0;  // on screens that aren't taller
  float _shown = 0;
};

}  // namespace vantor
