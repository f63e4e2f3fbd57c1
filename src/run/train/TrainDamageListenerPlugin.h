/*
 * Narrows a hit on the train down to a single wagon, asking the EntityPlayer found on waking for
 * the wagons of the moment.
 */
#pragma once

#include "entities/look/DamageListener.h"

namespace vantor {

class EntityPlayer;

// Finds the wagon that was hit.
class TrainDamageListenerPlugin : public ADamageListenerPlugin {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnWake() override;
  void ProcessHit(const engine::Ray& hit, engine::Ray& hitNormal, engine::Ref<engine::SceneObject>& target) override;

 private:
  engine::Ref<EntityPlayer> _entityPlayer;
};

}  // namespace vantor
