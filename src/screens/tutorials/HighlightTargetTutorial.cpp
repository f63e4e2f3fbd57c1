/*
 * Keeps one table per application that leads from an id to the component last enabled with it.
 * Entries are not taken out when a component goes; Find checks instead whether the one it meets
 * still fits.
 */
#include "screens/tutorials/HighlightTargetTutorial.h"

#include <map>

#include "engine/base/App.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"

namespace vantor {

using namespace engine;

namespace {

struct HighlightTargets {
  std::map<std::string, Ref<HighlightTargetTutorial>> byId;
};

HighlightTargets& Targets() { return App::Current().Static<HighlightTargets>(); }

}  // namespace

void HighlightTargetTutorial::Describe(TypeBuilder& type) {
  type.Class<HighlightTargetTutorial>("Zelkor.Tutorial.HighlightTargetTutorial")
      .Base<Component>()
      .Field("_id", &HighlightTargetTutorial::_id);
}

void HighlightTargetTutorial::OnEnable() { Targets().byId[_id] = Ref(this); }

void HighlightTargetTutorial::SetTag(std::string tutorialTag) {
  // The entry under the old id stays, but Find rejects it because the ids differ. A component that
  // is off gets its new entry when it is enabled.
  _id = std::move(tutorialTag);
  if (IsActiveAndEnabled()) OnEnable();
}

Ref<HighlightTargetTutorial> HighlightTargetTutorial::Find(const std::string& id) {
  const auto found = Targets().byId.find(id);
  if (found == Targets().byId.end()) return {};
  const Ref<HighlightTargetTutorial>& target = found->second;
  // The component may have been destroyed, renamed or switched off since it was entered, and each
  // of these counts as not found. The reference is tested first, as the other checks need a live
  // object.
  return target && target->Id() == id && target->IsActiveAndEnabled() ? target : Ref<HighlightTargetTutorial>();
}

}  // namespace vantor
