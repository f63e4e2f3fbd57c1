#pragma once

#include "engine/navigation/NavigationTile.h"

// What surfaces are built from, collected from the scenes as plain data.
namespace engine {

class NavigationSurface;

// Of the surface's kind, what touches the box. Agents with all below them, triggers and what has a body are no ground.
std::vector<NavigationSource> CollectNavigationSources(const NavigationSurface& surface, const Bounds& box);
std::vector<NavigationJump> CollectNavigationJumps(const NavigationSurface& surface);

}  // namespace engine
