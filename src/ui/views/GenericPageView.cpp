/*
 * Registers the empty page under its data name, with IPage as its base.
 */
#include "ui/views/GenericPageView.h"

#include "engine/types/Describe.h"

namespace vantor {

void GenericPageView::Describe(engine::TypeBuilder& type) {
  type.Class<GenericPageView>("Zelkor.UI.GenericPageView").Base<IPage>();
}

}  // namespace vantor
