#include "engine/navigation/NavigationWorld.h"

#include <algorithm>

#include "engine/base/App.h"
#include "engine/navigation/Navigation.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/navigation/NavigationMesh.h"
#include "engine/navigation/NavigationSurface.h"
#include "engine/scene/SceneObject.h"

namespace engine {
namespace {

constexpr int kSearchesInFrame = 50;

}  // namespace

NavigationWorld& NavigationWorld::Current() { return App::Current().Static<NavigationWorld>(); }

NavigationWorld::NavigationWorld() {
  App::Current().On(Stage::Motion, [this] { Run(); });
}

void NavigationWorld::Run() {
  const float delta = Time().delta;
  for (NavigationSurface* surface : surfaces) surface->Refresh(_plans);
  _searches = kSearchesInFrame;
  for (NavigationAgent* agent : agents) {
    try {
      agent->Prepare(delta);
    } catch (...) {
      LogCallbackError();
    }
  }
  if (delta > 0) {
    for (NavigationSurface* surface : surfaces) surface->Ground().Move(delta);
  }
  for (NavigationAgent* agent : agents) agent->Follow(delta);
}

// --- questions ---

namespace {

template <class F>
void ForSurfaces(const NavigationFilter& filter, F function) {
  for (NavigationSurface* surface : NavigationWorld::Current().surfaces) {
    if (filter.agentType < 0 || surface->AgentType() == filter.agentType) function(surface->Ground());
  }
}

}  // namespace

std::optional<Vector3> NearestGround(Vector3 point, Vector3 extents, const NavigationFilter& filter) {
  std::optional<Vector3> nearest;
  ForSurfaces(filter, [&](const NavigationMesh& ground) {
    const NavigationPlace place = ground.Nearest(point, extents, filter.areaMask);
    if (place && (!nearest || Distance(place.position, point) < Distance(*nearest, point))) nearest = place.position;
  });
  return nearest;
}

std::optional<Vector3> NearestGround(Vector3 point, float radius, const NavigationFilter& filter) {
  // Most points have ground close by; a large box holds many polygons.
  for (float reach = std::min(radius, 2.0f);; reach = std::min(radius, reach * 4)) {
    const std::optional<Vector3> nearest = NearestGround(point, Vector3{reach, reach, reach}, filter);
    if (nearest && Distance(*nearest, point) <= reach) return nearest;
    if (!(reach < radius)) return {};
  }
}

bool IsStraightWalkable(Vector3 from, Vector3 to, const NavigationFilter& filter) {
  bool walkable = false;
  ForSurfaces(filter, [&](const NavigationMesh& ground) {
    walkable = walkable || ground.IsStraightWalkable(from, to, filter.areaMask);
  });
  return walkable;
}

}  // namespace engine
