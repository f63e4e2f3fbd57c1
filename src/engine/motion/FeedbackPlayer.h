#pragma once

#include <optional>

#include "engine/base/Math.h"
#include "engine/motion/Feedback.h"
#include "engine/motion/Motion.h"
#include "engine/scene/Component.h"

namespace engine {

// Forwards, or from the end of all feedbacks to their beginning.
ENGINE_ENUM(FeedbackDirection, TopToBottom, BottomToTop);

// Plays a list of small effects together, each after its own delay.
//
//   {"type": "engine.FeedbackPlayer", "feedbacks": [
//     {"type": "engine.PropertyFeedback", "property": "scale", "amount": [0.2, 0.2], "duration": 0.3},
//     {"type": "engine.ShakeFeedback", "target": "#icon", "property": "rotation", "amount": [0, 0, 10], "delay": 0.1}]}
class FeedbackPlayer : public Component, private MotionPart {
 public:
  static void Describe(TypeBuilder& type);
  FeedbackPlayer() : MotionPart(MotionOrder::Feedbacks) {}

  // At a place in the world, by default its own. A strong effect has an intensity above 1. `turned` plays against the
  // direction. What plays already is stopped. An inactive player shows the start and ends at once.
  void Play() { Play(Position()); }
  void Play(Vector3 position, float intensity = 1, bool turned = false);
  // Leaves lasting effects where they are; the others return to rest.
  void Stop();
  // Stops, and returns everything to rest.
  void Reset();
  bool IsPlaying() const noexcept { return _isPlaying; }
  // Plays and ends with the last effect: cancelled when it was stopped before.
  Task<> PlayAsync(Vector3 position, float intensity = 1, bool turned = false);

  // Seconds from the start to the end of the last effect.
  float TotalDuration() const;

  void SetDirection(FeedbackDirection direction) { _direction = direction; }

  // Of the present play, or the last one.
  Vector3 PlayPosition() const noexcept { return _position; }
  float Intensity() const noexcept { return _intensity; }

  // The feedbacks of a class, for code that adapts them.
  template <class T>
  std::vector<Ptr<T>> Find() const {
    std::vector<Ptr<T>> found;
    for (const Ptr<Feedback>& feedback : feedbacks) {
      if (Ptr<T> match = As<T>(feedback)) found.push_back(std::move(match));
    }
    return found;
  }

  std::vector<Ptr<Feedback>> feedbacks;
  bool playAutomatically = false;  // whenever it is switched on
  bool unscaled = false;           // follows real time, also while the game stands still

  void OnEnable() override;
  void OnDisable() override { Stop(); }

 private:
  enum class Stage : uint8_t { Waiting, Playing, Over };
  Vector3 Position() const;
  void Move(const MotionStep& step) override;
  void MoveOne(size_t index, float time);
  void End(bool completed);

  FeedbackDirection _direction = FeedbackDirection::TopToBottom;
  bool _isPlaying = false, _isBackwards = false;
  Vector3 _position;
  float _intensity = 1;
  double _elapsed = 0;
  int _plays = 0;
  std::vector<Stage> _stages;  // of the feedbacks
  std::optional<TaskCompletionSource<>> _done;
};

}  // namespace engine
