#pragma once

namespace engine {

// Lets ScreenReader find elements and texts of the interface.
void ReadScreen();

}  // namespace engine
