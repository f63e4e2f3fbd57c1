/*
 * Moves values over time. StartTween puts a state into the app's list, and each pass of that list
 * adds the frame's time to the state's position and seeks there. Seek turns the position into a
 * loop and a fraction, and the derived class shows it: one writes a mixed value, the other seeks
 * the parts of a sequence. A sequence reads the delay and length of a tween when it takes it over,
 * so those options must be set before. Callbacks run in the middle of a pass and may kill or start
 * tweens, which is why the state is tested again after them.
 */
#include "engine/motion/Tween.h"

#include <algorithm>
#include <limits>
#include <optional>

#include "engine/base/App.h"
#include "engine/base/FreeList.h"
#include "engine/motion/AnimationCurve.h"
#include "engine/motion/Motion.h"

namespace engine {

namespace {

constexpr double kEndless = std::numeric_limits<double>::infinity();
// Ten steps of 0.1 add up to 0.9999999999999999, so without this margin a tween of one second
// would need an eleventh frame to end.
constexpr double kRounding = 1e-4;  // seconds by which the steps of frames may miss their sum

}  // namespace

// What a tween is besides its value. Positions count from the end of the delay.
class TweenState : public Shared {
 public:
  // Leaves Running once and for good. A part that has reached its end in a sequence is still
  // Running, so that another loop can move it; it becomes Completed together with the sequence.
  enum class Fate : uint8_t { Running, Completed, Killed };
  // What few tweens have.
  struct Extras {
    std::function<void()> complete;
    std::function<float(float)> ease;
    std::function<void(const MotionValue&)> set;
    std::optional<TaskCompletionSource<>> done;

    static void* operator new(size_t size) { return FreeList::Take(size); }
    static void operator delete(void* memory, size_t size) noexcept { FreeList::Return(memory, size); }
  };

  static void* operator new(size_t size) { return FreeList::Take(size); }
  static void operator delete(void* memory, size_t size) noexcept { FreeList::Return(memory, size); }

  double Length() const { return loops < 0 ? kEndless : duration * loops; }
  double Position() const { return _position; }
  bool IsRunning() const { return _fate == Fate::Running; }
  Fate HowItEnded() const { return _fate; }
  bool HasBegun() const { return _begun; }
  Extras& Extra() {
    if (!_extras) _extras = std::make_unique<Extras>();
    return *_extras;
  }

  // The delay is kept as a negative position: 0.2 s is -0.2, and frames count it up to zero. Once
  // begun, the position belongs to the loops, so a late delay is ignored.
  void SetDelay(double seconds) {
    if (!_begun) _position = -seconds;
  }
  double Delay() const { return _begun ? 0 : -_position; }

  // Goes to a position, forwards or back.
  void Seek(double position);
  // Tells of the end that Seek has reached. In a sequence it may come again.
  void TellComplete();
  // Ends it there.
  void Finish();
  void Complete();
  void Kill();
  // Lets go of all functions: they may hold the tween itself.
  virtual void Release() { _extras.reset(); }

  virtual void SetRelative() {}
  // Something that it can't do without is gone.
  virtual bool IsOrphan() const = 0;
  virtual bool IsOf(const Shared& owner) const { return false; }
  virtual void ForEachPart(const std::function<void(TweenState&)>& function) {}

  double duration = 0;  // of one loop
  int loops = 1;
  LoopMode loopMode = LoopMode::Restart;
  Ease ease = Ease::Linear;
  bool unscaled = false;
  // Once this is set, Tweens drops the state from its list at the next pass; otherwise it would be
  // moved twice.
  bool isPart = false;  // of a sequence, which moves it
  int firstFrame = 0;
  float overshoot = 0, period = 0;

 protected:
  virtual void Begin() {}
  // Shows one loop at a time, which is also told as a fraction.
  virtual void Show(double time, float fraction) = 0;
  // A loop ends on the way to a later one.
  virtual void FinishLoop(bool wasBack) {}

  bool HasOwnTime() const { return ease != Ease::Linear || (_extras && _extras->ease); }
  float Eased(float fraction) const {
    return _extras && _extras->ease ? _extras->ease(fraction) : Evaluate(ease, fraction, overshoot, period);
  }
  bool IsBack(double loop) const { return loopMode == LoopMode::PingPong && std::fmod(loop, 2) != 0; }

