#include "screens/endgame/FinalePopup.h"

#include "engine/types/Describe.h"
#include "ui/views/UIService.h"

namespace vantor {

void FinalePopup::Describe(engine::TypeBuilder& type) { type.Class<FinalePopup>().Base<IPopup>(); }

// The present comes as the thanks go, and nothing of the station is seen between them.
engine::Task<> FinalePopup::CloseAsync(bool output) {
  if (!IsLeaving() && !config->present.IsEmpty()) {
    uiService->StartQueuingPopups();  // leaving finishes that
    config->present.Show();
  }
  return GameAnimatedPopupView::CloseAsync(output);
}

}  // namespace vantor
