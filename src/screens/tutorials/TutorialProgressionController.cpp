#include "screens/tutorials/TutorialProgressionController.h"

#include <algorithm>

#include "engine/types/Describe.h"
#include "player/store/DataCache.h"
#include "screens/tutorials/TutorialService.h"

namespace vantor {

void TutorialUIToggleSave::Describe(engine::TypeBuilder& type) {
  type.Class<TutorialUIToggleSave>("Zelkor.Tutorial.TutorialUIToggleSave")
      .Field("_tag", &TutorialUIToggleSave::_tag)
      .Field("_displayed", &TutorialUIToggleSave::_displayed);
}

std::vector<TutorialUIToggleSave>& TutorialProgressionController::Saves() {
  using Toggles = std::vector<TutorialUIToggleSave>;
  if (!_uiToggleSaves) _uiToggleSaves = _dataCache->GetObject<Toggles>(TUTORIAL_UI_TOGGLES_CACHE_KEY);
  if (!_uiToggleSaves) _uiToggleSaves = std::make_shared<Toggles>();
  return *_uiToggleSaves;
}

const TutorialUIToggleSave* TutorialProgressionController::TryGetTutorialUIToggleSave(const std::string& tag) {
  const auto found = std::ranges::find(Saves(), tag, &TutorialUIToggleSave::Tag);
  return found != Saves().end() ? &*found : nullptr;
}

void TutorialProgressionController::SetTutorialUIToggleSave(const std::string& tag, bool displayed,
                                                            bool saveDuringTutorial) {
  std::erase_if(Saves(), [&](const TutorialUIToggleSave& each) { return each.Tag() == tag; });
  Saves().emplace_back(tag, displayed);
  if (saveDuringTutorial || !_tutorialService.TryGetActiveTutorial()) SaveTutorialUIToggles();
}

void TutorialProgressionController::SaveTutorialUIToggles() {
  _dataCache->SetObject(TUTORIAL_UI_TOGGLES_CACHE_KEY, _uiToggleSaves, false);
}

}  // namespace vantor
