#pragma once

#include "engine/scene/Component.h"

namespace vantor {

// Commands for the fight that is going on.
class FightCommands : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  // Leaves the Burrs this share of their health.
  static void Weaken(float share);
};

}  // namespace vantor
