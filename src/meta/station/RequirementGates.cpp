/*
 * Locks and unlocks buttons by the validity of a requirement. ARequirementGate::OnWake subscribes
 * to changes of its requirement and applies the present state, and both ways lead through Apply to
 * the subclass's SetOpen. In the other direction a click on a locked button goes from the
 * subclass's handler to ShowFeedback.
 */
#include "meta/station/RequirementGates.h"

#include "engine/motion/FeedbackPlayer.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"
#include "inventory/requirements/RequirementsService.h"
#include "meta/station/NavigationBarButton.h"
#include "meta/station/ToasterView.h"
#include "ui/buttons/GameButton.h"

namespace vantor {

void ARequirementGate::Describe(engine::TypeBuilder& type) {
  type.Class<ARequirementGate>()
      .Base<Component>()
      .Field("_requirementId", &ARequirementGate::_requirementId)
      .Field("_toasterFeedback", &ARequirementGate::_toasterFeedback)
      .Field("_lockedFeedback", &ARequirementGate::_lockedFeedback);
}

void ARequirementGate::OnWake() {
  // Without an id nothing is subscribed and SetOpen is not called from here, so the button keeps
  // the state it had.
  if (!HasRequirement()) return;
  _validityChanges =
      _requirementsService->RegisterToValidityChange(_requirementId, {this, &ARequirementGate::OnValidityChanged});
  // The first state is set by hand, without waiting for a change to be reported.
  Apply();
}

void ARequirementGate::Apply() {
  const bool isOpen = _requirementsService->GetValidity(_requirementId).IsValid;
  SetOpen(isOpen);
  if (_lockedFeedback) _lockedFeedback->SetActive(!isOpen);
}

void ARequirementGate::ShowFeedback() {
  if (!_lockedFeedback) return;
  // A locked object without a FeedbackPlayer just doesn't rattle; the message below still comes.
  if (const auto rattle = _lockedFeedback->Get<engine::FeedbackPlayer>()) rattle->Play();
  if (_toasterFeedback) _toasterFeedback->Show();
}

void ButtonRequirementView::Describe(engine::TypeBuilder& type) {
  type.Class<ButtonRequirementView>("_Game.Core.Requirements.ButtonRequirementView")
      .Base<ARequirementGate>()
      .Field("_button", &ButtonRequirementView::_button)
      .Option("Required");
}
void ButtonRequirementView::OnWake() {
  ARequirementGate::OnWake();
  // Here the click is answered only when there is a requirement, unlike in the navigation button's
  // view.
  if (HasRequirement()) _button->OnNotAvailableClick.Add(this, &ButtonRequirementView::ShowFeedback);
}
void ButtonRequirementView::SetOpen(bool isOpen) { _button->SetAvailable(isOpen); }

void NavigationButtonRequirementView::Describe(engine::TypeBuilder& type) {
  type.Class<NavigationButtonRequirementView>("_Game.Core.Requirements.NavigationButtonRequirementView")
      .Base<ARequirementGate>()
      .Field("_button", &NavigationButtonRequirementView::_button)
      .Option("Required");
}
// Also without a requirement: others may lock the button.
void NavigationButtonRequirementView::OnWake() {
  _button->OnLockedClick.Add(this, &NavigationButtonRequirementView::OnLockedClick);
  ARequirementGate::OnWake();
}
// The button counts the other way round: an open gate means SetLocked(false).
void NavigationButtonRequirementView::SetOpen(bool isOpen) { _button->SetLocked(!isOpen); }

}  // namespace vantor
