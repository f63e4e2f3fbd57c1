#pragma once

#include "engine/base/Cancellation.h"
#include "engine/motion/FeedbackPlayer.h"

// Each call but the last gives the player back, so that they chain.
namespace Game::Core::Helpers::FeelHelper {

using engine::FeedbackDirection;
using Player = engine::Ref<engine::FeedbackPlayer>;

Player TopToBottom(Player feedback);
Player BottomToTop(Player feedback);
// Shows how a play in the direction begins.
Player SetInitialState(Player feedback, FeedbackDirection direction);
Player SetInitialState(Player feedback);
constexpr FeedbackDirection GetOppositeDirection(FeedbackDirection direction) {
  return direction == FeedbackDirection::TopToBottom ? FeedbackDirection::BottomToTop : FeedbackDirection::TopToBottom;
}
// Plays, and ends when it no longer plays or the token is cancelled; then it plays on. A cancelled token and an absent
// player play nothing.
engine::Task<> PlayFeedbacksTask(Player feedback, engine::CancellationToken cancellationToken,
                                 engine::Vector3 position = {}, float feedbacksIntensity = 1, bool forceRevert = false);

}  // namespace Game::Core::Helpers::FeelHelper
