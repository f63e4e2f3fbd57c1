#pragma once

#include "engine/scene/Component.h"

namespace vantor {

// The first step of the program: goes on to the persistent scene.
class BootstrapSceneLogic : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnStart() override;
  void OnFrame() override;

 private:
  void LoadPersistentScene();
  bool waitForDebugger = false;  // goes on only when something is pressed
};

}  // namespace vantor
