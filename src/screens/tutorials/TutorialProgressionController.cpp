/*
 * Remembers for each tag whether tutorials have its objects displayed, as one list under one key
 * of DataCache. The list is fetched at the first use and then kept in memory. A change is written
 * at once or, during a tutorial, marked in _isSaved and written when a SavedTogether ends.
 */
#include "screens/tutorials/TutorialProgressionController.h"

#include <algorithm>

#include "engine/types/Describe.h"
#include "framework/storage/SavedTogether.h"
#include "player/store/DataCache.h"
#include "screens/tutorials/TutorialService.h"

namespace vantor {

void TutorialUIToggleSave::Describe(engine::TypeBuilder& type) {
  type.Class<TutorialUIToggleSave>("Zelkor.Tutorial.TutorialUIToggleSave")
      .Field("_tag", &TutorialUIToggleSave::_tag)
      .Field("_displayed", &TutorialUIToggleSave::_displayed);
}

TutorialProgressionController::TutorialProgressionController(engine::Ref<DataCache> dataCache,
                                                             const TutorialService& tutorialService)
    : _dataCache(std::move(dataCache)),
      _tutorialService(tutorialService),
      _savedTogether(SavedTogether::Ending().Subscribe([this] {
        // _isSaved turns false only after Saves() has made the list, so this path never hands the
        // cache a null pointer.
        if (!_isSaved) SaveTutorialUIToggles();
      })) {}

std::vector<TutorialUIToggleSave>& TutorialProgressionController::Saves() {
  using Toggles = std::vector<TutorialUIToggleSave>;
  if (!_uiToggleSaves) _uiToggleSaves = _dataCache->GetObject<Toggles>(TUTORIAL_UI_TOGGLES_CACHE_KEY);
  // With nothing stored the pointer is still null here, and an empty list takes its place.
  if (!_uiToggleSaves) _uiToggleSaves = std::make_shared<Toggles>();
  return *_uiToggleSaves;
}

const TutorialUIToggleSave* TutorialProgressionController::TryGetTutorialUIToggleSave(const std::string& tag) {
  const auto found = std::ranges::find(Saves(), tag, &TutorialUIToggleSave::Tag);
  // The pointer leads into the list and holds only until the next change of it.
  return found != Saves().end() ? &*found : nullptr;
}

void TutorialProgressionController::SetTutorialUIToggleSave(const std::string& tag, bool displayed,
                                                            bool saveDuringTutorial) {
  // Erasing before appending keeps one entry per tag, with the latest value.
  std::erase_if(Saves(), [&](const TutorialUIToggleSave& each) { return each.Tag() == tag; });
  Saves().emplace_back(tag, displayed);
  // This comes before the save, which sets it back to true.
  _isSaved = false;
  if (saveDuringTutorial || !_tutorialService.TryGetActiveTutorial()) SaveTutorialUIToggles();
}

void TutorialProgressionController::SaveTutorialUIToggles() {
  _isSaved = true;
  _dataCache->SetObject(TUTORIAL_UI_TOGGLES_CACHE_KEY, _uiToggleSaves, false);
}

}  // namespace vantor
