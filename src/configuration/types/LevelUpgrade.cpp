/*
 * Lists the fields by which data fills an upgrade; Type stays plain text and isn't checked here.
 */
#include "configuration/types/LevelUpgrade.h"

#include "engine/types/Describe.h"

namespace vantor {

void LevelUpgrade::Describe(engine::TypeBuilder& type) {
  type.Class<LevelUpgrade>()
      .Field("Parameter", &LevelUpgrade::Parameter)
      .Field("Type", &LevelUpgrade::Type)
      .Field("Value", &LevelUpgrade::Value);
}

}  // namespace vantor
