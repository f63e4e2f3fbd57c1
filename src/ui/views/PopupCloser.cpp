/*
 * Ties a button to the popup around it: while enabled, a click goes to the IPopup found among its
 * parents, which closes unanswered.
 */
#include "ui/views/PopupCloser.h"

#include "engine/types/Describe.h"
#include "ui/components/ButtonView.h"
#include "ui/views/AUIView.h"

namespace vantor {

void PopupCloser::Describe(engine::TypeBuilder& type) {
  type.Class<PopupCloser>("Zelkor.UI.PopupCloser").Base<Component>().Requires<ButtonView>();
}

void PopupCloser::OnEnable() { _listening = Get<ButtonView>()->OnClick.Subscribe(this, &PopupCloser::ClosePopup); }

void PopupCloser::ClosePopup() {
  // Outside a popup the click does nothing.
  if (const auto popup = GetInParents<IPopup>()) popup->CloseUnanswered();
}

}  // namespace vantor
