#pragma once

namespace engine {

// Lists the components of this room that data names.
void RegisterSplineTypes();

}  // namespace engine
