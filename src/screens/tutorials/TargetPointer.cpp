/*
 * Follows one tagged target from frame to frame, with a ring, an arrow and a blocker around it.
 * Aim sets the tag and closes the blocker; from then on OnFrame looks the target up, judges
 * whether it can be pressed, places the elements and counts how long it has been out of reach. A
 * found target is brought to the front, so each change of target goes through PutBack first. The
 * wait ends either in the callback given to Aim or in an interrupted tutorial.
 */
#include "screens/tutorials/TargetPointer.h"

#include "core/services/GetService.h"
#include "engine/base/App.h"
#include "engine/interface/Button.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/RoundedImage.h"
#include "engine/types/Describe.h"
#include "screens/tutorials/PointerStepSharedDataSO.h"
#include "screens/tutorials/TargetFrame.h"
#include "screens/tutorials/TutorialService.h"
#include "screens/tutorials/TutorialTag.h"
#include "ui/buttons/GameButton.h"
#include "ui/components/BackButton.h"
#include "ui/components/ButtonView.h"
#include "ui/context/GameContextService.h"

namespace vantor {

using namespace engine;

constexpr float kOutOfSight = 10'000;

void TargetPointer::Describe(TypeBuilder& type) {
  type.Class<TargetPointer>()
      .Base<Component>()
      .Field("arrow", &TargetPointer::arrow)
      .Option("Required")
      .Field("blocker", &TargetPointer::blocker)
      .Option("Required")
      .Field("_ring", &TargetPointer::_ring)
      .Option("Required")
      .Field("_patience", &TargetPointer::_patience);
}

// PutBack comes first, while the old target is still known. The blocker is forced shut because
// there is no new target to ask yet.
void TargetPointer::Aim(std::string tag, const PointerPlacement& placement, Delegate<void()> onPointless) {
  PutBack();
  _currentTag = std::move(tag);
  _placement = placement;
  _onPointless = std::move(onPointless);
  _arrowDelay.reset();
  _secondsLost = 0;
  UpdateInputBlocker(true);
}

void TargetPointer::Release() {
  PutBack();
  _currentTag.clear();
}

Ref<SceneObject> TargetPointer::TargetObject() const {
  return _pointingElement ? _pointingElement->TargetInteractible() : Ref<SceneObject>();
}

void TargetPointer::OnFrame() {
  if (_currentTag.empty()) return;
  // Has to run before the rest: it drops targets whose object is gone or inactive, and the code
  // below dereferences that object without asking again.
  TryFindTag();
  const Availability availability = FindAvailability();
  if (_pointingElement) {
    if (IsOpenTab(*_pointingElement->TargetInteractible())) return _onPointless();
    UpdateViewElements();
    UpdateArrow(availability);
  }
  LosePatience(availability);
}

// Screens come, go and are made anew meanwhile.
void TargetPointer::TryFindTag() {
  Ref<TutorialTag> found = PointerStepSharedDataSO::Instance().TryGetTutorialTag(_currentTag);
  if (found && (!found->TargetInteractible() || !found->TargetInteractible()->IsActive())) found = {};
  // Also returns when nothing was found before and nothing is found now, so the work below is done
  // on a change alone.
  if (found == _pointingElement) return;
  PutBack();
  _pointingElement = found;
  if (found) found->BringCanvasElementFront();
  UpdateInputBlocker(!found);
  if (!found) return;
  ShapeRing(FindPlace(*found->TargetInteractible()).size);
  TakeBackKey();
}

// Or it would close the popup that the target has come with.
void TargetPointer::TakeBackKey() {
  const auto key = GetInParents<BackButtonIgnore>();
  if (!key) return;
  key->SetEnabled(false);
  key->SetEnabled(true);
}

// Buttons that are as wide as they are high are round.
void TargetPointer::ShapeRing(Vector2 size) {
  // The sides may differ by less than 7% of the width: 100 by 95 counts as round, 100 by 90 gets
  // the fixed corner.
  const bool isRound = std::abs(size.x - size.y) < 0.07f * size.x;
  constexpr float kCorner = 52;
  for (const auto& image : _ring->Owner().GetAllInChildren<RoundedImage>(true)) {
    image->SetRadius(isRound ? size.x : kCorner);
  }
}

void TargetPointer::PutBack() {
  // The member is emptied before the call, so a second PutBack finds nothing to lower.
  if (_pointingElement) std::exchange(_pointingElement, {})->ResetCanvasElementToNormalPosition();
  arrow->Owner().SetActive(false);
  _ring->Owner().SetActive(false);
}

TargetPointer::Availability TargetPointer::FindAvailability() const {
  using enum Availability;
  if (!_pointingElement) return Absent;
  const SceneObject& target = *_pointingElement->TargetInteractible();
  // A refusal by the GameButton settles it; otherwise the checks below still have their say.
  if (const auto button = target.Get<GameButton>(); button && !button->Available()) return Unaffordable;
  // Where there is a Button, its answer is final and the ButtonView isn't asked.
  if (const auto button = target.Get<Button>()) return button->IsInteractable() ? Available : Unaffordable;
  const auto view = target.Get<ButtonView>();
  if (!view || view->CanBeTouched()) return Available;
  return view->Enabled() ? Absent : Unaffordable;  // something covers it
}

void TargetPointer::UpdateInputBlocker(bool forceBlock) {
  // forceBlock has to be true when there is no target: it is what keeps the right side from being
  // evaluated on an empty reference.
  const bool isClosed = forceBlock || _pointingElement->IsUIElement();  // a lifted one lies over the blocker
  // A run that goes on can be paused, whatever somebody explains.
  const auto context = TryGetService<GameContextService>();
  const bool isRun = context && context->GetContext() == EGameContext::GAMEPLAY;
  const float gap = isRun ? kOutOfSight : isClosed ? 0 : _placement.size;
  // Each piece moves along its own up direction. At a gap of 0 they are at the blocker's middle; a
  // size of 150 moves each 150 units outwards and leaves the hole.
  for (auto* piece : blocker->Children()) piece->SetLocalPosition(piece->LocalRotation() * kUp * gap);
}

void TargetPointer::UpdateViewElements() {
  TargetPlace place = FindPlace(*_pointingElement->TargetInteractible());
  const float scale = Owner().GetInParents<Canvas>()->Scale();
  constexpr float kMargin = 12;
  _ring->Owner().SetActive(place.size.x > 0);
  Surround(*_ring, place, kMargin);
  // The offset is added after the ring is laid, so it shifts the blocker and the arrow while the
  // ring stays on the target. An offset of 30 at a scale of 2 is 60 pixels.
  place.middle += Vector2{_placement.offsetX, _placement.offsetY} * scale;
  MoveTo(*blocker, place.middle);
  arrow->SetEulerAngles({0, 0, _placement.angle});
  // Up depends on the angle set just before, so the two lines can't change places. At angle 0 the
  // arrow stands straight above the place.
  MoveTo(*arrow, place.middle + arrow->Up().XY() * (_placement.distance * scale));
}

void TargetPointer::UpdateArrow(Availability availability) {
  // Empty until ShowArrow is called. PutBack hides the arrow but leaves the delay as it ran down,
  // so a target that returns gets its arrow without a second wait.
  if (!_arrowDelay || arrow->Owner().IsActiveSelf()) return;
  if (_placement.waitForAvailability && availability != Availability::Available) return;
  *_arrowDelay -= Time().unscaledDelta;  // the step may have stopped the game's time
  arrow->Owner().SetActive(*_arrowDelay <= 0);
}

void TargetPointer::LosePatience(Availability availability) {
  // One frame in which the target is available, or something is loading, sets the count back to
  // zero: the time lost has to be unbroken.
  const bool isLost = availability != Availability::Available && !TutorialService::IsLoading();
  _secondsLost = isLost ? _secondsLost + Time().unscaledDelta : 0;
  if (_secondsLost < _patience) return;
  // Reset before calling out, so that another full _patience passes before this is tried again.
  _secondsLost = 0;
  if (availability == Availability::Unaffordable) return _onPointless();
  if (const auto tutorials = TryGetService<TutorialService>()) tutorials->InterruptTutorial();
}

}  // namespace vantor
