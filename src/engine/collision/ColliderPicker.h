#pragma once

#include "engine/content/LayerMask.h"
#include "engine/scene/Component.h"

namespace engine {

class HitTester;

// On a camera: pointers reach the objects whose colliders it shows. Those of other layers neither take nor hide
// anything.
class ColliderPicker : public Component {
 public:
  static void Describe(TypeBuilder& type);
  void SetLayers(LayerMask layers) { _layers = layers; }

  void OnEnable() override;
  void OnDisable() override;

 private:
  class Tester;
  LayerMask _layers = kAllLayers;
  Ptr<HitTester> _tester;
};

}  // namespace engine
