/*
 * Registers the component under the name that data knows it by, without any fields.
 */
#include "core/objects/RecordableCursor.h"

#include "engine/types/Describe.h"

namespace vantor {

void RecordableCursor::Describe(engine::TypeBuilder& type) {
  type.Class<RecordableCursor>("Game.Core.Helpers.RecordableCursor").Base<engine::Component>();
}

}  // namespace vantor
