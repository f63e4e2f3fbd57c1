/*
 * Ties scenes to tutorials in small ways: one component sets a canvas group's alpha by the game
 * context when it is enabled, one hides a label frame by frame while a tutorial is active, and a
 * data asset hands a chosen id to TutorialService. None of them keeps a tutorial's state; each
 * asks a service when it needs an answer.
 */
#include "screens/tutorials/TutorialHelpers.h"

#include "core/log/ZelLog.h"
#include "core/services/GetService.h"
#include "engine/interface/CanvasGroup.h"
#include "engine/interface/Label.h"
#include "engine/types/Describe.h"
#include "screens/tutorials/TutorialService.h"
#include "ui/context/GameContextService.h"

namespace vantor {

void TutorialPauseTokenView::Describe(engine::TypeBuilder& type) {
  type.Class<TutorialPauseTokenView>("_Game.Core.Tutorial.TutorialPauseTokenView").Base<Component>();
}

void TutorialShade::Describe(engine::TypeBuilder& type) {
  type.Class<TutorialShade>().Base<Component>().Requires<engine::CanvasGroup>().Field("_alphaInRun",
                                                                                      &TutorialShade::_alphaInRun);
}

void TutorialShade::OnEnable() {
  // The context is read once per enabling, so a change of it while the object stays on leaves the
  // alpha as it is. Without the service the shade gets the full alpha of 1.
  const auto context = TryGetService<GameContextService>();
  const bool isInRun = context && context->GetContext() == EGameContext::GAMEPLAY;
  Get<engine::CanvasGroup>()->SetAlpha(isInRun ? _alphaInRun : 1);
}

void HiddenInTutorials::Describe(engine::TypeBuilder& type) {
  type.Class<HiddenInTutorials>().Base<Component>().Requires<engine::Label>();
}

void HiddenInTutorials::OnFrame() {
  const auto tutorials = TryGetService<TutorialService>();
  // Only the label is switched, so this component stays enabled and can bring the words back.
  // Without a tutorial service they are visible.
  Get<engine::Label>()->SetEnabled(!tutorials || tutorials->TryGetActiveTutorial() == nullptr);
}

void TutorialDebugShortcutsSO::Describe(engine::TypeBuilder& type) {
  type.Class<TutorialDebugShortcutsSO>("_Game.Core.Tutorial.TutorialDebugShortcutsSO")
      .Base<DataAsset>()
      .Field("_tutorials", &TutorialDebugShortcutsSO::_tutorials)
      .Operation("StartTutorial", &TutorialDebugShortcutsSO::StartTutorial);
}

void TutorialDebugShortcutsSO::StartTutorial(const std::string& tutorialName) {
  if (tutorialName.empty()) return ZelLog::Error("Tutorial name cannot be null or empty.");
  // An id that isn't registered gets through here; the service logs it.
  _tutorialService->StartTutorial(tutorialName);
}

}  // namespace vantor
