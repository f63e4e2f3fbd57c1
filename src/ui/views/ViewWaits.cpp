/*
 * Turns a button's click and the end of a view's hiding into tasks, by waiting for the next raise
 * of the event concerned.
 */
#include "ui/views/ViewWaits.h"

#include "core/async/AsyncHelper.h"
#include "ui/components/ButtonView.h"
#include "ui/views/AAssetConfig.h"

namespace vantor {

engine::Task<> WaitClick(engine::Ref<ButtonView> button, engine::CancellationToken cancellationToken) {
  // Without a button no click could ever end the wait, so a finished task is returned.
  if (!button) return engine::Task<>::From();
  return WaitAction(button->OnClick, std::move(cancellationToken));
}

engine::Task<> WaitForPageCloseAsync(engine::Ptr<AAssetConfig> pageConfig) {
  if (!pageConfig) return engine::Task<>::From();
  return WaitAction(pageConfig->OnHideEnded);
}

}  // namespace vantor
