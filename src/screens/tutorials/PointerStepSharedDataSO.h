#pragma once

#include <map>

#include "engine/base/Event.h"
#include "engine/content/DataAsset.h"

namespace vantor {

class TutorialTag;

// The targets that tutorials can point at, by their tags, and who hears of it when one is pressed. Tags are compared in
// lower case.
class PointerStepSharedDataSO : public engine::DataAsset {
 public:
  static void Describe(engine::TypeBuilder& type);
  // The settings asset "ZelkorServices/Tutorial/PointerStepSharedDataSO"; what it holds lives as long as the
  // application.
  static PointerStepSharedDataSO& Instance();

  void SetTaggedElement(TutorialTag& tagToAdd);
  void RemoveTaggedElement(const TutorialTag& tagToRemove);
  void RemoveTaggedElement(const std::string& tagToRemove) { _tutorialTaggedElements.erase(tagToRemove); }
  engine::Ref<TutorialTag> TryGetTutorialTag(const std::string& tagId) const;

  // Listeners that are added while it is raised hear of the next press.
  engine::Event<void(const std::string&)> OnTagPressed;
  void RaiseOnTagPressed(const std::string& pressedTagId) const { OnTagPressed.Raise(pressedTagId); }
  void Clear();

 private:
  std::map<std::string, engine::Ref<TutorialTag>> _tutorialTaggedElements;
};

}  // namespace vantor
