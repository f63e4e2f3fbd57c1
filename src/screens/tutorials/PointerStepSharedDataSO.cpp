/*
 * Holds the application's table of tagged elements and the event for presses on them. Elements are
 * entered and removed by tag, tutorials look them up, and listeners such as the pointer step
 * controllers hear of presses. All share the one instance that Instance loads on first use.
 */
#include "screens/tutorials/PointerStepSharedDataSO.h"

#include "core/services/ConfigGetter.h"
#include "core/values/StringExtensions.h"
#include "engine/base/App.h"
#include "engine/types/Describe.h"
#include "screens/tutorials/TutorialTag.h"

namespace vantor {

using namespace engine;

void PointerStepSharedDataSO::Describe(TypeBuilder& type) {
  type.Class<PointerStepSharedDataSO>("Zelkor.Tutorial.PointerStepSharedDataSO").Base<DataAsset>();
}

PointerStepSharedDataSO& PointerStepSharedDataSO::Instance() {
  struct Kept {
    Ptr<PointerStepSharedDataSO> instance;
  };
  Ptr<PointerStepSharedDataSO>& instance = App::Current().Static<Kept>().instance;
  if (!instance) {
    instance = ConfigGetter::GetConfigOrCreateInEditor<PointerStepSharedDataSO>("ZelkorServices/Tutorial",
                                                                                "PointerStepSharedDataSO");
  }
  // Without the asset an empty object takes its place, so the reference returned is valid either
  // way.
  if (!instance) instance = New<PointerStepSharedDataSO>();
  return *instance;
}

void PointerStepSharedDataSO::SetTaggedElement(TutorialTag& tagToAdd) {
  // A later element with the same tag replaces the earlier one. Lookups use lower case, so TagId
  // has to give lower case for the element to be found.
  _tutorialTaggedElements[tagToAdd.TagId()] = Ref(&tagToAdd);
}

void PointerStepSharedDataSO::RemoveTaggedElement(const TutorialTag& tagToRemove) {
  const auto found = _tutorialTaggedElements.find(tagToRemove.TagId());
  // The entry goes only if it still belongs to this element. When B has taken over the tag of A,
  // removing A must leave B in place.
  if (found != _tutorialTaggedElements.end() && found->second == &tagToRemove) _tutorialTaggedElements.erase(found);
}

Ref<TutorialTag> PointerStepSharedDataSO::TryGetTutorialTag(const std::string& tagId) const {
  const auto found = _tutorialTaggedElements.find(LowerCased(tagId));
  return found != _tutorialTaggedElements.end() ? found->second : Ref<TutorialTag>();
}

void PointerStepSharedDataSO::Clear() {
  _tutorialTaggedElements.clear();
  // Listeners go as well as elements, so whoever still wants to hear of presses has to subscribe
  // again.
  OnTagPressed.Clear();
}

}  // namespace vantor
