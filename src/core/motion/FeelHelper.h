#pragma once

#include "engine/base/Cancellation.h"
#include "engine/motion/FeedbackPlayer.h"

// Each call but the last gives the player back, so that they chain.
namespace vantor {

engine::Ref<engine::FeedbackPlayer> TopToBottom(engine::Ref<engine::FeedbackPlayer> feedback);
engine::Ref<engine::FeedbackPlayer> BottomToTop(engine::Ref<engine::FeedbackPlayer> feedback);
// Shows how a play in the direction begins.
engine::Ref<engine::FeedbackPlayer> SetInitialState(engine::Ref<engine::FeedbackPlayer> feedback,
                                                    engine::FeedbackDirection direction);
engine::Ref<engine::FeedbackPlayer> SetInitialState(engine::Ref<engine::FeedbackPlayer> feedback);
constexpr engine::FeedbackDirection GetOppositeDirection(engine::FeedbackDirection direction) {
  return direction == engine::FeedbackDirection::TopToBottom ? engine::FeedbackDirection::BottomToTop
                                                             : engine::FeedbackDirection::TopToBottom;
}
// Plays, and ends when it no longer plays or the token is cancelled; then it plays on. A cancelled token and an absent
// player play nothing.
engine::Task<> PlayFeedbacksTask(engine::Ref<engine::FeedbackPlayer> feedback,
                                 engine::CancellationToken cancellationToken, engine::Vector3 position = {},
                                 float feedbacksIntensity = 1, bool forceRevert = false);

}  // namespace vantor
