#pragma once

#include <string>

#include "engine/base/Cancellation.h"
#include "engine/base/Task.h"

namespace engine {
class AnimationClip;
class Animator;
class ClipPlayer;
}  // namespace engine

namespace Zelkor::Extensions::AnimatorUtils {

// Plays a state from its start and ends when it has played once, or another one has taken its place.
engine::Task<> PlayAndWaitAnimationEnd(engine::Ref<engine::Animator> animator, std::string stateName,
                                       int layerIndex = 0);

}  // namespace Zelkor::Extensions::AnimatorUtils

// Clips of a player that has a current one. Each call but the last gives the player back, so that they chain.
namespace Game::Core::Helpers::AnimationHelper {

using Animation = engine::Ref<engine::ClipPlayer>;

// With its speed back at 1.
Animation SetClip(Animation animation, engine::Ptr<engine::AnimationClip> clip);
Animation SetSpeed(Animation animation, float speed);
// Shows the pose at that time, 1 being the clip's end, and doesn't go on playing. The next play begins there.
Animation SetNormalizedTime(Animation animation, float normalizedTime);
// Shows the present pose now.
Animation SampleFrame(Animation animation);
// Ends when it no longer plays, or as cancelled; then it plays on.
engine::Task<> PlayAsync(Animation animation, engine::CancellationToken token = {});

}  // namespace Game::Core::Helpers::AnimationHelper
