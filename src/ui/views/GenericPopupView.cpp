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
  closeButton->Owner().SetActive(config->CloseButton);
  okButton->OnClick.Add(this, &GenericPopupView::OkClicked);
  closeButton->OnClick.Add(this, &GenericPopupView::CancelClicked);
  co_return true;
}

void GenericPopupView::Deactivate() {
  _answer.Dispose();
  okButton->OnClick.Remove(this, &GenericPopupView::OkClicked);
  closeButton->OnClick.Remove(this, &GenericPopupView::CancelClicked);
}

void GenericPopupView::CloseAndCall(const GenericPopupConfig::Action& action) {
  Deactivate();  // there is one answer, however often the buttons are touched while it goes
  if (action) _answer = config->OnHideEnded.Subscribe(action);
  Close();
}

}  // namespace vantor
