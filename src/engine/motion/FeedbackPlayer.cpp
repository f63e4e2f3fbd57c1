/*
 * Runs a list of effects along one timeline, forwards or backwards. Play sets each effect to
 * Waiting or Over, Move advances the time once a frame, and MoveOne takes each effect through
 * OnPlay, OnProgress and OnEnd. End closes what still plays and settles the task of PlayAsync. The
 * hooks and the task's listeners may stop, restart or destroy the player, so the code pins itself,
 * counts its plays and changes its state before it calls out.
 */
#include "engine/motion/FeedbackPlayer.h"

#include <algorithm>

#include "engine/base/Event.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"

namespace engine {

namespace {

constexpr float kRounding = 1e-4f;  // by which the steps of frames may miss their sum

// One that fails doesn't keep the others from playing.
template <class F>
bool Guarded(F&& call) {
  try {
    call();
    return true;
  } catch (...) {
    LogCallbackError();
    return false;
  }
}

}  // namespace

void Feedback::Describe(TypeBuilder& type) {
  type.Class<Feedback>()
      .Field("label", &Feedback::label)
      .Field("active", &Feedback::active)
      .Field("delay", &Feedback::delay);
}

void FeedbackPlayer::Describe(TypeBuilder& type) {
  type.Class<FeedbackPlayer>()
      .Base<Component>()
      .Field("feedbacks", &FeedbackPlayer::feedbacks)
      .Field("direction", &FeedbackPlayer::_direction)
      .Field("playAutomatically", &FeedbackPlayer::playAutomatically)
      .Field("unscaled", &FeedbackPlayer::unscaled)
      .Operation("Play", static_cast<void (FeedbackPlayer::*)()>(&FeedbackPlayer::Play))
      .Operation("Stop", &FeedbackPlayer::Stop)
      .Operation("Reset", &FeedbackPlayer::Reset);
}

Vector3 FeedbackPlayer::Position() const { return Transform().Position(); }

// Null and inactive entries don't count, and an empty list gives 0, so such a play ends in its
// first frame.
float FeedbackPlayer::TotalDuration() const {
  float total = 0;
  for (const Ptr<Feedback>& feedback : feedbacks) {
    if (feedback && feedback->active) total = std::max(total, feedback->delay + feedback->Duration());
  }
  return total;
}

void FeedbackPlayer::Play(Vector3 position, float intensity, bool turned) {
  const Ptr<FeedbackPlayer> pin(this);
  // Taken out before Stop, so that End can't tell the listener of the old play while the new one
  // is only half set up.
  const auto replaced = std::exchange(_done, std::nullopt);
  Stop();
  _position = position;
  _intensity = intensity;
  // Turned flips the direction: BottomToTop and turned together run forwards.
  _isBackwards = (_direction == FeedbackDirection::BottomToTop) != turned;
  _elapsed = 0;
  // Lets Move and PlayAsync notice that another play began during a call they made.
  ++_plays;
  _stages.assign(feedbacks.size(), Stage::Waiting);
  for (size_t i = 0; i < feedbacks.size(); ++i) {
    if (!feedbacks[i] || !feedbacks[i]->active) {
      _stages[i] = Stage::Over;
    } else if (feedbacks[i]->IsLasting()) {
      // A lasting effect shows its first look at once, also during its delay; backwards that look
      // is the one at progress 1.
      Guarded([&] { feedbacks[i]->OnProgress(*this, _isBackwards ? 1 : 0); });
    }
  }
  _isPlaying = IsAlive() && IsEnabled() && Owner().IsActive();
  // Where the player counts as playing but isn't ready to move yet, OnEnable starts the movement.
  if (IsActiveAndEnabled()) StartMoving();
  if (replaced) replaced->TrySetCancelled();  // whoever hears of it may play again, or destroy the player
}

Task<> FeedbackPlayer::PlayAsync(Vector3 position, float intensity, bool turned) {
  const Ptr<FeedbackPlayer> pin(this);
  const int play = _plays + 1;
  Play(position, intensity, turned);
  // The listener of the play that was cut off may have begun another one inside Play. Then this
  // one is already replaced, and the source in _done belongs to the other.
  if (_plays != play) return Task<>::Cancelled();
  if (!_isPlaying) return Task<>::From();
  // Made after Play, which clears _done.
  _done.emplace();
  return _done->GetTask();
}

void FeedbackPlayer::Stop() {
  if (_isPlaying) End(false);
}

void FeedbackPlayer::Reset() {
  const Ptr<FeedbackPlayer> pin(this);
  // Stopping first lets the running effects get OnEnd before OnReset. Inactive effects are reset
  // too.
  Stop();
  for (const Ptr<Feedback>& feedback : feedbacks) {
    if (feedback) feedback->OnReset();
  }
}

void FeedbackPlayer::End(bool completed) {
  // Cleared before any hook runs, so a Stop from within OnEnd does nothing.
  _isPlaying = false;
  StopMoving();
  // The list is public and may have changed since Play sized the stages, so both lengths limit the
  // loop.
  for (size_t i = 0; i < std::min(_stages.size(), feedbacks.size()); ++i) {
    const Ptr<Feedback> feedback = feedbacks[i];
    // Effects that were still waiting go straight to Over and get no OnEnd, since they had no
    // OnPlay.
    if (std::exchange(_stages[i], Stage::Over) != Stage::Playing || !feedback) continue;
    Guarded([&] { feedback->OnEnd(*this); });
  }
  // Moved out of the member first, since a listener may start a play that needs it.
  if (const auto done = std::exchange(_done, std::nullopt)) completed ? done->TrySetResult() : done->TrySetCancelled();
}

void FeedbackPlayer::OnEnable() {
  if (playAutomatically && !_isPlaying) Play();
  if (_isPlaying) StartMoving();
}

void FeedbackPlayer::Move(const MotionStep& step) {
  const Ptr<FeedbackPlayer> pin(this);
  _elapsed += step.Seconds(unscaled);
  const float total = TotalDuration(), elapsed = static_cast<float>(_elapsed);
  // Backwards, a play of 0.3 seconds stands at 0.2 after its first frame of 0.1.
  const float time = _isBackwards ? total - elapsed : elapsed;
  const int play = _plays;
  for (size_t i = 0; i < std::min(_stages.size(), feedbacks.size()); ++i) {
    if (_stages[i] == Stage::Over) continue;
    const bool isRight = Guarded([&] { MoveOne(i, time); });
    if (!_isPlaying || _plays != play) return;  // stopped or begun anew by what was played
    // Marked only after the check above, as the stages may otherwise belong to a new play. A
    // failed effect gets no further calls in this one.
    if (!isRight) _stages[i] = Stage::Over;
  }
  if (elapsed >= total - kRounding) End(true);
}

void FeedbackPlayer::MoveOne(size_t index, float time) {
  // Held here, so the effect outlives its own hooks even if they take it off the list.
  const Ptr<Feedback> feedback = feedbacks[index];
  const float duration = feedback->Duration(), since = time - feedback->delay;
  if (_stages[index] == Stage::Waiting) {
    // Not due yet. Forwards it waits for its delay to pass, backwards for the time to come down to
    // its end.
    if (_isBackwards ? since > duration + kRounding : since < -kRounding) return;
    _stages[index] = Stage::Playing;
    feedback->OnPlay(*this);
  }
  const bool ends = _isBackwards ? since <= kRounding : since >= duration - kRounding;
  // OnPlay may have stopped the player, which has already called OnEnd for this effect.
  if (_stages[index] != Stage::Playing) return;
  // The last frame gets exactly 1 or 0, however far it overshot. An effect of duration 0 ends in
  // the frame it begins, so the division is not reached with 0.
  feedback->OnProgress(*this, ends ? (_isBackwards ? 0 : 1) : Clamp01(since / duration));
  if (!ends || _stages[index] != Stage::Playing) return;
  // Set before the call, so that a Stop inside OnEnd doesn't end it a second time.
  _stages[index] = Stage::Over;
  feedback->OnEnd(*this);
}

}  // namespace engine
