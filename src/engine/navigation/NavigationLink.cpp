/*
 * Keeps enabled links in the navigation world's list and tells the world when that list changes.
 * The ends are stored in the object's axes.
 */
#include "engine/navigation/NavigationLink.h"

#include "engine/navigation/NavigationWorld.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"

namespace engine {

void NavigationLink::Describe(TypeBuilder& type) {
  type.Class<NavigationLink>()
      .Base<Component>()
      .Field("agentType", &NavigationLink::_agentType)
      .Field("startPoint", &NavigationLink::_startPoint)
      .Field("endPoint", &NavigationLink::_endPoint)
      .Field("width", &NavigationLink::_width)
      .Field("bothWays", &NavigationLink::_bothWays)
      .Field("area", &NavigationLink::_area);
}

// Worked out at each call, so both ends follow the object when it moves, turns or is scaled.
Vector3 NavigationLink::Start() const { return Transform().TransformPoint(_startPoint); }
Vector3 NavigationLink::End() const { return Transform().TransformPoint(_endPoint); }

void NavigationLink::OnEnable() {
  NavigationWorld::Current().links.push_back(this);
  // Comes after the list has changed, so that whoever reads it from here on finds this link.
  NavigationWorld::Current().PlansChanged();
}

void NavigationLink::OnDisable() {
  std::erase(NavigationWorld::Current().links, this);
  NavigationWorld::Current().PlansChanged();
}

}  // namespace engine
