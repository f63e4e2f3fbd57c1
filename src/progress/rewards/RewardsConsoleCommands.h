#pragma once

#include "engine/scene/Component.h"

namespace vantor {

class GameButton;

class RewardsConsoleCommands : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  // Random things of every kind. The player doesn't get them.
  static void ShowFullReward();
};

// A button that gives keys to developers. In a release it does nothing.
class RewardDebugButtonView : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnWake() override;

 private:
  void GiveKeys();
  engine::Ref<GameButton> _button;
};

}  // namespace vantor
