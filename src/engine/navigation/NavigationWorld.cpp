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
constexpr double kRestSeconds = 0.5;  // before an obstacle that moved cuts again

}  // namespace

NavigationWorld& NavigationWorld::Current() { return App::Current().Static<NavigationWorld>(); }

NavigationWorld::NavigationWorld() {
  App::Current().On(Stage::Motion, [this] { Run(); });
}

void NavigationWorld::Run() {
  const float delta = Time().delta;
  MoveObstacles();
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

void NavigationWorld::MoveObstacles() {
  _pushers.clear();
  const double now = Time().time;
  for (NavigationObstacle* obstacle : obstacles) {
    const engine::Transform& transform = obstacle->Transform();
    const uint32_t revision = transform.Revision();
    if (obstacle->_revision != revision) {
      // One that has just come rests.
      obstacle->_movedAt = obstacle->_revision == NavigationObstacle::kNever ? -kRestSeconds : now;
      obstacle->_revision = revision;
    }
    const bool hole = obstacle->_cuts && now - obstacle->_movedAt >= kRestSeconds;
    if (hole != obstacle->_hole) {
      obstacle->_hole = hole;
      PlansChanged();
    }
    if (hole) continue;
    const Vector3 half = obstacle->_size * transform.LossyScale() / 2;
    const Vector3 right = transform.Right(), forward = transform.Forward();
    _pushers.push_back({&transform, transform.TransformPoint(obstacle->_center), Vector2(right.x, right.z).Normalized(),
                        Vector2(forward.x, forward.z).Normalized(), half, Vector2(half.x, half.z).Length()});
  }
}

Vector3 NavigationWorld::BesideObstacles(const NavigationAgent& agent, Vector3 place) const {
  const float radius = agent.Radius();
  for (const Pusher& pusher : _pushers) {
    const Vector2 offset{place.x - pusher.center.x, place.z - pusher.center.z};
    const float reach = pusher.reach + radius;
    if (offset.SquaredLength() >= reach * reach) continue;
    if (place.y > pusher.center.y + pusher.half.y || place.y + agent.Height() < pusher.center.y - pusher.half.y)
      continue;
    const float right = Dot(offset, pusher.right), forward = Dot(offset, pusher.forward);
    const float sideways = pusher.half.x + radius - std::abs(right), along = pusher.half.z + radius - std::abs(forward);
    if (sideways <= 0 || along <= 0 || pusher.transform->IsChildOf(agent.Transform())) continue;
    const Vector2 push = sideways < along ? pusher.right * std::copysign(sideways, right)
                                          : pusher.forward * std::copysign(along, forward);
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
