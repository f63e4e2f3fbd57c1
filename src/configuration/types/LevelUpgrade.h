#pragma once

#include <string>

namespace engine {
class TypeBuilder;
}

namespace vantor {

// A change of a parameter. Type is "ADD", "MULTIPLY" or "SET"; only the game's own parameters can be changed, see
// EntityParameters::Find.
struct LevelUpgrade {
  static void Describe(engine::TypeBuilder& type);

  std::string Parameter;
  std::string Type;
  float Value = 0;
};

}  // namespace vantor
