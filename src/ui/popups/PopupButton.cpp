/*
 * Enqueues the popup config given by the derived class on each click of the button, which it
 * begins to listen to in OnStart.
 */
#include "ui/popups/PopupButton.h"

#include "engine/types/Describe.h"
#include "ui/buttons/GameButton.h"
#include "ui/views/UIService.h"

namespace vantor {

void APopupButton::Describe(engine::TypeBuilder& type) {
  type.Class<APopupButton>("vantor.APopupButton")
      .Base<Component>()
      .Field("_button", &APopupButton::_button)
      .Option("Required");
}

void APopupButton::OnStart() { _button->OnClick.Add(this, &APopupButton::Open); }
void APopupButton::Open() { _uiService->EnqueuePopup(_popup); }

}  // namespace vantor
