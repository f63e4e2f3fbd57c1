#pragma once

namespace vantor {

// Lists the types of all rooms of the game.
void RegisterTypes();

}  // namespace vantor
