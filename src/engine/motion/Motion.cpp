/*
 * Moves all registered parts once a frame, one order after the other. Parts may start, stop or be
 * destroyed while others move: stopping only empties an entry, so the remembered places stay
 * valid, and the gaps are closed after each list has run.
 */
#include "engine/motion/Motion.h"

#include <algorithm>
#include <array>
#include <vector>

#include "engine/base/App.h"

namespace engine {

class Motion {
 public:
  Motion() {
    App::Current().On(Stage::Motion, [this] { Run(); });
  }
  std::vector<MotionPart*>& Parts(MotionOrder order) { return _parts[static_cast<size_t>(order)]; }

 private:
  void Run() {
    const FrameTime& time = Time();
    const MotionStep step{time.delta, std::min(time.unscaledDelta, time.maximumDelta)};
    for (auto& parts : _parts) {
      // Parts that join this list during the loop wait for the next frame. Adding may reallocate
      // the vector, hence the index instead of an iterator.
      const size_t count = parts.size();
      for (size_t i = 0; i < count; ++i) {
        MotionPart* part = parts[i];
        if (part == nullptr) continue;
        try {
          part->Move(part->_firstFrame == time.frame ? MotionStep() : step);
        } catch (...) {
          // An error in one part is logged and doesn't keep the others from moving.
          LogCallbackError();
        }
      }
      Close(parts);
    }
  }

  static void Close(std::vector<MotionPart*>& parts) {
    size_t kept = 0;
    for (MotionPart* part : parts) {
      if (part == nullptr) continue;
      // StopMoving finds its entry by this place, so it must follow every shift.
      part->_place = kept;
      parts[kept++] = part;
    }
    parts.resize(kept);
  }

  std::array<std::vector<MotionPart*>, static_cast<size_t>(MotionOrder::Count)> _parts;
};

void MotionPart::StartMoving() {
  if (IsMoving()) return;
  auto& parts = App::Current().Static<Motion>().Parts(_order);
  _firstFrame = Time().frame;
  _place = parts.size();
  parts.push_back(this);
}

void MotionPart::StopMoving() {
  if (!IsMoving()) return;
  App::Current().Static<Motion>().Parts(_order)[_place] = nullptr;
  _place = kNowhere;
}

}  // namespace engine
