/*
 * Runs the navigation of a room in each motion stage and answers questions about its ground. In
 * Run(), surfaces refresh first, then agents prepare, the ground moves, obstacles are looked at,
 * and agents follow. The free functions at the end ask the enabled surfaces that suit a filter and
 * join their answers into one.
 */
#include "engine/navigation/NavigationWorld.h"

#include <algorithm>

#include "engine/base/App.h"
#include "engine/navigation/Navigation.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/navigation/NavigationMesh.h"
#include "engine/navigation/NavigationObstacle.h"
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
  // What MaySearch() counts down holds for one frame: searches left over aren't saved up.
  _searches = kSearchesInFrame;
  for (NavigationAgent* agent : agents) {
    // An agent that throws is logged, and those after it still get their turn.
    try {
      agent->Prepare(delta);
    } catch (...) {
      LogCallbackError();
    }
  }
  if (delta > 0) {
    for (NavigationSurface* surface : surfaces) surface->Ground().Move(delta);
  }
  // BesideObstacles() reads these copies, so they are taken anew before agents follow.
  LookAtObstacles();
  for (NavigationAgent* agent : agents) agent->Follow(delta);
}

void NavigationWorld::LookAtObstacles() {
  _pushers.clear();
  for (const NavigationObstacle* obstacle : obstacles) {
    const engine::Transform& transform = obstacle->Transform();
    const Vector3 right = transform.Right(), forward = transform.Forward();
    _pushers.push_back({transform.TransformPoint(obstacle->Center()), Vector2(right.x, right.z).Normalized(),
                        Vector2(forward.x, forward.z).Normalized(), obstacle->Size() * transform.LossyScale() / 2});
  }
}

Vector3 NavigationWorld::BesideObstacles(const NavigationAgent& agent, Vector3 place) const {
  const float radius = agent.RadiusForObstacles();
  for (const Pusher& pusher : _pushers) {
    // The place is at the feet, so half the height is added to compare middles.
    if (std::abs(place.y + agent.Height() / 2 - pusher.center.y) > pusher.half.y + agent.Height() / 2) continue;
    const Vector2 offset{place.x - pusher.center.x, place.z - pusher.center.z};
    const float right = Dot(offset, pusher.right), forward = Dot(offset, pusher.forward);
    const float sideways = pusher.half.x + radius - std::abs(right), along = pusher.half.z + radius - std::abs(forward);
    // With a half size of 1 by 2.5 and a radius of 0.5, an agent at right 0.1, forward 2.6 has
    // sideways 1.4 and along 0.4. It goes 0.4 to the right and 0.4 ahead. Farther from the ends it
    // only goes sideways.
    if (sideways <= 0 || along <= 0) continue;
    // Its ends are ploughs: nobody is pushed ahead of it for long, or taken along between two.
    Vector2 push = pusher.right * std::copysign(std::min(sideways, along), right);
    if (along < sideways) push += pusher.forward * std::copysign(along, forward);
    place += {push.x, 0, push.y};
  }
  return place;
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

// A radius of 100 tries 2, 8, 32 and 100. A find in a corner of the box may be farther away than
// the reach; then a larger box is asked, since something nearer may lie just outside.
std::optional<Vector3> NearestGround(Vector3 point, float radius, const NavigationFilter& filter) {
  // Most points have ground close by; a large box holds many polygons.
  for (float reach = std::min(radius, 2.0f);; reach = std::min(radius, reach * 4)) {
    const std::optional<Vector3> nearest = NearestGround(point, Vector3{reach, reach, reach}, filter);
    if (nearest && Distance(*nearest, point) <= reach) return nearest;
    // Also ends the loop when the radius is NaN.
    if (!(reach < radius)) return {};
  }
}

bool IsStraightWalkable(Vector3 from, Vector3 to, const NavigationFilter& filter) {
  bool walkable = false;
  ForSurfaces(filter, [&](const NavigationMesh& ground) {
    // One surface has to carry the whole line; parts on two don't add up.
    walkable = walkable || ground.IsStraightWalkable(from, to, filter.areaMask);
  });
  return walkable;
}

}  // namespace engine
