#pragma once

#include "engine/scene/SceneObject.h"

namespace vantor {

class FPSCounter;
class MemoryConsumption;

// What of the developer tools is seen over the game.
class UtilityFunctions : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  void Apply();
  bool ClosesAfterInvokingMethod() const;
  void SetClosesAfterInvokingMethod(bool closes);

  void OnWake() override;
  void OnStart() override { Apply(); }

 private:
  engine::Ref<engine::SceneObject> console;  // the tab that opens the editor
  engine::Ref<FPSCounter> fpsCounter;
  engine::Ref<MemoryConsumption> memoryConsumption;
  bool showConsole = false, showFPS = false, showFrameTiming = false, showMemory = false;
};

}  // namespace vantor
