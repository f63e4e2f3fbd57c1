#pragma once

#include "engine/scene/Component.h"
#include "engine/types/Enum.h"

namespace vantor {

// What the player wants after a failed start.
ENGINE_ENUM(FAILURE_RESPONSE, RETRY);

// What the player sees while the game starts. It is driven before it is switched on, too.
class ALoadingScreenView : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  // From 0 to 1, and there within the time; it jumps when there is none. The title stays when none is given.
  virtual void SetLoadingProgress(float progress, float durationSeconds) = 0;
  virtual void SetLoadingProgress(float progress, std::string title, float durationSeconds) = 0;
  virtual engine::Task<> WaitForAnimationEnd() { return engine::Task<>::From(); }

  // Tells the player that the start failed, and ends with the answer.
  virtual engine::Task<FAILURE_RESPONSE> OnFailure() = 0;
  // A way to the support, for a start that takes too long.
  virtual void HideTimeoutSupportButton() = 0;
  virtual void ShowTimeoutSupportButton() = 0;

  // Ends when the view is on its way out: after its closing animation, unless that is left out.
  virtual engine::Task<> Close(bool isImmediate) = 0;
};

}  // namespace vantor
