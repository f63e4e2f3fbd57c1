/*
 * Watches the canvas groups above an object and tells its receivers when the result changes. Check
 * runs on enabling and in each frame.
 */
#include "ui/components/InteractableListener.h"

#include <algorithm>

#include "engine/interface/CanvasGroup.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"

namespace vantor {

using namespace engine;

void InteractableListener::Describe(TypeBuilder& type) {
  type.Class<InteractableListener>("Game.Core.Components.InteractableListener").Base<Component>();
}

void InteractableListener::OnEnable() {
  _hierarchyChanged = true;
  Check();
}

void InteractableListener::Check() {
  // The walk up the parents is repeated only after enabling or a change of parent.
  if (std::exchange(_hierarchyChanged, false)) _canvasGroups = Owner().GetAllInParents<CanvasGroup>();
  const bool interactable = std::ranges::none_of(_canvasGroups, [](const Ref<CanvasGroup>& group) {
    return group && group->IsEnabled() && (!group->IsInteractable() || group->Alpha() <= 0);
  });
  // The value starts as true, so an object that can be touched from the beginning tells nothing,
  // and one that can't reports false at its first check.
  if (std::exchange(_lastInteractableValue, interactable) == interactable) return;
  for (const auto& receiver : Owner().GetAll<IInteractableReceiver>()) {
    if (receiver) receiver->OnInteractableStateChanged(interactable);
  }
}

}  // namespace vantor
