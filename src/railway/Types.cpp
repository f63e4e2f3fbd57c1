#include "railway/Types.h"

#include "railway/RailwaySegment.h"
#include "railway/RailwaysController.h"

namespace vantor {

void RegisterRailwayTypes() { engine::TypeRegistry::Current().Add<RailwaySegment, RailwaysController>(); }

}  // namespace vantor
