/*
 * Shows the tutorial steps that consist of a text in a box: plain, with a speaker, with a frame
 * around a target, and with a wait for a camera drag. Showing a view sets up its own objects and
 * hands on to the base view, which calls back through UpdateDialogView and TextEnded. The framed
 * view and the camera view also work every frame: one follows its target and keeps the box clear
 * of it, the other measures a drag and counts down. Steps end through onStepCompleted or
 * OnScreenTap.
 */
#include "screens/tutorials/DialogViews.h"

#include "engine/base/App.h"
#include "engine/input/Input.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/EventSystem.h"
#include "engine/types/Describe.h"
#include "screens/tutorials/HighlightTargetTutorial.h"
#include "screens/tutorials/TargetFrame.h"

namespace vantor {

using namespace engine;

void DialogStepView::Describe(TypeBuilder& type) {
  type.Class<DialogStepView>("Zelkor.Tutorial.DialogStepView")
      .Base<ADialogView>()
      .Field("dialogContainer", &DialogStepView::dialogContainer)
      .Option("Required");
}

void DialogStepView::InternalShowView() {
  dialogContainer->SetActive(true);
  ADialogView::InternalShowView();
}

// --- with somebody who speaks ---

void DialogWithCharacterStepView::Describe(TypeBuilder& type) {
  type.Class<DialogWithCharacterStepView>("Zelkor.Tutorial.DialogWithCharacterStepView")
      .Base<ADialogCharacterView>()
      .Field("_pointerClickHolder", &DialogWithCharacterStepView::_pointerClickHolder)
      .Option("Required")
      .Field("_gradientBackgroundBottom", &DialogWithCharacterStepView::_gradientBackgroundBottom)
      .Option("Required");
}

void DialogWithCharacterStepView::InternalShowView() {
  // Off before the base shows the text: if that text ended at once, TextEnded would switch the
  // holder on, and a later line here would undo it.
  _pointerClickHolder->SetActive(false);
  ADialogCharacterView::InternalShowView();
}

void DialogWithCharacterStepView::UpdateDialogView() {
  // The limit depends on the view, as IsLow is virtual. A box at 850 is low here (up to 900) but
  // not in the view with a frame (below 800).
  _gradientBackgroundBottom->SetActive(IsLow());
  ADialogCharacterView::UpdateDialogView();
}

void DialogWithCharacterStepView::TextEnded() {
  ADialogCharacterView::TextEnded();
  _pointerClickHolder->SetActive(true);
}

// --- with a frame around something ---

void TutorialTaps::Describe(TypeBuilder& type) {
  type.Class<TutorialTaps>().Base<Image>().Field("_hole", &TutorialTaps::_hole).Option("Required");
}

// The point is in this image's own space, so it goes through world space into that of the hole.
// Inside an active hole the image denies the hit, and the touch can reach what lies beneath. An
// inactive hole leaves the whole image touchable.
bool TutorialTaps::Contains(Vector2 point) const {
  const Vector3 place = Transform().TransformPoint({point.x, point.y, 0});
  const bool isInHole = _hole->Owner().IsActive() && _hole->Rect().Contains(_hole->InverseTransformPoint(place).XY());
  return !isInHole && Image::Contains(point);
}

void DialogWithHighlightStepView::Describe(TypeBuilder& type) {
  type.Class<DialogWithHighlightStepView>("Zelkor.Tutorial.DialogWithHighlightStepView")
      .Base<DialogWithCharacterStepView>()
      .Field("_highlightHolder", &DialogWithHighlightStepView::_highlightHolder)
      .Option("Required");
}

void DialogWithHighlightStepView::InternalShowView() {
  DialogWithCharacterStepView::InternalShowView();
  OnFrame();
}

void DialogWithHighlightStepView::OnEnable() {
  DialogWithCharacterStepView::OnEnable();
  _presses = EventSystem::Current().Pressed.Subscribe(this, &DialogWithHighlightStepView::OnPressed);
}

// Other touches go to the taps.
void DialogWithHighlightStepView::OnPressed(PointerEvent& event) {
  const Ref<SceneObject> target = Target(), button = FindPointerHandler(event.hit, PointerEventKind::Click);
  // Presses outside the frame, or while no target is found, are not handled here.
  if (!target || !ContainsScreenPoint(*_highlightHolder, event.position, nullptr)) return;
  // A press on something clickable at or under the target ends the step at once. Any other press
  // inside the frame counts as a tap on the screen, because the hole keeps it from the taps.
  if (button && button->Transform().IsChildOf(target->Transform())) return onStepCompleted();
  OnScreenTap();
}

void DialogWithHighlightStepView::OnFrame() {
  const auto& row = static_cast<const DialogWithHighlightStepData&>(*viewData);
  const Ref<SceneObject> target = Target();
  // The target is looked up anew each frame, so the frame vanishes with it and returns when it
  // does.
  _highlightHolder->Owner().SetActive(static_cast<bool>(target));
  if (!target) return;
  // A tab that is already open leaves nothing to choose, so the step ends without a press.
  if (IsOpenTab(*target)) return onStepCompleted();
  TargetPlace place = FindPlace(*target);
  // Offsets are in canvas units and places in pixels: an offset of 10 at a canvas scale of 2 moves
  // the frame by 20.
  place.middle += Vector2{row.offsetX, row.offsetY} * Owner().GetInParents<Canvas>()->Scale();
  constexpr float kMargin = 12;
  Surround(*_highlightHolder, place, kMargin);
  _highlightHolder->SetEulerAngles({0, 0, row.angle});
  KeepClearOf(place);
}

Ref<SceneObject> DialogWithHighlightStepView::Target() const {
  const auto target = HighlightTargetTutorial::Find(viewData->tag);
  return target ? Ref(&target->Owner()) : Ref<SceneObject>();
}

// What the middle of a screen shows lies higher on a high one. The box goes on to the side on which it is.
void DialogWithHighlightStepView::KeepClearOf(const TargetPlace& place) {
  const float scale = Owner().GetInParents<Canvas>()->Scale();
  const float middle = place.middle.y / scale, wanted = WantedHeight();
  constexpr float kMargin = 32;
  // Half of both heights plus the margin is the least distance between the middles. At scale 2, a
  // target at 600 with height 200 becomes 300 and 100; a box of 300 then needs (100 + 300) / 2 +
  // 32 = 232. Wanted at 400 it moves up to 532, wanted at 250 it moves down to 68.
  const float distance = (place.size.y / scale + dialogHolder->Size().y) / 2 + kMargin;
  const float y = wanted > middle ? std::max(wanted, middle + distance) : std::min(wanted, middle - distance);
  dialogHolder->SetAnchoredPosition({0, y});
}

// --- the camera ---

void CameraStepView::Describe(TypeBuilder& type) {
  type.Class<CameraStepView>("Zelkor.Tutorial.CameraStepView").Base<DialogStepView>();
}

// Itself: there is nothing to turn under a popup.
Ref<SceneObject> CameraStepView::Target() const { return Ref(&Owner()); }

void CameraStepView::OnEnable() {
  DialogStepView::OnEnable();
  // Counted afresh each time the view is switched on.
  _secondsLeft = 10;
}

// A drag that began before isn't meant for it.
void CameraStepView::OnFrame() {
  // Unscaled, so the countdown also runs while game time stands still, but it pauses while the
  // application is without focus.
  if (App::Current().HasFocus()) _secondsLeft -= Time().unscaledDelta;
  if (_secondsLeft < 0) return OnScreenTap();
  const Pointer& pointer = Input::Current().CurrentPointer();
  // A press counts from the frame in which it begins. One that was already down leaves _dragged
  // empty, and its movement is ignored.
  if (pointer.phase == PointerPhase::Began) _dragged = 0;
  if (!pointer.IsPressed()) _dragged.reset();
  if (!_dragged) return;
  *_dragged += pointer.delta.Length();
  // The length of the path counts, not the distance from its start: 6 pixels to the right and 6
  // back make 12, which passes a threshold of 10.
  if (pointer.phase == PointerPhase::Moved && *_dragged > EventSystem::Current().DragThreshold()) OnDrag();
}

}  // namespace vantor
