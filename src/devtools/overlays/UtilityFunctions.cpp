/*
 * Switches the console tab, the frame rate counter and the memory display on or off from fields
 * shown in the in-game editor. OnWake copies the editor's settings into the fields, and OnStart
 * then calls Apply, so the overlays match them from the start. Later changes to the fields take
 * effect when Apply is invoked.
 */
#include "devtools/overlays/UtilityFunctions.h"

#include "devtools/inspector/InGameEditor.h"
#include "devtools/inspector/InGameEditorUI.h"
#include "devtools/overlays/FPSCounter.h"
#include "devtools/overlays/MemoryConsumption.h"
#include "engine/types/Describe.h"

namespace vantor {

namespace {

constexpr const char* kGroup = "Utility";

}  // namespace

void UtilityFunctions::Describe(engine::TypeBuilder& type) {
  // An option belongs to the member named just before it, so the order of these calls matters. The
  // three references carry no option and aren't exposed.
  type.Class<UtilityFunctions>("Zelkor.InGame.Editor.Utility.UtilityFunctions")
      .Base<Component>()
      .Option("ExposeClass")
      .Field("console", &UtilityFunctions::console)
      .Field("fpsCounter", &UtilityFunctions::fpsCounter)
      .Field("memoryConsumption", &UtilityFunctions::memoryConsumption)
      .Field("showConsole", &UtilityFunctions::showConsole)
      .Option("ExposeField", kGroup)
      .Field("showFPS", &UtilityFunctions::showFPS)
      .Option("ExposeField", kGroup)
      .Field("showFrameTiming", &UtilityFunctions::showFrameTiming)
      .Option("ExposeField", kGroup)
      .Field("showMemory", &UtilityFunctions::showMemory)
      .Option("ExposeField", kGroup)
      .Property("closeAfterInvokingMethod", &UtilityFunctions::ClosesAfterInvokingMethod,
                &UtilityFunctions::SetClosesAfterInvokingMethod)
      .Option("ExposeProperty", kGroup)
      .Operation("Apply", &UtilityFunctions::Apply)
      .Option("ExposeMethod", kGroup);
}

void UtilityFunctions::OnWake() {
  const InGameEditor& editor = *InGameEditor::Instance();
  // The editor stores the opposite, whether the button is invisible, so the value is turned around
  // here and back again in Apply.
  showConsole = !editor.openEditorButtonVariables.isInvisible;
  showFPS = editor.showFPSCounter.enabled;
  showMemory = editor.showMemory.enabled;
}

void UtilityFunctions::Apply() {
  InGameEditor& editor = *InGameEditor::Instance();
  console->SetActive(showConsole);
  // Set before the counter is activated, so it already has the right value when it appears.
  fpsCounter->showFrameTiming = showFrameTiming;
  fpsCounter->Owner().SetActive(showFPS);
  memoryConsumption->SetEnabled(showMemory);
  editor.openEditorButtonVariables.isInvisible = !showConsole;
  // Has to follow the line above, since the button is set up from the variables changed there.
  editor.EditorCanvas()->SetupButton(editor.openEditorButtonVariables);
}

bool UtilityFunctions::ClosesAfterInvokingMethod() const { return InGameEditor::Instance()->closeAfterInvokingMethod; }
void UtilityFunctions::SetClosesAfterInvokingMethod(bool closes) {
  InGameEditor::Instance()->closeAfterInvokingMethod = closes;
}

}  // namespace vantor
