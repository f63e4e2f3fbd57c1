#pragma once

#include <functional>

#include "engine/base/Task.h"
#include "engine/motion/Ease.h"
#include "engine/motion/MotionValue.h"

// Tweens bring a value to another over some time:
//
//   TweenScale(icon.Transform(), kOne * 1.2f, 0.3f).SetEase(Ease::OutBack).SetDelay(0.1f);
//   co_await TweenTo<&Lamp::Brightness, &Lamp::SetBrightness>(lamp, 2, 0.5f).Done();
//
//   TweenSequence()
//       .Append(TweenAnchoredX(knob, 40, 0.2f))
//       .Join(TweenTo<&Lamp::Brightness, &Lamp::SetBrightness>(lamp, 1, 0.2f))
//       .AppendCallback([] { ... });
//
// They begin by themselves, with the options set in the frame in which they are made, and end silently with the object
// whose value they change. Those for transforms are in TransformTweens.h; other rooms add helpers for their classes
// with one call of TweenTo each.
namespace engine {

class AnimationCurve;
class TweenState;

ENGINE_ENUM(LoopMode, Restart, PingPong);

// A tween or a sequence of them. Copies stand for the same one, which runs on when nobody has a copy.
class Tween {
 public:
  Tween() = default;
  explicit operator bool() const noexcept { return static_cast<bool>(_state); }  // whether there is a tween at all

  // OutQuad unless told, and Linear for sequences, where it bends the time of the whole.
  Tween& SetEase(Ease ease, float overshoot = 0, float period = 0);
  Tween& SetEase(AnimationCurve curve);  // over the part of the time that has passed, 0 to 1
  Tween& SetEase(std::function<float(float)> ease);
  Tween& SetDelay(float seconds);                                 // before the first loop
  Tween& SetLoops(int count, LoopMode mode = LoopMode::Restart);  // -1 goes on for ever
  Tween& SetRelative();                                           // the end is an offset from the start
  Tween& SetUnscaled(bool unscaled = true);                       // follows real time, also while the game stands still
  // At its end, not when a call ends it before. In a sequence that repeats, it comes again.
  Tween& OnComplete(std::function<void()> call);

  // Ends it where it is, or at its end, at once; an endless one has none. Nothing happens without a running tween.
  void Kill() const;
  void Complete() const;

  bool IsRunning() const noexcept;
  // Ends with the tween: cancelled when it was killed or its object went.
  Task<> Done() const;
  // The same for those to whom it's no matter how it ended.
  Task<> Ended() const;

 protected:
  explicit Tween(Ptr<TweenState> state) : _state(std::move(state)) {}
  Ptr<TweenState> _state;

 private:
  friend class TweenSequence;
};

template <class T>
class TweenOf : public Tween {
 public:
  explicit TweenOf(Ptr<TweenState> state) : Tween(std::move(state)) {}
};

// Tweens one after another and side by side. It takes them over with the options that they have by then. Nothing can be
// added once it has begun.
class TweenSequence : public Tween {
 public:
  TweenSequence();

  // Behind everything that is there; together with what was added last; at a time. No tween adds nothing.
  TweenSequence& Append(const Tween& tween);
  TweenSequence& Join(const Tween& tween);
  TweenSequence& Insert(float seconds, const Tween& tween);
  TweenSequence& AppendInterval(float seconds);
  // Callbacks come on the way forwards.
  TweenSequence& AppendCallback(std::function<void()> call);
  TweenSequence& InsertCallback(float seconds, std::function<void()> call);
};

// Ends every tween of the object's values; in sequences, only their own part.
void KillTweens(const Shared& owner);

// --- making tweens ---

Ptr<TweenState> StartTween(const Shared& owner, void* object, const MotionAccess& access, const MotionValue& to,
                           float seconds);
Ptr<TweenState> StartTween(const Shared& owner, MotionKind kind, const MotionValue& from, const MotionValue& to,
                           float seconds, std::function<void(const MotionValue&)> set);

// Of a value that the object's class reads and writes with these two, methods or functions of the object.
template <auto Get, auto Set, class Owner>
auto TweenTo(Owner& owner, typename MotionAccessFor<Get, Set, Owner>::Type to, float seconds) {
  using Access = MotionAccessFor<Get, Set, Owner>;
  return TweenOf<typename Access::Type>(StartTween(owner, &owner, Access::kAccess, ToMotion(to), seconds));
}

// Calls a function with the values on the way, as long as the owner lives.
template <Movable T, std::invocable<T> F>
TweenOf<T> TweenBetween(const Shared& owner, T from, std::type_identity_t<T> to, float seconds, F set) {
  return TweenOf<T>(
      StartTween(owner, MotionKindOf<T>(), ToMotion(from), ToMotion(to), seconds,
                 [set = std::move(set)](const MotionValue& value) mutable { set(FromMotion<T>(value)); }));
}

}  // namespace engine
