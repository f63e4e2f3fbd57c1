#pragma once

#include <string>

namespace engine {
class TypeBuilder;
}

namespace vantor {

// A level of a wagon, weapon, ability or perk.
struct LoadoutUpgradeLevel {
  static void Describe(engine::TypeBuilder& type);

  std::string Id;
  int Level = 1;
};

}  // namespace vantor
