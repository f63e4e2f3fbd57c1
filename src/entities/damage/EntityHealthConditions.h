#pragma once

#include "assets/pools/PoolableAssetInstance.h"
#include "entities/model/EntityComponent.h"
#include "framework/events/EventDispatcherService.h"

namespace engine {
class FeedbackPlayer;
}

namespace vantor {

// Shows how much health an entity has left: feedbacks and effects for parts of it, and for the train a look of the
// screen.
class EntityHealthConditions : public EntityComponent {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnInitialize() override;
  void OnReset(bool isBeingDestroyed) override;

 private:
  struct HealthRange {
    static void Describe(engine::TypeBuilder& type);
    void SetActive(bool on);

    engine::Vector2 healthRange;  // from and to which part of the health, both included
    engine::Ref<engine::FeedbackPlayer> feedback;
    PoolableAssetReference particleSystemReference;
    engine::Ref<engine::Transform> particleSystemParent;
    float lowHealthOverlayVisibility = 0;
    engine::Ptr<PoolableAssetInstance> particleSystem;
    bool isActive = false;
  };
  void OnHealthChanged(const EntityParameterDTO& change);

  std::vector<HealthRange> _healthRanges;
  float _previousLowHealthOverlayVisibility = 0;
  CachedService<EventDispatcherService> _eventDispatcher;
};

}  // namespace vantor
