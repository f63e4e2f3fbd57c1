#pragma once

#include <string>

#include "engine/base/Cancellation.h"
#include "engine/base/Task.h"

namespace engine {
class AnimationClip;
class Animator;
class ClipPlayer;
}  // namespace engine

namespace vantor {

// Plays a state from its start and ends when it has played once, or another one has taken its place.
engine::Task<> PlayAndWaitAnimationEnd(engine::Ref<engine::Animator> animator, std::string stateName,
                                       int layerIndex = 0);

// Clips of a player that has a current one. Each call but the last gives the player back, so that they chain.

// With its speed back at 1.
engine::Ref<engine::ClipPlayer> SetClip(engine::Ref<engine::ClipPlayer> animation,
                                        engine::Ptr<engine::AnimationClip> clip);
engine::Ref<engine::ClipPlayer> SetSpeed(engine::Ref<engine::ClipPlayer> animation, float speed);
// Shows the pose at that time, 1 being the clip's end, and doesn't go on playing. The next play begins there.
engine::Ref<engine::ClipPlayer> SetNormalizedTime(engine::Ref<engine::ClipPlayer> animation, float normalizedTime);
// Shows the present pose now.
engine::Ref<engine::ClipPlayer> SampleFrame(engine::Ref<engine::ClipPlayer> animation);
// Ends when it no longer plays, or as cancelled; then it plays on.
engine::Task<> PlayAsync(engine::Ref<engine::ClipPlayer> animation, engine::CancellationToken token = {});

}  // namespace vantor
