#pragma once

#include "engine/scene/Component.h"

namespace vantor {

class ScenesCommands : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  // Resets every service and begins anew with the project's first scene.
  static void RestartGame();
};

}  // namespace vantor
