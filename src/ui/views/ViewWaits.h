#pragma once

#include "engine/base/Cancellation.h"
#include "engine/base/Task.h"

namespace vantor {
class AAssetConfig;
class ButtonView;

// Ends at the button's next click, or as cancelled; at once without a button.
engine::Task<> WaitClick(engine::Ref<ButtonView> button, engine::CancellationToken cancellationToken = {});
// Ends when the view that is shown with this configuration has hidden; at once without one.
engine::Task<> WaitForPageCloseAsync(engine::Ptr<AAssetConfig> pageConfig);

}  // namespace vantor
