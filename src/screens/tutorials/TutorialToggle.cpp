/*
 * Shows or hides an object according to what the tutorials have saved for its tag. Init runs once,
 * enters the toggle in the shared map and applies the save; Toggle writes the save and applies it
 * at once, also when the tutorials are skipped.
 */
#include "screens/tutorials/TutorialToggle.h"

#include "engine/base/App.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"
#include "screens/tutorials/TutorialProgressionController.h"
#include "screens/tutorials/TutorialService.h"

namespace vantor {

using namespace engine;

void TutorialToggle::Describe(TypeBuilder& type) {
  type.Class<TutorialToggle>("Tutorial.Views.World.TutorialToggle")
      .Base<Component>()
      .Field("_tag", &TutorialToggle::_tag)
      .Field("_toggleOn", &TutorialToggle::_toggleOn);
}

void TutorialToggle::Init() {
  // Without a tag it stays undone, so Init can be called again once SetTag has been.
  if (_isInit || _tag.empty()) return;
  _isInit = true;
  _skips = TutorialService::OnTutorialSkipped().Subscribe(this, &TutorialToggle::Toggle);
  TutorialSharedData::RegisterTutorialToggle(*this);
  const auto* saved = _tutorialService->TutorialProgressionController->TryGetTutorialUIToggleSave(_tag);
  Show(saved != nullptr && saved->Displayed());
}

// With _toggleOn true the object is hidden until it's switched; with false it's visible until
// then.
void TutorialToggle::Show(bool isSwitched) { Owner().SetActive(_toggleOn == isSwitched); }

// Other code may activate the object too early, so one that isn't switched yet is set back each
// time, until all tutorials are completed.
void TutorialToggle::OnEnable() {
  if (_tag.empty() || _tutorialService->AreAllTutorialsCompleted()) return;
  const auto* saved = _tutorialService->TutorialProgressionController->TryGetTutorialUIToggleSave(_tag);
  if (saved == nullptr || !saved->Displayed()) Show(false);
}

void TutorialToggle::Toggle() {
  _tutorialService->TutorialProgressionController->SetTutorialUIToggleSave(_tag, true, false);
  Show(true);
}

void TutorialToggle::OnDestroy() {
  if (_isInit) TutorialSharedData::UnregisterTutorialToggle(*this);
}

// --- all of them ---

TutorialSharedData::Toggles& TutorialSharedData::Map() {
  struct Held {
    Toggles toggles;
  };
  return App::Current().Static<Held>().toggles;
}

void TutorialSharedData::RegisterTutorialToggle(TutorialToggle& tutorialToggle) {
  Map()[tutorialToggle.Tag()].push_back(Ref(&tutorialToggle));
}

void TutorialSharedData::UnregisterTutorialToggle(const TutorialToggle& tutorialToggle) {
  // Looks under every tag, because SetTag may have changed _tag since the toggle was entered.
  for (auto& [tag, toggles] : Map()) {
    std::erase_if(toggles, [&](const Ref<TutorialToggle>& each) { return each == &tutorialToggle; });
  }
}

}  // namespace vantor
