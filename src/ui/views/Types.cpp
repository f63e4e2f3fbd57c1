#include "ui/views/Types.h"

#include "engine/types/Type.h"
#include "ui/views/GenericPageView.h"
#include "ui/views/GenericPopupView.h"
#include "ui/views/UIRoot.h"
#include "ui/views/UIService.h"
#include "ui/views/UIServiceSettings.h"

void Zelkor::RegisterUiViewsTypes() {
  using namespace UI;
  engine::TypeRegistry& types = engine::TypeRegistry::Current();
  types.Add<UIService, UIServiceSettings, UIRoot, GenericPageView, GenericPopupView>();
  types.Add<ZelTweenAnimationController, EngineAnimationController, EngineAnimatedStateMachineBehaviorOpen,
            EngineAnimatedStateMachineBehaviorClose>();
}
