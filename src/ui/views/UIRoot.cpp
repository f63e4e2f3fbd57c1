/*
 * Ties the layers of the UI canvas to the fields of its template and counts the blocks on input,
 * with the overlay on while the count is above zero.
 */
#include "ui/views/UIRoot.h"

#include "engine/interface/Image.h"
#include "engine/types/Describe.h"

namespace vantor {

void UIRoot::Describe(engine::TypeBuilder& type) {
  type.Class<UIRoot>("Zelkor.UI.UIRoot")
      .Base<engine::Component>()
      .Field("_pagesHolder", &UIRoot::_pagesHolder)
      .Field("_pageHudsHolder", &UIRoot::_pageHudsHolder)
      .Field("_popupsHolder", &UIRoot::_popupsHolder)
      .Field("_popupHudsHolder", &UIRoot::_popupHudsHolder)
      .Field("_backgroundLayer", &UIRoot::_backgroundLayer)
      .Field("_blockingOverlay", &UIRoot::_blockingOverlay);
}

// No block is held yet, so this turns the overlay off even if the template has it on.
void UIRoot::OnWake() { SwitchOverlay(); }

void UIRoot::SwitchOverlay() {
  if (_blockingOverlay) _blockingOverlay->Owner().SetActive(_inputBlocks > 0);
}

engine::Subscription UIRoot::BlockInput() {
  ++_inputBlocks;
  SwitchOverlay();
  // The subscription may outlive the root, hence the check. With two blocks held, dropping one
  // takes the count from 2 to 1 and the overlay stays; dropping the other turns it off.
  return engine::Subscription([root = engine::Ref(this)] {
    if (!root) return;
    --root->_inputBlocks;
    root->SwitchOverlay();
  });
}

}  // namespace vantor
