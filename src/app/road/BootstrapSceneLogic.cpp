/*
 * Sets the frame rate and time scale, then loads scene 1 and switches itself off. With
 * waitForDebugger set, OnStart leaves the loading to OnFrame, which waits for a press.
 */
#include "app/road/BootstrapSceneLogic.h"

#include "engine/base/App.h"
#include "engine/input/Input.h"
#include "engine/scene/Scene.h"
#include "engine/types/Describe.h"

namespace vantor {

void BootstrapSceneLogic::Describe(engine::TypeBuilder& type) {
  type.Class<BootstrapSceneLogic>("Zelkor.GameLoading.BootstrapSceneLogic")
      .Base<engine::Component>()
      .Field("waitForDebugger", &BootstrapSceneLogic::waitForDebugger);
}

void BootstrapSceneLogic::OnStart() {
  engine::Time().targetFrameRate = 60;
  // A scale left from before, such as 0.5, would otherwise carry over.
  engine::Time().timeScale = 1;
  if (!waitForDebugger) LoadPersistentScene();
}

void BootstrapSceneLogic::OnFrame() {
  if (engine::Input::Current().WasAnythingPressed()) LoadPersistentScene();
}

void BootstrapSceneLogic::LoadPersistentScene() {
  engine::SceneWorld::Current().Load(1);
  // Keeps a later press from loading the scene again.
  SetEnabled(false);
}

}  // namespace vantor