  std::unique_ptr<Extras> _extras;

 private:
  void MarkCompleted();

  double _position = 0;
  double _loop = 0;  // the present one
  bool _begun = false;
  Fate _fate = Fate::Running;
};

void TweenState::Seek(double position) {
  if (!_begun) {
    if (position < -kRounding) {
      _position = position;
      return;
    }
    _begun = true;
    Begin();
  }
  const double length = Length();
  _position = std::clamp(position, 0.0, length);
  double loop = 0, time = _position;
  if (_position >= length - kRounding) {
    loop = loops - 1;
    time = duration;
  } else if (duration <= kRounding) {  // an endless one that takes no time stays at its end
    time = duration;
  } else if (_position >= duration - kRounding) {
    loop = std::floor((_position + kRounding) / duration);
    time = std::max(0.0, _position - loop * duration);
  }
  // One long frame may pass several loops. They are ended in turn, so that a sequence still
  // reaches the parts and callbacks in them.
  for (; _loop < loop && IsRunning(); ++_loop) FinishLoop(IsBack(_loop));
  _loop = loop;
  if (!IsRunning() || IsOrphan()) return;  // what was called may have ended it
  float fraction = duration > 0 ? static_cast<float>(time / duration) : 1;
  if (IsBack(loop)) {
    time = duration - time;
    fraction = 1 - fraction;
  }
  Show(time, fraction);
}

void TweenState::TellComplete() {
  if (!_extras) return;
  if (_extras->complete) {
    try {
      _extras->complete();
    } catch (...) {
      LogCallbackError();
    }
  }
  if (_extras && _extras->done) _extras->done->TrySetResult();
}

// The fate is set before anybody is told, so a callback sees the tween as ended, and Kill or
// Complete from there does nothing.
void TweenState::Finish() {
  if (!IsRunning()) return;
  if (IsOrphan()) return Kill();
  MarkCompleted();
  TellComplete();
}

// Parts have called their callbacks when the sequence passed their ends, so just their fates and
// tasks are settled here. A part that was killed before stays Killed.
void TweenState::MarkCompleted() {
  if (!IsRunning()) return;
  _fate = Fate::Completed;
  ForEachPart([](TweenState& part) {
    part.MarkCompleted();
    if (part._extras && part._extras->done) part._extras->done->TrySetResult();
  });
}

// One Seek runs through what is left, also out of a delay. An endless tween has no end to go to:
// it is shown where it is, or at its start if the delay still lasts, and then counts as completed.
void TweenState::Complete() {
  if (!IsRunning()) return;
  if (IsOrphan()) return Kill();
  const Ptr<TweenState> pin(this);
  try {
    Seek(Length() < kEndless ? Length() : std::max(0.0, _position));
  } catch (...) {
    LogCallbackError();
  }
  Finish();
}

// The fate comes first, so that a call which leads back here ends at once. The functions stay
// until a pass of Tweens finds the state ended and releases it.
void TweenState::Kill() {
  if (!IsRunning()) return;
  const Ptr<TweenState> pin(this);
  _fate = Fate::Killed;
  ForEachPart([](TweenState& part) { part.Kill(); });
  if (_extras && _extras->done) _extras->done->TrySetCancelled();
}

namespace {

// Doesn't keep its owner alive. Advance, Complete and CanMove ask IsOrphan before they seek, so
// the object isn't read or written once its owner is gone.
class ValueTween : public TweenState {
 public:
  // Without access the value goes to the function among the extras.
  ValueTween(const Shared& owner, void* object, const MotionAccess* access, MotionKind kind, const MotionValue& to)
      : _owner(&owner), _object(object), _access(access), _kind(kind), _to(to) {
    ease = Ease::OutQuad;
  }

  void SetRelative() override { _relative = true; }
  void SetFrom(const MotionValue& from) {
    _from = from;
    _hasFrom = true;
  }
  bool IsOrphan() const override { return !_owner; }
  bool IsOf(const Shared& owner) const override { return _owner == &owner; }

