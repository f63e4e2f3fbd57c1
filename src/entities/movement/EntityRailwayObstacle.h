#pragma once

#include "entities/model/Effect.h"
#include "entities/model/EntityComponent.h"

namespace engine {
class FeedbackPlayer;
}

namespace vantor {

struct PickUpEvent;

// Stands on the track until the train ploughs through it. How much that costs the train, and how it looks, depends on
// how much of it is left.
class EntityRailwayObstacle : public EntityComponent {
 public:
  struct HealthRangeConfig {
    static void Describe(engine::TypeBuilder& type);

    float minHealthFraction = 0;
    float damageFractionToImpactor = 0;         // of the obstacle's DAMAGE
    float speedDecreaseFractionToImpactor = 0;  // of the train's speed
    engine::Ptr<EffectDefinitionSO> appliedEffect;
    engine::Ref<engine::SceneObject> currentVisual;  // shown in this range alone
    engine::Ref<engine::FeedbackPlayer> rangeDecreasedFeedback;
    PoolableAssetReference rangeDecreasedVfx, collisionVfx;
  };
  static void Describe(engine::TypeBuilder& type);

  void OnWake() override;
  void OnInitialize() override;
  void OnReset(bool isBeingDestroyed) override;

 private:
  void OnPickedUp(const PickUpEvent& event);
  void OnHealthChanged(const EntityParameterDTO& change);
  int FindRange();
  void UpdateCurrentState(bool suppressFeedback);
  void HandleImpactor(const HealthRangeConfig& range, EntityController& train);

  std::vector<HealthRangeConfig> _healthRanges;  // the lowest first
  int _currentHealthRangeIndex = -1;
  bool _hasCollided = false;
};

}  // namespace vantor
