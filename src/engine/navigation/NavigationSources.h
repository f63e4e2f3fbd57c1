#pragma once

#include "engine/content/LayerMask.h"
#include "engine/navigation/NavigationTile.h"

// What surfaces are built from, collected from the scenes as plain data.
namespace engine {

class NavigationSurface;

// Of the surface's kind, what touches the box. Agents and obstacles with all below them, triggers and what has a body
// are no ground.
std::vector<NavigationSource> CollectNavigationSources(const NavigationSurface& surface, const Bounds& box);
// The resting obstacles that cut.
std::vector<NavigationHole> CollectNavigationHoles();
std::vector<NavigationJump> CollectNavigationJumps(const NavigationSurface& surface);

}  // namespace engine
