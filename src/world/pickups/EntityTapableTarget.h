#pragma once

#include "assets/pools/PoolableAssetReference.h"
#include "engine/interface/PointerEvents.h"
#include "entities/model/EntityComponent.h"

namespace vantor {

// A tap makes its entity the target of the train's guns.
class EntityTapableTarget : public EntityComponent, public engine::IPointerClickHandler {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnReset(bool isBeingDestroyed) override;
  void OnPointerClick(engine::PointerEvent&) override;

 private:
  PoolableAssetReference _selectedEffect;
};

}  // namespace vantor