 private:
  void Begin() override {
    // Reading this late lets a tween go on from the value that an earlier one has left. A relative
    // end is fixed here too: from 1, an offset of 4 becomes 5.
    if (!_hasFrom) _from = _access->read(_object);
    if (_relative) _to = Add(_kind, _from, _to);
  }
  void Show(double, float fraction) override { Write(Mix(_kind, _from, _to, Eased(fraction))); }
  void Write(const MotionValue& value) { _access != nullptr ? _access->write(_object, value) : _extras->set(value); }

  Ref<const Shared> _owner;
  void* _object;
  const MotionAccess* _access;
  MotionKind _kind;
  bool _hasFrom = false, _relative = false;
  MotionValue _from, _to;
};

class SequenceTween : public TweenState {
 public:
  // A tween of 0.2 s with a delay of 0.1 s, added at 0.4, becomes a part from 0.5 to 0.7, and the
  // duration grows to 0.7. LastStart stays at 0.4, without the delay.
  void Add(double start, Ptr<TweenState> tween, std::function<void()> call) {
    if (HasBegun() || !IsRunning()) throw InvalidOperationError("A sequence that has begun takes nothing more.");
    if (tween && tween->isPart) throw InvalidOperationError("The tween already belongs to a sequence.");
    _lastStart = start;
    Part part{start, start, std::move(tween), std::move(call)};
    if (part.tween) {
      part.tween->isPart = true;
      part.start += part.tween->Delay();
      part.end = part.start + part.tween->Length();
    }
    duration = std::max(duration, part.end);
    // Finds the place behind parts with the same start, so these run in the order in which they
    // were added.
    const auto place = std::upper_bound(_parts.begin(), _parts.end(), part.start,
                                        [](double time, const Part& other) { return time < other.start; });
    _parts.insert(place, std::move(part));
  }
  double LastStart() const { return _lastStart; }

  // When all that it moves is gone, an endless one that calls nobody has nothing left to do.
  bool IsOrphan() const override {
    // A callback keeps the sequence going, and so do extras, such as a task that somebody waits
    // for. A finite sequence is no orphan: it runs to its end without the lost parts.
    const auto isAlive = [](const Part& part) { return part.call || (part.tween && part.tween->IsRunning()); };
    return loops < 0 && !_extras && std::none_of(_parts.begin(), _parts.end(), isAlive);
  }
  // A callback may hold the very sequence that it is in. Clearing the parts breaks that circle.
  void Release() override {
    TweenState::Release();
    for (Part& part : _parts) {
      if (part.tween) part.tween->Release();
    }
    _parts.clear();
  }
  void ForEachPart(const std::function<void(TweenState&)>& function) override {
    for (const Part& part : _parts) {
      if (part.tween) function(*part.tween);
    }
  }

 private:
  enum class Place : uint8_t { Before, Inside, Behind };
  struct Part {
    double start, end;
    Ptr<TweenState> tween;  // or a callback
    std::function<void()> call;
    Place place = Place::Before;
  };

  void Show(double time, float fraction) override { GoTo(HasOwnTime() ? Clamp01(Eased(fraction)) * duration : time); }
  // Goes to the end of the way first, so that parts not yet reached are run. Restart then winds
  // back to 0, which puts the parts at Before again.
  void FinishLoop(bool wasBack) override {
    GoTo(wasBack ? 0 : duration);
    if (loopMode == LoopMode::Restart) GoTo(0);
  }

