/*
 * Shows and hides a popup together with its blurred background, shade and touch area. Show first
 * lets the background take its picture, then runs the base animation and turns _showHide on; Hide
 * goes the other way and drops the picture last. Both check after a wait whether the popup was
 * closed or shown again meanwhile. _popup, set by Show, is what a touch on the close area closes.
 */
#include "ui/popups/GamePopupVisual.h"

#include <algorithm>

#include "engine/interface/CanvasGroup.h"
#include "engine/interface/Graphic.h"
#include "engine/scene/Scene.h"
#include "engine/types/Describe.h"
#include "ui/components/ButtonView.h"
#include "ui/images/ADualStateView.h"
#include "ui/popups/BlurredBackground.h"
#include "ui/views/AUIView.h"

namespace vantor {

using namespace engine;

namespace {

bool HasTapToClose(const Ref<AUIView>& view) {
  // A view that isn't an IGamePopup can't be closed by a touch.
  const auto* popup = dynamic_cast<const IGamePopup*>(view.Get());
  return popup != nullptr && popup->HasTapToClose();
}

}  // namespace

void GamePopupVisual::Describe(TypeBuilder& type) {
  type.Class<GamePopupVisual>()
      .Base<AAnimationController>()
      .Field("_showHide", &GamePopupVisual::_showHide)
      .Field("_blurredBackground", &GamePopupVisual::_blurredBackground)
      .Field("_closeTouchArea", &GamePopupVisual::_closeTouchArea)
      .Option("Required")
      .Field("_tapToCloseHint", &GamePopupVisual::_tapToCloseHint)
      .Field("_shade", &GamePopupVisual::_shade);
}

void GamePopupVisual::OnWake() {
  if (!_showHide) _showHide = Get<ADualStateView>();
  if (!_blurredBackground) _blurredBackground = Get<BlurredBackground>();
  _closeTouchArea->OnClick.Add(this, &GamePopupVisual::CloseAreaTouched);
}

void GamePopupVisual::CloseAreaTouched() {
  if (HasTapToClose(_popup)) As<IPopup>(_popup)->CloseUnanswered();
}

bool GamePopupVisual::IsOverAnotherPopup() const {
  return std::ranges::any_of(SceneWorld::Current().FindAll<GamePopupVisual>(), [this](const auto& visual) {
    // Only a popup that is shown, turned on and earlier among its siblings counts, so one that is
    // already turning off doesn't.
    return visual.Get() != this && visual->_popup && visual->_popup->isShown && visual->_showHide->IsTurnedOn() &&
           visual->_popup->Transform().SiblingIndex() < _popup->Transform().SiblingIndex();
  });
}

Task<> GamePopupVisual::Show(Ref<AUIView> view) {
  // Set before IsOverAnotherPopup, which compares the sibling index of _popup.
  _popup = view;
  if (_tapToCloseHint) _tapToCloseHint->SetActive(HasTapToClose(view));
  if (_shade) _shade->SetEnabled(!IsOverAnotherPopup());  // it has darkened the screen already
  // The popup's own group is hidden for the shot, so that the popup isn't in its own background.
  co_await _blurredBackground->TakeShot(Ref(&Group()));
  if (!view || !view->isShown) co_return;  // it was closed meanwhile
  co_await AAnimationController::Show(view);
  co_await _showHide->TurnOnAsync();
}

Task<> GamePopupVisual::Hide(Ref<AUIView> view) {
  co_await _showHide->TurnOffAsync();
  // A Show during the wait has turned it on again; going on would hide the popup that was just
  // brought back.
  if (!IsAlive() || _showHide->IsTurnedOn()) co_return;  // it may have been shown again meanwhile
  co_await AAnimationController::Hide(view);
  // Comes last, so that the blur stays during the animation. Disabling drops the picture, and the
  // next Show takes a new one.
  _blurredBackground->SetEnabled(false);
}

}  // namespace vantor
