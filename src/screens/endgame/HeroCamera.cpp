/*
 * On start, makes a new camera through the camera manager and has it follow the locomotive at a
 * set distance, turned relative to the locomotive's heading.
 */
#include "screens/endgame/HeroCamera.h"

#include "core/services/GetService.h"
#include "engine/cameras/VirtualCamera.h"
#include "engine/types/Describe.h"
#include "entities/model/EntityService.h"
#include "run/train/EntityPlayer.h"
#include "run/train/WagonSpawnerView.h"
#include "world/cameras/CamerasManager.h"

namespace vantor {

void HeroCamera::Describe(engine::TypeBuilder& type) {
  type.Class<HeroCamera>()
      .Base<Component>()
      .Field("_distance", &HeroCamera::_distance)
      .Field("_direction", &HeroCamera::_direction);
}

void HeroCamera::OnStart() {
  const auto& cameras = _camerasManager.Cache();
  const EntityController* train = GetService<EntityService>()->TryGettingPlayerEntity();
  const auto player = train != nullptr ? train->GetEntityComponent<EntityPlayer>() : nullptr;
  // Without a camera manager, a player entity or a locomotive no camera is made.
  if (!cameras || !player || !player->WagonSpawnerView()->Locomotive()) return;
  const engine::Ref<engine::Transform> hero = player->WagonSpawnerView()->Locomotive()->DefaultVfxTransform();
  const auto camera = cameras->CreateAndPushNewCamera();
  camera->SetFollowTarget(hero);
  camera->SetDistance(_distance);
  camera->SetLeastDistance(0);
  // The yaw alone is taken, so a tilted locomotive doesn't tilt the view, and it is read once. A
  // course of 90 and a _direction of (10, 180, 0) give (10, 270, 0).
  const float course = hero->Rotation().ToEuler().y;
  camera->Transform().SetRotation(engine::Quaternion::FromEuler(_direction + engine::Vector3{0, course, 0}));
}

}  // namespace vantor
