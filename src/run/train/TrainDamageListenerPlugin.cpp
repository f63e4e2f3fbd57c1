/*
 * Turns a hit on the train as a whole into a hit on one of its wagons. After the base class has
 * filled in target and normal, the line of the hit is cast against the colliders of the wagons
 * that the EntityPlayer's spawner holds now, and the nearest surface decides both.
 */
#include "run/train/TrainDamageListenerPlugin.h"

#include "engine/collision/Collider.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"
#include "run/train/EntityPlayer.h"
#include "run/train/WagonSpawnerView.h"

namespace vantor {

void TrainDamageListenerPlugin::Describe(engine::TypeBuilder& type) {
  type.Class<TrainDamageListenerPlugin>().Base<ADamageListenerPlugin>().Requires<EntityPlayer>();
}

void TrainDamageListenerPlugin::OnWake() { _entityPlayer = Get<EntityPlayer>(); }

// The nearest one on the line of the hit; one that misses all wagons counts for the first.
void TrainDamageListenerPlugin::ProcessHit(const engine::Ray& hit, engine::Ray& hitNormal,
                                           engine::Ref<engine::SceneObject>& target) {
  constexpr float kFarOutside = 100;
  ADamageListenerPlugin::ProcessHit(hit, hitNormal, target);
  // Starting 100 units back lets a hit from inside a wagon meet its outer side: x 0.5 going left
  // starts at 100.5.
  const engine::Ray probe{hit.origin - hit.direction * kFarOutside, hit.direction};
  float best = engine::kAnyDistance;
  for (const engine::Ref<WagonView>& wagon : _entityPlayer->WagonSpawnerView()->Wagons()) {
    if (!wagon) continue;
    const auto surface = wagon->Collider()->Raycast(probe);
    // While the target is still the train, the first wagon takes it even if missed.
    if (target == &Owner() || (surface && surface->distance < best)) target = &wagon->Owner();
    if (!surface || surface->distance >= best) continue;
    best = surface->distance;
    hitNormal = {surface->point, surface->normal};
  }
}

}  // namespace vantor
