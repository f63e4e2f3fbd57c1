/*
 * Makes both spline meshes known to the type registry of the engine.
 */
#include "engine/types/Type.h"
#include "world/track/SplineDeformedMesh.h"
#include "world/track/SplineTilesMesh.h"

namespace vantor {

void RegisterWorldTrackTypes() { engine::TypeRegistry::Current().Add<SplineDeformedMesh, SplineTilesMesh>(); }

}  // namespace vantor
