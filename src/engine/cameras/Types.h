#pragma once

namespace engine {

// Lists the classes of this room that data names.
void RegisterCamerasTypes();

}  // namespace engine
