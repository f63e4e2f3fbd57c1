#pragma once

#include "entities/model/EntityComponent.h"
#include "world/gameplay/GameplayService.h"

namespace engine {
class FeedbackPlayer;
}

namespace vantor {

struct PickUpEvent;

// A pickup that holds parts: as many as its AMOUNT. It goes when its feedback has played.
class EntityReward : public EntityComponent {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnInitialize() override;
  void OnReset(bool isBeingDestroyed) override;

 private:
  void OnPickedUp(const PickUpEvent&);

  engine::Ref<engine::FeedbackPlayer> _pickFeedback;
  IngameRewardSource _rewardSource = IngameRewardSource::Way;
  CachedService<GameplayService> _gameplayService;
  bool _picked = false;
};

}  // namespace vantor
