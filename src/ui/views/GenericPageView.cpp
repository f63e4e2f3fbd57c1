#include "ui/views/GenericPageView.h"

#include "engine/types/Describe.h"

namespace Zelkor::UI {

void GenericPageView::Describe(engine::TypeBuilder& type) { type.Class<GenericPageView>().Base<IPage>(); }

}  // namespace Zelkor::UI
