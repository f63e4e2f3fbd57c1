/*
 * Helpers that start, pose and await animations, for a state of an Animator or the current clip of
 * a ClipPlayer. The waits are coroutines that look again in each frame and end quietly when their
 * Ref turns empty. The setters return the player they were given, and skip the clip's state when
 * there is no clip.
 */
#include "core/motion/AnimationHelper.h"

#include "engine/base/Waits.h"
#include "engine/motion/Animator.h"
#include "engine/motion/ClipPlayer.h"

namespace vantor {

engine::Task<> PlayAndWaitAnimationEnd(engine::Ref<engine::Animator> animator, std::string stateName, int layerIndex) {
  animator->Play(stateName, layerIndex);
  // Read at once, the animator could still report the state from before Play, and its other name
  // would end the wait.
  co_await engine::NextFrame();
  // Capturing by reference is fine here: the parameters are held by value in the coroutine's
  // frame, which outlives the wait.
  co_await engine::Until([&] {
    if (!animator) return true;
    const engine::AnimatorStateInfo state = animator->State(layerIndex);
    return !state.IsName(stateName) || state.normalizedTime >= 1;
  });
}

engine::Ref<engine::ClipPlayer> SetClip(engine::Ref<engine::ClipPlayer> animation,
                                        engine::Ptr<engine::AnimationClip> clip) {
  animation->SetClip(std::move(clip));
  return SetSpeed(animation, 1);
}

engine::Ref<engine::ClipPlayer> SetSpeed(engine::Ref<engine::ClipPlayer> animation, float speed) {
  if (animation->Clip()) animation->State()->speed = speed;
  return animation;
}

engine::Ref<engine::ClipPlayer> SetNormalizedTime(engine::Ref<engine::ClipPlayer> animation, float normalizedTime) {
  if (!animation->Clip()) return animation;
  engine::ClipState& state = *animation->State();
  state.SetNormalizedTime(normalizedTime);
  animation->Play();
  animation->Sample();
  // The rewind is why the time is set twice: first for the pose that Sample shows, then for the
  // next play.
  animation->Stop();  // goes back to the beginning
  state.SetNormalizedTime(normalizedTime);
  return animation;
}

engine::Ref<engine::ClipPlayer> SampleFrame(engine::Ref<engine::ClipPlayer> animation) {
  if (!animation->Clip()) return animation;
  const bool wasPlaying = animation->IsPlaying();
  animation->Play();
  animation->Sample();
  if (!wasPlaying) animation->Stop();
  return animation;
}

engine::Task<> PlayAsync(engine::Ref<engine::ClipPlayer> animation, engine::CancellationToken token) {
  if (!animation->Play()) co_return;
  // The player is tested before it is used, since it may have gone during the last frame. A
  // cancelled token throws out of the loop without touching the player.
  while (animation && animation->IsPlaying()) {
    token.ThrowIfCancellationRequested();
    co_await engine::NextFrame();
  }
}

}  // namespace vantor
