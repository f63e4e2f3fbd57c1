/*
 * Sets the direction of a feedback player, shows its first pose, or plays it and waits. The
 * direction is kept in the player, so it has to be set before the play it is meant for.
 */
#include "core/motion/FeelHelper.h"

#include "engine/base/Waits.h"

using namespace engine;

namespace vantor {

Ref<FeedbackPlayer> TopToBottom(Ref<FeedbackPlayer> feedback) {
  feedback->SetDirection(FeedbackDirection::TopToBottom);
  return feedback;
}
Ref<FeedbackPlayer> BottomToTop(Ref<FeedbackPlayer> feedback) {
  feedback->SetDirection(FeedbackDirection::BottomToTop);
  return feedback;
}

Ref<FeedbackPlayer> SetInitialState(Ref<FeedbackPlayer> feedback, FeedbackDirection direction) {
  feedback->SetDirection(direction);
  return SetInitialState(std::move(feedback));
}
Ref<FeedbackPlayer> SetInitialState(Ref<FeedbackPlayer> feedback) {
  // Playing applies the beginning of the feedbacks, and stopping at once keeps them from running
  // on.
  feedback->Play();
  feedback->Stop();
  return feedback;
}

engine::Task<> PlayFeedbacksTask(Ref<FeedbackPlayer> feedback, engine::CancellationToken cancellationToken,
                                 engine::Vector3 position, float feedbacksIntensity, bool forceRevert) {
  if (cancellationToken.IsCancellationRequested() || !feedback) co_return;
  feedback->Play(position, feedbacksIntensity, forceRevert);
  // Cancelling is one of the conditions of the wait and throws nothing, so the caller must look at
  // the token to tell it from a finished play.
  co_await engine::Until(
      [&] { return !feedback || !feedback->IsPlaying() || cancellationToken.IsCancellationRequested(); });
}

}  // namespace vantor
