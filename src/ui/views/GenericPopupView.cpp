/*
 * Fills a popup from its configuration and turns a click, or a close without an answer, into one
 * callback. Both ways end in CloseAndCall.
 */
#include "ui/views/GenericPopupView.h"

#include "engine/interface/Label.h"
#include "engine/types/Describe.h"
#include "ui/components/ButtonView.h"

namespace vantor {

void GenericPopupView::Describe(engine::TypeBuilder& type) {
  type.Class<GenericPopupView>("Zelkor.UI.GenericPopupView")
      .Base<IPopup>()
      .Field("titleText", &GenericPopupView::titleText)
      .Option("Required")
      .Field("messageText", &GenericPopupView::messageText)
      .Option("Required")
      .Field("okButton", &GenericPopupView::okButton)
      .Option("Required")
      .Field("closeButton", &GenericPopupView::closeButton)
      .Option("Required");
}

engine::Task<bool> GenericPopupView::Activate() {
  co_await APopupView::Activate();
  titleText->SetText(config->Title);
  messageText->SetText(config->Message);
  okButton->SetText(config->OkButtonText);
  // Switches off the button's whole object, not just its clicks.
  closeButton->Owner().SetActive(config->CloseButton);
  Listen(okButton->OnClick, this, &GenericPopupView::OkClicked);
  co_return true;
}

void GenericPopupView::CloseAndCall(const GenericPopupConfig::Action& action) {
  if (IsLeaving()) return;  // the first answer counts
  StopListening();
  // Attached after StopListening, which would drop it, and run when the hide ends; an empty action
  // is skipped.
  if (action) Listen(config->OnHideEnded, action);
  Close();
}

}  // namespace vantor
