/*
 * Describes authored clips to the type system, measures them and calls their events. CallEvents
 * gets the times before and after a step, walks the loops between them and works out where each
 * event falls in each loop. Those that were passed go to Call, which finds the object and its
 * operation by name.
 */
#include "engine/motion/AnimationClip.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/AuthoredEvent.h"
#include "engine/types/Describe.h"

namespace engine {

void ClipTrack::Describe(TypeBuilder& type) {
  type.Class<ClipTrack>()
      .Field("path", &ClipTrack::path)
      .Field("component", &ClipTrack::component)
      .Field("property", &ClipTrack::property)
      .Field("curve", &ClipTrack::curve);
}

void ClipEvent::Describe(TypeBuilder& type) {
  type.Class<ClipEvent>()
      .Field("time", &ClipEvent::time)
      .Field("path", &ClipEvent::path)
      .Field("operation", &ClipEvent::operation)
      .Field("argument", &ClipEvent::argument);
}

void AnimationClip::Describe(TypeBuilder& type) {
  type.Class<AnimationClip>()
      .Base<DataAsset>()
      .Field("length", &AnimationClip::length)
      .Field("wrap", &AnimationClip::wrap)
      .Field("tracks", &AnimationClip::tracks)
      .Field("events", &AnimationClip::events);
}

float AnimationClip::Length() const {
  if (length > 0) return length;
  float last = 0;
  for (const ClipTrack& track : tracks) last = std::max(last, track.curve.EndTime());
  for (const ClipEvent& event : events) last = std::max(last, event.time);
  return last;
}

namespace {

void Call(const ClipEvent& event, Transform& root) {
  Transform* place = event.path.empty() ? &root : root.Find(event.path);
  if (place == nullptr) return;  // the part isn't there now
  Ref<Object> target(&place->Owner());
  void* owner = nullptr;
  const OperationInfo* operation = FindOperation(target, event.operation, owner);
  if (operation == nullptr) throw ArgumentError(place->Name() + " has no operation " + event.operation + ".");
  // Keeps the target alive through Invoke, even if the operation lets go of it.
  const Ptr<Object> pin = target.Lock();
  std::vector<Value> arguments;
  if (operation->parameters.size() == 1) {
    arguments.push_back(Value::Parse(*operation->parameters[0].type, event.argument));
  }
  operation->Invoke(owner, arguments);
}

}  // namespace

void AnimationClip::CallEvents(Transform& root, double from, double to, WrapMode mode, bool withFirst) const {
  if (events.empty() || (from == to && !withFirst)) return;
  const double whole = Length();
  const bool forwards = to >= from, repeats = (mode == WrapMode::Loop || mode == WrapMode::PingPong) && whole > 0;
  const auto loopOf = [&](double time) { return repeats ? std::floor(time / whole) : 0; };
  // An operation may destroy the root or release the clip: the root is tested before each call,
  // the clip is held until the end.
  const Ref<Transform> alive(&root);
  const Ptr<const AnimationClip> pin(this);
  for (double loop = loopOf(from);; loop += forwards ? 1 : -1) {
    const bool mirrored = mode == WrapMode::PingPong && std::fmod(loop, 2) != 0;
    for (size_t i = 0; i < events.size(); ++i) {
      // Mirrored loops played forwards run the list from its end, and so do plain ones played
      // backwards, so the calls follow the direction of time.
      const ClipEvent& event = events[mirrored == forwards ? events.size() - 1 - i : i];
      // In a PingPong clip of 2 seconds, an event at 0.5 comes at 0.5, then at 2 + 1.5 = 3.5, then
      // at 4.5.
      const double inLoop = mirrored ? whole - event.time : event.time, time = loop * whole + inLoop;
      if (mirrored && (inLoop <= 0 || inLoop >= whole)) continue;  // the loops beside it have the turning points
      // A step leaves out its start unless `withFirst` is set and includes its end, so an event
      // where two steps meet isn't called twice.
      if (time == from ? !withFirst : forwards ? time < from || time > to : time > from || time < to) continue;
      try {
        if (alive) Call(event, root);
      } catch (...) {
        LogCallbackError();
      }
    }
    if (loop == loopOf(to)) return;
  }
}

}  // namespace engine
