#pragma once

#include <vector>

#include "engine/base/Shared.h"

namespace vantor {

class EntityComponent;

// The one order in which the components of an entity begin, update and end, by the names of their classes.
class OrderedEntityComponents {
 public:
  static void Sort(std::vector<engine::Ptr<EntityComponent>>& components);
  // How many of the sorted ones set what the others start from.
  static size_t CountFirst(const std::vector<engine::Ptr<EntityComponent>>& components);

 private:
  // The last place, after a word to the log, for a class that the table lacks.
  static int GetOrder(const EntityComponent& component);
};

}  // namespace vantor
