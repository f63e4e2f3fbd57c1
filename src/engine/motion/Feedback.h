#pragma once

#include "engine/base/Shared.h"
#include "engine/types/Type.h"

namespace engine {

class FeedbackPlayer;

// One effect in the list of a feedback player. Rooms add kinds by deriving from it and listing the class among their
// types; data names it by "type".
class Feedback : public Shared {
 public:
  static void Describe(TypeBuilder& type);

  std::string label;  // for people
  bool active = true;
  float delay = 0;  // seconds after the player's start

  virtual float Duration() const { return 0; }  // seconds, without the delay
  // Its time has come.
  virtual void OnPlay(FeedbackPlayer& player) {}
  // In each frame of its time, from 0 at its begin to 1 at its end, or the other way when the player runs backwards.
  virtual void OnProgress(FeedbackPlayer& player, float progress) {}
  // Its time is over, or the player was stopped within it.
  virtual void OnEnd(FeedbackPlayer& player) {}
  // Everything goes to rest.
  virtual void OnReset() {}
  // Whether it has a look before and after its time. Then it shows that from the player's start on.
  virtual bool IsLasting() const { return false; }
};

}  // namespace engine
