/*
 * Enters the types of the tutorial screens in the current type registry and adds the tutorial
 * checks, all through one function. The headers above are there for the list below, which names
 * their types as template arguments.
 */
#include "engine/types/Type.h"
#include "screens/tutorials/CharactersTutorialSettings.h"
#include "screens/tutorials/DialogViews.h"
#include "screens/tutorials/HighlightTargetTutorial.h"
#include "screens/tutorials/PointerStepSharedDataSO.h"
#include "screens/tutorials/PointerViews.h"
#include "screens/tutorials/PopupStepViews.h"
#include "screens/tutorials/StepControllers.h"
#include "screens/tutorials/TargetPointer.h"
#include "screens/tutorials/TutorialChecks.h"
#include "screens/tutorials/TutorialHelpers.h"
#include "screens/tutorials/TutorialProgression.h"
#include "screens/tutorials/TutorialRequirementsService.h"
#include "screens/tutorials/TutorialService.h"
#include "screens/tutorials/TutorialTag.h"
#include "screens/tutorials/TutorialToggle.h"

namespace vantor {

// Has to run before these types are looked up in the registry, for instance by a template that
// holds one of them.
void RegisterScreensTutorialsTypes() {
  // A new component, settings asset or service of this folder that describes itself belongs in
  // this list, together with its header above.
  engine::TypeRegistry::Current()
      .Add<PointerStepSharedDataSO, TutorialTag, HighlightTargetTutorial, TutorialToggle, CharactersTutorialSettings,
           TutorialService, TutorialServiceSettings, TutorialConsoleCommands, TutorialProgression,
           TutorialRequirementsService, TutorialPauseTokenView, TutorialShade, TutorialTaps, HiddenInTutorials,
           TutorialDebugShortcutsSO, DialogStepController, DialogWithCharacterStepController,
           DialogWithHighlightStepController, DialogWithPointerStepController, PointerStepController,
           DisplayObjectStepController, FullScreenPopupStepController, SlidesPopupStepController,
           WaitForSecondsStepController, WaitUntilPointerStep, WaitUntilStepController, CameraStepController,
           DialogStepView, DialogWithCharacterStepView, DialogWithHighlightStepView, DialogWithPointerStepView,
           PointerView, TargetPointer, FullScreenPopupStepView, SlidesPopupStepView, WaitForSecondsStepView,
           CameraStepView>();
  // Comes with the types, so one call from outside brings both.
  AddTutorialChecks();
}

}  // namespace vantor
