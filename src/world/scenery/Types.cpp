/*
 * Registers the shaders and then the types of the scenery code.
 */
#include "engine/types/Type.h"
#include "world/scenery/CustomDirectionalLight.h"
#include "world/scenery/PlayerSilhouetteSO.h"
#include "world/scenery/RenderingService.h"
#include "world/scenery/SceneHelpers.h"
#include "world/scenery/TargetSelectorView.h"
#include "world/scenery/ZelkorImpostor.h"

namespace vantor {

void RegisterWorldSceneryTypes() {
  // A SilhouetteRenderFeature makes its material by shader name as soon as it is constructed, so
  // the shader is registered before the type that content can create.
  SilhouetteRenderFeature::RegisterShader();
  ZelkorImpostor::RegisterShader();
  engine::TypeRegistry::Current()
      .Add<RenderingService, CustomDirectionalLight, PlayerSilhouetteSO, PlayerSilhouetteToken, SilhouetteRenderFeature,
           TargetSelectorView, RandomizeRotation, BridgeView, DebugGameObject, CanvasRebuildLogger, ZelkorImpostorSO,
           ZelkorImpostorSettingsSO, ZelkorImpostor>();
}

}  // namespace vantor
