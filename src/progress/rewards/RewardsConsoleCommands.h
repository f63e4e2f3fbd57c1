#pragma once

#include "engine/scene/Component.h"

namespace vantor {

class RewardsConsoleCommands : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  // Random things of every kind. The player doesn't get them.
  static void ShowFullReward();
};

// On a screen: gives keys to developers.
class RewardDebugButtonView : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void GiveKeys();
};

}  // namespace vantor
