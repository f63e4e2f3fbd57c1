/*
 * Registers five navigation types with the current type registry in a single call; until
 * RegisterNavigationTypes has run, this code has registered none of them.
 */
#include "engine/navigation/NavigationAgent.h"
#include "engine/navigation/NavigationLink.h"
#include "engine/navigation/NavigationModifier.h"
#include "engine/navigation/NavigationObstacle.h"
#include "engine/navigation/NavigationSurface.h"
#include "engine/types/Describe.h"

namespace engine {

void RegisterNavigationTypes() {
  TypeRegistry::Current()
      .Add<NavigationAgent, NavigationLink, NavigationModifier, NavigationObstacle, NavigationSurface>();
}

}  // namespace engine
