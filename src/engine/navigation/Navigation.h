#pragma once

#include <cstdint>
#include <optional>

#include "engine/base/Math.h"

// Questions to the ground that navigation surfaces have built. For the main thread.
namespace engine {

struct NavigationFilter {
  int agentType = -1;  // -1 asks surfaces of every agent type
  int areaMask = -1;   // a bit for each area
};

// The nearest point to walk on within a radius, or within a box around the point.
std::optional<Vector3> NearestGround(Vector3 point, float radius, const NavigationFilter& filter = {});
std::optional<Vector3> NearestGround(Vector3 point, Vector3 extents, const NavigationFilter& filter = {});
// Whether one can walk straight from one point to the other, seen from above. Not so when there is no ground at the
// first one.
bool IsStraightWalkable(Vector3 from, Vector3 to, const NavigationFilter& filter = {});

}  // namespace engine
