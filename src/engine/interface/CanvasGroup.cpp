/*
 * Holds the alpha, interaction and pointer settings of a part of the tree. Drawings read alpha and
 * pointers from the group in each pass, while controls are told when their interaction may have
 * changed and can ask LetsInteract.
 */
#include "engine/interface/CanvasGroup.h"

#include "engine/base/Math.h"
#include "engine/interface/Control.h"
#include "engine/types/Describe.h"

namespace engine {

void CanvasGroup::Describe(TypeBuilder& type) {
  type.Class<CanvasGroup>()
      .Base<Component>()
      .Field("alpha", &CanvasGroup::_alpha)
      .Field("interactable", &CanvasGroup::_interactable)
      .Field("blocksPointers", &CanvasGroup::_blocksPointers)
      .Field("ignoreParents", &CanvasGroup::_ignoreParents)
      .Operation("SetAlpha", &CanvasGroup::SetAlpha, {"alpha"})
      .AfterRead(&CanvasGroup::TellControls)
      .Single();
}

// Nobody is told: the next pass of a drawing multiplies the new value in.
void CanvasGroup::SetAlpha(float alpha) { _alpha = Clamp01(alpha); }

void CanvasGroup::SetInteractable(bool interactable) {
  if (interactable == _interactable) return;
  _interactable = interactable;
  TellControls();
}

void CanvasGroup::SetVisible(bool isVisible) {
  SetAlpha(isVisible ? 1 : 0);
  SetBlocksPointers(isVisible);
  SetInteractable(isVisible);
}

void CanvasGroup::SetIgnoresParents(bool ignores) {
  if (ignores == _ignoreParents) return;
  _ignoreParents = ignores;
  TellControls();
}

void CanvasGroup::OnEnable() {
  // Drawings keep pointers to the enabled groups, so they have to walk the tree again.
  Transform().CountStructureChange();
  TellControls();
}
void CanvasGroup::OnDisable() {
  Transform().CountStructureChange();
  TellControls();
}

void CanvasGroup::TellControls() {
  if (!Owner().IsActive()) return;
  for (const Ref<Control>& control : Owner().GetAllInChildren<Control>()) {
    if (control && control->IsActiveAndEnabled()) control->UpdateLook();
  }
}

// Goes upwards from the object, and the nearest group that decides wins. One that isn't
// interactable says no even if it ignores its parents; disabled ones are passed over.
bool CanvasGroup::LetsInteract(const engine::Transform& transform) {
  for (const engine::Transform* at = &transform; at != nullptr; at = at->Parent()) {
    const auto group = at->Owner().Get<CanvasGroup>();
    if (!group || !group->IsActiveAndEnabled()) continue;
    if (!group->_interactable) return false;
    if (group->_ignoreParents) return true;
  }
  return true;
}

}  // namespace engine
