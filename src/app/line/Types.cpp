/*
 * Adds Line to whichever type registry is current at the call.
 */
#include "app/line/Line.h"

namespace vantor {

void RegisterAppLineTypes() { engine::TypeRegistry::Current().Add<Line>(); }

}  // namespace vantor
