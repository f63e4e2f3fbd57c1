/*
 * Turns a press on the screen into a tag on one enemy. Each frame checks whether the pointer has
 * just gone down, sends a ray from the main camera through that place, and hands the point it hits
 * to OnTap, which tags the enemy closest to that point.
 */
#include "world/scenery/TargetSelectorView.h"

#include "engine/collision/CollisionWorld.h"
#include "engine/input/Input.h"
#include "engine/picture/Camera.h"
#include "engine/types/Describe.h"

namespace vantor {

void TargetSelectorView::Describe(engine::TypeBuilder& type) {
  type.Class<TargetSelectorView>().Base<engine::Component>();
}

void TargetSelectorView::OnFrame() {
  const engine::Pointer& pointer = engine::Input::Current().CurrentPointer();
  const auto camera = engine::Camera::Main();
  // Began limits this to the start of a press, so holding the pointer does not select again.
  if (pointer.phase != engine::PointerPhase::Began || !camera) return;
  const engine::Ray ray = camera->ScreenPointToRay({pointer.position.x, pointer.position.y, 0});
  if (const auto hit = engine::CollisionWorld::Current().Raycast(ray)) OnTap(hit->point);
}

void TargetSelectorView::OnTap(engine::Vector3 point) const {
  if (EntityController* enemy = GetClosestEnemyToTap(point)) enemy->Tags().Add(EntityTags::target_override);
}

EntityController* TargetSelectorView::GetClosestEnemyToTap(engine::Vector3 point) const {
  EntityController* closest = nullptr;
  float least = std::numeric_limits<float>::infinity();
  for (EntityController& enemy : _entityService->GetControllers(EEntityGroup::ENEMY)) {
    // Squared lengths sort the same way as lengths and spare the root.
    const float distance = (enemy.Transforms().root->Position() - point).SquaredLength();
    // Of two enemies at the same distance the first one stays. Without enemies the result is null.
    if (distance >= least) continue;
    closest = &enemy;
    least = distance;
  }
  return closest;
}

}  // namespace vantor
