#pragma once

namespace engine {

// Lists the classes of this room that data names, and the kinds of files that it adds to content/.
void RegisterSoundTypes();

}  // namespace engine
