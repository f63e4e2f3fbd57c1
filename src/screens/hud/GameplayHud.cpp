#include "screens/hud/GameplayHud.h"

#include "engine/types/Describe.h"
#include "screens/hud/CastAbilityButton.h"
#include "ui/buttons/AnalyticsScreenEvents.h"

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

}  // namespace vantor
