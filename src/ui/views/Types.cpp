#include "ui/views/Types.h"

#include "engine/types/Type.h"
#include "ui/views/GenericPageView.h"
#include "ui/views/GenericPopupView.h"
#include "ui/views/UIRoot.h"
#include "ui/views/UIService.h"
#include "ui/views/UIServiceSettings.h"

namespace vantor {

void RegisterUiViewsTypes() {
  engine::TypeRegistry& types = engine::TypeRegistry::Current();
  types.Add<UIService, UIServiceSettings, UIRoot, GenericPageView, GenericPopupView>();
  types.Add<ZelTweenAnimationController, EngineAnimationController, EngineAnimatedStateMachineBehaviorOpen,
            EngineAnimatedStateMachineBehaviorClose>();
}

}  // namespace vantor
