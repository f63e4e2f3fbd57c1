/*
 * Adds the camera components to the current type registry in one call; GroupTarget isn't among
 * them.
 */
#include "engine/cameras/CameraBrain.h"
#include "engine/cameras/CameraImpulse.h"
#include "engine/cameras/TargetGroup.h"
#include "engine/cameras/VirtualCamera.h"
#include "engine/types/Describe.h"

namespace engine {

void RegisterCamerasTypes() { TypeRegistry::Current().Add<CameraBrain, CameraImpulse, TargetGroup, VirtualCamera>(); }

}  // namespace engine
