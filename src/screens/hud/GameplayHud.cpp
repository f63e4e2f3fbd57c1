#include "screens/hud/GameplayHud.h"

#include "engine/interface/CanvasGroup.h"
#include "engine/motion/Tween.h"
#include "engine/types/Describe.h"
#include "screens/hud/CastAbilityButton.h"
#include "ui/buttons/AnalyticsScreenEvents.h"
#include "ui/views/UIService.h"

namespace vantor {

void GameplayHud::Describe(engine::TypeBuilder& type) {
  type.Class<GameplayHud>("Zelkor.UI.GameplayHud")
      .Base<AUIView>()
      .Field("_castAbilityButtonHolderView", &GameplayHud::_castAbilityButtonHolderView)
      .Option("Required");
}

engine::Task<bool> GameplayHud::Activate() {
  co_await AUIView::Activate();
  SetLayerOrder(0);  // below the others, such as the loading screen
  _castAbilityButtonHolderView->Show();
  _eventDispatcherService->Raise(AnalyticsPerformanceContextChangeEvent{"Gameplay"});
  co_return true;
}

// A page, such as that at the end of the run, has the screen to itself until it has faded.
void GameplayHud::OnFrame() {
  const bool isCovered = static_cast<bool>(uiService->GetCurrentPage());
  if (std::exchange(_isCovered, isCovered) == isCovered) return;
  const auto group = Get<engine::CanvasGroup>();
  group->SetBlocksPointers(!isCovered);
  engine::TweenTo<&engine::CanvasGroup::Alpha, &engine::CanvasGroup::SetAlpha>(*group, isCovered ? 0.0f : 1.0f, 0.2f)
      .SetDelay(isCovered ? 0 : 0.18f)
      .SetUnscaled();
}

}  // namespace vantor
