#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/base/Shared.h"
#include "engine/base/Subscription.h"

namespace engine {
class TypeBuilder;
}

namespace vantor {

class DataCache;
class TutorialService;

// Whether tutorials have switched the objects of a tag.
class TutorialUIToggleSave {
 public:
  static void Describe(engine::TypeBuilder& type);
  TutorialUIToggleSave() = default;
  TutorialUIToggleSave(std::string tag, bool displayed) : _tag(std::move(tag)), _displayed(displayed) {}
  const std::string& Tag() const noexcept { return _tag; }
  bool Displayed() const noexcept { return _displayed; }

 private:
  std::string _tag;
  bool _displayed = false;
};

// Remembers that on this device.
class TutorialProgressionController {
 public:
  static constexpr const char* TUTORIAL_UI_TOGGLES_CACHE_KEY = "tutorial_ui_toggles";
  TutorialProgressionController(engine::Ref<DataCache> dataCache, const TutorialService& tutorialService);

  // None for a tag that nothing is stored of.
  const TutorialUIToggleSave* TryGetTutorialUIToggleSave(const std::string& tag);
  // During a tutorial it is stored together with the next checkpoint, unless told.
  void SetTutorialUIToggleSave(const std::string& tag, bool displayed, bool saveDuringTutorial);
  void SaveTutorialUIToggles();

 private:
  std::vector<TutorialUIToggleSave>& Saves();

  engine::Ref<DataCache> _dataCache;
  const TutorialService& _tutorialService;                            // its owner
  std::shared_ptr<std::vector<TutorialUIToggleSave>> _uiToggleSaves;  // from the first use on
  bool _isSaved = true;
  engine::Subscription _savedTogether;
};

}  // namespace vantor
