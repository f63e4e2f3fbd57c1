#pragma once

#include "engine/base/Math.h"
#include "engine/motion/Feedback.h"

namespace engine {

// Knocks against every camera that isn't too far from the player.
class CameraImpulse : public Feedback {
 public:
  static void Describe(TypeBuilder& type);

  Vector3 velocity{0, -1, 0};  // at which a camera beside it begins to move, with an intensity of 1
  float duration = 0.3f;
  float reach = 100;  // where nothing is felt of it any more

  float Duration() const override { return duration; }
  void OnPlay(FeedbackPlayer& player) override;

  // How far all of them have moved a camera away from this place at present.
  static Vector3 OffsetAt(Vector3 place);
};

}  // namespace engine
