/*
 * Binds the tracks of clips to properties in a tree of objects, blends sampled poses in memory and
 * then writes them out. Bind comes first, as Sample reads only the tracks it found; several clips
 * can be sampled one over the other before a single Write. They share slots, one for each property
 * of an object, which are never removed, so the indices kept in clips stay valid.
 */
#include "engine/motion/Poser.h"

#include <algorithm>

#include "engine/base/LogConsole.h"

namespace engine {

namespace {

constexpr size_t kNone = SIZE_MAX;

// Members are the last word behind a dot.
int MemberOf(std::string_view& property) {
  // "position.x" becomes "position" and 0, "color.a" becomes "color" and 3. A last word longer
  // than one letter belongs to the name and gives -1. An unknown letter gives 4, one past the last
  // possible number, so Bind leaves the track out.
  const size_t dot = property.rfind('.');
  if (dot == std::string_view::npos || dot + 2 != property.size()) return -1;
  const char letter = property.back();
  property = property.substr(0, dot);
  const size_t place = std::string_view("xyzwrgba").find(letter);
  return place != std::string_view::npos ? static_cast<int>(place % 4) : 4;
}

}  // namespace

size_t Poser::FindSlot(Object& object, std::string_view property) {
  const auto found = std::find_if(_slots.begin(), _slots.end(), [&](const Slot& slot) {
    // The test of the property skips slots whose object is gone, since a new object may have the
    // same address.
    return slot.object == &object && slot.name == property && slot.property;
  });
  if (found != _slots.end()) return static_cast<size_t>(found - _slots.begin());
  Slot slot{AnimatedProperty(object, property), std::string(property), &object, {}, {}, {}, false};
  if (!slot.property) return kNone;
  slot.start = slot.property.Read();
  if (slot.property.Kind() == MotionKind::Rotation) {
    // Sample starts from these angles, so an axis without a track keeps the angle it has now.
    slot.angles = ToMotion(FromMotion<Quaternion>(slot.start).ToEuler());
  }
  _slots.push_back(std::move(slot));
  return _slots.size() - 1;
}

void Poser::Bind(Clip& clip, Transform& root) {
  const bool isFirst = clip.revision == 0;
  if (clip.revision == root.StructureRevision() + 1) return;
  // One more than the tree's revision, so that 0 can mean never bound.
  clip.revision = root.StructureRevision() + 1;
  clip.tracks.clear();
  for (size_t i = 0; i < clip.asset->tracks.size(); ++i) {
    const ClipTrack& track = clip.asset->tracks[i];
    std::string_view property = track.property;
    const int member = MemberOf(property);
    size_t slot = kNone;
    if (Transform* place = track.path.empty() ? &root : root.Find(track.path)) {
      const TypeInfo* type = TypeRegistry::Current().Find(track.component);
      // Without a component name the object itself is tried first, then its components in order
      // until one has the property. With a name, only components of that type count, and an
      // unknown type matches none.
      if (track.component.empty()) slot = FindSlot(place->Owner(), property);
      for (Component* component : place->Owner().Components()) {
        const bool isMeant = track.component.empty() || (type != nullptr && component->Type().Is(*type));
        if (slot == kNone && isMeant) slot = FindSlot(*component, property);
      }
    }
    if (slot != kNone && member < _slots[slot].property.Count()) {
      clip.tracks.push_back({slot, member, i});
    } else if (isFirst) {
      LogWarning("The clip " + clip.asset->Name() + " finds no " + track.component + " " + track.property + " in " +
                 root.Name() + "/" + track.path + ".");
    }
  }
  // Sample needs the tracks of one slot side by side. Within a slot the clip's order stays, so the
  // later of two tracks for the same number wins.
  std::ranges::sort(clip.tracks, {}, [](const Clip::Track& track) { return std::pair(track.slot, track.curve); });
}

void Poser::Remember() {
  for (Slot& slot : _slots) {
    if (slot.property) slot.start = slot.property.Read();
  }
}

void Poser::Sample(const Clip& clip, float time, float weight) {
  for (size_t i = 0; i < clip.tracks.size();) {
    const size_t index = clip.tracks[i].slot;
    Slot& slot = _slots[index];
    const bool isThere = static_cast<bool>(slot.property);
    const MotionKind kind = slot.property.Kind();
    // Numbers without a track come from here: the pose blended so far if an earlier clip moved the
    // slot, otherwise the property's present value. A property that is gone is never read.
    MotionValue value = kind == MotionKind::Rotation ? slot.angles
                        : slot.isMoved || !isThere   ? slot.value
                                                     : slot.property.Read();
    for (; i < clip.tracks.size() && clip.tracks[i].slot == index; ++i) {
      const Clip::Track& track = clip.tracks[i];
      const float number = clip.asset->tracks[track.curve].curve.Evaluate(time);
      if (kind == MotionKind::Whole || kind == MotionKind::Number) {
        value.number = static_cast<double>(number);
      } else if (track.member >= 0) {
        value.floats[track.member] = number;
      } else {
        std::fill_n(value.floats, slot.property.Count(), number);
      }
    }
    // Only after the inner loop, which has to step past this slot's tracks.
    if (!isThere) continue;
    if (kind == MotionKind::Rotation) value = ToMotion(Quaternion::FromEuler(FromMotion<Vector3>(value)));
    // If a first clip gave 4 and this one gives 8 at weight 0.25, the result is 5. The first clip
    // to move a slot blends from the remembered start instead.
    slot.value = weight < 1 ? Mix(kind, slot.isMoved ? slot.value : slot.start, value, weight) : value;
    slot.isMoved = true;
  }
}

void Poser::Write() {
  for (size_t i = 0; i < _slots.size(); ++i) {  // what is written may run code of its class
    // The mark is cleared before the setter runs, and also when the property is gone, so that the
    // next round starts afresh.
    if (std::exchange(_slots[i].isMoved, false) && _slots[i].property) _slots[i].property.Write(_slots[i].value);
  }
}

}  // namespace engine
