/*
 * Puts the canvas of its object into the world and turns it with the main camera in each frame.
 */
#include "entities/look/WorldSpaceUI.h"

#include "engine/interface/Canvas.h"
#include "engine/picture/Camera.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"

namespace vantor {

void WorldSpaceUI::Describe(engine::TypeBuilder& type) {
  type.Class<WorldSpaceUI>().Base<Component>().Field("_autoDestroyWithoutParent",
                                                     &WorldSpaceUI::_autoDestroyWithoutParent);
}

void WorldSpaceUI::OnWake() {
  const engine::Ref<engine::Canvas> canvas = Owner().Get<engine::Canvas>();
  if (!canvas) return;
  canvas->SetMode(engine::CanvasMode::World);
  canvas->SetCamera(engine::Camera::Main());
}

void WorldSpaceUI::OnFrame() {
  // Returns at once, since an object that is being destroyed needs no turning.
  if (_autoDestroyWithoutParent && Transform().Parent() == nullptr) return Destroy(&Owner());
  if (const engine::Ref<engine::Camera> camera = engine::Camera::Main()) {
    // Takes the camera's direction, not the way to the camera, so such canvases are all parallel
    // to the picture plane.
    Transform().SetRotation(engine::Quaternion::Look(camera->Transform().Forward()));
  }
}

}  // namespace vantor
