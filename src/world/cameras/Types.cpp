/*
 * Puts the types of this folder into the engine's current type registry with a single call,
 * UICameraAnchor and EditorCamera along with the larger ones.
 */
#include "engine/types/Type.h"
#include "world/cameras/CameraHandle.h"
#include "world/cameras/CameraService.h"
#include "world/cameras/CameraTargeting.h"
#include "world/cameras/CameraWidth.h"
#include "world/cameras/CamerasManager.h"
#include "world/cameras/UICameraAnchors.h"

namespace vantor {

void RegisterWorldCamerasTypes() {
  engine::TypeRegistry::Current()
      .Add<CameraService, CameraHandle, CameraTargeting, CameraWidth, CamerasManager, UICameraAnchors, UICameraAnchor,
           EditorCamera>();
}

}  // namespace vantor
