#pragma once

namespace Game {

// Lists the types of all rooms of the game.
void RegisterTypes();

}  // namespace Game
