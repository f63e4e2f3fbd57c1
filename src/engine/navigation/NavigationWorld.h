#pragma once

#include <cstdint>
#include <vector>

#include "engine/base/Math.h"

namespace engine {

class NavigationAgent;
class NavigationLink;
class NavigationModifier;
class NavigationObstacle;
class NavigationSurface;

// The enabled components of this room, and their work in a frame. Only the room itself uses it.
class NavigationWorld {
 public:
  static NavigationWorld& Current();
  NavigationWorld();

  std::vector<NavigationAgent*> agents;
  std::vector<NavigationLink*> links;
  std::vector<NavigationModifier*> modifiers;
  std::vector<NavigationObstacle*> obstacles;
  std::vector<NavigationSurface*> surfaces;

  // Links have come, gone or moved: surfaces look which tiles that changes.
  void PlansChanged() noexcept { ++_plans; }
  // Grows when there is other ground than before.
  uint32_t GroundRevision() const noexcept { return _ground; }
  void GroundChanged() noexcept { ++_ground; }

  // Long searches are spread over frames. False when this one has had enough of them.
  bool MaySearch() noexcept { return _searches > 0 && _searches-- > 0; }
  // Where an agent at this place, with its feet on the ground, has to go so that no obstacle stands in it.
  Vector3 BesideObstacles(const NavigationAgent& agent, Vector3 place) const;

 private:
  struct Pusher {
    Vector3 center;
    Vector2 right, forward;  // on the ground, of length 1
    Vector3 half;
  };
  void Run();
  void LookAtObstacles();

  uint32_t _plans = 0, _ground = 1;
  int _searches = 0;
  std::vector<Pusher> _pushers;
};

}  // namespace engine
