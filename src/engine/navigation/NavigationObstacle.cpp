#include "engine/navigation/NavigationObstacle.h"

#include "engine/navigation/NavigationWorld.h"
#include "engine/types/Describe.h"

namespace engine {

void NavigationObstacle::Describe(TypeBuilder& type) {
  type.Class<NavigationObstacle>()
      .Base<Component>()
      .Field("center", &NavigationObstacle::_center)
      .Field("size", &NavigationObstacle::_size)
      .Field("cuts", &NavigationObstacle::_cuts);
}

void NavigationObstacle::OnEnable() { NavigationWorld::Current().obstacles.push_back(this); }

void NavigationObstacle::OnDisable() {
  NavigationWorld& world = NavigationWorld::Current();
  std::erase(world.obstacles, this);
  if (std::exchange(_hole, false)) world.PlansChanged();
  _revision = kNever;
}

}  // namespace engine
