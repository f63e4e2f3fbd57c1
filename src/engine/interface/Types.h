#pragma once

namespace engine {

// Lists the components of this room that data names, and begins what they need in each frame.
void RegisterInterfaceTypes();

}  // namespace engine
