#pragma once

namespace engine {

// Lists the components of this room that data names.
void RegisterSplinesTypes();

}  // namespace engine
