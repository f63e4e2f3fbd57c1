#include "ui/buttons/GameButton.h"

#include "core/async/AsyncHelper.h"
#include "engine/interface/CanvasGroup.h"
#include "engine/interface/Image.h"
#include "engine/interface/Label.h"
#include "engine/motion/FeedbackPlayer.h"
#include "engine/types/Describe.h"
#include "ui/buttons/GameButtonBuilder.h"
#include "ui/components/ButtonView.h"
#include "ui/images/AddressableImage.h"
#include "ui/styles/Stylizer.h"

namespace vantor {

using namespace engine;

void GameButton::Describe(TypeBuilder& type) {
  type.Class<GameButton>("Game.Core.Components.GameButton")
      .Base<Component>()
      .Requires<CanvasGroup>()
      .Requires<InteractableListener>()
      .Requires<vantor::Stylizer>()
      .Requires<vantor::ButtonView>()
      .Field("_text", &GameButton::_text)
      .Option("Required")
      .Field("_icon", &GameButton::_icon)
      .Option("Required")
      .Field("_disabledStyle", &GameButton::_disabledStyle)
      .Option("Required")
      .Field("_wiggleFeedback", &GameButton::_wiggleFeedback)
      .Field("_adIcon", &GameButton::_adIcon)
      .Option("Required")
      .Field("_available", &GameButton::_available)
      .Field("_notAvailableBehaviour", &GameButton::_notAvailableBehaviour);
}

Task<> GameButton::WaitClick(Ref<GameButton> button, CancellationToken token) {
  return button ? WaitAction(button->OnClick, std::move(token)) : Task<>::From();
}

void GameButton::OnWake() {
  _buttonView = Get<vantor::ButtonView>();
  _stylizer = Get<vantor::Stylizer>();
  _canvasGroup = Get<CanvasGroup>();
}

void GameButton::OnEnable() {
  _buttonView->OnClick.Add(this, &GameButton::Clicked);
  _stylizer->OnStylesChanged.Add(this, &GameButton::TryUpdateDisabledState);
  AvailabilityChanged();
}

void GameButton::OnDisable() {
  _buttonView->OnClick.Remove(this, &GameButton::Clicked);
  _stylizer->OnStylesChanged.Remove(this, &GameButton::TryUpdateDisabledState);
}

void GameButton::Clicked() {
  if (_available) return OnClick.Raise();
  if (_notAvailableBehaviour != GameButtonNotAvailableBehaviour::Pressable) return;
  PlayWiggleFeedback();
  OnNotAvailableClick.Raise();
}

void GameButton::PlayWiggleFeedback() {
  if (_wiggleFeedback) _wiggleFeedback->Play();
}

// --- availability ---

void GameButton::SetAvailable(bool available) {
  _available = available;
  AvailabilityChanged();
}

void GameButton::SetNotAvailableBehaviour(GameButtonNotAvailableBehaviour behaviour) {
  _notAvailableBehaviour = behaviour;
  AvailabilityChanged();
}

void GameButton::OnInteractableStateChanged(bool interactable) {
  _interactable = interactable;
  TryUpdateDisabledState();
}

void GameButton::AvailabilityChanged() {
  if (!_canvasGroup) return;  // it hasn't been seen yet
  _canvasGroup->SetInteractable(CanBePressed());
  TryUpdateDisabledState();
}

// A change of the styles leads here again, and canvas groups may speak before it wakes.
void GameButton::TryUpdateDisabledState() {
  if (_disableStateUpdating || !_stylizer) return;
  _disableStateUpdating = true;
  const Subscription end([this] { _disableStateUpdating = false; });

  const bool shouldUseDisabledStyle = !CanBePressed() || !_interactable;
  const Ptr<Style> current = _stylizer->TryGetStyleInCategory(_disabledStyle->Category());
  if (current != _disabledStyle || !_isDisabledStyleApplied) _previousActiveStyle = current;
  _isDisabledStyleApplied = shouldUseDisabledStyle;
  const Ptr<Style>& style = shouldUseDisabledStyle ? _disabledStyle : _previousActiveStyle;
  if (style && style != current) _stylizer->ApplyStateStyle(style);
}

// --- what it shows ---

const std::string& GameButton::Text() const { return _text->Text(); }
void GameButton::SetText(std::string text) {
  _text->Owner().SetActive(!text.empty());
  _text->SetText(std::move(text));
}

const SpriteSource& GameButton::Icon() const { return _icon->SpriteSource(); }
void GameButton::SetIcon(SpriteSource icon) {
  _icon->Owner().SetActive(icon.IsValid());
  _icon->SetSprite(std::move(icon));
}

bool GameButton::IsAdButton() const { return _adIcon->Owner().IsActiveSelf(); }
void GameButton::SetIsAdButton(bool isAd) { _adIcon->Owner().SetActive(isAd); }

void GameButton::ApplyBuilder(const GameButtonBuilder& builder) {
  SetText(builder.Text());
  SetIcon(builder.Icon());
  SetIsAdButton(builder.IsAd());
  _stylizer->ApplyStyles(builder.Styles());
  if (!builder.AddressableStyles().empty()) _stylizer->ApplyStyles(builder.AddressableStyles());
}

}  // namespace vantor
