#pragma once

namespace Game::Core {

// Lists the classes of this room that data names.
void RegisterHelpersTypes();

}  // namespace Game::Core
