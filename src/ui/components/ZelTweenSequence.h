#pragma once

#include "engine/motion/Tween.h"
#include "engine/scene/AuthoredEvent.h"
#include "engine/scene/SceneObject.h"

// Authored movements of the interface: steps that move, scale, rotate or fade something, one after another or together.
// They follow real time, so that screens also come and go while the game stands still.
namespace vantor {

ENGINE_ENUM(AnimationTypes, Move, Scale, Rotate, Fade);
ENGINE_ENUM(AnimationMethods, To, By);
ENGINE_ENUM(SequenceMethod, Sequence, Parallel);

// One step. Places and rotations are local; of a fade only x counts, which is the alpha.
class ZelTweenData : public engine::Shared {
 public:
  static void Describe(engine::TypeBuilder& type);

  engine::Ref<engine::SceneObject> Target;  // whoever plays the step puts itself here when there is none
  AnimationTypes AnimationType = AnimationTypes::Move;
  AnimationMethods AnimationMethod = AnimationMethods::To;  // By goes so far from the present value
  engine::Ease EaseType = engine::Ease::Linear;
  float Duration = 0, Delay = 0;  // seconds
  bool Loop = false;              // goes on for ever, always from the start
  bool PingPong = false;          // goes on for ever, back and forth
  bool StartOffset = true;        // jumps to From first, before the delay
  engine::Vector3 From;
  engine::Vector3 To = engine::kOne;
  engine::AuthoredEvent<> OnFinishedCallback;  // raised at the end when data names something to call
};

// Plays one step at a time.
class ZelTweenRunner {
 public:
  // A step without a target is told to the log, and finished. One that has to wait for its turn in a sequence jumps to
  // its start only then.
  void Play(ZelTweenData& data, bool waitsForTurn = false);
  // Leaves everything where it is.
  void Stop();
  const engine::Tween& RunningTween() const noexcept { return _tweenObj; }

 private:
  engine::Tween _tweenObj;
};

class ZelTweenSequence : public engine::Shared {
 public:
  static void Describe(engine::TypeBuilder& type);

  // Ends with the last step, or when it is stopped. Endless steps don't count in a parallel sequence; in the other kind
  // what stands behind them never comes.
  engine::Task<> Play();
  void Stop();
  // For steps that were authored without a target.
  void FillTargets(const engine::Ref<engine::SceneObject>& target);

  SequenceMethod method = SequenceMethod::Sequence;
  std::vector<ZelTweenData> tweenDatas;
  engine::AuthoredEvent<> OnFinishedCallback;

 private:
  std::vector<ZelTweenRunner> _tweenRunners;
  engine::Tween _sequence;
};

}  // namespace vantor