  // Forwards the parts go by their starts, backwards from the last one. If one brings a value from
  // 0 to 2 and the next from 2 to 4, winding back must write the 2 before the 0. IsRunning is
  // asked at each step, as a callback may end the sequence.
  void GoTo(double time) {
    const bool forwards = time >= _time;
    _time = time;
    if (forwards) {
      for (size_t i = 0; i < _parts.size() && IsRunning() && _parts[i].start <= time + kRounding; ++i) {
        if (_parts[i].place != Place::Behind) GoOn(_parts[i], time);
      }
    } else {
      for (size_t i = _parts.size(); i-- > 0 && IsRunning();) {
        if (_parts[i].place != Place::Before && time < _parts[i].end) GoBack(_parts[i], time);
      }
    }
  }
  static bool CanMove(const Part& part) {
    if (part.tween && part.tween->IsOrphan()) part.tween->Kill();
    return part.tween && part.tween->IsRunning();
  }
  static void GoOn(Part& part, double time) {
    const bool ends = time >= part.end - kRounding;
    part.place = ends ? Place::Behind : Place::Inside;
    // A callback starts and ends at the same time, so it is Behind at once and isn't called again
    // until GoBack has put it at Before.
    if (part.call) {
      try {
        part.call();
      } catch (...) {
        LogCallbackError();
      }
    }
    if (!CanMove(part)) return;
    part.tween->Seek(time - part.start);
    // Finish would end the part for good, and a later loop couldn't move it.
    if (ends && part.tween->IsRunning()) part.tween->TellComplete();
  }
  static void GoBack(Part& part, double time) {
    part.place = time <= part.start + kRounding ? Place::Before : Place::Inside;
    if (CanMove(part)) part.tween->Seek(std::max(0.0, time - part.start));
  }

  std::vector<Part> _parts;  // by their starts
  double _time = 0;
  double _lastStart = 0;
};

// All tweens that run by themselves.
class Tweens final : public MotionPart {
 public:
  static Tweens& Current() { return App::Current().Static<Tweens>(); }
  Tweens() : MotionPart(MotionOrder::Tweens) { StartMoving(); }
  ~Tweens() {
    for (const Ptr<TweenState>& tween : _tweens) tween->Release();
  }

  void Add(Ptr<TweenState> tween, float seconds) {
    tween->duration = std::max(0.0f, seconds);
    tween->firstFrame = Time().frame;
    _tweens.push_back(std::move(tween));
  }

  // Looks into sequences of which the owner has just a part, and these go on without it. Parts
  // still in the list are skipped there, being reached through their sequence.
  void KillOf(const Shared& owner) {
    const std::function<void(TweenState&)> visit = [&](TweenState& tween) {
      tween.IsOf(owner) ? tween.Kill() : tween.ForEachPart(visit);
    };
    // Callbacks may add others, which aren't meant.
    for (size_t i = 0, count = _tweens.size(); i < count; ++i) {
      if (const Ptr<TweenState> tween = _tweens[i]; tween && !tween->isPart) visit(*tween);
    }
  }

 private:
  // Tweens that begin in this pass are left for the next frame, and those that began before it in this frame are shown
  // at their start.
  void Move(const MotionStep& step) override {
    const int frame = Time().frame;
    const size_t count = _tweens.size();
    size_t kept = 0;
    for (size_t i = 0; i < count; ++i) {
      // Refers to the state and not to the pointer in the list, since a callback may add tweens
      // and so move the list in memory.
      TweenState& tween = *_tweens[i];
      if (!tween.isPart && tween.IsRunning())
        Advance(tween, tween.firstFrame == frame ? 0 : step.Seconds(tween.unscaled));
      if (!tween.isPart && tween.IsRunning()) {
        if (kept != i) _tweens[kept] = std::move(_tweens[i]);
        ++kept;
      } else {
        // A part just leaves the list; its sequence still needs its functions.
        if (!tween.isPart) tween.Release();
        _tweens[i] = nullptr;
      }
    }
    _tweens.erase(_tweens.begin() + static_cast<std::ptrdiff_t>(kept),
                  _tweens.begin() + static_cast<std::ptrdiff_t>(count));
  }

  static void Advance(TweenState& tween, double delta) {
    if (tween.IsOrphan()) return tween.Kill();
    try {
      tween.Seek(tween.Position() + delta);
      if (tween.HasBegun() && tween.Position() >= tween.Length() - kRounding) tween.Finish();
    } catch (...) {  // it would fail in every frame
      LogCallbackError();
      tween.Kill();
    }
  }

