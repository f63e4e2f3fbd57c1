#include "core/values/FloatRange.h"

#include "engine/types/Describe.h"

namespace Game::Core::Helpers {

void FloatRange::Describe(engine::TypeBuilder& type) {
  type.Class<FloatRange>().Field("min", &FloatRange::min).Field("max", &FloatRange::max);
}

}  // namespace Game::Core::Helpers
