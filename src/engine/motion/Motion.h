#pragma once

#include <cstddef>
#include <cstdint>

namespace engine {

// What goes first in the stage Motion; later ones see and may change what earlier ones wrote.
enum class MotionOrder : uint8_t { Poses, Tweens, Feedbacks, Particles, Count };

struct MotionStep {
  float delta = 0;          // seconds of game time since the last frame
  float unscaledDelta = 0;  // of real time; a frame that took too long counts no longer than in game time

  float Seconds(bool unscaled) const { return unscaled ? unscaledDelta : delta; }
};

// Something that moves by itself in each frame. It takes part only while it moves, so that what rests costs nothing.
class MotionPart {
 public:
  MotionPart(const MotionPart&) = delete;
  MotionPart& operator=(const MotionPart&) = delete;

 protected:
  explicit MotionPart(MotionOrder order) : _order(order) {}
  ~MotionPart() { StopMoving(); }

  // Called once a frame. The first step has no length when it began in the same frame.
  virtual void Move(const MotionStep& step) = 0;
  void StartMoving();
  void StopMoving();
  bool IsMoving() const noexcept { return _place != kNowhere; }

 private:
  friend class Motion;
  static constexpr size_t kNowhere = SIZE_MAX;
  MotionOrder _order;
  int _firstFrame = 0;
  size_t _place = kNowhere;
};

}  // namespace engine