  std::vector<Ptr<TweenState>> _tweens;  // with holes while they move
};

}  // namespace

// --- making tweens ---

Ptr<TweenState> StartTween(const Shared& owner, void* object, const MotionAccess& access, const MotionValue& to,
                           float seconds) {
  const auto tween = New<ValueTween>(owner, object, &access, access.kind, to);
  Tweens::Current().Add(tween, seconds);
  return tween;
}

Ptr<TweenState> StartTween(const Shared& owner, MotionKind kind, const MotionValue& from, const MotionValue& to,
                           float seconds, std::function<void(const MotionValue&)> set) {
  const auto tween = New<ValueTween>(owner, nullptr, nullptr, kind, to);
  tween->SetFrom(from);
  tween->Extra().set = std::move(set);
  Tweens::Current().Add(tween, seconds);
  return tween;
}

void KillTweens(const Shared& owner) { Tweens::Current().KillOf(owner); }

// --- Tween ---

Tween& Tween::SetEase(Ease ease, float overshoot, float period) {
  _state->ease = ease;
  _state->overshoot = overshoot;
  _state->period = period;
  return *this;
}
Tween& Tween::SetEase(AnimationCurve curve) {
  return SetEase([curve = std::move(curve)](float t) { return curve.Evaluate(t); });
}
Tween& Tween::SetEase(std::function<float(float)> ease) {
  _state->Extra().ease = std::move(ease);
  return *this;
}
Tween& Tween::SetDelay(float seconds) {
  _state->SetDelay(seconds);
  return *this;
}
Tween& Tween::SetLoops(int count, LoopMode mode) {
  _state->loops = count == 0 ? 1 : count;
  _state->loopMode = mode;
  return *this;
}
Tween& Tween::SetRelative() {
  _state->SetRelative();
  return *this;
}
Tween& Tween::SetUnscaled(bool unscaled) {
  _state->unscaled = unscaled;
  return *this;
}
Tween& Tween::OnComplete(std::function<void()> call) {
  _state->Extra().complete = std::move(call);
  return *this;
}

void Tween::Kill() const {
  if (_state) _state->Kill();
}
void Tween::Complete() const {
  if (_state) _state->Complete();
}
bool Tween::IsRunning() const noexcept { return _state && _state->IsRunning(); }

// No tween counts as completed, so it can be awaited. Asking a running one makes extras, and with
// them an endless sequence goes on even when its parts are gone.
Task<> Tween::Done() const {
  if (!_state || _state->HowItEnded() == TweenState::Fate::Completed) return Task<>::From();
  if (!_state->IsRunning()) return Task<>::Cancelled();
  auto& done = _state->Extra().done;
  if (!done) done.emplace();
  return done->GetTask();
}

namespace {

Task<> EndOf(Task<> done) { co_await Settled(done); }

}  // namespace

Task<> Tween::Ended() const { return EndOf(Done()); }

// --- TweenSequence ---

namespace {

SequenceTween& SequenceOf(const Ptr<TweenState>& state) { return static_cast<SequenceTween&>(*state); }

}  // namespace

TweenSequence::TweenSequence() : Tween(New<SequenceTween>()) { Tweens::Current().Add(_state, 0); }

TweenSequence& TweenSequence::Append(const Tween& tween) { return Insert(static_cast<float>(_state->duration), tween); }
TweenSequence& TweenSequence::Join(const Tween& tween) {
  return Insert(static_cast<float>(SequenceOf(_state).LastStart()), tween);
}
TweenSequence& TweenSequence::Insert(float seconds, const Tween& tween) {
  // Tweens that are empty or have ended are passed over, and LastStart stays, so a Join after them
  // goes with the tween before.
  if (tween.IsRunning()) SequenceOf(_state).Add(seconds, tween._state, {});
  return *this;
}
TweenSequence& TweenSequence::AppendInterval(float seconds) {
  // Adds no part: the longer duration alone moves the next Append back, or the end if nothing
  // follows.
  _state->duration += std::max(0.0f, seconds);
  return *this;
}
TweenSequence& TweenSequence::AppendCallback(std::function<void()> call) {
  return InsertCallback(static_cast<float>(_state->duration), std::move(call));
}
TweenSequence& TweenSequence::InsertCallback(float seconds, std::function<void()> call) {
  SequenceOf(_state).Add(seconds, nullptr, std::move(call));
  return *this;
}

}  // namespace engine
