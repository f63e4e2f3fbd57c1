/*
 * Plays one clip at a time on its object, with a ClipState per name that keeps the clip's time.
 * Play binds the poser and starts the movement, Move advances the time and shows the pose, and End
 * puts everything back. Those who wait through PlayAsync share one completion, which succeeds when
 * a clip that plays once reaches its end and is cancelled when it is stopped or replaced. Telling
 * them may run code that calls back into the player, so its own state is settled first.
 */
#include "engine/motion/ClipPlayer.h"

#include <algorithm>

#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"

namespace engine {

void ClipPlayer::Describe(TypeBuilder& type) {
  type.Class<ClipPlayer>()
      .Base<Component>()
      .Field("clip", &ClipPlayer::_clip)
      .Field("clips", &ClipPlayer::_clips)
      .Field("playAutomatically", &ClipPlayer::playAutomatically)
      .Field("startTime", &ClipPlayer::startTime)
      .Field("unscaled", &ClipPlayer::unscaled);
}

void ClipPlayer::AddClip(Ptr<AnimationClip> clip, std::string name) {
  if (!clip) throw ArgumentNullError("clip");
  if (name.empty()) name = clip->Name();
  const auto same =
      std::find_if(_states.begin(), _states.end(), [&](const auto& state) { return state->name == name; });
  // Taken out before Stop, which would otherwise cancel it while the old state is still listed.
  // Stop itself must come before the erasure, or _playing would point to a destroyed state.
  std::optional<TaskCompletionSource<>> replaced;
  if (same != _states.end()) {
    if ((*same)->Clip() == clip) return;
    if (_playing == same->get()) {
      replaced = std::exchange(_done, std::nullopt);
      Stop();
    }
    _states.erase(same);
  }
  _states.push_back(std::make_unique<ClipState>(std::move(name), std::move(clip)));
  if (replaced) replaced->TrySetCancelled();
}

ClipState* ClipPlayer::State(std::string_view name) {
  for (const auto& state : _states) {
    if (name.empty() ? state->Clip() == _clip : state->name == name) return state.get();
  }
  // Authored clips get their state at first use.
  if (_clip && (name.empty() || _clip->Name() == name)) {
    AddClip(_clip);
    return _states.back().get();
  }
  for (const Ptr<AnimationClip>& clip : _clips) {
    if (!clip || name.empty() || clip->Name() != name) continue;
    AddClip(clip);
    return _states.back().get();
  }
  return nullptr;
}

bool ClipPlayer::Play(std::string_view name) {
  ClipState* state = State(name);
  if (state == nullptr) return false;
  // The clip that already plays goes on from where it is instead of starting over.
  if (_playing == state) return true;
  const auto replaced = std::exchange(_done, std::nullopt);
  Stop();
  _playing = state;
  _isFresh = true;
  _poser.Bind(state->play, Transform());
  // While switched off, the choice is only remembered; OnEnable then starts the movement.
  if (IsActiveAndEnabled()) StartMoving();
  if (replaced) replaced->TrySetCancelled();  // whoever hears of it may play something else, or destroy the player
  return true;
}

Task<> ClipPlayer::PlayAsync(std::string_view name) {
  const Ptr<ClipPlayer> pin(this);
  if (!Play(name) || !IsPlaying()) return Task<>::From();
  // Cancelling the former waiters within Play may have started another clip, which this caller
  // didn't ask for.
  if (_playing != State(name)) return Task<>::Cancelled();
  if (!_done) _done.emplace();
  return _done->GetTask();
}

bool ClipPlayer::IsPlaying() const { return _playing != nullptr && IsEnabled() && Owner().IsActive(); }

void ClipPlayer::Stop() { End(false); }

void ClipPlayer::End(bool completed) {
  StopMoving();
  if (ClipState* state = std::exchange(_playing, nullptr)) state->time = 0;
  // Comes last, with _done already emptied, so that a waiter may start the next clip at once.
  if (const auto done = std::exchange(_done, std::nullopt)) completed ? done->TrySetResult() : done->TrySetCancelled();
}

void ClipPlayer::Sample() {
  if (_playing == nullptr) return;
  const AnimationClip& clip = *_playing->Clip();
  _poser.Sample(_playing->play, clip.TimeAt(_playing->time, clip.wrap));
  _poser.Write();
}

void ClipPlayer::OnEnable() {
  if (playAutomatically && _playing == nullptr && Play()) _playing->time = startTime;
  if (_playing != nullptr) StartMoving();
}

void ClipPlayer::Move(const MotionStep& step) {
  const Ptr<ClipPlayer> pin(this);
  ClipState& state = *_playing;
  const Ptr<AnimationClip> clip = state.Clip();
  const double length = clip->Length(), change = step.Seconds(unscaled) * state.speed;
  const double before = state.time;
  state.time += change;
  const bool once = clip->wrap == WrapMode::Once;
  // The small tolerance ends a clip of 0.4 s at 0.39995 too, when added frame times fall just
  // short, instead of a frame later. At speed 0 it doesn't end.
  const bool ends = once && (state.speed < 0 ? state.time <= 1e-4 : state.speed > 0 && state.time >= length - 1e-4);
  if (once) state.time = ends ? (state.speed < 0 ? 0 : length) : std::clamp(state.time, 0.0, length);
  const double now = state.time;
  Sample();
  if (_playing == &state) clip->CallEvents(Transform(), before, now, clip->wrap, std::exchange(_isFresh, false));
  // An event may have stopped this clip or started another, which End would then cut off.
  if (ends && _playing == &state) End(true);
}

}  // namespace engine
