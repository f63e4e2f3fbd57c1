/*
 * Sets the direction of feedback players, brings them to their starting state, and plays them as a
 * task that can be awaited.
 */
#include "core/helpers/FeelHelper.h"

#include "engine/base/Waits.h"

namespace Game::Core::Helpers::FeelHelper {

Player TopToBottom(Player feedback) {
  feedback->SetDirection(FeedbackDirection::TopToBottom);
  return feedback;
}
Player BottomToTop(Player feedback) {
  feedback->SetDirection(FeedbackDirection::BottomToTop);
  return feedback;
}

Player SetInitialState(Player feedback, FeedbackDirection direction) {
  feedback->SetDirection(direction);
  // The direction has to be set before this, as the other overload plays at once.
  return SetInitialState(std::move(feedback));
}
Player SetInitialState(Player feedback) {
  feedback->Play();
  feedback->Stop();
  return feedback;
}

engine::Task<> PlayFeedbacksTask(Player feedback, engine::CancellationToken cancellationToken, engine::Vector3 position,
                                 float feedbacksIntensity, bool forceRevert) {
  if (cancellationToken.IsCancellationRequested() || !feedback) co_return;
  feedback->Play(position, feedbacksIntensity, forceRevert);
  // The player may be destroyed during the wait, so each test looks at the reference before it
  // asks whether it plays.
  co_await engine::Until(
      [&] { return !feedback || !feedback->IsPlaying() || cancellationToken.IsCancellationRequested(); });
}

}  // namespace Game::Core::Helpers::FeelHelper
