#pragma once

#include <cstdint>
#include <vector>

namespace engine {

class NavigationAgent;
class NavigationLink;
class NavigationModifier;
class NavigationSurface;

// The enabled components of this room, and their work in a frame. Only the room itself uses it.
class NavigationWorld {
 public:
  static NavigationWorld& Current();
  NavigationWorld();

  std::vector<NavigationAgent*> agents;
  std::vector<NavigationLink*> links;
  std::vector<NavigationModifier*> modifiers;
  std::vector<NavigationSurface*> surfaces;

  // Links have come, gone or moved: surfaces look which tiles that changes.
  void PlansChanged() noexcept { ++_plans; }
  // Grows when there is other ground than before.
  uint32_t GroundRevision() const noexcept { return _ground; }
  void GroundChanged() noexcept { ++_ground; }

  // Long searches are spread over frames. False when this one has had enough of them.
  bool MaySearch() noexcept { return _searches > 0 && _searches-- > 0; }

 private:
  void Run();

  uint32_t _plans = 0, _ground = 1;
  int _searches = 0;
};

}  // namespace engine
