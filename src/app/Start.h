#pragma once

namespace vantor {

// The begin of the game, once the content is there: its first scene, which does the rest.
void Start();

}  // namespace vantor
