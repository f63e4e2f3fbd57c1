/*
 * Adds both spline components to the current type registry.
 */
#include "engine/splines/SplineContainer.h"

namespace engine {

void RegisterSplinesTypes() { TypeRegistry::Current().Add<SplineContainer, SplineCopies>(); }

}  // namespace engine
