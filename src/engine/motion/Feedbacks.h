#pragma once

#include "engine/motion/AnimationCurve.h"
#include "engine/motion/Displacement.h"
#include "engine/motion/Feedback.h"
#include "engine/scene/AuthoredEvent.h"

// The feedbacks that every object can have. Those of sounds, pictures and the like come from their own rooms.
namespace engine {

// Pushes a property away from its rest and lets it go back.
class DisplacingFeedback : public Feedback {
 public:
  static void Describe(TypeBuilder& type);

  Ref<SceneObject> target;  // the player's object when there is none
  std::string property;     // of the target or its components, made of numbers
  float duration = 0.3f;
  // Keeps its look after the end and when stopped, until it is played back or reset; for changes between two states.
  bool lasting = false;

  float Duration() const override { return duration; }
  void OnProgress(FeedbackPlayer& player, float progress) override;
  void OnEnd(FeedbackPlayer& player) override;
  void OnReset() override { _push.Clear(); }
  bool IsLasting() const override { return lasting; }

 protected:
  DisplacingFeedback(std::string property) : property(std::move(property)) {}
  // By how much, at intensity 1.
  virtual Vector4 OffsetAt(float progress, Displacement& place) = 0;

 private:
  Ptr<Displacement> _place;  // while it plays
  Displacement::Push _push;
  bool _hadTarget = false;
};

// Adds an amount, as strongly as a curve tells: a punch of the scale, a jump, a turn, a fade.
class PropertyFeedback : public DisplacingFeedback {
 public:
  static void Describe(TypeBuilder& type);
  PropertyFeedback();
  Vector4 amount{0.2f, 0.2f, 0.2f};
  AnimationCurve curve;  // over 0 to 1; up and down again unless told

 protected:
  Vector4 OffsetAt(float progress, Displacement&) override { return amount * curve.Evaluate(progress); }
};

// Shakes within an amount, less and less.
class ShakeFeedback : public DisplacingFeedback {
 public:
  static void Describe(TypeBuilder& type);
  ShakeFeedback() : DisplacingFeedback("position") {}
  Vector4 amount{0.1f, 0.1f, 0.1f};
  float frequency = 20;  // changes of direction a second
  void OnPlay(FeedbackPlayer&) override { ++_seed; }

 protected:
  Vector4 OffsetAt(float progress, Displacement&) override;

 private:
  uint32_t _seed = 0;
};

// Flashes in a colour.
class ColorFeedback : public DisplacingFeedback {
 public:
  static void Describe(TypeBuilder& type);
  ColorFeedback();
  Color color = kWhite;
  AnimationCurve curve;  // how much of the colour, over 0 to 1; from all to nothing unless told

 protected:
  Vector4 OffsetAt(float progress, Displacement& place) override;
};

// Calls operations, which may take the intensity.
class EventFeedback : public Feedback {
 public:
  static void Describe(TypeBuilder& type);
  AuthoredEvent<float> played;
  void OnPlay(FeedbackPlayer& player) override;
};

}  // namespace engine
