/*
 * Registers the button components with the type registry and adds a content check that reports
 * debug buttons left without an operation.
 */
#include "engine/content/ContentChecks.h"
#include "ui/buttons/ARewardedButtonAny.h"
#include "ui/buttons/DebugButton.h"
#include "ui/buttons/ExclusiveButtonGroup.h"
#include "ui/buttons/GameButton.h"
#include "ui/buttons/HoldButton.h"
#include "ui/buttons/TimerView.h"
#include "ui/buttons/ToggleButton.h"

namespace vantor {

void RegisterUiButtonsTypes() {
  engine::TypeRegistry& types = engine::TypeRegistry::Current();
  types.Add<GameButton, ExclusiveButtonGroup, RewardedButtonView, RewardedGameButton>();
  types.Add<HoldButton, ToggleButton, TimerView, FuncTimerView, DebugButton>();
  using Tell = engine::ContentChecks::Tell;
  engine::ContentChecks::Current().Add<DebugButton>([](const DebugButton& button, const Tell& tell) {
    // A button without a parent is not reported, since there is nothing around it that could hold
    // its operation.
    if (button.Transform().Parent() && !button.HasOperation()) tell("Nothing around a debug button has its operation.");
  });
}

}  // namespace vantor
