/*
 * Turns touches and calls of Click into movements, events and a sound, and keeps the look of the
 * disabled state. A press is remembered in _isPressed until a release or OnDisable clears it, so
 * that the movement down is followed by the one up. Pointer clicks and Click meet in OnClicked,
 * which asks CanBeTouched once and then raises the code event, the authored event and the sound,
 * in this order.
 */
#include "ui/components/ButtonView.h"

#include <algorithm>

#include "core/services/ServicesManager.h"
#include "engine/base/App.h"
#include "engine/interface/CanvasGroup.h"
#include "engine/interface/Image.h"
#include "engine/interface/Label.h"
#include "engine/picture/Sprite.h"
#include "engine/types/Describe.h"
#include "ui/sound/AudioService.h"

namespace vantor {

using namespace engine;

namespace {

constexpr engine::Color kDisabled{0.5f, 0.5f, 0.5f, 1};

}  // namespace

void ButtonView::Describe(TypeBuilder& type) {
  type.Class<ButtonView>("Zelkor.UI.ButtonView")
      .Base<Component>()
      .Field("_pointerDownTweenData", &ButtonView::_pointerDownTweenData)
      .Field("_pointerUpTweenData", &ButtonView::_pointerUpTweenData)
      .Field("_enabled", &ButtonView::_enabled)
      .Field("_buttonLabel", &ButtonView::_buttonLabel)
      .Field("_image", &ButtonView::_image)
      .Field("_disabledSprite", &ButtonView::_disabledSprite)
      .Field("_onClick", &ButtonView::_onClick)
      .Field("_onClickSound", &ButtonView::_onClickSound)
      .Operation("Click", &ButtonView::Click);
}

void ButtonView::OnWake() {
  // SetEnabled may have run before and saved the sprite already. Reading it again could take the
  // disabled picture for the usual one.
  if (_image && !_activeSprite) _activeSprite = _image->Sprite();
  _pointerDownTweenData.FillTargets(&Owner());
  _pointerUpTweenData.FillTargets(&Owner());
}

// --- touches ---

bool ButtonView::CheckIfCanBeTouched() const {
  const int frame = Time().frame;
  // The exchange stores this frame and compares it with the one before, so the groups are walked
  // once in a frame. If a group is switched off after a check in frame 7, the answer changes in
  // frame 8. The button's own _enabled is tested outside this cache and counts at once.
  if (std::exchange(_lastCanBeTouchedFrame, frame) == frame) return _canBeTouchedCachedValue;
  const auto groups = Owner().GetAllInParents<CanvasGroup>();
  // Without any group the answer is true.
  _canBeTouchedCachedValue = std::ranges::all_of(
      groups, [](const Ref<CanvasGroup>& group) { return group->IsInteractable() && group->Alpha() > 0; });
  return _canBeTouchedCachedValue;
}

// A quick tap ends one movement with the other, before it is over by itself.
void ButtonView::Show(ZelTweenSequence& movement, ZelTweenSequence& other) {
  other.Stop();
  movement.Play().Forget();
}

void ButtonView::OnPointerDown(PointerEvent&) {
  _isPressed = CanBeTouched();
  if (_isPressed) Show(_pointerDownTweenData, _pointerUpTweenData);
}
void ButtonView::OnPointerUp(PointerEvent&) {
  // What shows a press is released even when the button was switched off meanwhile.
  if (std::exchange(_isPressed, false) || CanBeTouched()) Show(_pointerUpTweenData, _pointerDownTweenData);
}
// It won't hear of the release.
void ButtonView::OnDisable() {
  if (std::exchange(_isPressed, false)) Show(_pointerUpTweenData, _pointerDownTweenData);
}
void ButtonView::OnPointerClick(PointerEvent&) { OnClicked(); }
void ButtonView::Click() {
  // OnClicked still reads _onClick and _onClickSound after the first event, so the button's memory
  // has to last until it returns.
  const Ptr<ButtonView> self(this);  // whoever hears of the click may destroy it
  OnClicked();
}

void ButtonView::OnClicked() {
  if (!CanBeTouched()) return;
  OnClick.Raise();
  _onClick.Raise();
  PlayClickSound();
}

// Nothing is heard before the start-up has ended, well or not.
void ButtonView::PlayClickSound() const {
  const ServicesManager& services = ServicesManager::Instance();
  // This relies on the order of the enum: every status below INITIALIZED counts as still starting.
  if (!_onClickSound.IsValid() || services.Status() < ServicesLocatorStatus::INITIALIZED) return;
  if (const auto audio = services.TryGetService<AudioService>()) audio->PlaySfx(_onClickSound);
}

// --- the look ---

void ButtonView::SetEnabled(bool enabled) {
  _enabled = enabled;
  if (!_image) return;
  // For a button that is switched before it wakes: the usual sprite has to be saved before the
  // first swap.
  if (!_activeSprite) _activeSprite = _image->Sprite();
  // A picture for the disabled state replaces the grey, so the colour is left alone.
  if (_disabledSprite) return _image->SetSprite(enabled ? _activeSprite : _disabledSprite);
  // Saved at the first disabling only. On a second one in a row the image is grey already, and
  // saving that would lose the usual colour: (1, 0.5, 0, 1) disabled twice and enabled once is (1,
  // 0.5, 0, 1) again.
  if (!enabled && !_activeColor) _activeColor = _image->Color();
  // A button that was never disabled has no saved colour, and enabling it leaves the image as it
  // is.
  if (_activeColor) _image->SetColor(enabled ? *_activeColor : kDisabled);
}

const std::string& ButtonView::Text() const { return _buttonLabel->Text(); }
void ButtonView::SetText(std::string text) {
  if (_buttonLabel) _buttonLabel->SetText(std::move(text));
}
engine::Color ButtonView::TextColor() const { return _buttonLabel->Color(); }
void ButtonView::SetTextColor(engine::Color color) {
  if (_buttonLabel) _buttonLabel->SetColor(color);
}

const Ptr<engine::Sprite>& ButtonView::Sprite() const { return _image->Sprite(); }
void ButtonView::SetSprite(Ptr<engine::Sprite> sprite) { _image->SetSprite(std::move(sprite)); }
engine::Color ButtonView::Color() const { return _image->Color(); }
void ButtonView::SetColor(engine::Color color) { _image->SetColor(color); }

}  // namespace vantor
