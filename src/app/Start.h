#pragma once

namespace vantor {

// The begin of the game, once the content is there: its first scene, which does the rest.
void Start();

// Before a scene that developers open alone: nobody is asked there what his data may be used for, and it is used for
// nothing.
void PrepareScene();

}  // namespace vantor
