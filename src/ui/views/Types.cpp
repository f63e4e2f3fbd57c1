/*
 * Makes the classes of the screens known to the type registry, so that content can name them, and
 * adds a content check for views.
 */
#include "engine/content/ContentChecks.h"
#include "engine/scene/SceneObject.h"
#include "ui/views/GenericPageView.h"
#include "ui/views/GenericPopupView.h"
#include "ui/views/PopupCloser.h"
#include "ui/views/UIRoot.h"
#include "ui/views/UIService.h"
#include "ui/views/UIServiceSettings.h"

namespace vantor {

// The registry and the checks are those current at the time of the call, so this has to run before
// content that names these types is loaded or checked.
void RegisterUiViewsTypes() {
  engine::TypeRegistry& types = engine::TypeRegistry::Current();
  types.Add<UIService, UIServiceSettings, UIRoot, GenericPageView, GenericPopupView, PopupCloser>();
  types.Add<ZelTweenAnimationController, EngineAnimationController, EngineAnimatedStateMachineBehaviorOpen,
            EngineAnimatedStateMachineBehaviorClose>();
  using Tell = engine::ContentChecks::Tell;
  // A view without an animation controller on its own object is reported when content is checked,
  // before anyone tries to show it.
  engine::ContentChecks::Current().Add<AUIView>([](const AUIView& view, const Tell& tell) {
    if (!view.Get<AAnimationController>()) tell("A view needs an animation controller on its object.");
  });
}

}  // namespace vantor
