/*
 * Describes an obstacle's box to the type system and keeps the obstacle in the current navigation
 * world's list from OnEnable to OnDisable, as a plain pointer that must leave before the object
 * does.
 */
#include "engine/navigation/NavigationObstacle.h"

#include "engine/navigation/NavigationWorld.h"
#include "engine/types/Describe.h"

namespace engine {

void NavigationObstacle::Describe(TypeBuilder& type) {
  type.Class<NavigationObstacle>()
      .Base<Component>()
      .Field("center", &NavigationObstacle::_center)
      .Field("size", &NavigationObstacle::_size);
}

void NavigationObstacle::OnEnable() { NavigationWorld::Current().obstacles.push_back(this); }
void NavigationObstacle::OnDisable() { std::erase(NavigationWorld::Current().obstacles, this); }

}  // namespace engine
