#pragma once

#include "assets/pools/PoolableAssetReference.h"
#include "entities/model/EntityComponent.h"

namespace engine {
class Beam;
}

namespace vantor {

struct TargetingEvent;

// Shows whom a weapon without shots strikes: one of its beams reaches to each of them.
class StrikeBeams : public EntityComponent {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnInitialize() override;
  void OnReset(bool isBeingDestroyed) override;

 private:
  void OnStrike(const TargetingEvent& event);

  std::vector<engine::Ref<engine::Beam>> _beams;  // as many as it strikes at once
  PoolableAssetReference _impactVFX;
  size_t _next = 0;
};

}  // namespace vantor
