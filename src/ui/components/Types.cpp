/*
 * Enters the interface components into the current type registry, which lets templates name them
 * by their described type names. It has to run before a template that uses one of them is loaded.
 */
#include "ui/components/BackButton.h"
#include "ui/components/ButtonView.h"
#include "ui/components/ConstantRotation.h"
#include "ui/components/InputBlockerService.h"
#include "ui/components/InteractableListener.h"
#include "ui/components/LayoutReference.h"
#include "ui/components/PointerUpEventListener.h"
#include "ui/components/ProgressBarView.h"
#include "ui/components/SafeAreaContainer.h"
#include "ui/components/SliderSnapping.h"
#include "ui/components/UICulling.h"
#include "ui/components/ZelTweenerComponent.h"

namespace vantor {

// ASafeAreaContainer is left out, as its pure virtual GetSafeArea keeps it from being created; the
// two classes derived from it are entered instead.
void RegisterUiComponentsTypes() {
  engine::TypeRegistry& types = engine::TypeRegistry::Current();
  types.Add<ButtonView, ProgressBarView, PercentProgressBarView, TextualProgressBarView>();
  types.Add<UICulling, ZelTweenerComponent, SimpleSafeAreaContainer, AdvancedSafeAreaContainer>();
  types.Add<LayoutReference, RectTransformDriver, UnifiedTextScaler, SliderSnapping, ConstantRotation>();
  types.Add<InteractableListener, PointerUpEventListener>();
  types.Add<InputBlockerService, BackButtonService, BackButton, BackButtonIgnore>();
}

}  // namespace vantor
