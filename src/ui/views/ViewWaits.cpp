#include "ui/views/ViewWaits.h"

#include "core/helpers/AsyncHelper.h"
#include "ui/components/ButtonView.h"
#include "ui/views/AAssetConfig.h"

namespace Game::Core::Helpers {

engine::Task<> WaitClick(engine::Ref<Zelkor::UI::ButtonView> button, engine::CancellationToken cancellationToken) {
  if (!button) return engine::Task<>::From();
  return AsyncHelper::WaitAction(button->OnClick, std::move(cancellationToken));
}

engine::Task<> WaitForPageCloseAsync(engine::Ptr<Zelkor::UI::AAssetConfig> pageConfig) {
  if (!pageConfig) return engine::Task<>::From();
  return AsyncHelper::WaitAction(pageConfig->OnHideEnded);
}

}  // namespace Game::Core::Helpers
