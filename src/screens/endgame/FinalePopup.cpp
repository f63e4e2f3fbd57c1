#include "screens/endgame/FinalePopup.h"

#include "engine/types/Describe.h"

namespace vantor {

void FinalePopup::Describe(engine::TypeBuilder& type) { type.Class<FinalePopup>().Base<IPopup>(); }

void FinalePopup::OnHideEnded() {
  if (!config->present.IsEmpty()) config->present.Show();
}

}  // namespace vantor
