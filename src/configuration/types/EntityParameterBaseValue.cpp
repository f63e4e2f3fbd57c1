/*
 * Describes the two stored fields; the resolved parameter is left out, as it can be derived from
 * the name.
 */
#include "configuration/types/EntityParameterBaseValue.h"

#include "engine/types/Describe.h"

namespace vantor {

void EntityParameterBaseValue::Describe(engine::TypeBuilder& type) {
  type.Class<EntityParameterBaseValue>()
      .Field("Parameter", &EntityParameterBaseValue::Parameter)
      .Field("Value", &EntityParameterBaseValue::Value);
}

}  // namespace vantor
