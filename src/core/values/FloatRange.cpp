/*
 * Tells the engine's type description which name and which two fields a range has.
 */
#include "core/values/FloatRange.h"

#include "engine/types/Describe.h"

namespace vantor {

void FloatRange::Describe(engine::TypeBuilder& type) {
  type.Class<FloatRange>("Game.Core.Helpers.FloatRange").Field("min", &FloatRange::min).Field("max", &FloatRange::max);
}

}  // namespace vantor
