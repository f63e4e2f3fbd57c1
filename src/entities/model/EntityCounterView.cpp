/*
 * Asks the entity service each frame for the controllers of one group, and writes their number to
 * a label.
 */
#include "entities/model/EntityCounterView.h"

#include "engine/base/Format.h"
#include "engine/interface/Label.h"
#include "engine/types/Describe.h"

namespace vantor {

void EntityCounterView::Describe(engine::TypeBuilder& type) {
  type.Class<EntityCounterView>()
      .Base<engine::Component>()
      .Field("_group", &EntityCounterView::_group)
      .Field("_text", &EntityCounterView::_text)
      .Option("Required");
}

void EntityCounterView::OnFrame() {
  const size_t count = _entityService->GetControllers(_group).Count();
  // The label is used without a check, since its field is described as required.
  _text->SetText(engine::Format("{0} Count: {1}", engine::EnumText(_group), count));
}

}  // namespace vantor
