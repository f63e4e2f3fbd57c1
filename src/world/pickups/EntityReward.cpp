/*
 * Credits the parts of a pickup to the run and then ends its life. The pick-up event is listened
 * for from initialize to reset; the first one in a life pays out at once, and the reset waits
 * until the feedback has played.
 */
#include "world/pickups/EntityReward.h"

#include "engine/motion/FeedbackPlayer.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"
#include "entities/model/EntityEvents.h"

namespace vantor {

void EntityReward::Describe(engine::TypeBuilder& type) {
  type.Class<EntityReward>()
      .Base<EntityComponent>()
      .Field("_pickFeedback", &EntityReward::_pickFeedback)
      .Field("_rewardSource", &EntityReward::_rewardSource);
}

void EntityReward::OnInitialize() {
  Controller().InitializeParameter(EntityParameters::AMOUNT, 0);
  Controller().AddListener(this, &EntityReward::OnPickedUp);
  _picked = false;
}

void EntityReward::OnReset(bool) { Controller().RemoveListener(this, &EntityReward::OnPickedUp); }

namespace {

engine::Task<> Leave(VersionedEntityController pickup, engine::Ref<engine::FeedbackPlayer> feedback) {
  if (feedback) co_await engine::Settled(feedback->PlayAsync(feedback->Transform().Position()));
  // The entity may have ended otherwise during the feedback; its handle is then false and nothing
  // is raised.
  if (pickup) pickup->EventDispatcher()->Raise(DoResetEntityEvent{});
}

}  // namespace

void EntityReward::OnPickedUp(const PickUpEvent&) {
  // The entity stays while its feedback plays, so a further event in that time must not pay again.
  if (std::exchange(_picked, true)) return;
  const VersionedEntityController self(Controller());
  const float amount = Controller().GetParameterValue(EntityParameters::AMOUNT);
  _gameplayService->GameplayRewardController().PickTrainParts(amount, _rewardSource);
  Leave(self, _pickFeedback).Forget();
}

}  // namespace vantor
