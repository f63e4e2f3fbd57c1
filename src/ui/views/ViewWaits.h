#pragma once

#include "engine/base/Cancellation.h"
#include "engine/base/Task.h"

namespace Zelkor::UI {
class AAssetConfig;
class ButtonView;
}  // namespace Zelkor::UI

namespace Game::Core::Helpers {

// Ends at the button's next click, or as cancelled; at once without a button.
engine::Task<> WaitClick(engine::Ref<Zelkor::UI::ButtonView> button, engine::CancellationToken cancellationToken = {});
// Ends when the view that is shown with this configuration has hidden; at once without one.
engine::Task<> WaitForPageCloseAsync(engine::Ptr<Zelkor::UI::AAssetConfig> pageConfig);

}  // namespace Game::Core::Helpers
